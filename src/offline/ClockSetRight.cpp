#include "codec/Numbers.h"
#include "offline/Logins.h"
#include "schema/friends.h"

void SetTimesRight(PlayerTO& player, int64_t lastSeenMs, int64_t nowMs) {
    constexpr int64_t kDayMs = 86'400'000, kYearMs = 366 * kDayMs;
    const int64_t aheadMs = lastSeenMs - nowMs;
    if (aheadMs < kDayMs) return;
    protobuf::ForEachInt64(player, [=](std::string_view field, int64_t& value) {
        const bool isTime = !field.starts_with("amount") && field != "nextLoginTime";  // CountLoginDay sees to that one
        const bool wasNotedThen = value > lastSeenMs - kDayMs && value < lastSeenMs + kYearMs;
        if (isTime && wasNotedThen) value -= aheadMs;
    });
    for (SocialChatInfo& chat : player.social->socialChatInfo) {  // its lines are looked up by their time
        const auto lines = std::exchange(chat.socialChats, {});
        for (const SocialChatTO& line : lines) chat.socialChats.Put(line.time, line.Clone());
    }
}
