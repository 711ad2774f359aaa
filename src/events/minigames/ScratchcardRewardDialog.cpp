#include "events/minigames/ScratchcardRewardDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "engine/core/Assured.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/MetaGameButtonUpdater.h"
#include "events/base/MetaGameProgressDisplayManager.h"
#include "game/board/MetaGameManager.h"
#include "model/CurrencyHelper.h"
#include "model/MetaGameService.h"
#include "schema/currency_types.h"
#include "schema/event_games.h"
#include "ui/effects/UIPositionAnimator.h"

UI_TEMPLATE(ScratchcardRewardDialog, animator, rewardAmountText, bonusAmountText, collectBonusButton,
            scratchCardIconAnimator)
UI_CALLS(ScratchcardRewardDialog, AddBonusToAmountText, TryAnimateToScratchCardMetaButton, OnCollectBonusClicked)
UI_TRIGGERS(ScratchcardRewardDialog, animator, {"ShowReward", {"TryAnimateToScratchCardMetaButton"}},
            {"BonusReward", {"AddBonusToAmountText"}}, {"Disappear", {"TryAnimateToScratchCardMetaButton"}},
            {"FallbackClose", {"CloseImmediate"}})

std::string ScratchcardRewardDialog::CardsText(int64_t amount) const {
    const LocalisationRepository& texts = *globalContext->localisation;
    return texts.GetFormattedTranslation("CurrencyRewardAmount", CurrencyHelper::FormatCurrencyAmount(amount),
                                         texts.GetCurrencyName(CurrencyType::ScratchCard, amount));
}

void ScratchcardRewardDialog::Init(int64_t rewardAmountBeforeBonus, int64_t rewardAmountWithBonus,
                                   Action onAnimationCompleted) {
    const int64_t bonus = rewardAmountWithBonus - rewardAmountBeforeBonus;
    onCompleted = Assured(std::move(onAnimationCompleted));
    amountWithBonus = rewardAmountWithBonus;
    rewardAmountText->SetText(CardsText(rewardAmountBeforeBonus));
    bonusAmountText->SetText("+" + CardsText(bonus));
    collectBonusButton->object->SetActive(bonus > 0);
    animator->SetTrigger(bonus > 0 ? "BonusReward" : "ShowReward");
}
void ScratchcardRewardDialog::OnClosed() {
    std::exchange(onCompleted, {})();
}

void ScratchcardRewardDialog::OnCollectBonusClicked() {
    collectBonusButton->SetInteractable(false);
    animator->SetTrigger("Disappear");
}
void ScratchcardRewardDialog::AddBonusToAmountText() {
    rewardAmountText->SetText(CardsText(amountWithBonus));
}

void ScratchcardRewardDialog::TryAnimateToScratchCardMetaButton() {
    const MetaGameManager* events = MetaGameManager::Of(*globalContext);
    for (const auto* event : MetaGameService::GetInProgressMetaGamesOfType<ScratchCardMetaGameTemplate>(
             *globalContext->player, globalContext->Config(), globalContext->serverTime->NowMs())) {
        const auto* button = events ? events->displayManager().GetMetaGameButton(event->id) : nullptr;
        if (!button) continue;
        return scratchCardIconAnimator->AnimatePosition(button->GetButtonPosition(),
                                                        Action::To<&ScratchcardRewardDialog::CloseImmediate>(this));
    }
    animator->SetTrigger("FallbackClose");
}
