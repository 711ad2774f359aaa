// Somebody who plays the merge board sensibly, on the real rules and tables. The offline server's answers are there at
// once.
//
//     BoardPlayer player(run, server.memory);
//     while (player.PlayBoard()) {}
//     player.Build();
#pragma once

#include <string>

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "codec/Codec.h"
#include "devtools/GameRun.h"
#include "game/board/items/MergeItemService.h"
#include "model/PlayerCurrencyService.h"
#include "offline/Answers.h"
#include "schema/config_types.h"

class BoardPlayer {
public:
    BoardPlayer(GameRun& run, OfflineMemory& memory) : run(run), context(run.Context()), memory(memory) {}
    virtual ~BoardPlayer() = default;

    bool PlayBoard();  // does one thing; false if there is nothing to do
    int Build();       // builds the cheapest first, land after land, while the coins last; returns how many steps

    PlayerTO& Player() const { return *context.player; }
    PlayerGameDataTO& GameData() const { return *Player().gameData; }
    int Land() const;
    int64_t Balance(CurrencyType type) const {
        return context.playerCurrencyService->GetTotalAvailableCurrencyAmount(*Player().coreInfo, type);
    }
    template <class Resp, class Req>
    Shared<Resp> Ask(GameRequestType type, const Req& request, bool isPaid = true) {
        OfflineGame game{context.Config(), Player(), memory, context.serverTime->NowMs()};
        game.isClientsRecord = isPaid;
        const auto bytes = AnswerRequest(type, protobuf::MessageWriter::ToBytes(request), game);
        for (const RecordChange& change : game.owed) change(Player());
        return protobuf::MessageReader::Read<Resp>(bytes.value());
    }

    int delivered = 0;  // quests

protected:
    virtual void Spend(double /*seconds*/) {}  // told after each action how long a person needs for it
    virtual void Fight(GameState) {}           // told when a delivered quest brings a fight

    GameRun& run;
    GlobalContext& context;
    OfflineMemory& memory;

private:
    using Item = MergeItemService::Item;
    int Spare(const std::string& itemId) const;  // how many of these items no quest waits for
    std::vector<Item> OpenItems() const;
    bool Deliver();
    bool Use();
    bool Merge();
    bool Brings(const MergeItemTO& generator) const;
    bool Dispense();
    bool Sell(int fromLevel);
};
