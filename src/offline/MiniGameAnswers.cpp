// Tickets of the merge board and the mini games that they are for.
#include "config/GameConfig.h"
#include "engine/core/Milliseconds.h"
#include "model/BoardRecord.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "model/Turns.h"
#include "offline/Answers.h"
#include "offline/BoardItems.h"
#include "offline/Crates.h"
#include "offline/Draws.h"
#include "offline/NextResults.h"
#include "offline/SpinAnswers.h"
#include "schema/config_types.h"
#include "schema/land_progress.h"
#include "schema/mini_game_requests.h"
#include "schema/mini_games.h"
#include "schema/model_types.h"
#include "schema/rewards.h"

using protobuf::Make;

namespace {

Shared<MiniGameTicketInfo> TicketFor(const std::string& miniGameId, const OfflineGame& game) {
    const MiniGameTicketInfo* ticket = std::as_const(game.player.gameData->miniGameTickets).Find(miniGameId);
    if (ticket) return ticket->Clone();
    auto first = Make<MiniGameTicketInfo>();
    first->ticketId = miniGameId;
    return first;
}
void Keep(const Shared<MiniGameTicketInfo>& ticket, OfflineGame& game) {
    game.Owe([kept = ticket->Clone()](PlayerTO& record) {
        record.gameData->miniGameTickets.Put(kept->ticketId, kept->Clone());
    });
}

}  // namespace

static Shared<RespRedeemMiniGameTicket> AnswerRedeem(const ReqRedeemMiniGameTicket& request, OfflineGame& game) {
    const Shared<MergeItemTO> item = request.itemPosition
                                         ? BoardRecord::ItemAt(*game.player.gameData, *request.itemPosition)
                                         : Shared<MergeItemTO>();
    if (!item || item->mergeItemStatus != MergeItemStatus::Open) {
        return Refused(RedeemMiniGameTicketStatus::ItemDoesNotExist);
    }
    const ItemLevelTemplate* level = game.config.GetMergeItemLevelById(item->groupIdAndLevel());
    if (!level || level->itemType != ItemType::GainTicket || !level->usable) {
        return Refused(RedeemMiniGameTicketStatus::ItemCannotBeRedeemed);
    }
    Shared<MiniGameTicketInfo> ticket = TicketFor(std::string(protobuf::NameOf(level->miniGameType)), game);
    ticket->miniGameType = level->miniGameType;
    ticket->amount = std::max<int32_t>(ticket->amount, 0) + 1;
    if (ticket->ticketStatus == TicketStatus::Rewarded) ticket->ticketStatus = TicketStatus::NotInUse;
    auto response = Make<RespRedeemMiniGameTicket>();
    response->miniGameTicketInfo = ticket;
    Keep(ticket, game);
    game.Owe([position = item->position->Clone()](PlayerTO& record) {
        BoardRecord::RemoveItemAt(*record.gameData, *position);
    });
    return response;
}
OFFLINE_ANSWER(RedeemMiniGameTicket, AnswerRedeem)

static PlayMiniGameStatus PayReplay(const MiniGameTemplate& machine, bool hasWatchedAd, MiniGameTicketInfo& ticket,
                                    OfflineGame& game) {
    if (hasWatchedAd) {
        if (game.nowMs - ticket.lastAdsWatchTime < machine.adsToReplayCooldownHours * HourMS) {
            return PlayMiniGameStatus::WatchAdInCooldown;
        }
        ticket.lastAdsWatchTime = game.nowMs;
        game.Count(StatType::WatchAd);
        return PlayMiniGameStatus::NoError;
    }
    const CurrencyList price = machine.costToReplay ? ListOf(*machine.costToReplay) : CurrencyList();
    return game.TakePrice(price) ? PlayMiniGameStatus::NoError : PlayMiniGameStatus::NotEnoughCurrency;
}

// Before the land that brings cards a chest would be empty.
static protobuf::MessageList<PrizeWeight> PossiblePrizes(const MiniGameTemplate& machine, const OfflineGame& game) {
    const bool areChestsOpen = PlayerHelper::AreChestsUnlocked(game.Core(), game.config);
    protobuf::MessageList<PrizeWeight> possible;
    for (const PrizeWeight& place : machine.prizeWeights) {
        const MiniGamePrize* prize = game.config.miniGamePrizes.Find(place.prizeId);
        if (areChestsOpen || !prize || prize->rewardChests.empty()) possible.Add(place.Clone());
    }
    return possible;
}

static const PrizeWeight* ChoosePrize(const protobuf::MessageList<PrizeWeight>& prizes, OfflineGame& game) {
    const auto forced = TakeFirst(game.memory.Of<NextResults>().miniGamePositions);
    for (const PrizeWeight& prize : prizes) {
        if (forced && prize.position == *forced) return &prize;
    }
    return DrawByWeight(prizes);
}

static Shared<RespPlayMiniGame> AnswerPlay(const ReqPlayMiniGame& request, OfflineGame& game) {
    auto response = Make<RespPlayMiniGame>();
    const MiniGameTemplate* machine = game.config.miniGames.Find(request.miniGameId);
    Shared<MiniGameTicketInfo> ticket = TicketFor(request.miniGameId.str(), game);
    response->miniGameTicketInfo = ticket;
    if (!machine) {
        response->status = PlayMiniGameStatus::MiniGameNotAvailable;
    } else if (ticket->amount < 1 || ticket->ticketStatus == TicketStatus::Rewarded) {
        response->status = PlayMiniGameStatus::NotEnoughTickets;
    } else if (ticket->ticketStatus == TicketStatus::InUse) {
        response->status = PayReplay(*machine, request.hasWatchedAd, *ticket, game);
    }
    if (response->status != PlayMiniGameStatus::NoError) return response;
    const auto prizes = PossiblePrizes(*machine, game);
    const PrizeWeight* prize = ChoosePrize(prizes, game);
    response->pickedPrize = prize->Clone();
    ticket->ticketStatus = TicketStatus::InUse;
    ticket->position = prize->position;
    ticket->prizeId = prize->prizeId;
    Keep(ticket, game);
    return response;
}
OFFLINE_ANSWER(PlayMiniGame, AnswerPlay)

static Shared<RespClaimMiniGameReward> AnswerClaim(const ReqClaimMiniGameReward& request, OfflineGame& game) {
    Shared<MiniGameTicketInfo> ticket = TicketFor(request.miniGameId.str(), game);
    const MiniGamePrize* prize = game.config.miniGamePrizes.Find(ticket->prizeId);
    if (!prize || ticket->amount < 1 || ticket->ticketStatus != TicketStatus::InUse) {
        return Refused(ClaimMiniGameRewardStatus::Error);
    }
    auto response = Make<RespClaimMiniGameReward>();
    response->currenciesRewarded = game.config.GetRewardKeyCurrencyAmounts(prize->rewardKeys, game.LandNumber());
    response->gameStateAfterClaiming = prize->gameStateAfterClaiming;
    game.Owe([fight = prize->gameStateAfterClaiming](PlayerTO& record) { BeginFight(record, fight); });
    NoteFightWithoutBet(game, prize->gameStateAfterClaiming);
    response->rewardChests = prize->rewardChests;
    if (!prize->rewardItems.empty()) {
        response->rewardCrates.Add(MakeRewardCrate(game.config, prize->rewardItems));
    }
    ticket->amount = ticket->amount - 1;
    ticket->ticketStatus = ticket->amount > 0 ? TicketStatus::NotInUse : TicketStatus::Rewarded;
    response->miniGameTicketInfo = ticket;
    Keep(ticket, game);
    game.Owe(response->currenciesRewarded);
    game.Owe(response->rewardCrates);
    game.Owe([prize](PlayerTO& record) { PlayerService::AddChests(*record.gameData, prize->rewardChests); });
    return response;
}
OFFLINE_ANSWER(ClaimMiniGameReward, AnswerClaim)
