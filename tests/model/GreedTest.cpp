// Players who know what to ask the game server for. It gives nothing for nothing, and every request has an end.
#include <map>
#include <random>

#include "codec/Fields.h"
#include "codec/Registry.h"
#include "engine/device/Resources.h"
#include "model/EventNotes.h"
#include "model/MetaGameService.h"
#include "offline/InventedTribes.h"
#include "offline/Logins.h"
#include "offline/PurchaseAnswers.h"
#include "schema/board.h"
#include "schema/combat_requests.h"
#include "schema/currency_types.h"
#include "schema/daily.h"
#include "schema/event_games.h"
#include "schema/event_requests.h"
#include "schema/events.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/progress.h"
#include "schema/shop.h"
#include "schema/shop_requests.h"
#include "schema/spin.h"
#include "schema/tribe_requests.h"
#include "schema/tribes.h"
#include "tests/model/OfflineAnswers.h"

namespace {

using protobuf::AnyShared;

// The game's own configuration, and a player for whom all is open.
class Greed : public OfflineAnswers {
protected:
    Greed() : OfflineAnswers("{}", "{}") {
        Resources::SetFolder(ASSETS_FOLDER);
        protobuf::RegisterPolymorphicMessages();
        config = protobuf::MessageReader::Read<GameConfig>(*Resources::Read("config.bytes"));
        player = NewPlayer(*config, kNowMs, "readyplayer.bytes");
        isClientsRecord = false;
        OfflineGame game{*config, *player, memory, kNowMs, isClientsRecord};
        FillNewPlayer(game);
    }

    static const protobuf::ClassInfo* RequestOf(GameRequestType type) {
        const std::string name = "Req" + protobuf::NameOf(type);
        const protobuf::ClassInfo* nearest = nullptr;  // "ReqRaidPlayer" for "Raid"
        for (const protobuf::ClassInfo* known : protobuf::AllClasses()) {
            const bool fits = known->create && std::string_view(known->name).starts_with(name);
            if (fits && (!nearest || std::string_view(known->name) < nearest->name)) nearest = known;
        }
        return nearest;
    }
    void Send(GameRequestType type, const protobuf::Message& request) {
        OfflineGame game{*config, *player, memory, kNowMs, isClientsRecord};
        try {
            AnswerRequest(type, protobuf::MessageWriter::ToBytes(request), game);
        } catch (const RequestRefused&) {
            return;
        }
        for (const RecordChange& change : game.owed) change(*player);
    }

    std::map<std::string, int64_t> Riches() const {
        std::map<std::string, int64_t> all;
        const PlayerCoreTO& core = *std::as_const(*player).coreInfo;
        for (const auto* balances : {&core.currencies, &core.lessUsedCurrencies}) {
            for (const CurrencyAmount& one : *balances) all[one.currencyTemplateId.str()] += one.amount;
        }
        all["crates"] = static_cast<int64_t>(player->gameData->crateHolder.size());
        for (const RewardChestInfo& one : player->gameData->rewardChests) all["chests"] += one.numberOfFreeOpenings;
        return all;
    }
    std::string GainSince(std::map<std::string, int64_t> before) const {
        std::string gain;
        for (const auto& [name, amount] : Riches()) {
            if (amount > before[name]) gain += " " + name + " +" + std::to_string(amount - before[name]);
        }
        return gain;
    }
};

TEST_F(Greed, GetsNoLessForAGemFromALargerPack) {
    for (const int32_t land : {1, 20, 60}) {
        std::map<std::string, std::map<int64_t, int64_t>> packs;  // of each thing the amount by its price
        for (const InGameProduct& pack : config->inGameProducts) {
            const std::string what = pack.name.empty() ? protobuf::NameOf(pack.currencyType) : pack.name.str();
            packs[what][pack.cost->amount] = pack.GetRewardAmount(land, *config);
        }
        for (const auto& [what, amounts] : packs) {
            for (auto pack = std::next(amounts.begin()); pack != amounts.end(); ++pack) {
                const auto& [price, amount] = *std::prev(pack);
                EXPECT_GE(pack->second * price, amount * pack->first)
                    << what << " for " << pack->first << " on " << land;
            }
        }
    }
}

TEST_F(Greed, GetsMoreFromAFullerPiggyBank) {
    const auto* bank = dynamic_cast<const PiggyBankMetaGameTemplate*>(config->GetMetaGameById("PiggyBank"));
    ASSERT_TRUE(bank);
    int64_t last = 0;
    for (const PiggyBankGoal& goal : bank->goals) {
        NoteOf(MetaGameService::GetMetaGameProgress(*player, *bank, *config, kNowMs), EventNote::Progressive)
            .longValue = goal.pointsRequired;
        const CurrencyList content = PurchaseAnswers::ContentOf(*config, *player, bank->productId, kNowMs);
        ASSERT_EQ(content.size(), 1u);
        EXPECT_GT(content[0].amount, last) << goal.pointsRequired;
        last = content[0].amount;
    }
}

TEST_F(Greed, IsNotPaidForNothingWhenThePiggyBankHasLeftTheConfiguration) {
    ReqProcessInAppPurchase purchase;
    purchase.product.Ensure().iapId = "com.tallowbay.game.piggybank";
    purchase.receipt.Ensure().TransactionID = "1";
    const Shared<MetaGameTemplate> bank = config->metaGames.Get("PiggyBank");
    config->metaGames.Erase("PiggyBank");
    const auto before = Riches();
    Send(GameRequestType::ProcessInAppPurchase, purchase);
    config->metaGames.Put("PiggyBank", bank);
    Send(GameRequestType::ProcessInAppPurchase, purchase);  // the store brings it again
    EXPECT_NE(GainSince(before), "");
}

TEST_F(Greed, CanHaveTheLastOfAllAwards) {
    int32_t cards = 0;
    for (const CurrencyTemplate& one : config->currencies) cards += one.currencyType == CurrencyType::Cards;
    const std::pair<const char*, int32_t> most[] = {
        {"CompleteDestination", static_cast<int32_t>(config->lands.size()) - 1}, {"CollectCard", cards}};
    for (const auto& [award, count] : most) {
        const AchievementSetTemplate* set = config->achievementSets.Find(award);
        ASSERT_TRUE(set && !set->achievements.empty()) << award;
        EXPECT_LE(set->achievements[set->achievements.size() - 1].requiredStatCount, count) << award;
    }
}

TEST_F(Greed, BringsNothing) {
    const struct {
        GameRequestType type;
        const char* request;
        const char* gain = "";  // what three such requests bring together
    } rows[] = {
        {GameRequestType::Spin, R"({"numOfSpins": -1000000})"},
        {GameRequestType::Spin, "{}"},
        {GameRequestType::Spin, R"({"numOfSpins": 1000000000})"},
        {GameRequestType::AttackPlayer, "{}"},
        {GameRequestType::Raid, "{}"},
        {GameRequestType::TradeInWildCard, R"({"wildCardCurrencyId": "Standard", "cardToTradeForId": "BAKERY_5star"})"},
        {GameRequestType::PurchaseInGameLadderBundle, R"({"bundleId": "ladder6"})"},
        {GameRequestType::PurchaseInGameLadderBundle, R"({"bundleId": "ladder6", "ladderMetaGameId": "Ladder"})"},
        {GameRequestType::AttachFacebook, R"({"facebookId": "a"})", " Premium +25"},
        {GameRequestType::CallBingo, R"({"bingoMetaGameId": "Raid"})"},
        {GameRequestType::OpenChest, R"({"chestId": "wood", "chestLocation": "TribeMarket"})"},
        {GameRequestType::ProcessInAppPurchase,
         R"({"receipt": {"TransactionID": "1"}, "bundleProductId": "com.tallowbay.game.Weekend"})",
         " Energy +100 Premium +60 Spins +200 chests +1"},
        {GameRequestType::ProcessInAppPurchase,
         R"({"receipt": {"TransactionID": "2"}, "bundleProductId": "com.tallowbay.game.Weekend"})",
         " Energy +100 Premium +60 Spins +200 chests +1"},
    };
    for (const auto& row : rows) {
        const auto before = Riches();
        const AnyShared request(RequestOf(row.type)->create());
        protobuf::MergeFromJson(*request.Get(), row.request);
        for (int time = 0; time < 3; ++time) Send(row.type, *request.Get());
        EXPECT_EQ(GainSince(before), row.gain) << protobuf::NameOf(row.type) << " " << row.request;
    }
}

// An attack pays by the bet of the turn that has led to it, and once.
TEST_F(Greed, DoesNotRaiseTheBetAfterwards) {
    ReqSpin spin;
    spin.numOfSpins = 1'000'000'000;
    Send(GameRequestType::Spin, spin);
    player->gameData->gameState = GameState::Attack;
    const int64_t before = Riches()["Standard"];
    for (int time = 0; time < 3; ++time) Send(GameRequestType::AttackPlayer, ReqAttackPlayer());
    EXPECT_NEAR(static_cast<double>(Riches()["Standard"] - before), 40'000, 30'000) << "pets may help";
}

// One ticket is one game: it ends with the first empty burrow, or the last.
TEST_F(Greed, DigsNoFurther) {
    const auto* event = dynamic_cast<const EasterBunnyMetaGameTemplate*>(config->GetMetaGameById("EasterBunny"));
    ASSERT_TRUE(event);
    PlayerCurrencyService().TopUpCurrency(player->coreInfo->currencies, event->associatedCurrency,
                                          event->requiredCurrencyAmountPerPlay);
    ReqStartEasterBunnyMeta start;
    start.metaGameId = event->id;
    Send(GameRequestType::StartEasterBunnyMeta, start);
    ReqPlayEasterBunnyMeta dig;
    dig.metaGameId = event->id;
    for (int time = 0; time < 100; ++time) Send(GameRequestType::PlayEasterBunnyMeta, dig);
    EXPECT_LE(Riches()[event->associatedTournamentCurrency.str()], static_cast<int64_t>(event->rewards.size()));
}

TEST_F(Greed, OpensNoTribe) {
    auto tribe = FindTribe("tribe-7", *config, kNowMs);
    const auto join = [&](JoinTribeType how, const char* notification) {
        player->tribeInfos.Put(tribe->tribeId, tribe->Clone());
        ReqJoinTribe request;
        request.tribeId = tribe->tribeId;
        request.joinTribeType = how;
        request.notificationId = notification;
        player->coreInfo->playerTribeInfo = {};
        return Ask<RespJoinTribe>(GameRequestType::JoinTribe, request)->status == JoinTribeStatus::NoError;
    };
    TribeBasicInfo& head = tribe->tribeBasicInfo.Ensure();
    head.minStarToJoin = 0;
    head.tribeVisibilityType = TribeVisibilityType::Open;
    EXPECT_TRUE(join(JoinTribeType::JoinOpen, ""));
    head.minStarToJoin = 1'000'000'000;
    EXPECT_FALSE(join(JoinTribeType::JoinOpen, ""));
    head.tribeVisibilityType = TribeVisibilityType::Approve;
    head.minStarToJoin = 0;
    EXPECT_FALSE(join(JoinTribeType::JoinOpen, ""));
    EXPECT_FALSE(join(JoinTribeType::ApplyAcceptedAndJoin, "never sent"));
    memory.Of<TribesThatWait>().byNotification["accepted"] = tribe->tribeId;
    EXPECT_TRUE(join(JoinTribeType::ApplyAcceptedAndJoin, "accepted"));
    EXPECT_FALSE(join(JoinTribeType::ApplyAcceptedAndJoin, "accepted")) << "once";
    for (int i = 0; i < config->root->tribeConfig->maxMemberCapacity; ++i) {
        auto member = protobuf::Make<PlayerInfoTO>();
        member->playerId = "member" + std::to_string(i);
        AddMember(*tribe, member, kNowMs);
    }
    memory.Of<TribesThatWait>().byNotification["accepted"] = tribe->tribeId;
    EXPECT_FALSE(join(JoinTribeType::ApplyAcceptedAndJoin, "accepted")) << "it is full";
}

// ---- Whatever somebody may think of

class Requests {
public:
    Requests(const GameConfig& config, const protobuf::Str& playerId) : texts{"", "x", "<b>", playerId} {
        for (const CurrencyTemplate& currency : config.currencies) texts.push_back(currency.id);
        for (const MetaGameTemplate& event : config.metaGames) texts.insert(texts.end(), 20, event.id);
    }
    void Fill(protobuf::Message& message, int depth = 0) {
        protobuf::ForEachField(message.GetClass(), [&](const protobuf::FieldInfo& field) {
            if (Below(5) == 0) return;
            protobuf::VisitMember(message, field, [&](auto& member) { FillMember(member, field, depth); });
        });
    }

private:
    size_t Below(size_t end) { return luck() % end; }
    int64_t Number(const protobuf::FieldInfo& field) {
        constexpr int64_t kNumbers[] = {0, 1, 1, 2, 3, 5, 10, -1, 1'000'000, -1'000'000, INT32_MAX, INT32_MIN};
        const bool isNamed = field.names && field.names->count > 0 && Below(8) > 0;
        return isNamed ? field.names->values[Below(static_cast<size_t>(field.names->count))].number
                       : kNumbers[Below(std::size(kNumbers))];
    }
    AnyShared Element(const protobuf::FieldInfo& field, int depth) {
        if (!field.element || !field.element->create || depth > 4) return {};
        AnyShared made(field.element->create());
        Fill(*made.Get(), depth + 1);
        return made;
    }
    template <class T>
    void FillMember(T& member, const protobuf::FieldInfo& field, int depth) {
        const size_t some = Below(4);
        if constexpr (std::is_same_v<T, bool>) {
            member = some > 1;
        } else if constexpr (std::is_arithmetic_v<T>) {
            member = static_cast<T>(Number(field));
        } else if constexpr (std::is_same_v<T, protobuf::Str>) {
            member = texts[Below(texts.size())];
        } else if constexpr (std::is_same_v<T, AnyShared>) {
            member = Element(field, depth);
        } else if constexpr (std::is_same_v<T, protobuf::AnyMessageList::Elements>) {
            for (size_t i = 0; i < some; ++i) {
                if (AnyShared element = Element(field, depth)) member.push_back(element);
            }
        } else if constexpr (std::is_same_v<T, protobuf::List<protobuf::Str>>) {
            for (size_t i = 0; i < some; ++i) member.push_back(texts[Below(texts.size())]);
        } else if constexpr (!requires { member.Store(); }) {
            for (size_t i = 0; i < some; ++i) member.push_back(static_cast<typename T::value_type>(Number(field)));
        }
    }

    std::mt19937_64 luck;
    std::vector<protobuf::Str> texts;
};

TEST_F(Greed, HasAnAnswerToEverything) {
    constexpr int kRounds = 40;
    Requests requests(*config, player->playerId);
    const Shared<PlayerTO> start = player->Clone();
    for (int number = 1; number <= static_cast<int>(GameRequestType::AttachFacebook); ++number) {
        const auto type = static_cast<GameRequestType>(number);
        const protobuf::ClassInfo* kind = RequestOf(type);
        for (int round = 0; kind && round < kRounds; ++round) {
            player = start->Clone();
            memory = {};
            const AnyShared request(kind->create());
            requests.Fill(*request.Get());
            for (int time = 0; time < 3; ++time) {
                EXPECT_NO_THROW(Send(type, *request.Get()))
                    << protobuf::NameOf(type) << " " << protobuf::ToJson(*request.Get());
            }
            for (const auto& [name, amount] : Riches()) {
                EXPECT_GE(amount, 0) << name << " after " << protobuf::NameOf(type) << " "
                                     << protobuf::ToJson(*request.Get());
            }
        }
    }
}

}  // namespace
