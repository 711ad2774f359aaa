#include "events/offers/LadderMetaGameDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/core/After.h"
#include "engine/core/Assured.h"
#include "engine/ui/Button.h"
#include "events/offers/LadderInfoPopup.h"
#include "model/events/LadderRules.h"
#include "shop/Purchaser.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/GameLogicHandler.h"
#include "ui/rewards/ShowRewards.h"

UI_TEMPLATE(LadderMetaGameDialog, stageElementTemplate, stageParents, completedObject)

void LadderMetaGameDialog::Init(const LadderMetaGameTemplate& event, Action whenClosed) {
    ladder = event.Clone();
    ShowEvent(ladder, std::move(whenClosed));
    completedObject->SetActive(false);
    StartLastingRoutine(
        After(Purchaser::WaitForPurchasingInit(globalContext), Action::To<&LadderMetaGameDialog::InitStages>(this)));
}

void LadderMetaGameDialog::InitStages() {
    const size_t count = ladder->stages.size();
    size_t first = LadderRules(*ladder).CurrentStage(*globalContext->player) / NumStagesToShow * NumStagesToShow;
    if (first >= count) {  // all are bought
        completedObject->SetActive(true);
        first = count > NumStagesToShow ? count - NumStagesToShow : 0;
    }
    for (size_t i = 0; i < stageParents.size() && first + i < count; ++i) {
        LadderMetaGameStageElement* element = stageElementTemplate.Instantiate(stageParents[i].get());
        ladderStageElements[first + i] = element;
        element->Init(*globalContext, ladder, first + i,
                      Callback<size_t>::To<&LadderMetaGameDialog::PurchaseStage>(this));
        if (HasEnded()) element->EndSale();
    }
    LadderMetaGameStageElement* current = ElementOf(LadderRules(*ladder).CurrentStage(*globalContext->player));
    const bool isBuying = globalContext->gameLogicHandler->IsBuyingBundle();  // since before this was opened
    if (current && isBuying) current->ShowBusy();
}
void LadderMetaGameDialog::OnEventOver() {
    for (const auto& [number, element] : ladderStageElements) {
        if (element) element->EndSale();
    }
}
LadderMetaGameStageElement* LadderMetaGameDialog::ElementOf(size_t stage) const {
    const auto found = ladderStageElements.find(stage);
    return found == ladderStageElements.end() ? nullptr : found->second.get();
}

void LadderMetaGameDialog::PlayerCurrencyChanged(CurrencyType) {
    for (const auto& [number, element] : ladderStageElements) {
        if (element) element->FollowBalance();
    }
}

void LadderMetaGameDialog::ShowInfo() {
    globalContext->rootUI->Open<LadderInfoPopup>(*ladder);
}

// ---- Up the ladder

static Rewards RewardsOf(const BundleProductMatrix& content) {
    return {.currencies = content.currencies, .gachaIds = {content.gachaIds.begin(), content.gachaIds.end()}};
}

void LadderMetaGameDialog::PurchaseStage(size_t stage) {
    if (stage >= ladder->stages.size()) return;
    const LadderStage& sold = ladder->stages[stage];
    const GameConfig& config = globalContext->Config();
    const BundleProductMatrix* matrix = LadderRules(*ladder).ContentOf(stage, *globalContext->player, config);
    const auto content = matrix ? matrix->Clone() : protobuf::Make<BundleProductMatrix>();
    // A player who has left the ladder before the answer sees the step's content on the main screen; one who is back
    // sees it here.
    const Action bought(globalContext.get(), [context = globalContext, stage, content] {
        auto* shown = context->rootUI->GetDialog<LadderMetaGameDialog>();
        if (shown) {
            shown->GoOn(stage, content);
        } else {
            ShowRewards(*context, RewardsOf(*content));
        }
    });
    const Action notBought(globalContext.get(), [context = globalContext, stage] {
        auto* shown = context->rootUI->GetDialog<LadderMetaGameDialog>();
        if (LadderMetaGameStageElement* element = shown ? shown->ElementOf(stage) : nullptr) element->Refresh();
    });
    if (HasEnded()) {
        ShowMessage(kIsOver);
        return notBought();
    }
    if (sold.inAppPurchase) {
        return globalContext->purchaser().BuyProductID(sold.bundleId.str(),
                                                       {.onSuccessfulPurchase = bought, .whenOver = notBought},
                                                       ladder->id.str(), ladder->id.str());
    }
    const auto tell = [context = globalContext, notBought,
                       asked = Ref(globalContext->rootUI->GetMainDialog())](const char* why) {
        if (asked) context->rootUI->Say(context->localisation->GetTranslation(why));  // not after a new login
        notBought();
    };
    const Callback<const char*> refused(globalContext.get(), tell);
    const InGameCurrencyBundleProduct* bundle = config.GetInGameCurrencyBundleById(sold.bundleId);
    if (!bundle ||
        !globalContext->gameLogicHandler->PurchaseInGameCurrencyBundle(*bundle, ladder->id.str(), bought, refused)) {
        notBought();
    }
}

// The record is one step further already.
void LadderMetaGameDialog::GoOn(size_t stage, Shared<BundleProductMatrix> content) {
    StartLastingRoutine(SuccessfulPurchase_Routine(stage, std::move(content)));
}
Routine LadderMetaGameDialog::SuccessfulPurchase_Routine(size_t stage, Shared<BundleProductMatrix> content) {
    co_await UntilRewardsSeen(globalContext, RewardsOf(*content));

    constexpr double kPauseSeconds = 0.1;
    const size_t current = LadderRules(*ladder).CurrentStage(*globalContext->player);
    if (LadderMetaGameStageElement* element = ElementOf(stage)) {
        Answer<bool> completed;
        element->Refresh(AssuredAnswer(completed));
        if (stage < current) co_await completed;
    }
    co_await Wait{kPauseSeconds};
    if (stage == current) co_return;
    if (LadderMetaGameStageElement* next = ElementOf(current)) {
        next->Refresh();
    } else if (current < ladder->stages.size()) {
        co_await GoToNextStages();
    } else {
        completedObject->SetActive(true);
    }
}

Routine LadderMetaGameDialog::GoToNextStages() {
    constexpr double kLookSeconds = 1, kGapSeconds = 0.1, kClearSeconds = 0.4;
    co_await Wait{kLookSeconds};
    const auto passed = std::exchange(ladderStageElements, {});
    for (const auto& [number, element] : passed) {
        if (element) element->Disappear();
        co_await Wait{kGapSeconds};
    }
    co_await Wait{kClearSeconds};
    InitStages();
}
