// The tribes of the offline game's people. They grow with their members' days, as those do.
#pragma once

#include <map>
#include <set>
#include <string>

#include "offline/Sailors.h"
#include "schema/forward/config.h"
#include "schema/forward/tribes.h"
#include "schema/player.h"
#include "schema/translation.h"
#include "schema/tribe.h"

class InventedTribes {
public:
    InventedTribes(const GameConfig& config, int64_t nowMs, Language language = Language::English);

    Shared<TribeBasicInfo> Head(int number) const;
    Shared<TribeTO> Whole(int number) const;
    int Find(std::string_view id) const;  // -1: none has it
    int FindByName(std::string_view name) const;
    int64_t TreeStartMs() const;  // all tribes plant their wish trees on the same day

    // Brings up to date what a member has done in the tribe.
    void GoOn(TribeMemberTO& member, int64_t treeStartMs) const;
    int64_t XpOfSeason(const TribeMemberTO& member) const;  // of the tournament that goes on now
    void RenewMembers(TribeTO& tribe) const;                // of one of these tribes: some stop playing, others begin

    // Adds what members have said since that time. Some ask for cards, mostly for one that the player can spare.
    void AddTalk(TribeTO& tribe, int64_t sinceMs, const PlayerTO& player) const;

private:
    int64_t NumberOf(const TribeMemberTO& member) const;
    double SeasonDays() const;

    const GameConfig& config;
    const int64_t nowMs;
    const Language language;
    const Sailors sailors;
    std::vector<std::vector<Sailor>> members;  // by tribe, the leader first
};

void NoteReachedRewards(TribeWishTreeTO& tree, const GameConfig& config, int64_t nowMs);

struct TribesThatWait {
    std::map<std::string, protobuf::Str> byNotification;  // tribes, by the id of their invitation or acceptance
    std::set<std::string> askedByPlayer;                  // yet to answer; forgotten once the player joins a tribe
};

void CountMembers(TribeTO& tribe);  // and their stars
TribeMemberTO& AddMember(TribeTO& tribe, const Shared<PlayerInfoTO>& player, int64_t joinTimeMs);
// The tribe of that id. For an id that nobody knows it is any tribe, under that id.
Shared<TribeTO> FindTribe(std::string_view id, const GameConfig& config, int64_t nowMs,
                          Language language = Language::English);
