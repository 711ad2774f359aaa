#include "tribes/TribeMarket.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/core/Contains.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/Days.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/progress.h"
#include "schema/tribe.h"
#include "schema/tribes.h"
#include "shop/InGameProductElement.h"
#include "shop/ShopHelper.h"
#include "shop/page/ChestShopElement.h"
#include "tribes/base/WishTreeActions.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/displays/TimeDisplays.h"

UI_TEMPLATE(TribeMarket, productTemplate, peaceShieldTemplate, wildCardTemplate, eggRevealTemplate, chestTemplate,
            productParent, stockResetText, playerTokenCurrencyDisplay)

static std::string LimitText(int bought, int stock) {
    return std::to_string(bought) + "/" + std::to_string(stock);
}

// ---- What there is

// Goods that can be had come first, then those that are sold out, then those that wait for a higher level.
std::vector<TribeMarket::Good> TribeMarket::AllGoods(int64_t tribeLevel) const {
    const GameConfig& config = globalContext->Config();
    std::vector<Good> goods;
    for (const ChestTemplate& chest : config.chests) {
        if (chest.costInMarket.empty()) continue;
        goods.push_back({.chest = &chest,
                         .unlockLevel = chest.unlockTribeXpLevel,
                         .unlockLand = config.root->newPlayerConfig->levelThatChestsAndCardsUnlock,
                         .order = chest.shopOrder,
                         .stock = chest.maxInventoryInPeriod,
                         .bought = AmountBought(chest.chestId)});
    }
    for (const InGameProduct& product : config.tribeMarketProducts) {
        if (!ShopHelper::IsOfUse(*globalContext, product)) continue;
        goods.push_back({.product = &product,
                         .unlockLevel = product.unlockTribeXpLevel,
                         .unlockLand = product.firstAvailableLandNumber,
                         .order = product.sortOrder,
                         .stock = product.maxInventoryInPeriod,
                         .bought = AmountBought(product.id)});
    }
    for (Good& good : goods) {
        good.isLocked = tribeLevel < good.unlockLevel || globalContext->LandNumber() < good.unlockLand;
    }
    std::ranges::stable_sort(goods, {}, [](const Good& good) {
        return std::tuple(good.isLocked, good.IsSoldOut(), good.isLocked ? good.unlockLevel : 0, good.order);
    });
    return goods;
}

void TribeMarket::Refresh() {
    const Shared<TribeTO> tribe = WishTreeActions::OwnTribe(*globalContext);
    if (!tribe) return;
    BeginDayWhenDue(PlayersRecord(*globalContext));
    const PlayerCoreTO& core = *globalContext->Player().coreInfo;
    stockResetText->SetEndTimeFormatText(globalContext->localisation->GetTranslation("Tribe_Market_TimeResetFormat"));
    stockResetText->Init(core.tribeMarketResetTime, *globalContext);
    stockResetText->onTimeEnded.Set(Action::To<&TribeMarket::Refresh>(this));
    ShowCoins();
    std::vector<std::string> onSale;
    const std::vector<Good> goods = AllGoods(tribe->tribeBasicInfo->xpLevel);
    const std::pair stock(core.tribeMarketResetTime, std::ranges::count_if(goods, &Good::isLocked));
    const bool isNew = std::exchange(shownStock, stock) != stock;
    for (const Good& good : goods) {
        if (good.chest) {
            ShowChest(good);
        } else {
            ShowProduct(good);
        }
        onSale.push_back(good.chest ? good.chest->chestId.str() : good.product->id.str());
        if (isNew) tiles[onSale.back()]->MoveToFront();  // what is sold out later keeps its place
    }
    for (const auto& [id, tile] : tiles) tile->SetActive(Contains(onSale, id));
    CountAffordable(*tribe);
}
void TribeMarket::CountAffordable(const TribeTO& tribe) {
    const PlayerCoreTO& core = *globalContext->Player().coreInfo;
    int affordable = 0;
    for (const Good& good : AllGoods(tribe.tribeBasicInfo->xpLevel)) {
        const CurrencyAmount& price = good.chest ? good.chest->costInMarket[0] : *good.product->cost;
        affordable +=
            !good.isLocked && !good.IsSoldOut() &&
            globalContext->playerCurrencyService->HasEnoughCurrency(core, price.currencyTemplateId, price.amount);
    }
    onAffordableCountChanged(globalContext->playerService->hasSeenTribeMarketYet ? 0 : affordable);
}
void TribeMarket::MarkSeen() {
    globalContext->playerService->hasSeenTribeMarketYet = true;
    onAffordableCountChanged(0);
}

void TribeMarket::ShowCoins() {
    const std::string id = CurrencyHelper::CurrencyTemplateId(CurrencyType::TribeCoin);
    const int64_t shown = globalContext->playerCurrencyService->GetShownAmount(*globalContext->player->coreInfo, id);
    playerTokenCurrencyDisplay->InitDependencies(*globalContext);
    playerTokenCurrencyDisplay->ShowCurrency(CurrencyAmount(id, shown),
                                             {.showSingleAmount = true, .showAnimation = true});
}

// ---- The goods

std::string TribeMarket::LockedText(const Good& good) const {
    const LocalisationRepository& texts = *globalContext->localisation;
    if (globalContext->LandNumber() < good.unlockLand) {
        return texts.GetFormattedTranslation("Standard_UnlockLevel", good.unlockLand);
    }
    return texts.GetFormattedTranslation("Tribe_Market_LockedFormat", good.unlockLevel);
}

// A good keeps its tile when the market is shown anew: a popup that is open buys through the tile.
template <class Tile>
Tile* TribeMarket::TileOf(const std::string& id, const Template<Tile>& look) {
    Ref<Object>& tile = tiles[id];
    if (!tile) tile = look.Instantiate(productParent.get())->object;
    return tile->template Get<Tile>();
}

void TribeMarket::ShowChest(const Good& good) {
    const std::string id = good.chest->chestId.str();
    ChestShopElement* tile = TileOf(id, chestTemplate);
    const Ref<ChestShopElement> bought = tile;
    const auto onBought = [this, bought, id, stock = good.stock] {
        const int amount = AmountBought(id);
        if (!bought) return;
        bought->SetMarketLimitText(LimitText(amount, stock));
        if (amount >= stock) bought->SetAsLockedDueToMarketLimit();
    };
    tile->Init(*globalContext, *good.chest, good.isLocked,
               {.onBuyChest = {this, onBought},
                .onFailedWithNotEnoughCurrency = Action::To<&TribeMarket::OnFailToBuy>(this),
                .location = ChestLocation::TribeMarket});
    if (good.isLocked) return tile->SetCustomLockedText(LockedText(good));
    tile->SetMarketLimitText(LimitText(good.bought, good.stock));
    if (good.IsSoldOut()) tile->SetAsLockedDueToMarketLimit();
}

const Template<InGameProductElement>& TribeMarket::LookOf(CurrencyType type) const {
    switch (type) {
        case CurrencyType::PeaceShield:
            return peaceShieldTemplate;
        case CurrencyType::WildCard:
            return wildCardTemplate;
        case CurrencyType::PickOrBankSpecialToken:
            return eggRevealTemplate;
        default:
            return productTemplate;
    }
}

void TribeMarket::ShowProduct(const Good& good) {
    const CurrencyType type = good.product->currencyType;
    const bool isWildCard = type == CurrencyType::WildCard;  // its tile asks by itself
    InGameProductElement* tile = TileOf(good.product->id.str(), LookOf(type));
    const Ref<InGameProductElement> bought = tile;
    const auto offer = [isWildCard](InGameProductElement& sold, int left) {
        if (!isWildCard) sold.UseMultiPurchasePopup(left);
    };
    const auto onBought = [this, bought, offer, stock = good.stock](const CurrencyAmount& goods,
                                                                    const InGameProduct& product, int) {
        const int amount = AmountBought(product.id);
        ShowPurchase(*globalContext, goods, product.spriteName.str());
        if (!bought) return;
        bought->SetMarketLimitText(LimitText(amount, stock));
        if (amount < stock) {
            offer(*bought, stock - amount);
        } else {
            bought->SetAsLockedDueToMarketLimit();
        }
    };
    tile->Init(*globalContext, *good.product,
               {.onBuy = {this, onBought},
                .onFailedWithNotEnoughCurrency = Action::To<&TribeMarket::OnFailToBuy>(this),
                .productLocation = ProductLocation::TribeMarket});
    if (good.isLocked) return tile->ShowLocked(LockedText(good));
    tile->SetMarketLimitText(LimitText(good.bought, good.stock));
    if (good.IsSoldOut()) {
        tile->SetAsLockedDueToMarketLimit();
    } else {
        offer(*tile, good.stock - good.bought);
    }
}

int TribeMarket::AmountBought(std::string_view id) const {
    const InGamePurchaseInfo* info = globalContext->player->coreInfo->tribeMarketPurchaseInfos.Find(id);
    return info ? info->amount : 0;
}
void TribeMarket::OnFailToBuy() {
    globalContext->rootUI->ShowTopNotification(
        globalContext->localisation->GetTranslation("Tribe_Market_NotEnoughTribeCoins"));
}
