#include "game/combat/ActionResultUI.h"

#include "app/AudioService.h"
#include "app/LocalisationRepository.h"
#include "app/TextFormatSettings.h"
#include "engine/motion/Particles.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerService.h"
#include "schema/currency_types.h"
#include "ui/UIService.h"
#include "ui/widgets/displays/FacebookPlayerDisplay.h"

UI_TEMPLATE(EmojiController, face, reactions)
UI_TEMPLATE(ActionResultUI, animator, resultText, playerNameText, betMultiplierText, perfectText, bonusText,
            betMultiplierObject, bonusObject, resultMoves, betMoves, bonusMoves, bonusFX, bonusAudioClip,
            emojiController, targetPlayerDisplay)
UI_TRIGGERS(ActionResultUI, animator, {"ShowResult", {}}, {"Close", {}}, {"ShowReaction", {}})

void EmojiController::SetState(GlobalContext& context, EmojiReaction state) {
    constexpr const char* kNames[] = {"angry", "happy", "cry", "sad"};
    const std::string name = kNames[static_cast<size_t>(state)];
    context.uiService->SetSpriteImage("Attack", "emote_" + name, *face);
    reactions->Play(name);
}

std::string ActionResultUI::GetPlayerNameText() const {
    return PlayerService::GetPlayerName(*globalContext->localisation, *targetPlayerInfo);
}

void ActionResultUI::Init(const PlayerLandInfoTO& targettedPlayer, EmojiReaction reaction, ActionResult shown) {
    const LocalisationRepository& texts = *globalContext->localisation;
    result = shown;
    targetPlayerInfo = targettedPlayer.playerInfo->Clone();
    playerNameText->SetText(GetPlayerNameText());
    ShowAmount(result.totalAmountWon / std::max(result.betMultiplier, 1));
    betMultiplierText->SetText(texts.GetFormattedTranslation("Attack_WinMultiplier", result.betMultiplier));
    perfectText->SetText(texts.GetTranslation("Standard_Perfect"));
    bonusText->SetText("+" + CurrencyHelper::FormatCurrencyAmount(result.bonusAmountWon));
    betMultiplierObject->SetActive(result.betMultiplier > 1);
    bonusObject->SetActive(result.bonusAmountWon > 0);
    targetPlayerDisplay->InitDependencies(*globalContext);
    targetPlayerDisplay->Init(targettedPlayer);
    object->SetActive(true);
    animator->SetTrigger("ShowResult");
    StartRoutine(CountUp(reaction));
}

Routine ActionResultUI::CountUp(EmojiReaction reaction) {
    constexpr float kUntilShown = 0.7f, kBetweenSteps = 0.6f;
    co_await Wait{kUntilShown};
    emojiController->SetState(*globalContext, reaction);
    animator->SetTrigger("ShowReaction");
    if (result.betMultiplier > 1) {
        betMoves->Play("Pulse");
        co_await Wait{kBetweenSteps / 2};
        ShowAmount(result.totalAmountWon);
        resultMoves->Play("Pulse");
        co_await Wait{kBetweenSteps};
    }
    if (result.bonusAmountWon > 0) {
        bonusMoves->Play("Pulse");
        AudioService::Instance().PlaySoundEffect(bonusAudioClip);
        bonusFX->Play();
        co_await Wait{kBetweenSteps / 2};
        ShowAmount(result.totalAmountWon + result.bonusAmountWon);
        resultMoves->Play("Pulse");
    }
}

void ActionResultUI::ShowAmount(int64_t amount) {
    const std::string styled = TextFormatSettings::ApplyMaterialToTextForCurrency(
        CurrencyHelper::FormatCurrencyAmount(amount), CurrencyType::Standard);
    resultText->SetText(FormatText(GetResultFormatText(), {Markup{styled}}));
}

void ActionResultUI::AnimateClosing() {
    animator->SetTrigger("Close");
}
