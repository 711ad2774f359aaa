// The first time that the player sees the own map, the builder tells what it is for, and a hand shows the numbers.
#include "app/LocalisationRepository.h"
#include "app/Pools.h"
#include "config/GameConfigConstants.h"
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "game/maps/WorldMapDialog.h"
#include "model/PlayerService.h"
#include "tutorial/CharacterConversationDialog.h"
#include "tutorial/CharacterMessageBubble.h"
#include "ui/DialogQueue.h"
#include "ui/RootUI.h"
#include "ui/widgets/guides/TutorialPointer.h"

void WorldMapDialog::MayExplain() {
    const PlayerGameDataTO& player = *globalContext->player->gameData;
    const bool isKnown =
        PlayerService::HasCompletedTutorialFlag(player, GameConfigConstants::UseWorldMapTutorialFlag) ||
        PlayerService::DidPlayerSkipTutorial(player);
    if (isKnown || isLevelUpScene || otherPlayerData || globalContext->dialogQueue->hasQueuedPopups()) return;
    StartRoutine(Explain());
}

Routine WorldMapDialog::Explain() {
    const LocalisationRepository& texts = *globalContext->localisation;
    const std::string builder = GameConfigConstants::DefaultCharacterSpriteName;
    // Who leaves in the middle of it has had it.
    PlayerService::CompleteTutorialFlag(*globalContext->player->gameData, GameConfigConstants::UseWorldMapTutorialFlag,
                                        *globalContext->gameRpcService);
    Answer<bool> isHeard;
    std::vector<CharacterMessage> said{{builder, texts.GetTranslation("Tutorial_WorldMap_Intro")},
                                       {builder, texts.GetTranslation("Tutorial_WorldMap_Explanation")}};
    globalContext->rootUI->Open<CharacterConversationDialog>(std::move(said), AssuredAnswer(isHeard));
    co_await isHeard;

    const Object* prefab = globalContext->prefabPool->LoadPrefab("CharacterMessageBubble");
    const Ref bubbleOfBuilder = Instantiate<CharacterMessageBubble>(*prefab, object);
    bubbleOfBuilder->InitDependencies(*globalContext);
    bubbleOfBuilder->SetManualCloseEnabled(false);
    bubbleOfBuilder->ShowMessage(texts.GetTranslation("Tutorial_WorldMap_ViewProgress"), builder);
    numbersPointer->ShowPointer(*viewNumbersButton->object);
    for (int tap = 0; tap < 2; ++tap) {
        const auto isSwitched = [this, before = viewNumbersButton->IsOn()] {
            return viewNumbersButton->IsOn() != before;
        };
        co_await Until(isSwitched);
    }
    numbersPointer->HidePointer();
    bubbleOfBuilder->HideMessage();
}
