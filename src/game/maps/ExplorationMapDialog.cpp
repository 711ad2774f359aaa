#include "game/maps/ExplorationMapDialog.h"

#include "config/GameConfig.h"
#include "engine/template/Templates.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "model/PlayerService.h"
#include "schema/lands.h"
#include "schema/player.h"
#include "ui/effects/UIPositionAnimator.h"
#include "ui/widgets/lists/AutoScroller.h"

UI_TEMPLATE(ExplorationMapDialog, animator, scrollView, segmentParent, harbour, placeholder, airship, airshipGraphics,
            closeButton, blocker, bottomClearance, extraVisibilityDistanceTop, nextLevelMoveDelay,
            enterNewLevelWaitTime)
UI_CALLS(ExplorationMapDialog, OnOpenAnimationComplete)
UI_TRIGGERS(ExplorationMapDialog, animator, {"Appear", {"OnOpenAnimationComplete"}}, {"Close", {"CloseImmediate"}})

namespace {
constexpr int NumConfigMapsToShowBeforeCurrent = 1, NumConfigMapsToShowAfterCurrent = 2;
constexpr int NumUnreachedLandNumbersToShow = 10;
}  // namespace

void ExplorationMapDialog::Init(Opening opening) {
    opened = std::move(opening);
    placeholders = ObjectPool<ExplorationMapSegment>([this] { return placeholder.Instantiate(segmentParent.get()); });
    closeButton->SetAction<&ExplorationMapDialog::Close>(this);
    closeButton->object->SetActive(!opened.isLevelUpScene);
    blocker->SetActive(opened.isLevelUpScene);
    ShowMap(MapNumberOf(opened.landNumber));
    PlaceAirship();
    animator->SetTrigger("Appear");
}

void ExplorationMapDialog::OnOpenAnimationComplete() {
    if (opened.isLevelUpScene) StartRoutine(GoToNextLand());
}
void ExplorationMapDialog::Close() {
    if (closing) return;
    closing = true;
    animator->SetTrigger("Close");
}

// ---- Segments

int ExplorationMapDialog::MapNumberOf(int32_t landNumber) const {
    const auto& maps = globalContext->Config().GetSortedMapTemplates();
    for (size_t map = 1; map < maps.size(); ++map) {
        if (landNumber <= maps[map]->lastLandOrder) return static_cast<int>(map) - 1;
    }
    return std::max(0, static_cast<int>(maps.size()) - 2);
}

const Object& ExplorationMapDialog::PrototypeOf(int mapNumber) const {
    const auto& maps = globalContext->Config().GetSortedMapTemplates();
    const int current = MapNumberOf(opened.landNumber);
    const bool isNear = mapNumber >= current - NumConfigMapsToShowBeforeCurrent &&
                        mapNumber <= current + NumConfigMapsToShowAfterCurrent;
    const bool isKnown = isNear && mapNumber + 1 < static_cast<int>(maps.size());
    const Object* own = isKnown ? Templates::Find("UI/ExplorationMap/" + maps[mapNumber + 1]->prefab.str()) : nullptr;
    return own ? *own : *placeholder.Prototype();
}

void ExplorationMapDialog::UpdateVisibleSegments() {
    const float bottom = -scrollView->ContentPosition().y;
    const float top = bottom + scrollView->object->Size().y + extraVisibilityDistanceTop;
    float edge = bottomClearance;
    int map = 0;
    for (; edge < top; ++map) {
        const float end = edge + PrototypeOf(map).Height().value;
        if (end > bottom) ShowSegment(map, edge);
        edge = end;
    }
    std::erase_if(shown, [&](const auto& segment) {
        const float low = segment.second->object->GetPlacement().position.y;
        const bool isSeen = segment.first < map && low + segment.second->object->Height().value > bottom;
        if (!isSeen) segment.second->object->SetActive(false);
        return !isSeen;
    });
    if (edge > segmentParent->Height().value) segmentParent->SetHeight(edge);
}

void ExplorationMapDialog::ShowSegment(int mapNumber, float bottom) {
    Ref<ExplorationMapSegment>& segment = shown[mapNumber];
    if (segment) return;
    const Object& prototype = PrototypeOf(mapNumber);
    if (&prototype == placeholder.Prototype()) {
        segment = placeholders.Get();
    } else {
        Ref<ExplorationMapSegment>& own = ownSegments[mapNumber];
        if (!own) own = Instantiate<ExplorationMapSegment>(prototype, segmentParent.get());
        own->object->SetActive(true);
        segment = own;
    }
    const LevelUIOnMap::State state{
        .currentLandNumber = opened.landNumber,
        .isInteractable = !opened.isLevelUpScene,
        .nextLandsToShow = NumUnreachedLandNumbersToShow,
        .isDamaged = PlayerService::DoesPlayerLandHaveDestroyedFeatures(*globalContext->player->coreInfo)};
    const Callback<LevelUIOnMap&> view(this,
                                       [this](LevelUIOnMap& level) { opened.onViewLevelClicked(level.LandNumber()); });
    segment->Init(*globalContext, state, view);
    segment->object->SetPlacement(
        {.anchorMin = {0.5f, 0}, .anchorMax = {0.5f, 0}, .pivot = {0.5f, 0}, .position = {0, bottom}});
    segment->object->MoveToBack();
}

void ExplorationMapDialog::ShowMap(int mapNumber) {
    float bottom = bottomClearance;
    for (int below = 0; below < mapNumber; ++below) bottom += PrototypeOf(below).Height().value;
    scrollView->SetContentPosition({scrollView->ContentPosition().x, -std::max(0.f, bottom - bottomClearance)});
    UpdateVisibleSegments();
}

LevelUIOnMap* ExplorationMapDialog::LevelOf(int32_t landNumber) const {
    for (const auto& [map, segment] : shown) {
        if (LevelUIOnMap* level = segment->LevelOf(landNumber)) return level;
    }
    return nullptr;
}

AutoScroller& ExplorationMapDialog::Scroller() const {
    return *scrollView->object->Get<AutoScroller>();
}

void ExplorationMapDialog::OnLateFrame(float) {
    if (followsAirship) Scroller().CenterElement(*airship->object, true);
    UpdateVisibleSegments();
}

// ---- The airship

void ExplorationMapDialog::PlaceAirship() {
    const LevelUIOnMap* level = LevelOf(opened.landNumber);
    const Object& place = level ? *level->object : *harbour;
    airship->SetPosition(place.WorldRect().Center());
    TurnAirship(*harbour, place);
    Scroller().CenterElement(place, true);
    UpdateVisibleSegments();
}

void ExplorationMapDialog::TurnAirship(const Object& from, const Object& to) {
    airshipGraphics->SetScale(Vec2{to.WorldRect().Center().x < from.WorldRect().Center().x ? -1.f : 1.f, 1});
}

Routine ExplorationMapDialog::GoToNextLand() {
    const Ref<LevelUIOnMap> from = LevelOf(opened.landNumber), to = LevelOf(opened.landNumber + 1);
    if (from) from->CompleteConstruction({});
    co_await Wait{nextLevelMoveDelay};
    if (to) {
        Object& start = from ? *from->object : *harbour;
        TurnAirship(start, *to->object);
        followsAirship = true;
        Answer<bool> hasArrived;
        const Action arrive = Unowned([hasArrived] { hasArrived(true); });
        airship->AnimateBetweenTransforms(start, *to->object, arrive);
        co_await hasArrived;
        to->StartConstruction();
        co_await Wait{enterNewLevelWaitTime};
    }
    opened.returnToPlayerLand();
}
