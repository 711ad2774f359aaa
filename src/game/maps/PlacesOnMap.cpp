#include "game/maps/PlacesOnMap.h"

#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/ui/Button.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameUI.h"
#include "model/MetaGameService.h"
#include "schema/lands.h"
#include "schema/player.h"

UI_TEMPLATE(MetaGameUIOnMap, metaGameId, interactButton)
UI_TEMPLATE(SpecialLevelUIOnMap, levelId, levelButton, decorationsForSpecialLevel)
UI_TEMPLATE(WorldMapAnimationManager, parentObject, lastRequiredLand)
UI_TEMPLATE(MapPosLimiter, lockedHeight, openHeight)

namespace {
bool IsRunning(const GlobalContext& context, const MetaGameTemplate& event, bool withTimeAfterEnd) {
    return MetaGameService::IsInProgress(*context.player, context.Config(), event, context.serverTime->NowMs(),
                                         {.timeAfterEnd = withTimeAfterEnd});
}
}  // namespace

// ---- Events

void MetaGameUIOnMap::Init(GlobalContext& context, int32_t currentLandNumber) {
    globalContext = &context;
    const MetaGameTemplate* event = context.Config().GetMetaGameById(metaGameId);
    isUnlocked = event && currentLandNumber >= event->requiredLand;
    object->SetActive(isUnlocked && IsRunning(context, *event, false));
    interactButton->SetAction<&MetaGameUIOnMap::ShowEvent>(this);
}
void MetaGameUIOnMap::SetInteractable(bool on) {
    interactButton->object->SetActive(on && isUnlocked);
}
void MetaGameUIOnMap::ShowEvent() {
    const MetaGameTemplate* event = globalContext->Config().GetMetaGameById(metaGameId);
    if (event && IsRunning(*globalContext, *event, false)) {
        OpenEvent(*globalContext, *event, {});
    } else {
        Hide();  // it has ended before the player's eyes
    }
}

// ---- Lands of events

void SpecialLevelUIOnMap::Init(const GlobalContext& context, int32_t currentLandNumber,
                               Callback<SpecialLevelUIOnMap&> onPressed) {
    const LandTemplate* land = context.Config().GetSpecialLandById(levelId);
    const auto* running =
        land ? MetaGameService::GetSpecialLandMetaGameTemplateWithId(context.Config(), land->specialLandMetaGameId)
             : nullptr;
    if (!running || !IsRunning(context, *running, true)) return Hide();
    event = running->Clone();
    isUnlocked = currentLandNumber >= event->requiredLand;
    object->SetActive(true);
    for (const auto& decoration : decorationsForSpecialLevel) {
        if (decoration) decoration.get()->SetActive(true);
    }
    levelButton->SetAction({this, [this, &context, onPressed] {
                                if (IsRunning(context, *event, true)) {
                                    onPressed(*this);
                                } else {
                                    Hide();
                                }
                            }});
    SetInteractable(true);
}
void SpecialLevelUIOnMap::SetInteractable(bool on) {
    levelButton->object->SetActive(on && isUnlocked);
}
void SpecialLevelUIOnMap::Hide() {
    event = {};
    object->SetActive(false);
    for (const auto& decoration : decorationsForSpecialLevel) {
        if (decoration) decoration.get()->SetActive(false);
    }
}

// ---- Complete islands

bool WorldMapAnimationManager::Refresh(int32_t currentLandNumber) {
    const bool wasComplete = parentObject->IsActive(), isComplete = currentLandNumber > lastRequiredLand;
    parentObject->SetActive(isComplete);
    return isComplete && !wasComplete;
}
