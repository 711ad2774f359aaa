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
// Food for pets at their last level is not, nor a wild card for which no card of an open set is missing.
bool IsOfUse(const GlobalContext& context, const InGameProduct& product);
std::vector<const InGameProduct*> ProductsOnSale(const GlobalContext& context);  // on this land, in the shop's order
bool IsVideoOnShelf(const GlobalContext& context, const AdsWatchingProduct& video);  // for this player, now or later
Shared<CurrencyAmount> RewardOf(const GlobalContext& context, const InGameProduct& product, int amount = 1);
// For money: the screen is covered until the purchase is over. The action comes once the player has received it,
// perhaps later. The type is for those who measure, as in shop/Purchaser.h.
void BuyForMoney(GlobalContext& context, const std::string& productId, const std::string& type, Action whenReceived);
bool IsPaying(const GlobalContext& context);  // who does may end it, though the offer's time is up
std::string PriceText(int usCents);           // "$4.99"
std::string PriceOf(GlobalContext& context, const std::string& productId);  // as the store writes it, if it can
std::string PriceLike(const std::string& text, double price);  // as the store wrote another one: "4,99 €"
// Whether the element says what is to be paid in gems or money, by a picture or in a text. What it brings has a plus.
bool ShowsPrice(GlobalContext& context, const Object& element);
}  // namespace ShopHelper
