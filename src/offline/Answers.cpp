#include "offline/Answers.h"

#include <limits>

#include "config/GameConfig.h"
#include "model/Days.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/RoundGame.h"
#include "schema/currency_types.h"
#include "schema/device_files.h"
#include "schema/items.h"
#include "schema/land_progress.h"
#include "schema/progress.h"
#include "schema/rewards.h"

namespace {
std::map<GameRequestType, OfflineAnswer>& Answers() {
    static std::map<GameRequestType, OfflineAnswer> all;
    return all;
}
}  // namespace

bool RegisterOfflineAnswer(GameRequestType type, OfflineAnswer answer) {
    if (Answers().emplace(type, std::move(answer)).second) return true;
    throw std::logic_error("two answers to " + protobuf::NameOf(type));
}

std::string OfflineMemory::Store() {
    return protobuf::MessageWriter::ToBytes(Of<LastingServerMemory>());
}
void OfflineMemory::Restore(std::string_view bytes) {
    auto stored = std::make_shared<LastingServerMemory>();
    protobuf::MessageReader::MergeFrom(*stored, bytes);
    subjects[typeid(LastingServerMemory)] = std::move(stored);
}

std::optional<std::string> AnswerRequest(GameRequestType type, std::string_view request, OfflineGame& game) {
    const auto found = Answers().find(type);
    if (found == Answers().end()) return std::nullopt;
    BeginDayWhenDue(game.Record());
    return found->second(request, game);
}

void OfflineGame::Owe(const CurrencyList& currencies) {
    CountCoins(currencies);
    const bool cardsBringStars = config.root->starRewards->rewardStarOnGainCard;
    CurrencyList others;
    for (size_t i = 0; i < currencies.size(); ++i) {
        const CurrencyAmount& given = currencies[i];
        if (!PlayerCurrencyServiceV2::IsCardCurrency(given, config)) {
            others.Add(currencies.At(i));
            continue;
        }
        const int stars = static_cast<int>(config.GetCurrencyById(given.currencyTemplateId)->rarity) + 1;
        Owe([card = currencies.At(i), stars = cardsBringStars ? stars : 0](PlayerTO& record) {
            const PlayerCurrencyService balances;
            PlayerCoreTO& core = *record.coreInfo;
            const Shared<CurrencyAmount> owned =
                balances.GetCurrency(core.lessUsedCurrencies, card->currencyTemplateId);
            if (owned->amount <= 0) balances.TopUpCurrency(core, CurrencyType::Stars, stars);
            balances.TopUpCurrency(core.lessUsedCurrencies, card->currencyTemplateId, card->amount);
        });
    }
    if (others.empty()) return;
    Owe([others](PlayerTO& record) { PlayerCurrencyService().TopUpCurrency(*record.coreInfo, others); });
}

void OfflineGame::Owe(const protobuf::MessageList<MergeItemTO>& crates) {
    if (crates.empty()) return;
    Owe([crates](PlayerTO& record) {
        for (const MergeItemTO& crate : crates) record.gameData->crateHolder.Add(crate.Clone());
    });
}

int32_t OfflineGame::LandNumber() const {
    return Core().landProgress->landNumber;
}
bool OfflineGame::IsRunning(const MetaGameTemplate& event) const {
    return MetaGameService::IsInProgress(player, config, event, nowMs);
}
MetaGameProgress& OfflineGame::ProgressOf(const MetaGameTemplate& event) {
    return MetaGameService::GetMetaGameProgress(player, event, config, nowMs);
}

void OfflineGame::Owe(std::function<void(const RecordNow&)> change) {
    Owe([change = std::move(change), &config = config, now = nowMs](PlayerTO& record) {
        change({record, config, now});
    });
}
void OfflineGame::Owe(const MetaGameTemplate& event, std::function<void(MetaGameProgress&)> change,
                      const CurrencyList& won) {
    CountCoins(won);
    const bool isGame = RoundGame::IsPlaying(ProgressOf(event));
    Owe([&event, isGame, won, change = std::move(change)](const RecordNow& record) {
        MetaGameProgress& progress =
            MetaGameService::GetMetaGameProgress(record.player, event, record.config, record.nowMs);
        if (isGame && !RoundGame::IsPlaying(progress)) return;
        change(progress);
        PlayerCurrencyService().TopUpCurrency(*record.player.coreInfo, won);
    });
}
void OfflineGame::Owe(const MetaGameProgress& progress) {
    Owe([after = progress.Clone()](const RecordNow& record) {
        const MetaGameTemplate* event = record.config.GetMetaGameById(after->id);
        const bool isOver = event && !MetaGameService::IsInProgress(record.player, record.config, *event, record.nowMs);
        if (!isOver) record.player.coreInfo->metaGameProgress.Put(after->id, after->Clone());
    });
}

bool OfflineGame::TakePrice(const CurrencyList& price) {
    if (isClientsRecord) return isPaid = true;
    const PlayerCurrencyService balances;
    return balances.HasEnoughCurrency(*player.coreInfo, price) && balances.ConsumeCurrencies(*player.coreInfo, price);
}

void OfflineGame::Count(StatType type, int64_t amount) {
    if (amount == 0) return;  // a counter begins with the first
    int32_t& count = player.coreInfo->stats.Ensure(protobuf::NameOf(type), &StatCount::statId).count;
    count = static_cast<int32_t>(std::min<int64_t>(count + amount, std::numeric_limits<int32_t>::max()));
}
void OfflineGame::CountCoins(const CurrencyList& won) {
    Count(StatType::CollectCoins, AmountOf(won, CurrencyType::Standard));
}
