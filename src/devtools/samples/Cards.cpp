#include "app/LocalPlayerDataStore.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/CardSetTemplate.h"
#include "config/GameConfig.h"
#include "devtools/LookSamples.h"
#include "engine/template/Templates.h"
#include "game/cards/CardCache.h"
#include "game/cards/CardDisplayDialog.h"
#include "game/cards/CardInfoPopup.h"
#include "game/cards/CardSetCompleteDialog.h"
#include "game/cards/CardSetPopup.h"
#include "game/cards/CardsForChestsPopup.h"
#include "game/cards/CardsForChestsSelectionPopup.h"
#include "game/cards/ChestDialog.h"
#include "game/cards/ChestPurchasePopup.h"
#include "game/cards/CollectionDialog.h"
#include "game/cards/CollectionsUnlockedDialog.h"
#include "game/cards/ReceivedCardDialog.h"
#include "model/PlayerCurrencyService.h"
#include "schema/progress.h"
#include "schema/rewards.h"
#include "schema/shop.h"
#include "shop/WildcardPurchasePopup.h"
#include "ui/effects/TransformAnimationPlayer.h"

using protobuf::Make;

namespace {

// The first sets well filled, one card of each still to be found.
void GiveCards(GlobalContext& context) {
    PlayerCoreTO& core = *context.player->coreInfo;
    int copies = 0;
    for (const CardSetTemplate* set : context.Config().GetSortedCardSets()) {
        for (const auto& id : set->currencyTemplateIds) {
            if (id == set->currencyTemplateIds[5] && copies > 0) continue;
            context.playerCurrencyService->TopUpCurrency(core.lessUsedCurrencies, id, 1 + copies++ % 4);
        }
        if (copies > 30) break;
    }
    for (const CurrencyTemplate* wildCard : context.Config().GetSortedWildCards()) {
        context.playerCurrencyService->TopUpCurrency(core, wildCard->id, 2);
    }
    context.cardCache->LoadCardCache(core);
}
const CardSetTemplate& SecondSet(const GlobalContext& context) {
    const CardSetTemplate& set = *context.Config().GetSortedCardSets().at(1);
    if (set.currencyTemplateIds.size() < 9) throw std::logic_error("the second card set lacks cards");
    return set;
}
CurrencyList SomeCards(const GlobalContext& context) {
    CurrencyList cards;
    for (const size_t i : {0, 3, 7, 8}) {
        cards.Add(Make<CurrencyAmount>(SecondSet(context).currencyTemplateIds[i], 1));
    }
    return cards;
}

}  // namespace

LOOK_SAMPLE(Album, "UI/Card/CollectionDialog", [](GlobalContext& context, const std::string&) {
    GiveCards(context);
    context.localPlayerDataStore->RecordNewCard(SecondSet(context).cardSetId,
                                                SecondSet(context).currencyTemplateIds[2]);
    context.rootUI->Open<CollectionDialog>();
})
LOOK_SAMPLE(CardSet, "UI/Card/CardSetPopup", [](GlobalContext& context, const std::string&) {
    GiveCards(context);
    context.rootUI->Open<CardSetPopup>(
        SecondSet(context), std::vector<std::string>{SecondSet(context).currencyTemplateIds[2].str()}, Action());
})
LOOK_SAMPLE(CardInfo, "UI/Card/CardInfoPopup",
            [](GlobalContext& context, const std::string&) { context.rootUI->Open<CardInfoPopup>(); })
LOOK_SAMPLE(LargeCard, "UI/Card/CardDisplayDialog", [](GlobalContext& context, const std::string&) {
    GiveCards(context);
    context.rootUI->Open<CardDisplayDialog>(
        Known(context.Config().GetCurrencyById(SecondSet(context).currencyTemplateIds[8])));
})
LOOK_SAMPLE(ReceivedCards, "UI/Card/ReceivedCardDialog", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<ReceivedCardDialog>(SomeCards(context));
})
LOOK_SAMPLE(CardSetComplete, "UI/Card/CardSetCompleteDialog", [](GlobalContext& context, const std::string&) {
    CardActions::CompletedSets completed;  // two at once, the first while full sets pay twice
    CurrencyList rewards;
    for (const CardSetTemplate* set : context.Config().GetSortedCardSets()) {
        CompletedCardSetInfo& info = completed.sets.Add();
        info.cardSetTemplateId = set->cardSetId;
        info.rewardCurrenciesForCompleting = set->rewardCurrencies;
        rewards = PlayerCurrencyService::CombineCurrencyLists(rewards, set->rewardCurrencies);
        if (completed.sets.size() == 2) break;
        info.bonusRewards = set->rewardCurrencies;
        rewards = PlayerCurrencyService::CombineCurrencyLists(rewards, set->rewardCurrencies);
    }
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, rewards);
    completed.rewards = HeldBack(*context.playerCurrencyService, rewards);
    context.rootUI->Open<CardSetCompleteDialog>(completed, Action());
})
LOOK_SAMPLE(CardTrades, "UI/Card/CardsForChestsPopup", [](GlobalContext& context, const std::string&) {
    GiveCards(context);
    Shared<RewardChestInfo> traded = Make<RewardChestInfo>();  // the second one has to wait
    traded->chestId = "silver";
    traded->lastTradedTime = context.serverTime->NowMs();
    context.player->gameData->rewardChests.Put("silver", traded);
    context.rootUI->Open<CardsForChestsPopup>(CardsForChestsTradeOption::Trade(), Action());
})
LOOK_SAMPLE(CardTrade, "UI/Card/CardsForChestsSelectionPopup", [](GlobalContext& context, const std::string&) {
    GiveCards(context);
    context.rootUI->Open<CardsForChestsSelectionPopup>(Known(context.Config().GetChestById("gold")),
                                                       Callback<const ChestTemplate&>());
})
LOOK_SAMPLE(Chest, "UI/Chest/ChestDialog", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<ChestDialog>("magic", ChestOpening{.isRewardChest = true}, ChestCallbacks());
})
LOOK_SAMPLE(ChestPurchase, "UI/Shop/ChestPurchasePopup", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<ChestPurchasePopup>(Known(context.Config().GetChestById("magic")), ChestLocation::Default,
                                             Action(), Action());
})
LOOK_SAMPLE(WildcardPurchase, "UI/Shop/WildcardPurchasePopup", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<WildcardPurchasePopup>(Known(context.Config().inGameProducts.Find("wildsilver")), Action(),
                                                Action());
})
LOOK_SAMPLE(CollectionsUnlocked, "UI/FeatureUnlockedDialogs/CollectionsUnlockedTutorialDialog",
            [](GlobalContext& context, const std::string& path) {
                const LocalisationRepository& texts = *context.localisation;
                context.rootUI->OpenFrom<CollectionsUnlockedDialog>(
                    path, texts.GetTranslation("Standard_NewFeatureUnlocked"),
                    texts.GetTranslation("Tutorial_CollectionsUnlocked_Message"));
            })
LOOK_SAMPLE(StarTrail, "UI/Stars/StarTrailUI", [](GlobalContext& context, const std::string& path) {
    Instantiate<StarTrail>(*Templates::Find(path), &context.rootUI->DialogLayer())->Animate({});
})
