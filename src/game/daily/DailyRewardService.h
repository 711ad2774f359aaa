// The reward for each day's first login: which it is, and showing it. The login's answer has credited it.
//
//     globalContext->dailyRewardService->ShowDailyRewardDialog(*globalContext, false);  // once nothing else is open
#pragma once

#include "config/CurrencyList.h"
#include "model/DailyPacks.h"

class GameConfigHandler;
class GlobalContext;

class DailyRewardService {
public:
    using Packs = DailyPacks::Packs;

    explicit DailyRewardService(GameConfigHandler& gameConfigHandler) : gameConfigHandler(gameConfigHandler) {}

    // The first call of a login decides: the week on the screen does not change under the player's eyes.
    void InitRewards(bool initialRewardSet, const PlayerTO& player);
    const Packs& sortedDailyRewards() const { return packs.days; }
    const Packs& sortedGiftRewards() const { return packs.gifts; }

    static int GetDayRewardNumber(const PlayerTO& player) { return DailyPacks::DayOfWeek(*player.coreInfo); }
    const DailyRewardPack* GetDayDailyRewards(int day) const;  // null: there is no such day
    int GetGiftIndex(const PlayerTO& player) const;            // today's; -1: none, as on most days
    const DailyRewardPack* GetGiftRewards(int giftIndex) const;

    // A reward that the player has not seen, as the game was closed, is shown again at the next start of that day.
    static void NoteGiven(const PlayerTO& player);  // once the record has the reward
    void OnLogin(GlobalContext& context, bool isNewDay, bool initialRewardSet);
    void NoteCollected(const PlayerTO& player) const;  // a gift may still follow
    static void NoteAllSeen();

    // At start-up there is something to collect; later it only tells how far the week is.
    void ShowDailyRewardDialog(GlobalContext& context, bool startup);

    static CurrencyList CurrenciesOf(const DailyRewardPack* pack, const GlobalContext& context);

private:
    CurrencyList OfToday(const GlobalContext& context) const;
    CurrencyList GiftOfToday(const GlobalContext& context) const;
    void ShowGift(GlobalContext& context) const;

    GameConfigHandler& gameConfigHandler;
    DailyPacks packs;
};
