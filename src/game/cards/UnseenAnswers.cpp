// Rewards of an answer that the player never saw: the game was killed while it was due, or a new login came first. So
// the device keeps what the player had when the server was asked, and the next login tells what has come on top.
#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "game/cards/CardCache.h"
#include "game/cards/ReceivedCardDialog.h"
#include "model/PlayerCurrencyService.h"
#include "net/AskServer.h"
#include "schema/chests.h"
#include "schema/currency_types.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/Greetings.h"
#include "ui/rewards/ShowRewards.h"

namespace {

struct Unseen {
    CurrencyList cards, others;
};

// Leaves out energy and spins, which come by themselves, and other gifts of the login, which are held back.
Unseen TakeUnseen(GlobalContext& context) {
    LocalPlayerDataStore& store = *context.localPlayerDataStore;
    Unseen unseen;
    for (const CurrencyAmount& gained : std::exchange(store.unseen, {})) {
        const protobuf::Str& id = gained.currencyTemplateId;
        const CurrencyTemplate* known = context.Config().GetCurrencyById(id);
        const CurrencyType type = known ? CurrencyType{known->currencyType} : CurrencyType::Energy;
        const int64_t amount = gained.amount - context.playerCurrencyService->GetHeldAmount(id);
        if (amount < 1 || type == CurrencyType::Energy || type == CurrencyType::Spins) continue;
        const bool isCard = type == CurrencyType::Cards;
        (isCard ? unseen.cards : unseen.others).Add(protobuf::Make<CurrencyAmount>(id, amount));
        const CardSetTemplate* set = isCard ? context.cardCache->GetCardSetForCard(id) : nullptr;
        if (set && AmountOf(store.localData->balancesWhenAsked, id) < 1) store.RecordNewCard(set->cardSetId, id);
    }
    return unseen;
}

void Tell(GlobalContext& context, const Unseen& unseen, const Action& whenTold) {
    const HeldBack waiting(*context.playerCurrencyService, unseen.others);
    const auto tell = [&context, unseen, waiting, whenTold](const Action& whenClosed) {
        const Action showOthers(&context, [&context, unseen, waiting, whenTold, whenClosed] {
            whenTold();
            ShowRewards(context, {.currencies = unseen.others, .heldBack = waiting}, whenClosed);
        });
        const Action showCards(&context, [&context, unseen, showOthers] {
            if (unseen.cards.empty()) return showOthers();
            context.rootUI->Open<ReceivedCardDialog>(unseen.cards)
                ->Closed.Add({&context, [showOthers](const std::string&) { showOthers(); }});
        });
        context.rootUI->Say(context.localisation->GetTranslation("UnseenAnswers_Desc"), Assured(showCards));
    };
    context.dialogQueue->AddPopupToQueue({context.rootUI->GetMainDialog(), tell});
}

Balances BalancesWithPrices(const GlobalContext& context) {
    const PlayerCoreTO& core = *std::as_const(context.player)->coreInfo;
    Balances owned;
    for (const Balances* balances : {&core.currencies, &core.lessUsedCurrencies}) {
        for (const CurrencyAmount& one : *balances) owned.Put(one.currencyTemplateId, one.Clone());
    }
    // Prices of open requests may come back.
    context.playerCurrencyService->TopUpCurrency(owned, PricesOfAsked(context));
    return owned;
}

Routine NoteWhatIsOwned(Ref<GlobalContext> context) {
    LocalPlayerDataStore& store = *context->localPlayerDataStore;
    for (;; co_await NextFrame{}) {
        const bool isDue = IsAnswerDue(*context);
        if (isDue != store.localData->balancesWhenAsked.empty()) continue;
        store.localData->balancesWhenAsked = isDue ? BalancesWithPrices(*context) : Balances();
        store.SaveFile();
    }
}

}  // namespace

static void TellWhatNobodySaw(GlobalContext& context) {
    MainDialog* main = context.rootUI->GetMainDialog();
    const Action goOn(main, [&context, main] { main->StartLastingRoutine(NoteWhatIsOwned(&context)); });
    const Unseen unseen = TakeUnseen(context);
    if (unseen.cards.empty() && unseen.others.empty()) {
        goOn();
    } else {
        Tell(context, unseen, goOn);
    }
}
GREETING(26, TellWhatNobodySaw)
