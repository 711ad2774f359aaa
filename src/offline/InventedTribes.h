// The tribes of the offline game's people. They grow with their members' days, as those do.
#pragma once

#include "offline/Sailors.h"
#include "schema/tribe.h"

class InventedTribes {
public:
    InventedTribes(const GameConfig& config, int64_t nowMs);

    Shared<TribeBasicInfo> Head(int number) const;
    Shared<TribeTO> Whole(int number) const;
    int Find(std::string_view id) const;  // -1: none has it
    int FindByName(std::string_view name) const;

private:
    void AddTalk(TribeTO& tribe, int number) const;       // of the last hours
    int64_t Xp(const Sailor& sailor, double days) const;  // gathered in so many days
    double TreeDays() const;                              // since the wish tree was planted

    const GameConfig& config;
    const int64_t nowMs;
    const Sailors sailors;
    std::vector<std::vector<Sailor>> members;  // by tribe, the leader first
};

TribeMemberTO& AddMember(TribeTO& tribe, const Shared<PlayerInfoTO>& player, int64_t joinTimeMs);
// The tribe of that id; for one that nobody knows any other, under that id.
Shared<TribeTO> FindTribe(std::string_view id, const GameConfig& config, int64_t nowMs);
