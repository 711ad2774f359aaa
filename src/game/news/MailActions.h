// The letters that the makers send, some with gifts. The record may be replaced while they are being read, so they are
// named by their id.
#pragma once

#include <string_view>

#include "codec/Containers.h"
#include "config/CurrencyList.h"
#include "schema/forward/currency.h"
#include "schema/forward/friends.h"

class GlobalContext;

namespace MailActions {

CurrencyList RewardsOf(const MailboxMailInfo& mail, const GlobalContext& context);  // by the land that the player is on
void Read(GlobalContext& context, std::string_view mailId);           // mail with a gift stays new until it is claimed
CurrencyList Claim(GlobalContext& context, std::string_view mailId);  // credited already; none: nothing to claim

}  // namespace MailActions
