// Plays the real rules and tables for two weeks as people do: how far they come, and what is left over.

#include "Bench.h"
#include "devtools/GameFolder.h"
#include "engine/device/Random.h"
#include "engine/device/Resources.h"
#include "engine/device/Time.h"
#include "events/base/EventClaims.h"
#include "game/daily/AchievementActions.h"
#include "game/lands/BuildingActions.h"
#include "model/MetaGameService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "offline/Logins.h"
#include "offline/SpinAnswers.h"
#include "schema/combat_requests.h"
#include "schema/currency_types.h"
#include "schema/daily.h"
#include "schema/events.h"
#include "schema/land_requests.h"
#include "schema/login_requests.h"
#include "schema/rewards.h"
#include "schema/shop_requests.h"
#include "schema/slot.h"
#include "schema/spin.h"
#include "start/MockGameRpcService.h"
#include "tests/model/BoardPlayer.h"
#include "ui/main/GameLogicHandler.h"

namespace {

constexpr int kDays = 14;

struct Habits {
    const char* name;
    uint64_t lives;         // how many are played: short lives vary more
    double minutes, first;  // how long a session may last, and the very first one
    bool onlyWeekends = false;
    bool buildsLate = false;  // on the first land not before all energy is gone
};

struct Session {
    int day, land;
    int64_t energyLeft;
    int mostAtOnce = 0;      // building steps, after the first land
    double longestWait = 0;  // minutes without one
    double coins = 0, coinsOfFights = 0;
};

class Person : public BoardPlayer {
public:
    Person(GameRun& run, MockGameRpcService& server, const Habits& habits, int64_t& clockMs)
        : BoardPlayer(run, server.memory), server(server), habits(habits), clockMs(clockMs) {}

    std::vector<Session> Live();
    double secondLandAfter = 0;  // minutes

private:
    void Spend(double seconds) override { clockMs += static_cast<int64_t>(seconds * 1000); }
    void Fight(GameState state) override;
    double Minutes() const { return static_cast<double>(clockMs - begin) / 60'000; }
    int64_t Now() const { return context.serverTime->NowMs(); }
    bool Pay(CurrencyType type, int64_t amount) {
        return context.playerCurrencyService->ConsumeCurrency(*Player().coreInfo, type, amount).status ==
               ConsumeCurrencyStatus::Success;
    }
    bool HasSpins() const { return Land() > 1 && Balance(CurrencyType::Spins) > 0; }

    void ComeBack();
    void LookAround();
    void BuildAndLookBack();
    void Spin();
    void OpenChests();
    Session Play(int day, double minutes);

    MockGameRpcService& server;
    const Habits& habits;
    int64_t& clockMs;
    int64_t firstBegin = 0, begin = 0, lastBuilt = 0;
    Session session{};
};

void Person::Fight(GameState state) {
    if (state == GameState::Base) return;
    const int64_t before = Balance(CurrencyType::Standard);
    if (state == GameState::Steal) {
        Ask<RespRaidPlayer>(GameRequestType::Raid, ReqRaidPlayer());
        Spend(22);
    }
    for (int left = state == GameState::Steal ? 0 : state == GameState::DoubleAttackOne ? 2 : 1; left > 0; --left) {
        Ask<RespAttackPlayer>(GameRequestType::AttackPlayer, ReqAttackPlayer());
        Spend(12);
    }
    session.coinsOfFights += static_cast<double>(Balance(CurrencyType::Standard) - before);
    OpenChests();
}

// Spins with the highest bet, as the machine suggests.
void Person::Spin() {
    ReqSpin request;
    request.numOfSpins = 1;
    for (const BetMultiplier& bet : context.Config().root->betMultipliers) {
        if (bet.requiredLevel <= Land() && bet.requiredSpinsRemaining <= Balance(CurrencyType::Spins))
            request.numOfSpins = bet.betAmount;
    }
    if (!Pay(CurrencyType::Spins, request.numOfSpins)) return;
    Spend(4.5);
    Fight(Ask<RespSpin>(GameRequestType::Spin, request)->newGameState);
}

void Person::OpenChests() {
    for (const std::string& chest : PlayerService::CollateUnclaimedChests(GameData(), context.Config())) {
        ReqOpenChest request;
        request.chestId = chest;
        request.isRewardChest = true;
        Ask<RespOpenChest>(GameRequestType::OpenChest, request, false);  // the chest goes with the answer
        Spend(10);
    }
    BuildingActions::UpdatePlayerMergeItems(context);
}

void Person::ComeBack() {
    OfflineGame game{context.Config(), Player(), memory, Now()};
    CountLoginDay(game, 0);
    for (const OfflineRewards& rewards : context.Config().offlineRewards) {
        if (rewards.landOrder == std::min(Land(), 2))
            context.playerCurrencyService->TopUpCurrency(*Player().coreInfo, rewards.rewards);
    }
    OpenChests();
    Spend(15);
}

void Person::BuildAndLookBack() {
    const int land = Land();
    const int steps = Build();
    if (steps == 0) return;
    if (land > 1) session.mostAtOnce = std::max(session.mostAtOnce, steps);
    if (land == 1 && Land() > 1) secondLandAfter = static_cast<double>(clockMs - firstBegin) / 60'000;
    session.longestWait = std::max(session.longestWait, static_cast<double>(clockMs - lastBuilt) / 60'000);
    lastBuilt = clockMs;
    OpenChests();
}

// Takes what is to be had besides.
void Person::LookAround() {
    if (PlayerHelper::IsFreeWheelSpinAvailable(Player(), context.Config(), Now())) {
        GameData().lastFreeDailySpinnerUseTime = Now();
        Ask<RespSpinWheel>(GameRequestType::SpinWheel, ReqSpinWheel());
        Spend(12);
    }
    for (const MetaGameTemplate* event :
         MetaGameService::GetAllInProgressMetaGames(Player(), context.Config(), Now())) {
        ClaimMetaGameLevels(context, *event);
    }
    for (const AchievementSetTemplate& set : context.Config().achievementSets) {
        if (AchievementActions::Claim(context, set)) Spend(2);
    }
    if (Balance(CurrencyType::Energy) == 0 &&
        PlayerService::IsFirstTimeOutOfEnergyGiftDue(Player(), context.Config())) {
        Ask<RespClaimFirstTimeEmptyEnergyReward>(GameRequestType::ClaimFirstTimeEmptyEnergyReward,
                                                 ReqClaimFirstTimeEmptyEnergyReward());
    }
}

// Plays in turns at the board and at the machine, wherever more has gathered, and now and then looks at the land.
Session Person::Play(int day, double minutes) {
    constexpr double kEnergyPerSpin = 2;  // the refills give this much energy for each spin
    constexpr int64_t kLookMs = 75'000, kVisitMs = 120'000;
    session = {.day = day};
    begin = lastBuilt = clockMs;
    if (firstBegin == 0) {
        firstBegin = clockMs;
    } else {
        ComeBack();
    }
    bool isAtMachine = false;
    for (int64_t nextLook = clockMs, nextVisit = clockMs + kVisitMs; Minutes() < minutes;) {
        context.gameLogicHandler->AddFreeEnergy();
        if (Land() > 1) context.gameLogicHandler->GiveFreeSlotSpins();
        if (clockMs >= nextVisit) {
            nextVisit += kVisitMs;
            server.CreateRandomNotification();
        }
        const auto isEmpty = [this] { return Balance(CurrencyType::Energy) == 0 && !HasSpins(); };
        if (clockMs >= nextLook || isEmpty()) {
            nextLook = clockMs + kLookMs;
            if (!habits.buildsLate || Land() > 1 || Balance(CurrencyType::Energy) == 0) BuildAndLookBack();
            LookAround();
            if (isEmpty()) break;
            isAtMachine = static_cast<double>(Balance(CurrencyType::Spins)) * kEnergyPerSpin >
                          static_cast<double>(Balance(CurrencyType::Energy));
        }
        const int64_t before = Balance(CurrencyType::Standard);
        const bool isSpinning = HasSpins() && (isAtMachine || Balance(CurrencyType::Energy) == 0);
        if (isSpinning || !PlayBoard()) {
            if (!HasSpins()) break;
            Spin();
        }
        session.coins += static_cast<double>(Balance(CurrencyType::Standard) - before);
    }
    BuildAndLookBack();
    session.land = Land();
    session.energyLeft = Balance(CurrencyType::Energy);
    return session;
}

std::vector<Session> Person::Live() {
    constexpr int64_t kHourMs = 3'600'000;
    const int64_t firstMonday = clockMs;
    std::vector<Session> sessions;
    for (int day = 0; day < kDays; ++day) {
        if (habits.onlyWeekends && day % 7 < 5) continue;
        for (const int hour : {8, 13, 20}) {
            clockMs = std::max(clockMs, firstMonday + (day * 24 + hour) * kHourMs);
            const double minutes = sessions.empty() ? habits.first : habits.minutes * Random::Float(0.7f, 1.3f);
            sessions.push_back(Play(day, minutes));
        }
    }
    return sessions;
}

struct Life {
    std::vector<Session> sessions;
    double secondLandAfter;
};
Life Live(const Habits& habits, uint64_t seed) {
    const GameFolder folder{"tallowbay-economy-bench"};
    GameRun run({.assetsFolder = ASSETS_FOLDER, .dataFolder = folder.path, .seed = seed});
    int64_t clockMs = 1'767'571'200'000;  // Monday, 5 January 2026
    Time::SetDeviceClock([&] { return clockMs; });
    GlobalContext& context = run.Context();
    auto& server = context.StartGameService<MockGameRpcService>();
    server.trouble.responseSeconds = 0;
    Shared<PlayerTO> record = NewPlayer(context.Config(), clockMs);
    OfflineGame game{context.Config(), *record, server.memory, clockMs};
    FillNewPlayer(game);
    for (const auto& result : context.Config().root->newPlayerConfig->tutorialSlotResults)
        server.memory.Of<SpinState>().forcedResults.push_back(result.Clone());
    context.SetPlayerAndInitComponents(record, {});

    Person person(run, server, habits, clockMs);
    Life life{person.Live(), person.secondLandAfter};
    Time::SetDeviceClock({});
    return life;
}

const Habits kPeople[] = {{"hurried", 12, 7, 12},
                          {"thorough", 4, 25, 45},
                          {"weekend", 4, 25, 40, true},
                          {"builds_late", 4, 12, 30, false, true}};

void Run() {
    for (const Habits& habits : kPeople) {
        std::map<int, double> land;  // after a day
        std::vector<int64_t> energyLeft;
        double mostAtOnce = 0, longestWait = 0, secondLand = 0, coins = 0, coinsOfFights = 0;
        for (uint64_t seed = 1; seed <= habits.lives; ++seed) {
            const Life life = Live(habits, seed);
            secondLand = std::max(secondLand, life.secondLandAfter);
            std::map<int, int> after;
            for (const Session& session : life.sessions) {
                after[session.day] = session.land;
                energyLeft.push_back(session.energyLeft);
                mostAtOnce = std::max(mostAtOnce, static_cast<double>(session.mostAtOnce));
                longestWait = std::max(longestWait, session.longestWait);
                if (session.day != life.sessions[0].day) continue;
                coins += session.coins;
                coinsOfFights += session.coinsOfFights;
            }
            for (const auto& [day, reached] : after)
                land[day + 1] += static_cast<double>(reached) / static_cast<double>(habits.lives);
        }
        std::ranges::sort(energyLeft);
        const std::string name = std::string("economy.") + habits.name;
        Report(name + ".land_2_after", secondLand, "min", 15);
        for (const int day : {1, 7, 14}) {
            if (land.contains(day)) Report(name + ".land_on_day_" + std::to_string(day), land[day], "");
        }
        Report(name + ".energy_left", static_cast<double>(energyLeft[energyLeft.size() / 2]), "", 140);
        Report(name + ".coins_of_fights_at_first", 100 * coinsOfFights / coins, "%", 60);
        Report(name + ".steps_at_once", mostAtOnce, "", 20);
        Report(name + ".longest_wait", longestWait, "min", 25);
    }
}
const BenchGroup group("economy", Run);

}  // namespace
