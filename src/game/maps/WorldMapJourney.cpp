// The world map after a land is complete: it is finished before the player's eyes, and building begins on the next one.
#include "app/AudioService.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfigConstants.h"
#include "engine/core/Assured.h"
#include "engine/device/Time.h"
#include "engine/motion/Interpolator.h"
#include "engine/motion/Particles.h"
#include "engine/ui/Animator.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Widgets.h"
#include "game/lands/BuildingSmoke.h"
#include "game/maps/PlacesOnMap.h"
#include "game/maps/WorldMapDialog.h"
#include "schema/lands.h"
#include "ui/widgets/guides/CharacterMessageBubble.h"

void WorldMapDialog::CloseAfterAnimation(Action onFinished, Action uncovered) {
    shouldCloseAfterShowingNewLand = true;
    onFinishedMovingToNewLand = std::move(onFinished);
    whenUncovered = std::move(uncovered);
}

void WorldMapDialog::TurnBack(Action uncovered) {
    whenUncovered = std::move(uncovered);
    Close();
}

Routine WorldMapDialog::GoToNextLand(Ref<LevelUIOnMap> from, Ref<LevelUIOnMap> to) {
    const float half = ShowSmokeOn(*from) / 2;
    co_await Wait{half};
    from->CompleteConstruction({this, [this, from] {
                                    landNameAnimator->SetTrigger("Show");
                                    ShowStarTrail(*from);
                                }});
    co_await Wait{half};
    co_await ShowCompleteIslands();
    if (currentLandNumber == landNumForSecondIsland) co_await ShowThatTheBayIsComplete();
    if (!to) {
        OpenExplorationMap();
        co_return;
    }
    co_await Travel(from, to);
    ShowSmokeOn(*to);
    co_await Wait{half};
    to->StartConstruction();
    ShowNameOf(*to);
    co_await Wait{half};
    animator->SetTrigger("ZoomOut");
    MoveFocusOn(*to->object, 1);  // what the zoom has hidden may lie beyond the map's edge
    co_await Wait{half};
    landNameAnimator->SetTrigger("Hide");
    co_await LeaveForNewLand();
}

// An island wakes up with the last of its lands.
Routine WorldMapDialog::ShowCompleteIslands() {
    bool isNew = false;
    for (const auto& island : animationManagers) isNew |= island.get()->Refresh(currentLandNumber + 1);
    if (!isNew) co_return;
    confetti->Play();
    AudioService::Instance().PlaySoundEffect(islandAudioClip);
    landNameText->SetText(Translate("WorldMap_IslandComplete"));
    landNameAnimator->SetTrigger("Show");
    co_await Wait{islandTime};
}

// ---- On the road

// As it is painted: it passes each land in the direction from the one before it to the one after it.
Vec2 WorldMapDialog::PointOnRoad(const LevelUIOnMap& from, const LevelUIOnMap& to, float part) const {
    constexpr float kBend = 0.2f;
    const auto place = [](const LevelUIOnMap& level) { return level.object->GetPlacement().position; };
    const LevelUIOnMap* before = LevelOf(from.LandNumber() - 1);
    const LevelUIOnMap* after = LevelOf(to.LandNumber() + 1);
    const Vec2 start = place(from), end = place(to);
    const Vec2 leaving = start + (end - place(before ? *before : from)) * kBend;
    const Vec2 arriving = end - (place(after ? *after : to) - start) * kBend;
    const float rest = 1 - part;
    return start * (rest * rest * rest) + leaving * (3 * rest * rest * part) + arriving * (3 * rest * part * part) +
           end * (part * part * part);
}

Routine WorldMapDialog::Travel(Ref<LevelUIOnMap> from, Ref<LevelUIOnMap> to) {
    constexpr int kSteps = 9;
    constexpr float kNamedPart = .3f;  // then the last land's name goes: the way may lead over it
    const Vec2 way = to->object->GetPlacement().position - from->object->GetPlacement().position;
    traveller->MoveToFront();
    traveller->SetActive(true);
    traveller->SetScale(Vec2{way.x < 0 ? -1.f : 1.f, 1});
    int steps = 0;
    for (float part = 0; part < 1;) {
        const bool wasNamed = part < kNamedPart;
        part = std::min(1.f, part + Time::FramePart(travelTime));
        if (wasNamed && part >= kNamedPart) landNameAnimator->SetTrigger("Hide");
        const float done = Interpolator::EasedFraction(part, InterpolationMode::EaseInOut);
        traveller->SetPosition(PointOnRoad(*from, *to, done));
        scrollView->SetContentPosition(GetPositionToCenterOn(*traveller, zoomedInScale));
        if (done * kSteps > steps + 1) {
            Object* step = footstep.Instantiate(traveller->Parent());
            step->SetWorldPosition(traveller->WorldPosition());
            AudioService::Instance().PlaySoundEffectWithPitch(stepAudioClip, ++steps);
        }
        co_await NextFrame{};
    }
    traveller->SetActive(false);
}

void WorldMapDialog::ShowNameOf(const LevelUIOnMap& level) {
    const Rect place = level.object->WorldRect();
    PlaceOnMap(*landNameBanner, {place.Center().x, place.max.y + (place.max.y - place.min.y) / 4});
    landNameText->SetText(globalContext->localisation->GetLandName(level.LandId()));
    landNameAnimator->SetTrigger("Show");
}

// ---- After the last land of the bay

Routine WorldMapDialog::ShowThatTheBayIsComplete() {
    animator->SetTrigger("ZoomOut");
    mapPosLimiter->SetLocked(false);
    MoveFocusOn(*cloudsOverIsland, 1);
    co_await focusing;
    secondIsland->SetActive(true);
    secondIslandAnimator->SetTrigger("Appear");
    co_await Wait{secondIslandAnimator->LengthOf("Appear")};
    co_await LetTheMayorSpeak();
    MoveFocusOn(*secondIsland, 1);
    co_await focusing;
    co_await Wait{2};
}

Routine WorldMapDialog::LetTheMayorSpeak() {
    const Ref mayor = CharacterMessageBubble::Create(*globalContext, *object);
    Answer<bool> isRead;
    mayor->ShowMessage(Translate("WorldMap_NextMap_Message"), GameConfigConstants::MayorCharacterName,
                       {.showBackground = true}, AssuredAnswer(isRead));
    co_await isRead;
}

Routine WorldMapDialog::LeaveForNewLand() {
    const auto isGranted = [this] { return shouldCloseAfterShowingNewLand; };
    co_await Until(isGranted);
    std::exchange(onFinishedMovingToNewLand, {})();
    Close();
}

float WorldMapDialog::ShowSmokeOn(const LevelUIOnMap& level) {
    BuildingSmoke* smoke = buildingSmoke.Instantiate(level.object->Parent());
    smoke->AnimateBuildingSmoke(level.object->WorldRect());
    landNameBanner->MoveToFront();  // the name is read while the smoke still clears
    AudioService::Instance().PlaySoundEffect(buildAudioClip);
    return smoke->animationLength;
}

void WorldMapDialog::ShowStarTrail(const LevelUIOnMap& level) {
    const Rect place = level.object->WorldRect();
    starTrail.Instantiate(level.object->Parent())->SetWorldPosition({place.Center().x, place.max.y});
    AudioService::Instance().PlaySoundEffect(buildPointAudioClip);
}
