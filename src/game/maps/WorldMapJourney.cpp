// The world map after a land is complete: it is finished before the player's eyes, and building begins on the next one.
#include "app/AudioService.h"
#include "app/LocalisationRepository.h"
#include "app/Pools.h"
#include "config/GameConfigConstants.h"
#include "engine/ui/Animator.h"
#include "game/lands/BuildingSmoke.h"
#include "game/maps/WorldMapDialog.h"
#include "tutorial/CharacterMessageBubble.h"

void WorldMapDialog::CloseAfterAnimation(Action onFinished, Action uncovered) {
    shouldCloseAfterShowingNewLand = true;
    onFinishedMovingToNewLand = std::move(onFinished);
    whenUncovered = std::move(uncovered);
}

Routine WorldMapDialog::GoToNextLand(Ref<LevelUIOnMap> from, Ref<LevelUIOnMap> to) {
    const float half = ShowSmokeOn(*from) / 2;
    co_await Wait{half};
    from->CompleteConstruction({this, [this, from] {
                                    landNameAnimator->SetTrigger("Show");
                                    ShowStarTrail(*from);
                                }});
    co_await Wait{half * 2};
    landNameAnimator->SetTrigger("Hide");
    if (!to) {
        co_await ShowThatTheBayIsComplete();
        OpenExplorationMap();
        co_return;
    }
    MoveFocusOn(*to->object, zoomedInScale);
    co_await focusing;
    ShowSmokeOn(*to);
    co_await Wait{half};
    to->StartConstruction();
    co_await Wait{half};
    animator->SetTrigger("ZoomOut");
    co_await Wait{half};
    co_await LeaveForNewLand();
}

Routine WorldMapDialog::ShowThatTheBayIsComplete() {
    animator->SetTrigger("ZoomOut");
    const Object* prefab = globalContext->prefabPool->LoadPrefab("CharacterMessageBubble");
    const Ref mayor = Instantiate<CharacterMessageBubble>(*prefab, object);
    mayor->InitDependencies(*globalContext);
    Answer<bool> isRead;
    const Action whenHidden = Unowned([isRead] { isRead(true); });
    mayor->ShowMessage(globalContext->localisation->GetTranslation("WorldMap_NextMap_Message"),
                       GameConfigConstants::MayorCharacterName, {.showBackground = true}, whenHidden);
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
    AudioService::Instance().PlaySoundEffect(buildAudioClip);
    return smoke->animationLength;
}

void WorldMapDialog::ShowStarTrail(const LevelUIOnMap& level) {
    const Rect place = level.object->WorldRect();
    starTrail.Instantiate(level.object->Parent())->SetWorldPosition({place.Center().x, place.max.y});
    AudioService::Instance().PlaySoundEffect(buildPointAudioClip);
}
