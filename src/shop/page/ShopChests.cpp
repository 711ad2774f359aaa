// The shop's shelf of chests: those to buy, and those to watch a video for.
#include "app/LocalisationRepository.h"
#include "game/cards/ChestDialog.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "schema/ads.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "shop/ShopSection.h"
#include "shop/page/ChestShopElement.h"
#include "shop/page/ShopPage.h"
#include "ui/RootUI.h"

void ShopPage::AddChests() {
    const GameConfig& config = globalContext->Config();
    const bool isLocked = !PlayerHelper::IsCollectionsUnlocked(*globalContext->player->coreInfo, config);
    const Action tellWhenUnlocked(this, [this] {
        globalContext->rootUI->ShowTopNotification(globalContext->localisation->GetFormattedTranslation(
            "Standard_UnlockLevel", globalContext->Config().root->newPlayerConfig->levelThatChestsAndCardsUnlock));
    });
    for (const ChestTemplate* chest : config.GetSortedChestTemplates()) {
        const CurrencyList price = ChestActions::PriceOf(*globalContext, *chest, ChestLocation::Default);
        if (!chest->availableInShop || price.empty()) continue;
        const CurrencyTemplate* currency = config.GetCurrencyById(price[0].currencyTemplateId);
        const CurrencyType type = currency ? currency->currencyType : CurrencyType::Standard;
        chestTemplate.Instantiate(&chestSection->Goods())
            ->Init(*globalContext, *chest, isLocked,
                   {.onFailedWithNotEnoughCurrency = {this, [this, type] { TellWhatIsShort(type); }},
                    .onFailedLocked = tellWhenUnlocked});
    }
}

// The chests wait in the player's record.
void ShopPage::OpenWatchedChests(const AdsWatchingProduct& video) {
    const CurrencyAdReward* reward = globalContext->Config().GetCurrencyAdRewardById(video.currencyAdRewardId);
    if (!reward) return;
    std::vector<std::string> chests;
    for (const protobuf::Str& chest : reward->chestIds) chests.emplace_back(chest);
    ChestDialog::Show(*globalContext, chests, {.isRewardChest = true, .spriteName = "timedAd"}, {});
}
