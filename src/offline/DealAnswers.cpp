// What is in the boxes, and what the banker offers for the kept one.
#include <cmath>
#include <numeric>
#include <random>

#include "engine/core/Contains.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/RoundGame.h"
#include "model/events/DealProgress.h"
#include "offline/Answers.h"
#include "schema/currency_types.h"
#include "schema/event_games.h"
#include "schema/event_requests.h"
#include "schema/model_types.h"
#include "schema/shop.h"

namespace {

// The boxes of one game stay as they are, however often they are asked for. Other players have others.
int32_t LevelIn(int32_t box, const DealOrNoDealMetaGameTemplate& event, OfflineGame& game) {
    const MetaGameProgress& progress = game.ProgressOf(event);
    std::vector<int32_t> levels(static_cast<size_t>(event.totalBoxAmount));
    std::iota(levels.begin(), levels.end(), 1);
    const int64_t player = protobuf::TextHash(game.player.playerId) + game.player.coreInfo->timeStartMetaGames;
    std::mt19937_64 dealer(
        static_cast<uint64_t>(player + progress.startTime + 7919 * int64_t{DealProgress::NumberOfGame(progress)}));
    for (size_t left = levels.size(); left > 1; --left) std::swap(levels[left - 1], levels[dealer() % left]);
    return levels[box - 1];
}

CurrencyList PrizeOf(int32_t level, const DealOrNoDealMetaGameTemplate& event, const OfflineGame& game) {
    const MetaGameReward* reward = event.rewards.Find(level);
    const CurrencyAmount* prize = reward && !reward->rewardkeys.empty()
                                      ? game.config.GetRewardKeyCurrencyAmount(reward->rewardkeys[0], game.LandNumber())
                                      : nullptr;
    return prize ? ListOf(*prize) : CurrencyList();
}

// What the shop takes in gems for so much of a currency.
double GemsFor(CurrencyType type, double amount, const OfflineGame& game) {
    if (type == CurrencyType::Premium) return amount;
    const int32_t land = game.LandNumber();
    for (const InGameProduct& product : game.config.inGameProducts) {
        const int64_t sold = product.currencyType == type ? product.GetRewardAmount(land, game.config) : 0;
        if (sold > 0 && product.cost)
            return amount * static_cast<double>(product.cost->amount) / static_cast<double>(sold);
    }
    return 0;
}
double CoinsFor(const CurrencyAmount& prize, const OfflineGame& game) {
    const CurrencyTemplate* currency = game.config.GetCurrencyById(prize.currencyTemplateId);
    const double amount = static_cast<double>(prize.amount);
    if (!currency || currency->currencyType == CurrencyType::Standard) return amount;
    const double gemsForACoin = GemsFor(CurrencyType::Standard, 1, game);
    return gemsForACoin > 0 ? GemsFor(currency->currencyType, amount, game) / gemsForACoin : 0;
}

// The banker pays in coins: at first a fourth of what the shut boxes are worth on average, in the end nearly all of it.
CurrencyList OfferFor(const std::vector<int32_t>& opened, const DealOrNoDealMetaGameTemplate& event,
                      const OfflineGame& game) {
    const int32_t boxes = event.totalBoxAmount, gone = static_cast<int32_t>(opened.size());
    if (gone == 0 || gone >= boxes) return {};
    double worth = 0;
    for (int32_t level = 1; level <= boxes; ++level) {
        if (Contains(opened, level)) continue;
        for (const CurrencyAmount& prize : PrizeOf(level, event, game)) worth += CoinsFor(prize, game);
    }
    const double share = 0.15 + 0.85 * gone / boxes, coins = std::max(1.0, worth / (boxes - gone) * share);
    const double step = std::pow(10, std::max(0.0, std::floor(std::log10(coins)) - 1));  // in round figures
    return ListOf(CurrencyType::Standard, static_cast<int64_t>(std::lround(coins / step) * step));
}

}  // namespace

static Shared<RespPickBoxDealOrNoDealMeta> AnswerPick(const ReqPickBoxDealOrNoDealMeta& request, OfflineGame& game) {
    using Status = PickBoxDealOrNoDealMetaStatus;
    const auto* event = game.FindEvent<DealOrNoDealMetaGameTemplate>(request.metaGameId);
    if (!event) return Refused(Status::MetaGameNotAvailable);
    MetaGameProgress& progress = game.ProgressOf(*event);
    if (!RoundGame::IsPlaying(progress)) return Refused(Status::NoGameInProgress);
    const int32_t box = request.pickedBoxNumber;
    const bool isLast = progress.lastClaimedLevel >= event->pickBoxRoundAmount;
    const bool isAllowed = isLast ? box == DealProgress::KeptBox(progress) : !DealProgress::IsTaken(progress, box);
    if (box < 1 || box > event->totalBoxAmount || !isAllowed) return Refused(Status::WrongReqParams);

    auto response = protobuf::Make<RespPickBoxDealOrNoDealMeta>();
    if (isLast) {
        response->rewardLevel = LevelIn(box, *event, game);
        game.Owe(*event, DealProgress::End, PrizeOf(response->rewardLevel, *event, game));
        return response;
    }
    if (progress.lastClaimedLevel > 0) {  // what is in the kept box stays a secret
        response->rewardLevel = LevelIn(box, *event, game);
        std::vector<int32_t> opened = DealProgress::OpenedLevels(progress);
        opened.push_back(response->rewardLevel);
        response->rewardsForOffer = OfferFor(opened, *event, game);
    }
    game.Owe(ListOf(event->associatedTournamentCurrency, 1));
    game.Owe(*event, [box, level = response->rewardLevel, offer = response->rewardsForOffer](MetaGameProgress& record) {
        DealProgress::Take(record, box, level, offer);
    });
    return response;
}
OFFLINE_ANSWER(PickBoxDealOrNoDealMeta, AnswerPick)

static Shared<RespAcceptOfferDealOrNoDealMeta> AnswerDeal(const ReqAcceptOfferDealOrNoDealMeta& request,
                                                          OfflineGame& game) {
    using Status = AcceptOfferDealOrNoDealMetaStatus;
    const auto* event = game.FindEvent<DealOrNoDealMetaGameTemplate>(request.metaGameId);
    if (!event) return Refused(Status::MetaGameNotAvailable);
    const MetaGameProgress& progress = game.ProgressOf(*event);
    if (!RoundGame::IsPlaying(progress)) return Refused(Status::NoGameInProgress);
    const int64_t offered = DealProgress::LastOffer(progress);  // on the land of that time
    if (offered < 1) return Refused(Status::NoOfferToAccept);
    auto response = protobuf::Make<RespAcceptOfferDealOrNoDealMeta>();
    response->rewardLevelForInitialBox = LevelIn(DealProgress::KeptBox(progress), *event, game);
    game.Owe(*event, DealProgress::End, ListOf(CurrencyType::Standard, offered));
    return response;
}
OFFLINE_ANSWER(AcceptOfferDealOrNoDealMeta, AnswerDeal)

static Shared<RespCheckBoxValueDealOrNoDealMeta> AnswerCheck(const ReqCheckBoxValueDealOrNoDealMeta& request,
                                                             OfflineGame& game) {
    using Status = CheckBoxValueDealOrNoDealMetaStatus;
    const auto* event = game.FindEvent<DealOrNoDealMetaGameTemplate>(request.metaGameId);
    if (!event) return Refused(Status::MetaGameNotAvailable);
    const MetaGameProgress& progress = game.ProgressOf(*event);
    if (!RoundGame::IsPlaying(progress)) return Refused(Status::NoGameInProgress);
    const int32_t box = request.pickedBoxNumber;
    if (box < 1 || box > event->totalBoxAmount || DealProgress::IsTaken(progress, box)) {
        return Refused(Status::WrongReqParams);
    }
    const CurrencyList price = request.watchAd ? CurrencyList() : ListOf(event->associatedSpecialTokenCurrency, 1);
    if (!game.TakePrice(price)) return Refused(Status::NotEnoughCurrency);
    game.Count(StatType::WatchAd, request.watchAd);
    auto response = protobuf::Make<RespCheckBoxValueDealOrNoDealMeta>();
    const MetaGameReward* reward = event->rewards.Find(LevelIn(box, *event, game));
    if (reward) response->rewardSize = reward->rewardSize;
    game.Owe(*event, [byVideo = request.watchAd, look = DealProgress::Look{box, response->rewardSize}](auto& record) {
        DealProgress::NoteLook(record, look);
        if (byVideo) DealProgress::NoteWatchedAd(record);
    });
    return response;
}
OFFLINE_ANSWER(CheckBoxValueDealOrNoDealMeta, AnswerCheck)
