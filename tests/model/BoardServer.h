// Counts the player's board again from what the client tells, as the game server does: by the moves alone, with its own
// idea of the rules. Whatever else the client tells of the board must be true of this one, too.
#pragma once

#include "config/MergeItems.h"
#include "model/PlayerCurrencyService.h"
#include "schema/board.h"
#include "schema/board_audits.h"
#include "schema/items.h"
#include "schema/model_types.h"
#include "tests/model/ActionsTest.h"

class BoardServer : public MockGameRpcService {
    UI_COMPONENT(BoardServer, MockGameRpcService)
public:
    using Item = Shared<MergeItemTO>;

    void Begin(GlobalContext& context);  // copies the record as it is now
    void QueueAuditChange(std::shared_ptr<IAuditChange> change) override;
    void AddReward(const MergeItemTO& crate) { holder.push_back(crate.Clone()); }
    void AddOutputs(const MergeItemTO& generator, const GeneratorOutputTO& output);
    void ExpectSameAs(const PlayerTO& player) const;

    std::map<GameAuditChangeType, int> heard;

private:
    using Cell = std::pair<int32_t, int32_t>;
    static Cell At(const Position& position) { return {position.x, position.y}; }
    Item Take(const Position& position);
    void Put(Item item, const Position& position);
    void Apply(const Move& move, const MoveOrGenerateMergeItemsAudit& batch, size_t& created);
    void Merge(Item receiver, const MergeItemTO& moved);
    void Apply(const MoveOrGenerateMergeItemsAudit& batch);
    template <class Audit>
    void CheckBalances(const Audit& audit);

    Ref<GlobalContext> context;
    std::map<Cell, Item> board;
    std::vector<Item> backpack, holder, carried;  // carried: into the backpack or out of it, in this batch
    std::string balances;                         // as last told
};
