#include "offline/Logins.h"

#include "engine/scene/Scene.h"
#include "offline/PurchaseAnswers.h"
#include "offline/TribeDays.h"
#include "schema/board_requests.h"
#include "schema/friends.h"
#include "schema/login_requests.h"
#include "schema/social.h"

// Keeps only the latest lines of each talk with a friend, as the whole record is saved after every action.
static void ForgetOldTalk(OfflineGame& game) {
    const int32_t most = game.config.root->socialChatConfig->chatMaxSize;
    for (SocialChatInfo& chat : game.player.social->socialChatInfo) {
        auto& lines = chat.socialChats;
        while (most > 0 && lines.size() > static_cast<size_t>(most)) {
            const int64_t oldest = lines.begin()->time;
            lines.Erase(oldest);
        }
    }
}

Shared<RespSync> BringUpToDate(OfflineGame& game, std::optional<int64_t> lastSeenMs) {
    auto brought = protobuf::Make<RespSync>();
    const auto run = [](const char* name, const std::function<void()>& step) { RunGuarded(name, nullptr, step); };
    run("removed content", [&] { ClearRemovedContent(game); });
    run("new generators", [&] { BringNewGenerators(game); });
    run("new events", [&] { DrawForNewEvents(game); });
    run("old crates", [&] { brought->crateCleanResult = ClearOldCrates(game); });
    run("tribe", [&] { BringTribeUpToDate(game); });
    run("target", [&] { ChooseTarget(game); });
    run("videos", [&] { ChooseTodaysVideos(game); });
    run("offers", [&] { PurchaseAnswers::ListOffers(game); });
    if (!lastSeenMs) return brought;
    run("mail", [&] { BringWeeklyMail(game); });
    run("old talk", [&] { ForgetOldTalk(game); });
    run("login day", [&] {
        const LoginDay day = CountLoginDay(game, *lastSeenMs);
        brought->isNewDailyLogin = day.isNew;
        brought->isInitialLoginReward = day.isInitial;
    });
    run("absence", [&] { brought->offlineRewards = GiveForAbsence(game, *lastSeenMs); });
    return brought;
}
