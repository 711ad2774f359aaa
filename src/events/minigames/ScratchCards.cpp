#include "events/minigames/ScratchCards.h"

#include "analytics/AnalyticsHelper.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/ui/Button.h"
#include "events/base/EventRun.h"
#include "events/minigames/ScratchCardGameDialog.h"
#include "events/minigames/ScratchcardMetaGamePopup.h"
#include "model/PlayerCurrencyService.h"
#include "net/AskServer.h"
#include "schema/currency_types.h"
#include "schema/event_requests.h"
#include "schema/progress.h"
#include "schema/request_types.h"
#include "schema/shop.h"
#include "shop/ShopHelper.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"

namespace {

class ScratchCardEvent final : public MetaGameUIOf<ScratchCardMetaGameTemplate> {
public:
    using MetaGameUIOf::MetaGameUIOf;
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
        if (opening.openingOnLaunch) return opening.onClosed();
        ShowEventPopup<ScratchcardMetaGamePopup>(context, event, opening);
    }
};

const char* MessageOf(const RespPlayScratchCard* response) {
    if (response && response->status == ScratchCardStatus::InvalidMetaGame) return "MetaGame_Invalid";
    const bool isOut = response && response->status == ScratchCardStatus::NoScratchCardsRemaining;
    return isOut ? "ScratchCard_NotEnoughScratchcards" : "ScratchCard_GenericFailure";
}

void GiveUp(GlobalContext& context, const RespPlayScratchCard* response) {
    if (auto* dialog = context.rootUI->GetDialog<ScratchCardGameDialog>()) {
        dialog->ShowFinalResult();
    }
    context.rootUI->Say(context.localisation->GetTranslation(MessageOf(response)));
}

// A card whose answer comes after the wait is over is shown in the next free moment, before its prize can be spent.
void Receive(GlobalContext& context, const ScratchCardMetaGameTemplate& event, const RespPlayScratchCard& response,
             bool isAwaited) {
    if (response.status != ScratchCardStatus::NoError) {
        if (isAwaited) GiveUp(context, &response);
        return;
    }
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, response.rewards);
    context.analyticsHelper->LogGainCurrency("ScratchCard", response.rewards);
    const HeldBack prizes(*context.playerCurrencyService, response.rewards);
    const auto open = [&context, prizes, event = event.Clone(), card = response.Clone()](const Action&) {
        context.rootUI->Open<ScratchCardGameDialog>(*event, *card, prizes);
    };
    if (isAwaited) return open({});
    context.dialogQueue->AddPopupToQueueForPage({&context, open}, MainDialogPageType::None);
}

}  // namespace
META_GAME_UI(ScratchCardEvent)

int64_t ScratchCards::Owned(const GlobalContext& context) {
    const CurrencyAmount* cards = std::as_const(context.player->coreInfo->currencies)
                                      .Find(std::string_view(CurrencyId(CurrencyType::ScratchCard)));
    return cards ? int64_t{cards->amount} : 0;
}
const InGameProduct* ScratchCards::Offer(const GlobalContext& context, const ScratchCardMetaGameTemplate& event) {
    return context.Config().GetInGameProductById(event.inGameProductId);
}

void ScratchCards::ShowOffer(GlobalContext& context, const InGameProduct& offer, CustomButton& button,
                             CurrencyDisplay& cost) {
    const int64_t cards = offer.GetRewardAmount(context.LandNumber(), context.Config());
    button.SetLabelText(context.localisation->GetFormattedTranslation("ScratchCard_CardsFor", cards));
    cost.InitDependencies(context);
    cost.ShowCurrency(*offer.cost, {.showSingleAmount = true});
}

bool ScratchCards::Play(GlobalContext& context, const ScratchCardMetaGameTemplate& event) {
    MainDialog* main = context.rootUI->GetMainDialog();
    if (Owned(context) < 1) {
        if (IsOver(context, event)) {
            context.rootUI->Say(context.localisation->GetTranslation("MetaGame_Invalid"));
            return false;
        }
        const InGameProduct* offer = Offer(context, event);
        const bool isBought = offer && ShopHelper::PurchaseInGameProduct(context, *offer);
        if (main && !isBought) main->GoToShop(CurrencyType::Premium);
        if (!isBought || Owned(context) < 1) return false;
    }
    const auto command = std::make_shared<PlayScratchCardCommand>();
    command->request.scratchCardMetaGameId = event.id;
    if (!PayFor(context, *command, CurrencyType::ScratchCard, 1)) return false;
    const auto loading = context.rootUI->ShowLoadingScreen();
    const auto answered = [&context, kept = event.Clone(), loading](const RespPlayScratchCard& response) {
        const bool isAwaited = loading->Close();
        Receive(context, *kept, response, isAwaited);
    };
    const auto failed = [&context, loading, asked = Ref(main)] {
        loading->Close();
        if (asked) GiveUp(context, nullptr);  // or there was a login, which has brought what was won
    };
    AskServer(context, command, {&context, answered}, {&context, failed});
    return true;
}
