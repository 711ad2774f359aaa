#include <set>

#include "config/GameConfig.h"
#include "engine/ui/ScrollView.h"
#include "game/maps/ExplorationMapDialog.h"
#include "game/maps/PlacesOnMap.h"
#include "game/maps/WorldMapDialog.h"
#include "model/MetaGameService.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "tests/game/OfflineGame.h"
#include "ui/RootUI.h"

namespace {

struct MapTest : OfflineGameTest {
    GlobalContext& Context() { return run.Context(); }
    void LogIn() {
        OfflineGameTest::LogIn();
        Context().rootUI->CloseDialog("WorldMapDialog");  // the game begins on it
    }
    void PutOnLand(int32_t landNumber) { Player().coreInfo->landProgress->landNumber = landNumber; }
    bool IsRunning(const std::string& eventId, bool withTimeAfterEnd) {
        return MetaGameService::IsInProgress(Player(), Context().Config(), *Context().Config().GetMetaGameById(eventId),
                                             Context().serverTime->NowMs(), {.timeAfterEnd = withTimeAfterEnd});
    }
    // Of the shown places of a kind.
    template <class T>
    std::vector<T*> Shown(const GameUIDialog& map) {
        std::vector<T*> shown;
        map.object->CollectInChildren(shown);
        return shown;
    }
};

}  // namespace

TEST_F(MapTest, OpensFromItsLandOn) {
    LogIn();
    PutOnLand(Context().Config().root->levelThatWorldMapUnlocks - 1);
    EXPECT_FALSE(WorldMapDialog::ShowMap(Context()));
    PutOnLand(Context().Config().root->levelThatWorldMapUnlocks);
    WorldMapDialog* map = WorldMapDialog::ShowMap(Context());
    ASSERT_TRUE(map);
    EXPECT_EQ(WorldMapDialog::ShowMap(Context()), map) << "it is open";
}

// Some share a place on the water, since they never run at the same time.
TEST_F(MapTest, EventsFloatOnTheBayWhileTheyRun) {
    LogIn();
    PutOnLand(20);
    std::set<std::string> seen;
    for (int day = 0; day < 28 * 3; ++day) {
        Context().serverTime->AddDebugMinutes(24 * 60);
        WorldMapDialog* map = WorldMapDialog::ShowMap(Context());
        ASSERT_TRUE(map);
        std::vector<Rect> taken;
        for (const MetaGameUIOnMap* event : Shown<MetaGameUIOnMap>(*map)) {
            EXPECT_TRUE(IsRunning(event->EventId(), false)) << event->EventId();
            taken.push_back(event->object->WorldRect());
            seen.insert(event->EventId());
        }
        for (const SpecialLevelUIOnMap* land : Shown<SpecialLevelUIOnMap>(*map)) {
            EXPECT_TRUE(IsRunning(land->Event()->id.str(), true));
            taken.push_back(land->object->WorldRect());
            seen.insert(land->Event()->id.str());
        }
        for (size_t one = 0; one < taken.size(); ++one) {
            for (size_t other = 0; other < one; ++other) {
                EXPECT_GT(std::abs(taken[one].Center().x - taken[other].Center().x), taken[one].Size().x / 2)
                    << "two events lie on each other on day " << day;
            }
        }
        const auto expectToOpenOn = [&](int32_t land, auto& place, const auto&... whenPressed) {
            for (const int32_t current : {land - 1, land}) {
                place.Init(Context(), current, whenPressed...);
                EXPECT_EQ(place.isUnlockedLevel(), current == land);
            }
        };
        for (MetaGameUIOnMap* event : Shown<MetaGameUIOnMap>(*map)) {
            expectToOpenOn(Context().Config().GetMetaGameById(event->EventId())->requiredLand, *event);
        }
        for (SpecialLevelUIOnMap* land : Shown<SpecialLevelUIOnMap>(*map)) {
            expectToOpenOn(land->Event()->requiredLand, *land, Callback<SpecialLevelUIOnMap&>());
        }
        map->CloseImmediate();
        run.Advance(0.05);
    }
    EXPECT_EQ(seen.size(), 11u) << "all that have a place come once in three months";
}

TEST_F(MapTest, ReturnsToTheEventThatIsPlayed) {
    LogIn();
    PutOnLand(44);
    const MetaGameTemplate& event = *Context().Config().GetMetaGameById("Christmas");
    while (!IsRunning("Christmas", false)) Context().serverTime->AddDebugMinutes(24 * 60);
    WorldMapDialog* map = WorldMapDialog::ShowMap(Context());
    ASSERT_TRUE(map);
    run.Advance(1);
    map->FocusOnMetaGame(event);
    run.Advance(1);
    const std::vector<MetaGameUIOnMap*> shown = Shown<MetaGameUIOnMap>(*map);
    const auto place =
        std::find_if(shown.begin(), shown.end(), [](auto* each) { return each->EventId() == "Christmas"; });
    ASSERT_NE(place, shown.end());
    const Rect screen = map->object->WorldRect();
    EXPECT_TRUE(screen.Contains((*place)->object->WorldRect().Center())) << "it was far below";
}

TEST_F(MapTest, AnIslandWakesUpWithItsLastLand) {
    LogIn();
    for (const auto& [landNumber, awake] : std::map<int, size_t>{{10, 1}, {11, 2}, {45, 8}, {46, 9}}) {
        PutOnLand(landNumber);
        WorldMapDialog* map = WorldMapDialog::ShowMap(Context());
        ASSERT_TRUE(map);
        size_t found = 0;
        for (WorldMapAnimationManager* island : Shown<WorldMapAnimationManager>(*map)) {
            if (island->object->Children().front()->IsActive()) ++found;
        }
        EXPECT_EQ(found, awake) << "on land " << landNumber;
        map->CloseImmediate();
        run.Advance(0.05);
    }
}

// Without a line it stays there until the server has answered.
TEST_F(MapTest, EndsAJourneyWithinItsEdges) {
    LogIn();
    for (const int32_t land : {20, 27, 31}) {
        PutOnLand(land);
        WorldMapDialog* map = WorldMapDialog::ShowJourney(Context(), land);
        ASSERT_TRUE(map);
        run.Advance(20);
        const Vec2 part = map->object->GetInChildren<ScrollView>()->NormalizedPosition();
        for (const float place : {part.x, part.y}) {
            EXPECT_GE(place, -0.001f) << land;
            EXPECT_LE(place, 1.001f) << land;
        }
        map->CloseImmediate();
        run.Advance(0.05);
    }
}

TEST_F(MapTest, LeadsToTheLandOfAnEventAndBack) {
    LogIn();
    while (!IsRunning("HalloweenEvent", false)) Context().serverTime->AddDebugMinutes(24 * 60);
    WorldMapDialog* map = WorldMapDialog::ShowMap(Context());
    ASSERT_TRUE(map);
    run.Advance(1);
    map->FocusOnSpecialLand(
        *MetaGameService::GetSpecialLandMetaGameTemplateWithId(Context().Config(), "HalloweenEvent"));
    run.Advance(1);
    ASSERT_EQ(run.Tap("SpecialLevelUIOnMap/levelButton"), "");
    ASSERT_TRUE(run.WaitFor("SpecialLandViewDialog"));
    run.Advance(1.5);
    ASSERT_EQ(run.Tap("SpecialLandViewDialog/mapButton"), "");
    ASSERT_TRUE(run.WaitUntilGone("SpecialLandViewDialog"));
    run.Advance(1.5);
    while (IsRunning("HalloweenEvent", true)) Context().serverTime->AddDebugMinutes(24 * 60);
    EXPECT_EQ(run.Tap("SpecialLevelUIOnMap/levelButton"), "");
    run.Advance(2);
    EXPECT_FALSE(run.Find("SpecialLandViewDialog")) << "it has ended";
    EXPECT_EQ(run.Tap("WorldMapDialog/playButton"), "");
    EXPECT_TRUE(run.WaitUntilGone("WorldMapDialog"));
}

// From the first clouds to those behind the stars. What lies more than one part behind is too far back.
TEST_F(MapTest, OnlyPartsNearTheScreenAreThere) {
    LogIn();
    const auto last = static_cast<int32_t>(Context().Config().lands.size());
    struct {
        int32_t land, first;
    } const players[] = {{46, 46}, {53, 46}, {57, 51}};
    for (const auto& player : players) {
        using Opening = ExplorationMapDialog::Opening;
        auto* map = Context().rootUI->Open<ExplorationMapDialog>(Opening{.landNumber = player.land});
        ASSERT_TRUE(map);
        run.Advance(0.5);
        ScrollView& strip = *map->object->GetInChildren<ScrollView>();
        std::set<int32_t> lands;
        for (const bool isGoingUp : {true, false}) {
            for (int way = 0; way <= 6000; way += 300) {
                strip.SetContentPosition({0, static_cast<float>(isGoingUp ? -way : way - 6000)});
                run.Advance(0.05);
                for (const LevelUIOnMap* level : Shown<LevelUIOnMap>(*map)) lands.insert(level->LandNumber());
                EXPECT_LE(Shown<ExplorationMapSegment>(*map).size(), 5u);
            }
        }
        EXPECT_EQ(*lands.begin(), player.first);
        EXPECT_EQ(*lands.rbegin(), last);
        EXPECT_EQ(lands.size(), static_cast<size_t>(last - player.first + 1));
        map->CloseImmediate();
        run.Advance(0.05);
    }
}
