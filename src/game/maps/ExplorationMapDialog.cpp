#include "game/maps/ExplorationMapDialog.h"

#include "app/AudioService.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/device/Time.h"
#include "engine/motion/Interpolator.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/scene/Scene.h"
#include "engine/template/Templates.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Widgets.h"
#include "game/maps/ExplorationVehicles.h"
#include "model/PlayerService.h"
#include "schema/lands.h"
#include "ui/RootUI.h"

UI_TEMPLATE(ExplorationMapDialog, animator, scrollView, content, backgroundParent, segmentParent, vehicleParent,
            harbour, closeButton, blocker, titleText, titleAnimation, landNameBanner, landNameAnimator, landNameText,
            arriveAudioClip, harbourHeight, extraVisibilityDistanceTop, bottomClearance, nextLevelMoveDelay,
            nextLevelMoveTime, enterNewLevelWaitTime, decorationAppearanceStart, decorationAppearanceEnd)
UI_CALLS(ExplorationMapDialog, OnOpenAnimationComplete)
UI_TRIGGERS(ExplorationMapDialog, animator, {"Appear", {"OnOpenAnimationComplete"}}, {"Close", {"CloseImmediate"}})
UI_TRIGGERS(ExplorationMapDialog, landNameAnimator, {"Show", {}}, {"Hide", {}})

namespace {
constexpr int NumConfigMapsToShowBeforeCurrent = 1, NumConfigMapsToShowAfterCurrent = 2;
constexpr int NumUnreachedLandNumbersToShow = 10;
constexpr const char* kFolder = "UI/ExplorationMap/";
constexpr const char* kUnseenParts[] = {"Clouds1", "Clouds2"};  // in turns: each place always has the same one
constexpr const char* kPartBehind = "CloudsBelow";              // for maps too far back to be shown
}  // namespace

void ExplorationMapDialog::Init(Opening opening) {
    opened = std::move(opening);
    closeButton->SetAction<&ExplorationMapDialog::Close>(this);
    closeButton->object->SetActive(!opened.isLevelUpScene);
    blocker->SetActive(opened.isLevelUpScene);
    ShowMap(MapNumberOf(opened.landNumber));
    PlaceVehicle();
    ShowTitle();
    animator->SetTrigger("Appear");
    for (const auto& [map, segment] : shown) segment->PlayAppearAnimation();
}

void ExplorationMapDialog::OnOpenAnimationComplete() {
    if (opened.isLevelUpScene) StartRoutine(GoToNextLand());
}
void ExplorationMapDialog::OnLateFrame(float) {
    UpdateVisibleSegments();
    ShowTitle();
    if (LevelUIOnMap* current = LevelOf(opened.landNumber)) {
        current->SetDamaged(PlayerService::DoesPlayerLandHaveDestroyedFeatures(*globalContext->Player().coreInfo));
    }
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
const MapTemplate* ExplorationMapDialog::MapOf(int mapNumber) const {
    const auto& maps = globalContext->Config().GetSortedMapTemplates();
    return mapNumber + 1 < static_cast<int>(maps.size()) ? maps[mapNumber + 1] : nullptr;
}

const Object* ExplorationMapDialog::PrototypeOf(int mapNumber) const {
    const int current = MapNumberOf(opened.landNumber);
    const bool isNear = mapNumber >= current - NumConfigMapsToShowBeforeCurrent &&
                        mapNumber <= current + NumConfigMapsToShowAfterCurrent;
    const MapTemplate* map = isNear ? MapOf(mapNumber) : nullptr;
    const Object* own = map ? Templates::Find(kFolder + map->prefab) : nullptr;
    if (own) return own;
    const char* clouds = mapNumber < current ? kPartBehind : kUnseenParts[mapNumber % std::size(kUnseenParts)];
    return Templates::Find(std::string(kFolder) + clouds);
}
float ExplorationMapDialog::HeightOf(int mapNumber) const {
    const Object* prototype = PrototypeOf(mapNumber);
    return prototype ? prototype->Height().value : Scene::ReferenceResolution.y;
}

void ExplorationMapDialog::UpdateVisibleSegments() {
    const float bottom = -scrollView->ContentPosition().y;
    const float top = bottom + scrollView->object->Size().y + extraVisibilityDistanceTop;
    const size_t before = shown.size();
    float edge = harbourHeight;
    int map = 0;
    bool isNew = false;
    for (; edge < top; ++map) {
        const float end = edge + HeightOf(map);
        if (end > bottom && !shown.contains(map)) {
            ShowSegment(map, edge);
            isNew = true;
        }
        edge = end;
    }
    std::erase_if(shown, [&](const auto& segment) {
        const float low = segment.second->object->GetPlacement().position.y;
        const bool isSeen = segment.first < map && low + segment.second->object->Height().value > bottom;
        segment.second->object->SetActive(isSeen);
        segment.second->Background().SetActive(isSeen);
        return !isSeen;
    });
    if (edge > content->Height().value) content->SetHeight(edge);
    if (isNew || shown.size() != before) ConnectSegments();
}

ExplorationMapSegment* ExplorationMapDialog::CreateMapSegment(const Object& prototype) {
    for (const Ref<ExplorationMapSegment>& segment : created[&prototype]) {
        if (!segment->object->IsActive()) return segment.get();
    }
    auto* segment = Instantiate<ExplorationMapSegment>(prototype, segmentParent.get());
    segment->Background().SetParent(*backgroundParent);
    created[&prototype].push_back(segment);
    return segment;
}

void ExplorationMapDialog::ShowSegment(int mapNumber, float bottom) {
    const Object* prototype = PrototypeOf(mapNumber);
    if (!prototype) return;
    ExplorationMapSegment* segment = CreateMapSegment(*prototype);
    shown[mapNumber] = segment;
    const LevelUIOnMap::State state{.currentLandNumber = opened.landNumber,
                                    .isInteractable = !opened.isLevelUpScene,
                                    .nextLandsToShow = NumUnreachedLandNumbersToShow};
    const Callback<LevelUIOnMap&> view(this,
                                       [this](LevelUIOnMap& level) { opened.onViewLevelClicked(level.LandNumber()); });
    segment->Init(*globalContext, state, view);
    for (Object* part : {segment->object, &segment->Background()}) {
        part->SetActive(true);
        part->SetPlacement(
            {.anchorMin = {0.5f, 0}, .anchorMax = {0.5f, 0}, .pivot = {0.5f, 0}, .position = {0, bottom}});
    }
}

// Lower ones are drawn in front of those above them.
void ExplorationMapDialog::ConnectSegments() {
    for (auto segment = shown.rbegin(); segment != shown.rend(); ++segment) segment->second->object->MoveToFront();
    for (const auto& [map, segment] : shown) {
        const auto below = shown.find(map - 1);
        const Object* previous = map == 0               ? harbour.get()
                                 : below == shown.end() ? nullptr
                                                        : below->second->MapConnectionPoint();
        segment->ConnectToPreviousMap(previous, opened.landNumber);
    }
}

void ExplorationMapDialog::ShowMap(int mapNumber) {
    float bottom = 0;
    for (int below = 0; below < mapNumber; ++below) bottom += HeightOf(below);
    scrollView->SetContentPosition({scrollView->ContentPosition().x, -bottom});
    UpdateVisibleSegments();
}

// The name of the part that fills the middle of the screen.
void ExplorationMapDialog::ShowTitle() {
    const float middle = scrollView->object->Size().y / 2 - scrollView->ContentPosition().y;
    int map = 0;
    for (const auto& [number, segment] : shown) {
        if (segment->object->GetPlacement().position.y <= middle) map = number;
    }
    if (map == titledMap) return;
    if (titledMap >= 0) titleAnimation->Play();
    titledMap = map;
    const MapTemplate* known =
        map <= MapNumberOf(opened.landNumber) + NumConfigMapsToShowAfterCurrent ? MapOf(map) : nullptr;
    titleText->SetText(Translate("ExplorationMap_" + (known ? known->id : "unseen")));
}

LevelUIOnMap* ExplorationMapDialog::LevelOf(int32_t landNumber) const {
    for (const auto& [map, segment] : shown) {
        if (LevelUIOnMap* level = segment->LevelOf(landNumber)) return level;
    }
    return nullptr;
}

// ---- The journey

// Each part of the map has its own kind of vehicle.
ExplorationMapVehicle* ExplorationMapDialog::CreateVehicle(int32_t landNumber) {
    const auto segment = shown.find(MapNumberOf(landNumber));
    const std::string prefab = segment == shown.end() ? "" : segment->second->VehiclePrefab();
    const Object* prototype = prefab.empty() ? nullptr : Templates::Find(kFolder + prefab);
    return prototype ? Instantiate<ExplorationMapVehicle>(*prototype, vehicleParent.get()) : nullptr;
}

// Beside the land that is being built, or ready to leave it.
void ExplorationMapDialog::PlaceVehicle() {
    LevelUIOnMap* level = LevelOf(opened.landNumber);
    const LevelUIOnMap* next = LevelOf(opened.landNumber + 1);
    const Object& place = level ? *level->object : *harbour;
    if (opened.isLevelUpScene && next) {
        if (level) level->ChangeToCompletedGraphic();
        scrollView->SetContentPosition(GetPositionToShow(level ? *level->object : *next->object));
        UpdateVisibleSegments();
    }
    vehicle = CreateVehicle(opened.isLevelUpScene ? opened.landNumber + 1 : opened.landNumber);
    if (vehicle) vehicle->StandAt(place, next ? next->object : nullptr);
}

// The way ahead is seen above it.
Vec2 ExplorationMapDialog::GetPositionToShow(const Object& place) const {
    const float above = place.WorldRect().min.y - scrollView->object->WorldRect().min.y;
    const Vec2 now = scrollView->ContentPosition();
    const float shown = now.y + bottomClearance - above / content->ToWorld().ScaleFactor();
    return {now.x, std::min(shown, 0.f)};  // no lower than where the way begins
}

Routine ExplorationMapDialog::GoToNextLand() {
    const Ref<LevelUIOnMap> from = LevelOf(opened.landNumber), to = LevelOf(opened.landNumber + 1);
    co_await Wait{nextLevelMoveDelay};
    if (to && vehicle) {
        shown[MapNumberOf(opened.landNumber + 1)]->ReachLand(
            opened.landNumber + 1, nextLevelMoveTime * decorationAppearanceStart,
            nextLevelMoveTime * (decorationAppearanceEnd - decorationAppearanceStart));
        StartRoutine(ScrollTo(to->object));
        const Ref<Object> start = from ? from->object : harbour.get();
        co_await vehicle->MoveToLevel(start, to->object);
    }
    if (to) {
        ShowArrival(*to);
        co_await Wait{enterNewLevelWaitTime};
        landNameAnimator->SetTrigger("Hide");
    }
    opened.returnToPlayerLand();
}

Routine ExplorationMapDialog::ScrollTo(Ref<Object> place) {
    constexpr double kVehicleLeaves = 0.6;  // seconds
    co_await Wait{kVehicleLeaves};
    const Vec2 start = scrollView->ContentPosition(), end = GetPositionToShow(*place);
    for (float part = 0; part < 1;) {
        part = std::min(1.f, part + Time::FramePart(nextLevelMoveTime));
        const float done = Interpolator::EasedFraction(part, InterpolationMode::EaseInOut);
        scrollView->SetContentPosition(start + (end - start) * done);
        co_await NextFrame{};
    }
}

void ExplorationMapDialog::ShowArrival(LevelUIOnMap& level) {
    level.StartConstruction();
    const Rect place = level.object->WorldRect(), area = content->WorldRect();
    const float half = landNameBanner->Size().x * content->ToWorld().ScaleFactor() / 2;
    landNameBanner->SetWorldPosition(
        {std::clamp(place.Center().x, area.min.x + half, area.max.x - half), place.max.y + place.Size().y});
    landNameText->SetText(globalContext->localisation->GetLandName(level.LandId()));
    landNameAnimator->SetTrigger("Show");
    AudioService::Instance().PlaySoundEffect(arriveAudioClip);
}
