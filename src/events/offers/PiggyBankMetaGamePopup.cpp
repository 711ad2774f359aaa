#include "events/offers/PiggyBankMetaGamePopup.h"

#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "config/Products.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventRun.h"
#include "model/CurrencyHelper.h"
#include "model/MetaGameService.h"
#include "model/events/PiggyBankRules.h"
#include "schema/shop.h"
#include "shop/Purchaser.h"
#include "shop/ShopHelper.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/displays/SliderController.h"
#include "ui/widgets/displays/TimeDisplays.h"
#include "ui/widgets/lists/ScrollItemManager.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(PiggyBankGoalUI, rewardDisplay)
UI_TEMPLATE(PiggyBankMetaGamePopup, animator, endTimeDisplay, collectionText, maxGoalText, currentPointsText,
            progressBar, valueIndicator, contentsObject, contentsDisplay, fullGraphicChanger, goalMarkers,
            confirmButton)
UI_CALLS(PiggyBankMetaGamePopup, OnBroken)
UI_TRIGGERS(PiggyBankMetaGamePopup, animator, {"Break", {"OnBroken"}})

void PiggyBankGoalUI::Init(GlobalContext& context, const PiggyBankGoal& goal, int32_t finalGoalValue) {
    rewardDisplay->InitDependencies(context);
    rewardDisplay->ShowCurrency(*PiggyBankRules::ContentOf(goal, *context.player, context.Config()),
                                {.showSingleAmount = true});
    const float part =
        finalGoalValue > 0 ? static_cast<float>(goal.pointsRequired) / static_cast<float>(finalGoalValue) : 0;
    object->SetAnchors({part, .5f}, {part, .5f});
}

MetaGameProgress& PiggyBankMetaGamePopup::Progress() const {
    return ProgressOf(*globalContext, *piggyBank);
}

void PiggyBankMetaGamePopup::Init(const PiggyBankMetaGameTemplate& event) {
    piggyBank = event.Clone();
    title = globalContext->localisation->GetMetaGameName(event.nameTextId);
    endTimeDisplay->Init(EndOfRun(*globalContext, event), *globalContext);
    endTimeDisplay->onTimeEnded.Set(Action::To<&PiggyBankMetaGamePopup::OnEventOver>(this));
    const int64_t saved = MetaGameService::GetProgressiveAmount(*globalContext->player, event, globalContext->Config(),
                                                                globalContext->serverTime->NowMs());
    piggyBankPoints = static_cast<int32_t>(std::min(saved, int64_t{PiggyBankRules(event).Capacity()}));
    ShowContents();
    ShowBar();
    confirmButton->SetAction<&PiggyBankMetaGamePopup::OnConfirmClicked>(this);
    StartLastingRoutine(ShowPrice());
}

void PiggyBankMetaGamePopup::ShowContents() {
    const PiggyBankRules bank(*piggyBank);
    const PiggyBankGoal* reached = bank.GetHighestAchievedGoal(piggyBankPoints);
    const bool isFull = reached && !bank.GetNextGoal(piggyBankPoints);
    const LocalisationRepository& texts = *globalContext->localisation;
    if (reached) {
        collectionText->SetText(texts.GetTranslation(isFull ? "PiggyBank_Full" : "PiggyBank_Purchasable"));
        contentsDisplay->InitDependencies(*globalContext);
        contentsDisplay->ShowCurrency(
            *PiggyBankRules::ContentOf(*reached, *globalContext->player, globalContext->Config()),
            {.showSingleAmount = true});
    } else if (const PiggyBankGoal* first = bank.GetNextGoal(0)) {
        collectionText->SetText(texts.GetFormattedTranslation("PiggyBank_Empty", first->pointsRequired));
    }
    contentsObject->SetActive(reached != nullptr);
    fullGraphicChanger->SetActive(isFull);
    confirmButton->SetInteractable(reached && PiggyBankRules::CanBePurchased(Progress()));
}

// The goals from the highest that is reached; the last one is the bar's end.
void PiggyBankMetaGamePopup::ShowBar() {
    const auto& goals = std::as_const(*piggyBank).goals;
    const int32_t capacity = PiggyBankRules(*piggyBank).Capacity();
    progressBar->Init(piggyBankPoints, capacity);
    if (!goals.empty()) {  // what a full bank holds, as at the other goals
        const auto full =
            PiggyBankRules::ContentOf(goals[goals.size() - 1], *globalContext->player, globalContext->Config());
        maxGoalText->SetText(CurrencyHelper::FormatCurrencyAmount(full->amount));
    }
    currentPointsText->SetText(CurrencyHelper::FormatCurrencyAmount(piggyBankPoints) + "/" +
                               CurrencyHelper::FormatCurrencyAmount(capacity));  // points, not what it holds
    valueIndicator->SetActive(piggyBankPoints < capacity);
    size_t first = 0;
    while (first + 1 < goals.size() && goals[first + 1].pointsRequired <= piggyBankPoints) ++first;
    const size_t count = goals.empty() ? 0 : goals.size() - 1 - first;
    ScrollItemManager<PiggyBankGoalUI> markers(goalMarkers);
    markers.GetScrollItems(static_cast<int>(count));
    for (size_t i = 0; i < count; ++i) goalMarkers[i]->Init(*globalContext, goals[first + i], capacity);
}

Routine PiggyBankMetaGamePopup::ShowPrice() {
    const std::string product = piggyBank->productId.str();
    confirmButton->SetLabelText(ShopHelper::PriceOf(*globalContext, product));
    co_await Purchaser::WaitForPurchasingInit(globalContext);
    confirmButton->SetLabelText(ShopHelper::PriceOf(*globalContext, product));
}

// ---- Breaking it

void PiggyBankMetaGamePopup::OnEventOver() {
    if (isBreaking || ShopHelper::IsPaying(*globalContext)) return;
    const Ref<GlobalContext> context = globalContext;  // closing may destroy this popup
    Close();
    context->rootUI->Say(context->localisation->GetTranslation("MetaGame_Invalid"));
}
void PiggyBankMetaGamePopup::OnConfirmClicked() {
    if (IsOver(*globalContext, *piggyBank)) return OnEventOver();
    const PiggyBankGoal* reached = PiggyBankRules(*piggyBank).GetHighestAchievedGoal(piggyBankPoints);
    if (!reached || !PiggyBankRules::CanBePurchased(Progress())) return Close();
    bought = PiggyBankRules::ContentOf(*reached, *globalContext->player, globalContext->Config());
    ShopHelper::BuyForMoney(*globalContext, piggyBank->productId.str(), piggyBank->id.str(),
                            Action::To<&PiggyBankMetaGamePopup::OnPurchased>(this));
}

// The balance has it already.
void PiggyBankMetaGamePopup::OnPurchased() {
    isBreaking = true;
    waiting = HeldBack(*globalContext->playerCurrencyService, *bought);
    confirmButton->SetInteractable(false);
    animator->SetTrigger("Break");
}
void PiggyBankMetaGamePopup::OnBroken() {
    isBreaking = false;
    const Ref<GlobalContext> context = globalContext;  // closing may destroy this popup
    Rewards rewards{.heldBack = waiting};
    rewards.currencies.Add(bought);
    Close();
    ShowRewards(*context, std::move(rewards));
}
