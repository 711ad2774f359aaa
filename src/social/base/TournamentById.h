// A tournament as the configuration of today has it:
//
//     if (const TournamentById tournament(config, eventId)) Show(tournament->EntriesPerLeaderboard());
#pragma once

#include "config/GameConfig.h"
#include "model/MetaGame.h"

class TournamentById {
public:
    TournamentById(const GameConfig& config, const std::string& id)
        : event(id.empty() ? nullptr : config.GetMetaGameById(id)), game(event ? MetaGame::Of(*event) : nullptr) {}
    explicit operator bool() const { return game && game->AsTournament(); }
    const ITournamentMetaGame* operator->() const { return game->AsTournament(); }
    const ITournamentMetaGame& operator*() const { return *game->AsTournament(); }
    const MetaGameTemplate& Event() const { return *event; }

private:
    const MetaGameTemplate* event;
    std::unique_ptr<const MetaGame> game;
};
