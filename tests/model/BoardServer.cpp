#include "tests/model/BoardServer.h"

#include "schema/config.h"
#include "schema/config_types.h"

UI_TEMPLATE(BoardServer)

void BoardServer::Begin(GlobalContext& game) {
    context = &game;
    const PlayerTO& player = *game.player;
    for (const MergeItemTO& item : player.gameData->mergeItems) board[At(*item.position)] = item.Clone();
    for (const MergeItemTO& item : player.gameData->inventoryMergeItems) backpack.push_back(item.Clone());
    balances = TextOf(player.coreInfo->currencies);
}
void BoardServer::AddOutputs(const MergeItemTO& generator, const GeneratorOutputTO& output) {
    board.at(At(*generator.position))->generatorInfo->generatorOutputs.Add(output.Clone());
}

BoardServer::Item BoardServer::Take(const Position& position) {
    const auto found = board.find(At(position));
    if (found == board.end()) throw std::logic_error("nothing stands at " + position.ToString());
    Item item = found->second;
    board.erase(found);
    return item;
}
void BoardServer::Put(Item item, const Position& position) {
    item->position = position.Clone();
    if (!board.emplace(At(position), item).second) throw std::logic_error("two items at " + position.ToString());
}

void BoardServer::Merge(Item receiver, const MergeItemTO& moved) {
    const GameConfig& config = context->Config();
    const ItemLevelTemplate& next = *config.GetMergeItemLevel(receiver->groupId, receiver->level + 1);
    Item grown = next.CreateMergeItemTO(receiver->position->x, receiver->position->y);
    grown->generatorInfo = receiver->generatorInfo;
    if (const GeneratorTemplate* generator = config.GetMergeGeneratorTemplate(next.generatorId)) {
        grown->generatorInfo = protobuf::Make<GeneratorInfo>();
        grown->generatorInfo->generatorId = next.generatorId;
        auto& outputs = grown->generatorInfo->generatorOutputs;
        if (generator->generatorTemplateType == GeneratorTemplateType::Crate) {
            for (const MergeItemTO* crate : {std::as_const(receiver).get(), &moved}) {
                for (const auto& output : crate->generatorInfo->generatorOutputs) outputs.Add(output.Clone());
            }
        } else {
            for (const auto& output : generator->initialOutputs) outputs.Add(output.Clone());
        }
    }
    const Cell cell = At(*receiver->position);
    board[cell] = grown;
    std::replace(carried.begin(), carried.end(), receiver, grown);  // the client tells of the merged item in its place
    for (const Cell& side : {Cell{cell.first - 1, cell.second}, Cell{cell.first + 1, cell.second},
                             Cell{cell.first, cell.second - 1}, Cell{cell.first, cell.second + 1}}) {
        if (!board.contains(side)) continue;
        MergeItemStatus& status = board[side]->mergeItemStatus;
        if (status == MergeItemStatus::CoveredBlankBySand) {
            board.erase(side);
        } else if (status == MergeItemStatus::CoveredOpenBySand) {
            status = MergeItemStatus::Open;
        } else if (status == MergeItemStatus::CoveredBySand) {
            status = board[side]->generatorInfo ? MergeItemStatus::Open : MergeItemStatus::Locked;
        }
    }
}

void BoardServer::Apply(const Move& move, const MoveOrGenerateMergeItemsAudit& batch, size_t& created) {
    if (!move.from) return Put(batch.generatedItems[created++].Clone(), *move.to);
    if (!move.to) return void(Take(*move.from));
    if (move.from->x == -1 || move.to->x == -1) {
        const bool isTakenOut = move.from->x == -1;
        const auto slot = backpack.begin() + move.from->y;
        Item item = isTakenOut ? backpack.at(static_cast<size_t>(move.from->y)) : Take(*move.from);
        if (std::find(carried.begin(), carried.end(), item) == carried.end()) carried.push_back(item);
        if (isTakenOut) {
            backpack.erase(slot);
            Put(item, *move.to);
        } else {
            backpack.push_back(item);
        }
        return;
    }
    Item item = Take(*move.from);
    const auto target = board.find(At(*move.to));
    if (target == board.end()) return Put(item, *move.to);
    Item other = target->second;
    if (item->groupId == other->groupId && item->level == other->level && !item->bubbleStartTime &&
        !other->bubbleStartTime && context->Config().GetMergeItemLevel(item->groupId, item->level + 1)) {
        return Merge(other, *item);
    }
    if (other->mergeItemStatus != MergeItemStatus::Open) throw std::logic_error("changed places with a stuck item");
    Take(*move.to);
    Put(item, *move.to);
    Put(other, *move.from);
}

void BoardServer::Apply(const MoveOrGenerateMergeItemsAudit& batch) {
    size_t created = 0;
    carried.clear();
    for (const Move& move : batch.moves) Apply(move, batch, created);
    EXPECT_EQ(created, batch.generatedItems.size());
    ASSERT_EQ(carried.size(), batch.inventoryItems.size());
    for (size_t i = 0; i < carried.size(); ++i)
        carried[i]->generatorInfo = batch.inventoryItems[i].Clone()->generatorInfo;
    for (const MergeItemTO& gone : batch.removedItems) {
        const auto isSame = [&](const MergeItemTO& generator) { return generator.Equals(gone); };
        EXPECT_TRUE(!gone.IsGenerator() || std::ranges::any_of(batch.generators, isSame)) << gone.ToString();
    }
    for (const MergeItemTO& generator : batch.generators) {
        const auto found = board.find(At(*generator.position));
        if (found != board.end()) found->second->generatorInfo = generator.Clone()->generatorInfo;
    }
    for (const MergeItemTO& changed : batch.changedPositions) {
        const auto found = board.find(At(*changed.position));
        ASSERT_NE(found, board.end()) << changed.ToString();
        found->second->generatorInfo = changed.Clone()->generatorInfo;  // it may have given items before it was merged
        EXPECT_TRUE(found->second->Equals(changed)) << changed.ToString() << "\n" << found->second->ToString();
    }
}

template <class Audit>
void BoardServer::CheckBalances(const Audit& audit) {
    EXPECT_EQ(TextOf(audit.currenciesBefore), balances);
    balances = TextOf(audit.currenciesAfter);
}

void BoardServer::QueueAuditChange(std::shared_ptr<IAuditChange> change) {
    ++heard[change->AuditType()];
    const protobuf::Message* body = change->GetRequestBody();
    if (const auto* batch = dynamic_cast<const MoveOrGenerateMergeItemsAudit*>(body)) {
        CheckBalances(*batch);
        Apply(*batch);
    } else if (const auto* use = dynamic_cast<const UseItemAudit*>(body)) {
        CheckBalances(*use);
        Take(*use->itemPosition);
    } else if (const auto* sale = dynamic_cast<const SellItemAudit*>(body)) {
        CheckBalances(*sale);
        Take(*sale->itemPosition);
    } else if (const auto* freed = dynamic_cast<const BubblePayToBreakAudit*>(body)) {
        CheckBalances(*freed);
        board.at(At(*freed->itemPosition))->bubbleStartTime = 0;
    } else if (const auto* expired = dynamic_cast<const BubbleExpireToTransformAudit*>(body)) {
        const Position& cell = expired->itemPositions[0];
        const GameConfig& config = context->Config();
        const BubbleTemplate& kind =
            *config.GetBubbleById(config.GetMergeItemLevelById(Take(cell)->groupIdAndLevel())->bubbleId);
        Item item = config.GetMergeItemLevelById(kind.cooldownTransformToGroupIdAndLevel)->CreateMergeItemTO(0, 0);
        item->mergeItemSource = MergeItemSource::Bubble;
        Put(item, cell);
    } else if (const auto* unlocked = dynamic_cast<const RemoveMergeItemCooldownAudit*>(body)) {
        CheckBalances(*unlocked);
        board.at(At(*unlocked->itemPosition))->useNeedCooldown = false;
    } else if (const auto* started = dynamic_cast<const StartMergeItemCooldownAudit*>(body)) {
        board.at(At(*started->itemPosition))->useCooldownStartTime = started->startTime;
    } else if (const auto* slot = dynamic_cast<const PurchaseInventorySlotAudit*>(body)) {
        CheckBalances(*slot);
    }
}

void BoardServer::ExpectSameAs(const PlayerTO& player) const {
    EXPECT_EQ(player.gameData->mergeItems.size(), board.size());
    for (const MergeItemTO& item : player.gameData->mergeItems) {
        const auto found = board.find(At(*item.position));
        ASSERT_NE(found, board.end()) << item.ToString();
        ASSERT_TRUE(found->second->Equals(item)) << item.ToString() << "\n" << found->second->ToString();
    }
    ASSERT_EQ(player.gameData->inventoryMergeItems.size(), backpack.size());
    for (size_t i = 0; i < backpack.size(); ++i) {
        EXPECT_EQ(player.gameData->inventoryMergeItems[i].groupIdAndLevel(), backpack[i]->groupIdAndLevel());
    }
    EXPECT_EQ(TextOf(player.coreInfo->currencies), balances);
}
