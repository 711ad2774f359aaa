// The land page and the land views of other screens, where a play cannot look.
#include <gtest/gtest.h>

#include <filesystem>

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "config/GameConfigHandler.h"
#include "devtools/GameRun.h"
#include "devtools/Look.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/specialland/SpecialLandViewDialog.h"
#include "game/lands/BuildingActions.h"
#include "game/lands/FixOfferPopup.h"
#include "game/lands/LandItemView.h"
#include "game/lands/LandViewPage.h"
#include "game/lands/PlayerLandDialog.h"
#include "game/pets/PetService.h"
#include "game/pets/PetView.h"
#include "model/MetaGameService.h"
#include "schema/config.h"
#include "schema/events.h"
#include "schema/land_progress.h"
#include "schema/pets.h"
#include "schema/progress.h"
#include "services/StandIns.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

struct PlacedPoint {
    AnchorPoint point;
    Vec2 low, high;  // parts of the picture
};

// A picture of 200 x 100, an element of 40 x 20 at 80 from the left and 50 from the top.
TEST(LandPlacement, StandsOnItsPoint) {
    for (const PlacedPoint& wanted : {PlacedPoint{AnchorPoint::BottomLeft, {.4f, .5f}, {.6f, .7f}},
                                      {AnchorPoint::BottomRight, {.2f, .5f}, {.4f, .7f}},
                                      {AnchorPoint::TopLeft, {.4f, .3f}, {.6f, .5f}},
                                      {AnchorPoint::TopRight, {.2f, .3f}, {.4f, .5f}},
                                      {AnchorPoint::Center, {.3f, .4f}, {.5f, .6f}}}) {
        Object element;
        LandFeatureViewSizer::SetSize(element, wanted.point, {200, 100}, {80, 50}, {40, 20});
        const Placement& placed = element.GetPlacement();
        EXPECT_NEAR(placed.anchorMin.x, wanted.low.x, 1e-5) << static_cast<int>(wanted.point);
        EXPECT_NEAR(placed.anchorMin.y, wanted.low.y, 1e-5) << static_cast<int>(wanted.point);
        EXPECT_NEAR(placed.anchorMax.x, wanted.high.x, 1e-5) << static_cast<int>(wanted.point);
        EXPECT_NEAR(placed.anchorMax.y, wanted.high.y, 1e-5) << static_cast<int>(wanted.point);
    }
}

class LandTest : public testing::Test {
protected:
    LandTest() : run({.assetsFolder = ASSETS_FOLDER, .dataFolder = folder.path, .seed = 3}) {
        run.SetOwnClock();
        EXPECT_EQ(OpenScreen(run, "UI/Pages/LandPage"), "");
        run.Advance(1);
    }
    LandViewPage& Page() { return *run.Context().rootUI->GetMainDialog()->GetPage<LandViewPage>(); }
    LandProgressTO& Record() { return *run.Context().player->coreInfo->landProgress; }
    LandFeatureView& Building(const char* id) { return *Page().View()->GetLandFeatureView(id); }
    // Somebody has destroyed the first building, and a tap on it asks how to repair it.
    void AskForRepair() {
        Record().GetOrCreateLandFeatureProgress(0).destroyed = true;
        Page().RefreshLandView(true);
        Page().ShowBuildButtonPopups();
        run.Advance(0.5);
        EXPECT_EQ(run.Tap("buildButton#1"), "");
        EXPECT_TRUE(run.WaitFor("FixOfferPopup"));
        run.Advance(0.5);
    }

private:
    struct Folder {
        ~Folder() { std::filesystem::remove_all(path); }
        const std::string path = testing::TempDir() + "land" + std::to_string(getpid());
    } folder;

protected:
    GameRun run;
};

constexpr int64_t kHour = 3'600'000;

TEST(FixOfferPopup, LastsUntilItsPauseIsOverAndNeverPastMidnight) {
    struct Offer {
        int64_t now, pause, end;  // hours of the day
    };
    for (const Offer& offer : {Offer{10, 4, 12}, {12, 4, 16}, {22, 5, 24}}) {
        const int64_t day = 700 * 24 * kHour;
        EXPECT_EQ(FixOfferPopup::EndOfOffer(day + offer.now * kHour + 1, day, offer.pause * kHour),
                  day + offer.end * kHour)
            << "at " << offer.now;
    }
}

// An attack while the player was away, a login: the land follows whatever changed the record.
TEST_F(LandTest, FollowsTheRecord) {
    LandFeatureProgressTO& yacht = Record().GetOrCreateLandFeatureProgress(2);
    yacht.destroyed = true;
    run.Advance(3.2);
    EXPECT_TRUE(Building("yacht").ShowsDestroyedState());
    yacht.destroyed = false;
    yacht.levelNumber = 4;
    run.Advance(3.2);
    EXPECT_FALSE(Building("yacht").ShowsDestroyedState());
    EXPECT_EQ(Building("yacht").CurrentLevelNumber(), 4);
}
// Name, bar and buttons belong to the land that is shown, and who has completed it can go on.
TEST_F(LandTest, FollowsARecordOfAnotherLand) {
    const std::string before = run.TextOf(*run.Find("landName"));
    Shared<LandProgressTO> progress = protobuf::Make<LandProgressTO>();
    progress->landNumber = Record().landNumber + 1;
    run.Context().player->coreInfo->landProgress = progress;
    run.Context().onRecordReplaced(false);
    run.Advance(1);
    EXPECT_NE(run.TextOf(*run.Find("landName")), before);
    EXPECT_EQ(Page().View()->Shown().Land().order, progress->landNumber);
    for (int i = 0; i < 5; ++i) progress->GetOrCreateLandFeatureProgress(i).levelNumber = 4;
    run.Advance(4);
    EXPECT_TRUE(run.Find("nextButton"));
}

// Sails on their mill, smoke over its chimney.
TEST_F(LandTest, WhatBelongsToABuildingIsDrawnOverIt) {
    for (const LandTemplate& land : run.Context().Config().lands) {
        if (!land.landItems.empty()) Record().landNumber = land.order;
    }
    Page().RefreshLandView(true);
    size_t numItems = 0;
    for (const auto& building : Page().View()->LandFeatureViews()) {
        for (const auto& item : building->Items()) {
            EXPECT_GT(item->object->SiblingIndex(), building->object->SiblingIndex()) << building->FeatureId();
        }
        numItems += building->Items().size();
    }
    EXPECT_GT(numItems, 0u);
}

TEST_F(LandTest, IsNotShownAnewWhileSomethingIsBuilt) {
    Page().ShowBuildButtonPopups();
    EXPECT_EQ(run.Tap("buildButton#2"), "");
    const Ref<LandFeatureView> yacht = &Building("yacht");
    EXPECT_TRUE(yacht->IsUpgrading());
    EXPECT_FALSE(Page().CanChangePage());
    Record().GetOrCreateLandFeatureProgress(0).destroyed = true;
    run.Advance(1.8);
    EXPECT_TRUE(yacht->IsUpgrading());
    run.Advance(0.3);
    EXPECT_FALSE(yacht->IsUpgrading());
    EXPECT_TRUE(Page().CanChangePage());
    run.Advance(3.2);
    EXPECT_TRUE(Building("club").ShowsDestroyedState());
}

TEST_F(LandTest, TheLastStepHoldsThePlayerAtOnce) {
    for (int feature = 0; feature < 5; ++feature) {
        Record().GetOrCreateLandFeatureProgress(feature).levelNumber = feature == 2 ? 3 : 4;
    }
    Page().RefreshLandView(true);
    const auto isMapOpenToPlayer = [this] { return run.Find("m_MapButton")->Get<CustomButton>()->IsInteractable(); };
    EXPECT_TRUE(isMapOpenToPlayer());
    Page().ShowBuildButtonPopups();
    run.Advance(0.4);
    EXPECT_EQ(run.Tap("buildButton"), "");
    EXPECT_FALSE(isMapOpenToPlayer());
    EXPECT_FALSE(run.Find("openMenuButton"));
    EXPECT_TRUE(run.WaitFor("nextButton", 5));
}

// A completed land keeps the player on its page. Once something is destroyed they may leave it again.
TEST_F(LandTest, AnAttackEndsTheParty) {
    const GameConfig& config = run.Context().Config();
    for (const LandFeatureTemplate& feature : config.GetLandById(Record().landNumber)->landFeatures) {
        Record().GetOrCreateLandFeatureProgress(feature.featureOrder).levelNumber = 4;
    }
    Page().RefreshLandView(true);
    EXPECT_TRUE(run.WaitFor("nextButton", 3));
    EXPECT_FALSE(Page().CanChangePage());
    Record().GetOrCreateLandFeatureProgress(1).destroyed = true;
    Page().ReceiveAttack("buoy");
    run.Advance(0.5);
    EXPECT_EQ(run.Find("nextButton"), nullptr);
    EXPECT_TRUE(Page().CanChangePage());
    EXPECT_NE(run.Find("buildMenuButton"), nullptr);
}

// A land whose picture nobody can read: building goes on by the list.
TEST_F(LandTest, WithoutItsPictureCanStillBeBuilt) {
    auto config = run.Context().Config().Clone();
    config->lands.Find(Record().landNumber)->prefab = "Lost";
    config->lands.Find(Record().landNumber)->id = "lost";
    run.Context().gameConfigHandler->Use(config);
    Page().RefreshLandView(true);
    EXPECT_EQ(Page().View(), nullptr);
    EXPECT_EQ(run.Tap("buildMenuButton"), "");
    EXPECT_TRUE(run.WaitFor("BuildPopup"));
    run.Advance(0.5);
    EXPECT_EQ(run.Tap("m_PurchaseButton#2"), "");
    run.Advance(1);
    EXPECT_EQ(Record().GetOrCreateLandFeatureProgress(2).levelNumber, 2);
    EXPECT_TRUE(Page().CanChangePage());
}

// The configuration does not say how high its picture is.
TEST_F(LandTest, WithoutItsHeightCanStillBeCompleted) {
    auto config = run.Context().Config().Clone();
    LandTemplate& land = *config->lands.Find(Record().landNumber);
    land.height = 0;
    run.Context().gameConfigHandler->Use(config);
    for (const LandFeatureTemplate& feature : land.landFeatures) {
        Record().GetOrCreateLandFeatureProgress(feature.featureOrder).levelNumber = 4;
    }
    Page().RefreshLandView(true);
    EXPECT_TRUE(run.WaitFor("nextButton", 3));
}

// Its sheet has not come, or cannot be read: what stands there is not seen, but all can be pressed and built.
TEST_F(LandTest, WithoutItsSheetCanStillBeBuilt) {
    auto config = run.Context().Config().Clone();
    config->lands.Find(Record().landNumber)->spritesheet = "Lost";
    config->specialLands.Find(1)->spritesheet = "Lost";
    run.Context().gameConfigHandler->Use(config);
    Page().RefreshLandView(true);
    Page().ShowBuildButtonPopups();
    run.Advance(0.4);
    EXPECT_EQ(run.Tap("buildButton#2"), "");
    EXPECT_EQ(Record().GetOrCreateLandFeatureProgress(2).levelNumber, 2);
    run.Advance(3);
    EXPECT_TRUE(Page().CanChangePage());

    const auto* event = MetaGameService::GetFirstMetaGameTemplateOfType<SpecialLandMetaGameTemplate>(*config);
    run.Context().playerCurrencyService->TopUpCurrency(*run.Context().player->coreInfo, event->associatedCurrency, 10);
    run.Context().serverTime->AddDebugMinutes(436 * 60);  // to the week of the event
    run.Context().rootUI->Open<SpecialLandViewDialog>(*event);
    run.Advance(0.5);
    EXPECT_EQ(run.Tap("SpecialLandFeatureView/buildButton#1"), "");
    EXPECT_TRUE(run.WaitFor("RewardDialog", 4));
}

TEST_F(LandTest, ANewPriceIsShownBeforeItIsPaid) {
    Page().ShowBuildButtonPopups();
    run.Advance(0.5);
    const std::string before = run.TextOf(*run.Find("priceText#1"));
    Shared<GameConfig> dearer = run.Context().Config().Clone();
    dearer->lands.Find(Record().landNumber)->totalBuildingCost *= 2;
    run.Context().gameConfigHandler->Use(dearer);
    run.Advance(0.1);
    EXPECT_NE(run.TextOf(*run.Find("priceText#1")), before);
}

// The next tap then repairs for less.
TEST_F(LandTest, AWatchedVideoLowersThePrice) {
    auto& adverts = dynamic_cast<StandInAdverts&>(*run.Context().outsideServices->adverts);
    adverts.answer = ServiceResult::Success;
    const LandTemplate& land = *run.Context().Config().GetLandById(Record().landNumber);
    AskForRepair();
    const int64_t full = BuildingActions::PriceOfNextStep(run.Context(), land.landFeatures[0]).amount;
    EXPECT_EQ(run.Tap("watchButton"), "");
    EXPECT_TRUE(run.WaitUntilGone("FixOfferPopup"));
    EXPECT_EQ(BuildingActions::PriceOfNextStep(run.Context(), land.landFeatures[0]).amount, full / 2);
    run.Advance(0.5);
    EXPECT_EQ(run.Tap("buildButton#1"), "");
    EXPECT_FALSE(Record().GetOrCreateLandFeatureProgress(0).destroyed);
}

TEST_F(LandTest, WhoHasFoundNoVideoRepairsAtOnce) {
    AskForRepair();
    EXPECT_EQ(run.Tap("watchButton"), "");
    EXPECT_TRUE(run.WaitUntilGone("FixOfferPopup", 20));
    run.Advance(0.5);
    EXPECT_TRUE(Record().GetOrCreateLandFeatureProgress(0).destroyed);
    EXPECT_EQ(run.Tap("buildButton#1"), "");
    EXPECT_FALSE(Record().GetOrCreateLandFeatureProgress(0).destroyed);
}

// The player has gone on to the next land on another device.
TEST_F(LandTest, AnotherLandComesWhileAPetRepairs) {
    GlobalContext& context = run.Context();
    context.player->coreInfo->activePets.Put("beaver", context.petService->CreatePetTO("beaver"));
    AskForRepair();
    EXPECT_EQ(run.Tap("noThanksButton"), "");
    run.Advance(2.4);
    Page().OpenBuildPopup();
    EXPECT_EQ(run.Find("BuildPopup"), nullptr) << "it is at work";
    context.player->coreInfo->landProgress = protobuf::Make<LandProgressTO>();
    Record().landNumber = 2;
    context.onRecordReplaced(false);
    run.Advance(4);  // it has gone home
    Page().OpenBuildPopup();
    EXPECT_TRUE(run.WaitFor("BuildPopup"));
}

// The building is repaired when the first pet has reached it, whatever the clock says. The buttons come back when the
// last one has gone.
TEST_F(LandTest, PetsRepairTogether) {
    GlobalContext& context = run.Context();
    auto config = context.Config().Clone();
    Shared<PetTemplate> otter = config->pets.Get("beaver")->Clone();
    otter->petId = "otter";
    config->pets.Put("otter", otter);
    context.gameConfigHandler->Use(config);
    for (const char* pet : {"beaver", "otter"})
        context.player->coreInfo->activePets.Put(pet, context.petService->CreatePetTO(pet));
    AskForRepair();
    EXPECT_EQ(run.Tap("noThanksButton"), "");
    EXPECT_FALSE(Record().GetOrCreateLandFeatureProgress(0).destroyed);
    context.serverTime->AddDebugMinutes(1);
    run.Advance(0.9);
    EXPECT_TRUE(Building("club").ShowsDestroyedState());
    Page().OpenBuildPopup();
    EXPECT_EQ(run.Find("BuildPopup"), nullptr) << "while they are at work";
    const int built = Record().NumberOfCompletedUpgrades();
    for (int taps = 0; taps < 2; ++taps) (void)run.Tap("buildButton#2");  // it has faded away, and may be covered
    EXPECT_EQ(Record().NumberOfCompletedUpgrades(), built);
    run.Advance(3);
    EXPECT_FALSE(Building("club").ShowsDestroyedState());
    auto& pet = *Page().object->GetInChildren<FixPetView>();  // on its way home, and called again
    pet.FixLandFeature(Page().View()->GetLandFeaturePosition3D("club"), Page().View()->GetLandFeaturePosition("club"),
                       {});
    run.Advance(2);
    EXPECT_EQ(pet.object->GetInChildren<Group>()->alpha, 1);
    run.Advance(1);
    EXPECT_EQ(run.Find("buildButtons")->pose.alpha, 1);
    EXPECT_EQ(run.Tap("buildMenuButton"), "");
    EXPECT_TRUE(run.WaitFor("BuildPopup"));
}

// The crate stays for all items that are on their way, and the party waits for it.
TEST_F(LandTest, AnEventPaysForBuilding) {
    GlobalContext& context = run.Context();
    const auto runs = [&] {
        return !MetaGameService::GetInProgressMetaGamesOfType<MoveLandIdleMetaGameTemplate>(
                    *context.player, context.Config(), context.serverTime->NowMs())
                    .empty();
    };
    for (int day = 0; day < 7 && !runs(); ++day) context.serverTime->AddDebugMinutes(24 * 60);
    ASSERT_TRUE(runs());
    for (int feature = 0; feature < 5; ++feature) {
        Record().GetOrCreateLandFeatureProgress(feature).levelNumber = feature < 2 ? 3 : 4;
    }
    Page().RefreshLandView(true);
    Page().ShowBuildButtonPopups();
    run.Advance(0.4);
    EXPECT_EQ(run.Tap("buildButton#1"), "");
    run.Advance(0.3);
    EXPECT_EQ(run.Tap("buildButton#2"), "");
    EXPECT_TRUE(run.WaitFor("LandViewMetaGameDisplayManager/crate", 3));
    run.Advance(0.5);
    EXPECT_EQ(run.Find("nextButton"), nullptr);
    EXPECT_TRUE(run.WaitUntilGone("LandViewMetaGameDisplayManager/crate", 4));
    EXPECT_TRUE(run.WaitFor("nextButton", 2));
}

// A mill's sails are another object at each level.
TEST_F(LandTest, WhatTurnsGoesOnWhereItWas) {
    std::vector<std::string> mistakes;
    const auto sails = Templates::Build("sails", "turnsAt of=coin", mistakes);
    ASSERT_TRUE(sails && mistakes.empty());
    const Ref<Object> old = Instantiate(*sails, Page().object);
    run.Advance(3.3);
    const Ref<Object> next = Instantiate(*sails, Page().object);
    run.Advance(0.1);
    EXPECT_NE(old->pose.rotation, 0);
    EXPECT_NEAR(old->pose.rotation, next->pose.rotation, 0.5);
}

TEST_F(LandTest, IconsCoverWhatStandsThere) {
    std::vector<std::string> mistakes;
    const auto icon = Templates::Build("icon", R"(LandFeatureIcon 200x200
  image: image sprite=coin
    m_Button: CustomButton
  animator: animator
    clip Appear
      self scale=0:0,.2:1
    clip Hide
      self scale=0:1,.2:0)",
                                       mistakes);
    ASSERT_TRUE(icon) << mistakes.at(0);
    auto* dialog = run.Context().rootUI->Open<PlayerLandDialog>(*run.Context().Config().GetLandById(1));
    auto& controller = *dialog->object->GetInChildren<LandViewController>();
    Shared<LandProgressTO> begun = Record().Clone();
    begun->GetOrCreateLandFeatureProgress(0).levelNumber = 0;
    controller.RefreshLandView(begun, "somebody");
    std::vector<std::string> chosen;
    const auto choose = Callback<const std::string&>::Unowned([&](const std::string& id) { chosen.push_back(id); });
    controller.View()->ShowLandFeatureIcons(*icon, choose);
    EXPECT_EQ(controller.View()->GetAllLandFeatureIcons().size(), 5u);
    run.Advance(1.2);
    const float middle = run.Find("LandFeatureIcon#1")->WorldRect().Center().y;
    EXPECT_LT(middle, controller.View()->LandFeatureViews()[0]->WhatIsSeen().max.y) << "it is still low";
    EXPECT_EQ(run.Tap("LandFeatureIcon#2"), "");
    EXPECT_EQ(run.Tap("LandFeatureIcon#2"), "");  // again
    EXPECT_EQ(chosen, std::vector<std::string>{"buoy"});

    auto nothing = protobuf::Make<LandProgressTO>();
    nothing->landNumber = 3;
    controller.RefreshLandView(nothing, "somebody");
    controller.View()->ShowLandFeatureIcons(*icon, choose);
    EXPECT_FALSE(controller.View()->IsShowingLandFeatureIcons());
    controller.View()->ShowLandFeatureIcons(*icon, choose, {.showIconIfEmpty = true});
    run.Advance(0.3);
    EXPECT_EQ(run.Tap("LandFeatureIcon"), "");
    EXPECT_EQ(chosen.size(), 2u);
    EXPECT_EQ(chosen.back(), "");
}

}  // namespace
