#include "model/TribeHelper.h"

#include "engine/core/Milliseconds.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "schema/player.h"
#include "schema/profiles.h"

void TribeHelper::Join(PlayerTO& player, const Shared<TribeTO>& tribe) {
    player.tribeInfos.Clear();
    player.tribeInfos.Put(tribe->tribeId, tribe);
    player.coreInfo->playerTribeInfo.Ensure().UpdateTribe(*tribe);
}

// The record may be without the tribe already: a server's copy of it can come with the news. A player who has left on
// their own is no longer among the members.
const TribeTO* TribeHelper::Remove(PlayerTO& player, const protobuf::Str& tribeId) {
    PlayerTribeInfo& membership = player.coreInfo->playerTribeInfo.Ensure();
    const bool isInOne = !membership.tribeId.empty();
    if (isInOne && !tribeId.empty() && tribeId != membership.tribeId) return nullptr;
    const TribeTO* own = std::as_const(player).tribeInfos.Find(isInOne ? membership.tribeId : tribeId);
    if (!isInOne && (!own || !own->IsPlayerMember(player.playerId))) return nullptr;
    membership.LeaveTribe();
    return own;
}

Shared<TribeBasicInfo> TribeHelper::HeadNow(const TribeTO& tribe, const PlayerTO& player) {
    Shared<TribeBasicInfo> head = tribe.tribeBasicInfo->Clone();
    const TribeMemberTO* own = tribe.tribeMembers.Find(player.playerId);
    if (own && own->playerInfo) {
        head->starSum += AmountOf(*player.coreInfo, CurrencyType::Stars) -
                         AmountOf(own->playerInfo->currencies, CurrencyType::Stars);
    }
    return head;
}

static int64_t CycleOf(const TribeTournamentConfig& seasons) {
    return (int64_t{seasons.seasonLengthInDays} + seasons.daysBetweenSeasons) * DayMS;
}

int64_t TribeHelper::GetCurrentTimeInTribeXPTournamentSeason(const TribeTournamentConfig& seasons, int64_t nowMs) {
    const int64_t elapsed = nowMs - seasons.startTime, cycle = CycleOf(seasons);
    return cycle == 0 ? elapsed : elapsed % cycle;
}
bool TribeHelper::IsTribeXPTournamentActive(const TribeTournamentConfig& seasons, int64_t nowMs) {
    return GetCurrentTimeInTribeXPTournamentSeason(seasons, nowMs) < seasons.seasonLengthInDays * DayMS;
}
int64_t TribeHelper::GetTribeXPTournamentEndTime(const TribeTournamentConfig& seasons, int64_t nowMs) {
    const int64_t cycle = CycleOf(seasons);
    if (cycle == 0) return seasons.startTime;
    return nowMs - GetCurrentTimeInTribeXPTournamentSeason(seasons, nowMs) + cycle;
}

// A record that nobody has brought up to date since the last season does not say when this one ends.
TribeHelper::Season TribeHelper::SeasonOf(const TribeTO& tribe, const TribeTournamentConfig& seasons, int64_t nowMs) {
    const int64_t known = tribe.tribeBasicInfo->xpTournamentEndTime;
    const int64_t nextStart = known > nowMs ? known : GetTribeXPTournamentEndTime(seasons, nowMs);
    const int64_t end = nextStart - seasons.daysBetweenSeasons * DayMS;
    const bool isOn = seasons.startTime < nowMs && nowMs < end;
    return {isOn, isOn ? end : nextStart};
}

int64_t TribeHelper::LevelOf(const TribeConfig& rules, int64_t xp) {
    int64_t reached = 1;
    for (const TribeLevel& level : rules.tribeLevels) {
        if (level.totalXpsToLevelUp <= xp) reached = std::max<int64_t>(reached, level.level);
    }
    return reached;
}
