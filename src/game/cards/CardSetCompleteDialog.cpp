#include "game/cards/CardSetCompleteDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/CardSetTemplate.h"
#include "config/GameConfig.h"
#include "engine/template/Fields.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/MetaGameService.h"
#include "schema/events.h"
#include "ui/Assured.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/currency/ParticleCurrencyAnimator.h"

UI_TEMPLATE(CardSetCompleteDialog, animator, cardSetRectTr, particleTargetRectTr, cardSetImage, cardSetName,
            rewardAmount, collectButton, numOfStarParticles)
UI_CALLS(CardSetCompleteDialog, ShowBonusInRewardAmount, AnimateStars)
UI_TRIGGERS(CardSetCompleteDialog, animator, {"Refresh", {"AnimateStars"}}, {"ShowBonus", {"ShowBonusInRewardAmount"}})

void CardSetCompleteDialog::InitDependencies(GlobalContext& context) {
    globalContext = &context;
}

bool CardSetCompleteDialog::IsEnergy(const CurrencyAmount& reward) const {
    const CurrencyTemplate* known = globalContext->Config().GetCurrencyById(reward.currencyTemplateId);
    return known && known->currencyType == CurrencyType::Energy;
}

void CardSetCompleteDialog::Init(const protobuf::MessageList<CompletedCardSetInfo>& completed, Action whenClosed) {
    onCardSetCompleteDialogClosed = Assured(std::move(whenClosed));
    collectButton->SetAction<&CardSetCompleteDialog::OnOKButtonPressed>(this);
    for (const CompletedCardSetInfo& set : completed) {
        const size_t before = pages.size();
        for (const CurrencyAmount& reward : set.rewardCurrenciesForCompleting) {
            if (IsEnergy(reward)) pages.push_back({set.cardSetTemplateId.str(), reward.Clone()});
        }
        if (pages.size() == before) pages.push_back({set.cardSetTemplateId.str(), {}});
        SetBonusRewards(set.bonusRewards);
    }
    RefreshUI();
}

void CardSetCompleteDialog::SetBonusRewards(const protobuf::MessageList<CurrencyAmount>& bonusRewards) {
    for (const CurrencyAmount& bonus : bonusRewards) {
        if (!IsEnergy(bonus)) continue;
        bonuses.Add(bonus.Clone());
        if (MetaGameService::GetFirstInProgressMetaGameOfType<CompleteCardSetMetaGameTemplate>(
                *globalContext->player, globalContext->Config(), globalContext->serverTime->NowMs())) {
            animator->SetTrigger("ShowBonus");
        }
        return;
    }
}

void CardSetCompleteDialog::RefreshUI() {
    const Page& page = pages[rewardIndex];
    const CardSetTemplate* set = globalContext->Config().GetCardSetById(page.cardSetId);
    cardSetImage->object->SetActive(set != nullptr);
    cardSetName->object->SetActive(set != nullptr);
    if (set) {
        globalContext->uiService->SetSpriteImage(set->iconSpritesheetName.str(), set->iconName.str(), *cardSetImage);
        cardSetName->SetText(globalContext->localisation->GetTranslation(page.cardSetId));
    }
    rewardAmount->object->Parent()->SetActive(static_cast<bool>(page.reward));
    if (page.reward) rewardAmount->SetText(CurrencyHelper::FormatCurrencyAmount(page.reward->amount));
    animator->SetTrigger("Refresh");
    collectButton->SetInteractable(true);
}

void CardSetCompleteDialog::ShowBonusInRewardAmount() {
    const Shared<CurrencyAmount>& reward = pages[rewardIndex].reward;
    if (!reward) return;
    int64_t amount = reward->amount;
    for (const CurrencyAmount& bonus : bonuses) {
        if (bonus.currencyTemplateId == reward->currencyTemplateId) amount += bonus.amount;
    }
    rewardAmount->SetText(CurrencyHelper::FormatCurrencyAmount(amount));
}

void CardSetCompleteDialog::AnimateStars() {
    ParticleCurrencyAnimator* particles = globalContext->particleCurrencyAnimator.get();
    if (particles) {
        particles->AddCurrency(cardSetRectTr.get(), *particleTargetRectTr, CurrencyType::Cards, numOfStarParticles, {});
    }
}

void CardSetCompleteDialog::OnOKButtonPressed() {
    collectButton->SetInteractable(false);
    if (rewardIndex + 1 < pages.size()) {
        ++rewardIndex;
        return RefreshUI();
    }
    if (MainDialog* main = globalContext->rootUI->GetMainDialog()) {
        for (const Page& page : pages) {
            if (page.reward) main->AddCurrencyShowParticles(*page.reward, nullptr);
        }
        main->RefreshCurrency(CurrencyType::Stars);
    }
    Close();
}

void CardSetCompleteDialog::OnClosed() {
    std::exchange(onCardSetCompleteDialogClosed, {})();
}
