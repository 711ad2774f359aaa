// Small gifts among friends: energy, and pumpkins while their land is open. One of a kind for each friend a day, and so
// many a day altogether; cards go another way (SendCardsPopup). What has been sent waits until it is claimed.
//
// Each of these checks everything first, then changes the record and tells the server.
#pragma once

#include <string>

#include "schema/forward/social.h"
#include "social/base/FriendsService.h"

namespace GiftActions {

CurrencyType KindOf(const SocialGiftNotificationTO& gift);  // Cards, Pumpkin or Energy
const SocialGiftConfigItem& Settings(const GlobalContext& context, CurrencyType kind);
bool ArePumpkinsGiven(const GlobalContext& context);   // their land is open
bool ArePumpkinsNeeded(const GlobalContext& context);  // and has something left to build

struct Day {                     // how many the player has sent or claimed, and how many are allowed
    int32_t done = 0, most = 0;  // below 1: any number
    bool IsOver() const { return most > 0 && done >= most; }
};
Day Sent(GlobalContext& context, CurrencyType kind);
Day Claimed(GlobalContext& context, CurrencyType kind);
int32_t LeftToClaim(GlobalContext& context, CurrencyType kind);  // today; pumpkins wait until they are needed

bool CanSendToUser(const GlobalContext& context, std::string_view playerId, CurrencyType kind);
[[nodiscard]] bool SendGift(GlobalContext& context, const std::string& playerId, CurrencyType kind);

// Claims energy or pumpkins. Empty: the gift is gone, or the day's limit is reached.
CurrencyList ClaimGift(GlobalContext& context, const std::string& notificationId);
// Claims cards. The server says whether they complete a set. When it refuses they are taken back, and the action tells
// so.
CurrencyList ClaimCards(GlobalContext& context, const std::string& notificationId, Action onRefused);

}  // namespace GiftActions
