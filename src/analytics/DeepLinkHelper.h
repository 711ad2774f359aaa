// What a link into the game asks for: "tallowbay://open?action=coupon&campaign=SUMMER24".
#pragma once

#include <string>
#include <string_view>

enum class DeeplinkActionType { Unknown, Coupon, Card, Ua };

namespace DeepLinkHelper {
DeeplinkActionType GetActionFromDeepLink(std::string_view link);  // by name, in any letter case, or by number
// Empty when the link has none. A value has letters, digits and underscores only: what has others is passed over.
std::string GetCouponIdFromDeepLink(std::string_view link);
std::string GetCardIdFromDeepLink(std::string_view link);
std::string GetCardSetIdFromDeepLink(std::string_view link);
std::string GetUaSourceFromDeepLink(std::string_view link);
}  // namespace DeepLinkHelper
