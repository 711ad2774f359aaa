#include "game/combat/ActionResultUI.h"

#include "app/LocalisationRepository.h"
#include "app/TextFormatSettings.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "schema/currency_types.h"
#include "ui/widgets/displays/FacebookPlayerDisplay.h"

UI_TEMPLATE(EmojiController, animator)
UI_TRIGGERS(EmojiController, animator, {"angry", {}}, {"happy", {}}, {"cry", {}}, {"sad", {}})
UI_TEMPLATE(ActionResultUI, animator, resultText, betMultiplierText, bonusText, betMultiplierObject, bonusObject,
            resultMoves, emojiController, targetPlayerDisplay)
UI_TRIGGERS(ActionResultUI, animator, {"ShowResult", {}}, {"ShowReaction", {}}, {"Multiply", {}}, {"ShowBonus", {}})
UI_TEMPLATE(AttackDialogResultUI)
UI_TEMPLATE(RaidDialogResultUI)

void EmojiController::SetState(EmojiReaction state) {
    constexpr const char* kNames[] = {"angry", "happy", "cry", "sad"};
    animator->SetTrigger(kNames[static_cast<size_t>(state)]);
}

void ActionResultUI::Init(const PlayerLandInfoTO& targettedPlayer, EmojiReaction reaction, ActionResult shown) {
    result = shown;
    ShowAmount(result.totalAmountWon / std::max(result.betMultiplier, 1));
    betMultiplierText->SetText(Translate("Attack_WinMultiplier", result.betMultiplier));
    bonusText->SetText("+" + CurrencyHelper::FormatCurrencyAmount(result.bonusAmountWon));
    betMultiplierObject->SetActive(result.betMultiplier > 1);
    bonusObject->SetActive(result.bonusAmountWon > 0);
    bonusText->object->SetActive(true);
    targetPlayerDisplay->InitDependencies(*globalContext);
    targetPlayerDisplay->Init(targettedPlayer);
    object->SetActive(true);
    animator->SetTrigger("ShowResult");
    StartRoutine(CountUp(reaction));
}

// The factor and the bonus disappear once they are counted into the amount.
Routine ActionResultUI::CountUp(EmojiReaction reaction) {
    constexpr float kUntilShown = 0.9f, kReactionPops = 0.3f, kBetweenSteps = 0.6f;
    co_await Wait{kUntilShown};
    emojiController->SetState(reaction);
    animator->SetTrigger("ShowReaction");
    co_await Wait{kReactionPops};
    if (result.betMultiplier > 1) {
        animator->SetTrigger("Multiply");
        co_await Wait{kBetweenSteps / 2};
        ShowAmount(result.totalAmountWon);
        resultMoves->Play("Pulse");
        co_await Wait{kBetweenSteps};
        if (result.bonusAmountWon > 0) betMultiplierObject->SetActive(false);  // the bonus takes its place
    }
    if (result.bonusAmountWon > 0) {
        animator->SetTrigger("ShowBonus");
        co_await Wait{kBetweenSteps / 2};
        ShowAmount(result.totalAmountWon + result.bonusAmountWon);
        bonusText->object->SetActive(false);
        resultMoves->Play("Pulse");
    }
}

void ActionResultUI::ShowAmount(int64_t amount) {
    const std::string styled = TextFormatSettings::ApplyMaterialToTextForCurrency(
        CurrencyHelper::FormatCurrencyAmount(amount), CurrencyType::Standard);
    resultText->SetText(Translate(GetResultFormatText(), Markup{styled}));
}
