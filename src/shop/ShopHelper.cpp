#include "shop/ShopHelper.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GameLogger.h"
#include "app/GlobalContext.h"
#include "config/GameConfig.h"
#include "config/Products.h"
#include "config/WildCards.h"
#include "engine/core/CultureInfo.h"
#include "engine/scene/Object.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/PetRules.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/ads.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/player_audits.h"
#include "schema/shop.h"
#include "schema/tribe.h"
#include "shop/Purchaser.h"
#include "ui/LoadingDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplayDictionary.h"

namespace {

void ReportPurchase(const GlobalContext& context, const InGameProduct& product, int64_t price,
                    std::string_view channel) {
    if (price <= 0) return;
    const CurrencyList paid = ListOf(product.cost->currencyTemplateId, price);
    const AnalyticsHelper& analytics = *context.analyticsHelper;
    if (product.cost->currencyTemplateId == CurrencyHelper::CurrencyTemplateId(CurrencyType::TribeCoin)) {
        const PlayerTribeInfo& tribe = *context.player->coreInfo->playerTribeInfo;
        analytics.LogSpendCurrency("Purchase_MarketInGameItem", paid, product.id, tribe.tribeId);
    } else if (product.cost->currencyTemplateId == CurrencyHelper::CurrencyTemplateId(CurrencyType::Premium)) {
        analytics.LogSpendCurrency(channel, paid, product.id);
    }
}

struct Sold {
    std::string name;
    int usdCents = 0;
};
Sold WhatIsSold(const GameConfig& config, const std::string& productId) {
    if (const IAPProduct* product = config.GetIAPProductById(productId))
        return {product->name.str(), product->usdPrice};
    const BundleProduct* bundle = config.GetBundleById(productId);
    return bundle ? Sold{bundle->name.str(), bundle->usdPrice} : Sold();
}

}  // namespace

bool ShopHelper::IsOfUse(const GlobalContext& context, const InGameProduct& product) {
    const CurrencyType type = product.currencyType;
    if (type == CurrencyType::XPPotion || type == CurrencyType::XPPotionSmall)
        return PetRules::CanAnyGrow(context.Player(), context.Config());
    if (type != CurrencyType::WildCard) return true;
    const PlayerCoreTO& core = *context.Player().coreInfo;
    const protobuf::Str id = CurrencyHelper::CurrencyOf(product);
    const auto missing = std::ranges::count_if(context.Config().currencies, [&](const CurrencyTemplate& card) {
        const CurrencyTemplate* wildCard = WildCardFor(card, context.Config());
        return wildCard && wildCard->id == id && PlayerHelper::IsMissing(card, core);
    });
    return missing > AmountOf(core, id);
}

Shared<CurrencyAmount> ShopHelper::RewardOf(const GlobalContext& context, const InGameProduct& product, int amount) {
    auto reward = protobuf::Make<CurrencyAmount>();
    reward->currencyTemplateId = CurrencyHelper::CurrencyOf(product);
    reward->amount = amount * product.GetRewardAmount(context.LandNumber(), context.Config());
    return reward;
}

std::vector<const InGameProduct*> ShopHelper::ProductsOnSale(const GlobalContext& context) {
    std::vector<const InGameProduct*> products;
    for (const InGameProduct& product : context.Config().inGameProducts) {
        const bool isOpen = context.LandNumber() >= product.firstAvailableLandNumber;
        if (isOpen && IsOfUse(context, product)) products.push_back(&product);
    }
    std::ranges::sort(products, [](auto* a, auto* b) { return a->CompareTo(b) < 0; });
    return products;
}

bool ShopHelper::IsVideoOnShelf(const GlobalContext& context, const AdsWatchingProduct& video) {
    const PlayerTO& player = *context.player;
    const bool hasShelf =
        video.currencyType == CurrencyType::Spins || video.currencyType == CurrencyType::AdChestReward;
    const bool isForPlayer = !video.disableForPaidUser || !PlayerService::IsPayUser(player, context.Config(), true);
    return video.availableInShop && hasShelf && isForPlayer &&
           player.coreInfo->landProgress->landNumber >= video.firstAvailableLandNumber;
}

bool ShopHelper::PurchaseInGameProduct(GlobalContext& context, const InGameProduct& product, ProductLocation location,
                                       int amount, std::string_view channel) {
    PlayerCoreTO& core = *context.player->coreInfo;
    if (!product.GetReward(std::as_const(core).landProgress->landNumber, context.Config())) {
        GameLogger::Error(GameLogger::GeneralError, "the product " + product.id + " gives nothing");
        return false;
    }
    const PlayerCurrencyService& balances = *context.playerCurrencyService;
    const AuditedCurrencies currencies(core.currencies);
    const int64_t price = amount * product.cost->amount;
    if (amount < 1 || !balances.HasEnoughCurrency(core, product.cost->currencyTemplateId, price)) return false;
    if (balances.ConsumeCurrency(core, product.cost->currencyTemplateId, price).status !=
        ConsumeCurrencyStatus::Success) {
        return false;
    }
    balances.TopUpCurrency(core, *RewardOf(context, product, amount));

    const auto change = std::make_shared<PurchaseInGameProductAuditChange>();
    change->audit.id = product.id;
    change->audit.productLocation = location;
    change->audit.amount = amount;
    Enact(context, change, currencies);
    ReportPurchase(context, product, price, channel);
    return true;
}

void ShopHelper::BuyForMoney(GlobalContext& context, const std::string& productId, const std::string& type,
                             Action whenReceived, Action whenOver) {
    const Sold sold = WhatIsSold(context.Config(), productId);
    context.analyticsHelper->LogIAPAttempt({.storeProductId = productId,
                                            .description = type == "Shop" ? "Shop Purchase" : sold.name,
                                            .usdCents = sold.usdCents});
    context.purchaser().BuyProductID(
        productId, {.onSuccessfulPurchase = std::move(whenReceived), .whenOver = std::move(whenOver)}, {}, type);
}
bool ShopHelper::IsPaying(const GlobalContext& context) {
    return context.rootUI->IsDialogOpen(LoadingDialog::DialogID);
}

std::string ShopHelper::PriceText(int usCents) {
    const std::string cents = std::to_string(usCents % 100);
    return "$" + std::to_string(usCents / 100) + (cents.size() < 2 ? ".0" : ".") + cents;
}

std::string ShopHelper::PriceOf(GlobalContext& context, const std::string& productId) {
    const auto price = context.purchaser().PriceOf(productId);
    if (price && !price->text.empty()) return price->text;
    return PriceText(WhatIsSold(context.Config(), productId).usdCents);
}

std::string ShopHelper::PriceLike(const std::string& text, double price) {
    constexpr const char* kDigits = "0123456789";
    const size_t begin = text.find_first_of(kDigits);
    if (begin == text.npos) return CultureInfo::Current().Format(price, "N2");
    const size_t end = text.find_last_of(kDigits) + 1, mark = text.find_last_of(".,", end);
    const bool hasMark = mark != text.npos && mark > begin, hasCents = hasMark && end - mark == 3;
    CultureInfo writing;
    if (hasMark && (text[mark] == ',') == hasCents) std::swap(writing.decimalSeparator, writing.groupSeparator);
    return text.substr(0, begin) + writing.Format(price, hasCents ? "N2" : "N0") + text.substr(end);
}

bool ShopHelper::ShowsPrice(GlobalContext& context, const Object& element) {
    if (!context.player) return false;
    const GameConfig& config = context.Config();
    const CurrencyTemplate* premium = config.GetCurrencyById("Premium");
    if (!premium) return false;
    const std::string gems = premium->iconName.str();
    std::vector<const Image*> images;
    std::vector<const Text*> texts;
    element.CollectInChildren(images);
    element.CollectInChildren(texts);
    const auto isAmount = [](const Text* text) {
        return !text->GetText().starts_with('+') && text->GetText().find_first_of("0123456789") != std::string::npos;
    };
    const auto isOfGems = [&](const Image* image) {
        const Sprite& sprite = image->GetSprite();
        return sprite && (sprite->name == gems || sprite->name == "inventory_" + gems);
    };
    const auto isPrice = [&](const Text* text) {
        const auto isAskedFor = [&](const auto& product) {
            return text->GetText().find(PriceOf(context, product.iapId.str())) != std::string::npos;
        };
        return text->GetText().find(gems + ">") != std::string::npos ||
               std::ranges::any_of(config.products, isAskedFor) || std::ranges::any_of(config.bundles, isAskedFor);
    };
    const bool isBalance = element.GetInParents<CurrencyDisplayType>();
    const bool isInGems = !isBalance && std::ranges::any_of(images, isOfGems) && std::ranges::any_of(texts, isAmount);
    return isInGems || std::ranges::any_of(texts, isPrice);
}
