// What all screens that sell something share.
#pragma once

#include <string_view>
#include <vector>

#include "engine/core/Callback.h"
#include "schema/audit_types.h"
#include "schema/forward/ads.h"
#include "schema/forward/currency.h"
#include "schema/forward/shop.h"

class GlobalContext;
class Object;

namespace ShopHelper {
// Pays and receives at once, and tells the server. False: the player cannot pay; nothing has changed. The channel is
// for those who measure what gems are spent on.
[[nodiscard]] bool PurchaseInGameProduct(GlobalContext& context, const InGameProduct& product,
                                         ProductLocation location = ProductLocation::Shop, int amount = 1,
                                         std::string_view channel = "Purchase_InGameItem");
// False for pet food when all pets are at their last level, and for a wild card when the player has enough of them for
// all missing cards of open sets.
bool IsOfUse(const GlobalContext& context, const InGameProduct& product);
std::vector<const InGameProduct*> ProductsOnSale(const GlobalContext& context);  // on this land, in the shop's order
bool IsVideoOnShelf(const GlobalContext& context, const AdsWatchingProduct& video);  // for this player, now or later
Shared<CurrencyAmount> RewardOf(const GlobalContext& context, const InGameProduct& product, int amount = 1);
// For money: the screen is covered until the purchase is over. The action comes once the player has received it,
// perhaps later; before it, and also when nothing is bought, `whenOver`. The type is for those who measure, as in
// shop/Purchaser.h.
void BuyForMoney(GlobalContext& context, const std::string& productId, const std::string& type, Action whenReceived,
                 Action whenOver = {});
bool IsPaying(const GlobalContext& context);  // a payment that has begun may end, though the offer's time is up
std::string PriceText(int usCents);           // "$4.99"
std::string PriceOf(GlobalContext& context, const std::string& productId);  // as the store writes it, if it can
std::string PriceLike(const std::string& text, double price);  // as the store wrote another one: "4,99 €"
// Whether the element shows a price in gems or money, as a picture or in a text. An amount with a plus is a gain, not a
// price.
bool ShowsPrice(GlobalContext& context, const Object& element);
}  // namespace ShopHelper
