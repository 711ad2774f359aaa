#include "offline/Audits.h"

#include "codec/Codec.h"
#include "model/PlayerCurrencyService.h"
#include "offline/BoardReplay.h"
#include "offline/MarketStock.h"
#include "schema/all_audits.h"
#include "schema/board.h"
#include "schema/board_audits.h"
#include "schema/bots.h"
#include "schema/currency_types.h"
#include "schema/event_audits.h"
#include "schema/events.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/pets.h"
#include "schema/player_audits.h"
#include "schema/progress.h"
#include "schema/progress_audits.h"
#include "schema/social_audits.h"
#include "schema/tribe_audits.h"

namespace {

// ---- What only the server does. All else is done as the game does it: model/Effects.h.

void Take(const MoveOrGenerateMergeItemsAudit& audit, OfflineGame& game) {
    game.Count(StatType::Merge, ReplayMoves(audit, game.Record()));
}
// Two messages share one number. The one of the first lessons has no stage.
void Take(const UpdateTutorialStageAudit& audit, OfflineGame& game) {
    CompleteTutorialStageAudit completed;
    completed.tutorialStageId = audit.tutorialStageId;
    if (audit.stageNumber == 0) {
        TakeEffect(completed, game.Record());
    } else {
        TakeEffect(audit, game.Record());
    }
}

template <class Audit>
concept IsTakenHere = requires(const Audit& audit, OfflineGame& game) {
    Take(audit, game);
};
template <class Audit>
concept HasEffect = requires(const Audit& audit, OfflineGame& game) {
    TakeEffect(audit, game.Record());
};

// ---- Balances. Only the difference counts: the server may have given what the client has yet to hear of.

void TakeBalances(const CurrencyList& before, const CurrencyList& after, OfflineGame& game) {
    const std::string kOpenings = protobuf::NameOf(CurrencyType::AdChestReward);  // told like a balance, and none
    std::map<std::string, int64_t> changes;
    for (const CurrencyAmount& balance : after) changes[balance.currencyTemplateId.str()] += balance.amount;
    for (const CurrencyAmount& balance : before) changes[balance.currencyTemplateId.str()] -= balance.amount;
    for (const auto& [currency, change] : changes) {
        if (change == 0 || currency == kOpenings) continue;
        const bool isCard = PlayerCurrencyServiceV2::IsCardCurrency(CurrencyAmount(currency, change), game.config);
        Balances& balances = PlayerCurrencyServiceV2::BalancesOf(*game.player.coreInfo, isCard);
        const Shared<CurrencyAmount> balance = PlayerCurrencyService().GetCurrency(balances, currency);
        PlayerCurrencyService().TopUpCurrency(balances, currency, std::max(change, -balance->amount));
    }
}

template <class Audit>
std::string_view EventOf(const Audit& audit) {  // empty: of none
    if constexpr (requires { audit.metaGameId; }) return audit.metaGameId;
    if constexpr (requires { audit.metaId; }) return audit.metaId;
    return {};
}
// True: the event's run is over, and its end has paid all that it still held. The player may have taken the same before
// the game came to that end.
template <class Audit>
bool IsPaidByEnd(const Audit& audit, const OfflineGame& game) {
    if constexpr (requires { audit.currenciesAfter; }) {
        const MetaGameTemplate* event = game.config.GetMetaGameById(EventOf(audit));
        return event && !game.IsRunning(*event);
    }
    return false;
}

template <class Audit>
void TakeIntoRecord(const Audit& audit, OfflineGame& game) {
    if (IsPaidByEnd(audit, game)) return;
    if constexpr (std::is_same_v<Audit, PurchaseInGameProductAudit>) CheckPurchase(audit, game);
    if constexpr (requires { audit.currenciesAfter; }) {
        TakeBalances(audit.currenciesBefore, audit.currenciesAfter, game);
    }
    if constexpr (IsTakenHere<Audit>) {
        Take(audit, game);
    } else if constexpr (HasEffect<Audit>) {
        TakeEffect(audit, game.Record());
    }
}

template <class Audit>
void TakeWhole(const protobuf::Message& message, OfflineGame& game) {
    const auto& audit = static_cast<const Audit&>(message);
    game.FollowClient([&] { TakeIntoRecord(audit, game); });
    if constexpr (requires { audit.currenciesAfter; }) {
        const int64_t change = AmountOf(audit.currenciesAfter, CurrencyType::Standard) -
                               AmountOf(audit.currenciesBefore, CurrencyType::Standard);
        if (change > 0) game.Count(StatType::CollectCoins, change);
    }
    if constexpr (requires { audit.watchAd; }) game.Count(StatType::WatchAd, audit.watchAd);
    if constexpr (requires { audit.isFreeManaPotion; }) game.Count(StatType::WatchAd, audit.isFreeManaPotion);
}

struct Kind {
    const protobuf::ClassInfo* message;
    void (*take)(const protobuf::Message& audit, OfflineGame& game);
};

template <class... Audit, GameAuditChangeType... Type>
std::map<GameAuditChangeType, Kind> KindsOf(AuditChangeList<AuditChange<Audit, Type>...>) {
    return {{Type, Kind{&Audit::Info, TakeWhole<Audit>}}...};
}
const std::map<GameAuditChangeType, Kind>& Kinds() {
    static const std::map<GameAuditChangeType, Kind> all = [] {
        auto kinds = KindsOf(AllAuditChanges());
        // This one has all that either message of that number has.
        kinds[GameAuditChangeType::CompleteTutorialStage] = {&UpdateTutorialStageAudit::Info,
                                                             TakeWhole<UpdateTutorialStageAudit>};
        return kinds;
    }();
    return all;
}

void CountForAwards(GameAuditChangeType type, OfflineGame& game) {
    static const std::map<GameAuditChangeType, StatType> counted = {
        {GameAuditChangeType::UpgradeLandFeature, StatType::Build},
        {GameAuditChangeType::BuildSpecialLandMetaFeature, StatType::Build},
        {GameAuditChangeType::FixLandFeature, StatType::Fix},
        {GameAuditChangeType::CompleteQuest, StatType::CompleteQuests},
        {GameAuditChangeType::ClaimCurrencyRewardAd, StatType::WatchAd},
        {GameAuditChangeType::RemoveMergeItemCooldown, StatType::UnlockCrates},
        {GameAuditChangeType::SendCardToFriend, StatType::SendGift},
        {GameAuditChangeType::SendSocialGiftToFriend, StatType::SendGift},
        {GameAuditChangeType::ProcessSocialGift, StatType::RecieveGift},
    };
    const auto stat = counted.find(type);
    if (stat != counted.end()) game.Count(stat->second);
}

// What the features do with audits. Made when the first one registers, which may be before the other statics here
// exist.
std::multimap<GameAuditChangeType, OfflineAudit>& Features() {
    static std::multimap<GameAuditChangeType, OfflineAudit> all;
    return all;
}

}  // namespace

bool RegisterOfflineAudit(GameAuditChangeType type, OfflineAudit take) {
    Features().emplace(type, std::move(take));
    return true;
}

void TakeAudit(GameAuditChangeType type, const protobuf::Message& audit, OfflineGame& game) {
    Kinds().at(type).take(audit, game);
    CountForAwards(type, game);
    const auto [first, last] = Features().equal_range(type);
    for (auto feature = first; feature != last; ++feature) feature->second(audit, game);
}

void TakeAudit(GameAuditChangeType type, std::string_view bytes, OfflineGame& game) {
    const auto kind = Kinds().find(type);
    if (kind == Kinds().end()) return;
    const protobuf::AnyShared audit(kind->second.message->create());
    protobuf::MessageReader::MergeFrom(*audit.Get(), bytes);
    TakeAudit(type, *audit.Get(), game);
}
