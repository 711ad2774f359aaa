// What the player does on a bingo card. Its rules: model/events/BingoRules.h.
#pragma once

#include "events/base/TournamentOf.h"
#include "events/bingo/BingoCall.h"
#include "model/events/BingoRules.h"

template <class Rules>
class BingoOf : public TournamentOf<Rules> {
public:
    using TournamentOf<Rules>::TournamentOf;

    bool CanCallBingo(const PlayerTO& player, const MetaGameProgress& progress) const {
        return !BingoCall::WasGranted(progress) && this->IsComplete(player);
    }
    std::string_view GetDispenseTokenSpriteName(const GameConfig&) const override { return this->event.tokenIcon; }
};

class Bingo final : public BingoOf<BingoRules> {
public:
    using BingoOf::BingoOf;
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override;
};

class BingoWithBalls final : public BingoOf<BingoWithBallsRules> {
public:
    using BingoOf::BingoOf;
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override;

    // The prizes of lines that were completed since the last time; the player has them at once.
    CurrencyList ClaimLines(GlobalContext& context) const;
};
