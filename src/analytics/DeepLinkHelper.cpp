#include "analytics/DeepLinkHelper.h"

#include <cstdlib>

#include "app/GameLogger.h"

namespace {

bool IsWordCharacter(char c) {
    const auto byte = static_cast<unsigned char>(c);
    return byte >= 0x80 || c == '_' || (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
}

std::string ValueOf(std::string_view link, std::string_view key) {
    for (size_t at = 1; (at = link.find(key, at)) != link.npos; ++at) {
        const std::string_view rest = link.substr(at + key.size());
        const bool isKey = std::string_view("?&|").find(link[at - 1]) != link.npos && rest.starts_with('=');
        if (!isKey) continue;
        const auto end = std::find_if_not(rest.begin() + 1, rest.end(), IsWordCharacter);
        const bool isWhole = end == rest.end() || *end == '&';
        if (isWhole && end != rest.begin() + 1) return {rest.begin() + 1, end};
    }
    return {};
}

}  // namespace

DeeplinkActionType DeepLinkHelper::GetActionFromDeepLink(std::string_view link) {
    constexpr const char* names[] = {"Unknown", "Coupon", "Card", "Ua"};
    const std::string action = ValueOf(link, "action");
    const bool isNumber = !action.empty() && action.find_first_not_of("0123456789") == action.npos;
    for (size_t i = 0; i < std::size(names); ++i) {
        const bool isNamed = strcasecmp(action.c_str(), names[i]) == 0;
        if (!isNamed && !(isNumber && std::strtoull(action.c_str(), nullptr, 10) == i)) continue;
        GameLogger::Debug(std::string("get deeplink action: ") + names[i]);
        return static_cast<DeeplinkActionType>(i);
    }
    return DeeplinkActionType::Unknown;
}

std::string DeepLinkHelper::GetCouponIdFromDeepLink(std::string_view link) {
    return ValueOf(link, "campaign");
}
std::string DeepLinkHelper::GetCardIdFromDeepLink(std::string_view link) {
    return ValueOf(link, "cardId");
}
std::string DeepLinkHelper::GetCardSetIdFromDeepLink(std::string_view link) {
    return ValueOf(link, "cardSetId");
}
std::string DeepLinkHelper::GetUaSourceFromDeepLink(std::string_view link) {
    return ValueOf(link, "uasource");
}
