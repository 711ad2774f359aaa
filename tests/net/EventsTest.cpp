// Each timed event, played at random against a game server through two runs. Again and again the game is killed and
// logs in anew: it goes on where it was, with the server's record.
#include <random>

#include "app/ServerTime.h"
#include "config/CardSetTemplate.h"
#include "config/GameConfig.h"
#include "config/WildCards.h"
#include "devtools/Monkey.h"
#include "engine/device/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Pointer.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameUI.h"
#include "events/packets/PacketActions.h"
#include "events/pass/TravelPass.h"
#include "events/pick/PickOrBank.h"
#include "game/cards/ChestActions.h"
#include "game/combat/FightActions.h"
#include "game/lands/BuildingActions.h"
#include "game/lands/NextLandActions.h"
#include "model/Days.h"
#include "model/EventNotes.h"
#include "model/MetaGameService.h"
#include "model/PlayerService.h"
#include "model/TribeHelper.h"
#include "net/AskServer.h"
#include "net/Enact.h"
#include "schema/combat_requests.h"
#include "schema/config.h"
#include "schema/event_games.h"
#include "schema/events.h"
#include "schema/lands.h"
#include "schema/progress.h"
#include "schema/shop_requests.h"
#include "schema/tribe_requests.h"
#include "schema/tribes.h"
#include "tests/net/ServedPlay.h"
#include "tribes/base/TribeChatActions.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/GameLogicHandler.h"

namespace {

std::vector<std::string> AllEvents() {
    const ServerAssets assets;
    const auto config = protobuf::MessageReader::Read<GameConfig>(*Resources::Read("config.bytes"));
    std::vector<std::string> ids;
    for (const MetaGameTemplate& event : config->metaGames) ids.push_back(event.id.str());
    return ids;
}

class EventPlay : protected ServedPlay {
protected:
    EventPlay(int day, std::string id) : ServedPlay(day), id(std::move(id)) {}

    const MetaGameTemplate& Event() { return *client.Context().Config().GetMetaGameById(id); }
    int Below(size_t end) { return static_cast<int>(random() % end); }

    bool LogInAfter(double seconds) {
        run.SkipTime(seconds);
        run.Restart();
        return IsInGame();
    }
    // Returns false if the event has no further run.
    bool GoToNextRun() {
        constexpr int64_t kHourMs = 3'600'000, kLongestMs = 500 * 24 * kHourMs;
        const GameConfig& config = client.Context().Config();
        const int64_t now = client.Context().serverTime->NowMs();
        for (int64_t at = now; at < now + kLongestMs; at += kHourMs) {
            if (!MetaGameService::IsInProgress(client.Player(), config, Event(), at)) continue;
            const int64_t start = MetaGameService::GetStartTime(client.Player(), config, Event(), at);
            if (start <= lastStart) continue;
            lastStart = start;
            return LogInAfter(static_cast<double>(at - now) / 1000);
        }
        return false;
    }
    void GiveTickets() {
        const auto kind = MetaGame::Of(Event());
        for (const CurrencyTemplate& currency : client.Context().Config().currencies) {
            if (!kind->CountsCurrency(currency.id)) continue;
            const int amount = 1 + Below(8);
            for (PlayerTO* record : {&client.Player(), &OnServer()}) {
                PlayerCurrencyService().TopUpCurrency(*record->coreInfo, currency.id, amount);
            }
        }
    }
    void Play() {
        MetaGameUI::Of(Event())->ShowMetaGameDialog(client.Context(), {});
        run.Advance(1.5);
        for (int taps = 10 + Below(20); taps > 0; --taps) {
            std::vector<Object*> buttons = ReachableButtons(run.GetApp().GetScene());
            std::erase_if(buttons, [](const Object* button) { return button->name.starts_with("close"); });
            if (buttons.empty() || client.Context().rootUI->IsMainDialogTop()) break;
            const Vec2 place = buttons[Below(buttons.size())]->WorldRect().Center();
            run.GetApp().Pointer().Down(1, place);
            run.Advance(0.05);
            run.GetApp().Pointer().Up(1, place);
            run.Advance(Below(2) == 0 ? 2.5 : 0.5);
        }
        GetLatestTournamentInfo(client.Context());
    }
    Shared<PlayerTO> HowFar() {  // a record with nothing but the player's progress in the event
        auto player = protobuf::Make<PlayerTO>();
        const Shared<MetaGameProgress> progress = client.Player().coreInfo->metaGameProgress.Get(id);
        if (progress) player->coreInfo.Ensure().metaGameProgress.Put(id, progress->Clone());
        return player;
    }

    const std::string id;
    std::mt19937_64 random{1};
    int64_t lastStart = 0;
};

class EqualRecordsInEvents : public testing::TestWithParam<size_t>, protected EventPlay {
protected:
    EqualRecordsInEvents() : EventPlay(100 + static_cast<int>(GetParam()), AllEvents()[GetParam()]) {}
};

TEST_P(EqualRecordsInEvents, AlsoAfterANewLogin) {
    constexpr int kRuns = 2, kVisits = 3;
    LogInAsSomebodyOnLand(30);
    KnowsAllLessons();
    SeesEvents();
    ASSERT_TRUE(LogInAfter(0));
    for (int visit = 0; visit < kRuns * kVisits; ++visit) {
        SCOPED_TRACE(visit);
        ASSERT_TRUE(visit % kVisits != 0 || GoToNextRun());
        GiveTickets();
        Play();
        EXPECT_EQ(Compare(), "");
        const Shared<PlayerTO> before = HowFar();
        ASSERT_TRUE(LogInAfter(0));
        EXPECT_EQ(Differences(*HowFar(), *before), "") << "the login has changed it";
    }
}
INSTANTIATE_TEST_SUITE_P(All, EqualRecordsInEvents, testing::Range<size_t>(0, AllEvents().size()),
                         [](const auto& event) { return AllEvents()[event.param]; });

class LastSeconds : protected EventPlay {
protected:
    explicit LastSeconds(std::string id) : EventPlay(100, std::move(id)) {}

    static constexpr double kSecondsLeft = 10;
    bool Begin() {
        LogInAsSomebodyOnLand(30);
        KnowsAllLessons();
        SeesEvents();
        if (!LogInAfter(0) || !GoToNextRun()) return false;
        const int64_t now = client.Context().serverTime->NowMs();
        const int64_t end = MetaGameService::GetEndTime(client.Player(), client.Context().Config(), Event(), now);
        return LogInAfter(static_cast<double>(end - now) / 1000 - kSecondsLeft);
    }
    // Only one request is on its way at a time, so the server hears of whatever comes next after the event's end.
    void SlowDown() {
        network.fate = [](const std::string& frame) { return std::vector<Delivery>{{frame, kSecondsLeft}}; };
        client.Context().gameRpcService->ExecuteCmd(std::make_shared<PollCommand>());
        run.Advance(1);
    }
    void Raid() {
        for (PlayerTO* record : {&client.Player(), &OnServer()}) record->gameData->gameState = GameState::Steal;
        const auto credit = [this](const RespRaidPlayer& response) {
            RaidActions::Credit(client.Context(), response, nullptr);
        };
        AskServer(client.Context(), std::make_shared<RaidCommand>(), {&client.Context(), credit}, {});
    }
    void ExpectSameAfterEnd() {
        GetLatestTournamentInfo(client.Context());
        run.Advance(kSecondsLeft * 4);
        network.fate = {};
        for (int i = 0; i < 60 && IsAnswerDue(client.Context()); ++i) run.Advance(1);
        run.Advance(5);
        BeginDayWhenDue(PlayersRecord(client.Context()));  // as the first screen does that shows what is counted
        EXPECT_EQ(Compare(), "");
    }
};

struct ClaimInTheLastSeconds : testing::TestWithParam<const char*>, protected LastSeconds {
    ClaimInTheLastSeconds() : LastSeconds(GetParam()) {}
};
TEST_P(ClaimInTheLastSeconds, IsPaidOnce) {
    ASSERT_TRUE(Begin());
    SlowDown();
    for (int i = 0; i < 5; ++i) GiveTickets();
    run.Advance(2);
    EXPECT_GT(HowFar()->coreInfo->metaGameProgress.Find(id)->lastClaimedLevel, 0);
    ExpectSameAfterEnd();
}
INSTANTIATE_TEST_SUITE_P(Some, ClaimInTheLastSeconds, testing::Values("AttackBlast", "CandyLimited", "BuildingFlurry"));

// On a slow line the game's clock is behind: the event still runs there when it is over for the server.
struct ClockThatLags : testing::Test, protected LastSeconds {
    ClockThatLags() : LastSeconds("AttackBlast") {}
};
TEST_F(ClockThatLags, HasTheLastSecondAllTheSame) {
    constexpr double kWay = 2;
    ASSERT_TRUE(Begin());
    network.fate = [](const std::string& frame) { return std::vector<Delivery>{{frame, kWay}}; };
    ASSERT_TRUE(LogInAfter(0));
    const auto now = [this] { return client.Context().serverTime->NowMs(); };
    EXPECT_LT(now(), Time::DeviceUtcMs() - 1000);
    const int64_t end = MetaGameService::GetEndTime(client.Player(), client.Context().Config(), Event(), now());
    while (now() < end - 500) run.Advance(1.0 / 60);
    for (int i = 0; i < 5; ++i) GiveTickets();
    run.Advance(0.2);
    EXPECT_GT(HowFar()->coreInfo->metaGameProgress.Find(id)->lastClaimedLevel, 0);
    ExpectSameAfterEnd();
}

// What an event promised when the player did it, the player has also when the server hears of it after the end.
struct DoneInTheLastSeconds;
struct Deed {
    const char* event;
    void (DoneInTheLastSeconds::*act)();
};
struct DoneInTheLastSeconds : testing::TestWithParam<Deed>, protected LastSeconds {
    DoneInTheLastSeconds() : LastSeconds(GetParam().event) {}

    template <class Give>
    void GiveBoth(Give give) {
        for (PlayerTO* record : {&client.Player(), &OnServer()}) give(*record);
    }
    void TakeStepOfLadder() {
        const auto& ladder = dynamic_cast<const LadderMetaGameTemplate&>(Event());
        const auto* step = client.Context().Config().GetInGameCurrencyBundleById(ladder.stages[0].bundleId);
        const Action bought = Unowned([this] { isPaid = true; });
        EXPECT_TRUE(client.Context().gameLogicHandler->PurchaseInGameCurrencyBundle(*step, id, bought, {}));
    }
    void OpenChest() {
        const protobuf::Str chest = client.Context().Config().chests.begin()->chestId;
        GiveBoth([&](PlayerTO& record) { PlayerService::AddChests(*record.gameData, chest); });
        const auto command = std::make_shared<OpenChestCommand>();
        command->request.chestId = chest;
        command->request.isRewardChest = true;
        const auto opened = [this, asked = command.get()](const RespOpenChest& response) {
            isPaid = !ChestActions::Receive(client.Context(), asked->request, response).bonus.empty();
        };
        AskServer(client.Context(), command, {&client.Context(), opened}, {});
    }
    void CompleteCardSet() {
        const GameConfig& config = client.Context().Config();
        const CardSetTemplate& set = *config.cardSets.begin();
        const CurrencyTemplate* last = config.GetCurrencyById(set.currencyTemplateIds[0]);
        const CurrencyTemplate* wild = WildCardFor(*last, config);
        ASSERT_TRUE(wild);
        GiveBoth([&](PlayerTO& record) {
            for (const protobuf::Str& card : set.currencyTemplateIds) {
                const int64_t amount = card == last->id ? 0 : 1;
                record.coreInfo->lessUsedCurrencies.Put(card, protobuf::Make<CurrencyAmount>(card, amount));
            }
            PlayerCurrencyService().TopUpCurrency(*record.coreInfo, wild->id, 1);
        });
        const auto traded = [this](const RespTradeInWildCard&, const CardActions::CompletedSets& completed) {
            isPaid = !completed.sets.empty() && !completed.sets[0].bonusRewards.empty();
        };
        CardActions::TradeWildCard(client.Context(), *wild, *last, {&client.Context(), traded});
    }
    void FinishLand() {
        constexpr int64_t kEnough = 1'000'000'000'000'000;
        GiveBoth([](PlayerTO& record) {
            PlayerCurrencyService().TopUpCurrency(*record.coreInfo, CurrencyType::Standard, kEnough);
        });
        const int32_t number = client.Context().LandNumber();
        const LandTemplate& land = *client.Context().Config().GetLandById(number);
        for (const LandFeatureTemplate& feature : land.landFeatures) {
            const auto build = [&] {
                return BuildingActions::UpgradeLand(client.Context(), number, feature.featureOrder).status;
            };
            while (build() == UpgradeLandResultStatus::NoError) {
            }
        }
        afterwards = [this, &land] {
            const int64_t usual =
                AmountOf(land.rewardsForReachingLand, land.rewardsForReachingLand[0].currencyTemplateId);
            const Callback<const RespMoveLand&> moved =
                Unowned([this, usual](const RespMoveLand& brought) { isPaid = brought.rewards[0].amount > usual; });
            EXPECT_TRUE(NextLandActions::GoToNextLandIfComplete(client.Context(), moved, {}));
            run.Advance(2);
        };
    }

    bool isPaid = false;
    std::function<void()> afterwards = [] {};
};
TEST_P(DoneInTheLastSeconds, PaysAsPromised) {
    ASSERT_TRUE(Begin());
    SlowDown();
    (this->*GetParam().act)();
    ExpectSameAfterEnd();
    afterwards();
    EXPECT_TRUE(isPaid);
    EXPECT_EQ(Compare(), "");
}
INSTANTIATE_TEST_SUITE_P(All, DoneInTheLastSeconds,
                         testing::Values(Deed{"Ladder", &DoneInTheLastSeconds::TakeStepOfLadder},
                                         Deed{"CardsFlurry", &DoneInTheLastSeconds::OpenChest},
                                         Deed{"CardSetFlurry", &DoneInTheLastSeconds::CompleteCardSet},
                                         Deed{"BuildingFlurry", &DoneInTheLastSeconds::FinishLand}),
                         [](const auto& deed) { return deed.param.event; });

// An event's end pays what the player has won in its game. Whoever takes that by hand while the end waits for an answer
// gets it once.
struct GameOverTheEnd : testing::Test, protected LastSeconds {
    GameOverTheEnd() : LastSeconds("PickOrBank") {}
};
TEST_F(GameOverTheEnd, IsPaidOnce) {
    ASSERT_TRUE(Begin());
    for (PlayerTO* record : {&client.Player(), &OnServer()}) {
        MetaGameProgress& game = *record->coreInfo->metaGameProgress.Find(id);
        game.lastClaimedLevel = 2;
        for (int round = 0; round < 2; ++round) game.roundsProgress.push_back(1);
    }
    MetaGameUI::Of(Event())->ShowMetaGameDialog(client.Context(), {});
    SlowDown();
    AskForDraw(client.Context(), Event());
    run.Advance(kSecondsLeft + 2);
    EXPECT_EQ(run.Tap("exitWithRewardsButton"), "");
    ExpectSameAfterEnd();
}
TEST_F(GameOverTheEnd, GoesOnForNoPrice) {
    ASSERT_TRUE(Begin());
    for (PlayerTO* record : {&client.Player(), &OnServer()}) {
        record->coreInfo->metaGameProgress.Find(id)->roundsProgress.push_back(1);  // and is lost
    }
    SlowDown();
    AskForDraw(client.Context(), Event());
    run.Advance(kSecondsLeft + 2);
    const int64_t gems = AmountOf(*client.Player().coreInfo, CurrencyType::Premium);
    EXPECT_FALSE(
        PickOrBank(dynamic_cast<const PickOrBankMetaGameTemplate&>(Event())).ContinueGame(client.Context(), false));
    EXPECT_EQ(AmountOf(*client.Player().coreInfo, CurrencyType::Premium), gems);
    ExpectSameAfterEnd();
}

struct PacketsOverTheEnd : testing::Test, protected LastSeconds {
    PacketsOverTheEnd() : LastSeconds("LunarNewYear") {}
};
TEST_F(PacketsOverTheEnd, ArePaidAsTheyWereOpened) {
    ASSERT_TRUE(Begin());
    const auto& packets = dynamic_cast<const PickShufflePacketMetaGameTemplate&>(Event());
    const auto full = std::ranges::find(packets.pickWeights, false, &PickWeight::isLosingPick);
    for (PlayerTO* record : {&client.Player(), &OnServer()}) {
        MetaGameProgress& game = *record->coreInfo->metaGameProgress.Find(id);
        NoteOf(game, EventNote::InitialData).numbers.assign(packets.amountOfPacket, (*full).id);
        game.lastClaimedLevel = 1;
        game.roundsProgress.push_back(0);
    }
    SlowDown();
    AskForDraw(client.Context(), Event());
    run.Advance(kSecondsLeft + 2);
    PacketActions::Opened opened;
    EXPECT_FALSE(PacketActions::Open(client.Context(), packets, 1, opened));
    ExpectSameAfterEnd();
}

struct SeasonOverTheEnd : testing::Test, protected LastSeconds {
    SeasonOverTheEnd() : LastSeconds("TravelPass") {}
};
TEST_F(SeasonOverTheEnd, IsPaidOnce) {
    ASSERT_TRUE(Begin());
    for (int i = 0; i < 20; ++i) GiveTickets();
    SlowDown();
    AskForDraw(client.Context(), Event());
    run.Advance(kSecondsLeft + 2);
    const TravelPass pass(dynamic_cast<const TravelPassMetaGameTemplate&>(Event()));
    EXPECT_TRUE(pass.Claim(client.Context(), 1));
    ExpectSameAfterEnd();
}

// What was done on a dead line the server hears hours later, also from a game that was killed in between.
struct DeadLineOverTheEnd : testing::TestWithParam<bool>, protected LastSeconds {
    DeadLineOverTheEnd() : LastSeconds("AttackBlast") {}
    void Build() {
        const int32_t land = client.Context().LandNumber();
        EXPECT_EQ(BuildingActions::UpgradeLand(client.Context(), land, 1).status, UpgradeLandResultStatus::NoError);
    }
};
TEST_P(DeadLineOverTheEnd, PaysWhatWasReachedBefore) {
    constexpr double kThreeHours = 3 * 3600;
    ASSERT_TRUE(Begin());
    network.refuses = true;
    network.BreakAll();
    for (int i = 0; i < 5; ++i) GiveTickets();
    run.Advance(2);
    const int32_t reached = HowFar()->coreInfo->metaGameProgress.Find(id)->lastClaimedLevel;
    EXPECT_GT(reached, 0);
    run.SkipTime(kThreeHours);
    run.Advance(2);
    Build();
    run.Advance(2);
    network.refuses = false;
    const bool isKilled = GetParam();
    ASSERT_TRUE(!isKilled || LogInAfter(0));
    for (int i = 0; i < 30; ++i) {
        if (run.Find("ConfirmationPopup/btnConfirm")) run.Tap("ConfirmationPopup/btnConfirm");
        run.Advance(2);
    }
    EXPECT_EQ(Compare(), "");
    EXPECT_EQ(HowFar()->coreInfo->metaGameProgress.Find(id)->lastClaimedLevel, reached);
}
INSTANTIATE_TEST_SUITE_P(KilledOrNot, DeadLineOverTheEnd, testing::Bool());

// The tribe's wish tree, and the season of its tournament.
struct TribeOverTheEnd : testing::TestWithParam<bool>, protected LastSeconds {
    TribeOverTheEnd() : LastSeconds("Raid") {}
};
TEST_P(TribeOverTheEnd, HasWhatWasDoneBefore) {
    constexpr int64_t kFirstGift = 100, kCoinsInIt = 40;
    LogInAsSomebodyOnLand(30);
    KnowsAllLessons();
    SeesEvents();
    ASSERT_TRUE(LogInAfter(0));
    FoundTribe();
    ASSERT_FALSE(client.Player().tribeInfos.empty());
    const GameConfig& config = client.Context().Config();
    const TribeTO& tribe = *client.Player().tribeInfos.begin();
    const int64_t now = client.Context().serverTime->NowMs();
    const auto& seasons = *config.root->tribeConfig->tribeTournamentConfig;
    const bool isTree = GetParam();
    const int64_t end = isTree ? EndOfWishTree(tribe, config) : TribeHelper::SeasonOf(tribe, seasons, now).countdownEnd;
    ASSERT_TRUE(LogInAfter(static_cast<double>(end - now) / 1000 - kSecondsLeft));
    client.Context().rootUI->GetMainDialog()->SetPageImmediate(MainDialogPageType::Tribe);
    for (PlayerTO* record : {&client.Player(), &OnServer()}) {
        record->tribeInfos.begin()->tribeWishTreeTO->progressivePoints = kFirstGift;
    }
    TribeChatActions::CheckIn(client.Context());
    const int64_t coins = AmountOf(*client.Player().coreInfo, CurrencyType::TribeCoin);
    SlowDown();
    Raid();
    ExpectSameAfterEnd();
    const int64_t gained = AmountOf(*client.Player().coreInfo, CurrencyType::TribeCoin) - coins;
    EXPECT_EQ(gained, isTree ? kCoinsInIt : 0) << "the last tree's gifts come once, and the next one has none yet";
}
INSTANTIATE_TEST_SUITE_P(TreeOrSeason, TribeOverTheEnd, testing::Bool());

struct FirstMoment : testing::Test, protected LastSeconds {
    FirstMoment() : LastSeconds("Raid") {}
};
TEST_F(FirstMoment, IsOfTheNewRun) {
    constexpr int64_t kWeekMs = 7 * 86'400'000;
    constexpr double kSecondsBefore = 5.5;
    LogInAsSomebodyOnLand(30);
    KnowsAllLessons();
    SeesEvents();
    ASSERT_TRUE(LogInAfter(0) && GoToNextRun());
    GiveTickets();
    const int64_t next = HowFar()->coreInfo->metaGameProgress.Find(id)->startTime + kWeekMs;
    const auto now = [this] { return client.Context().serverTime->NowMs(); };
    ASSERT_TRUE(LogInAfter(static_cast<double>(next - now()) / 1000 - kSecondsBefore));
    while (now() < next + 50) run.Advance(1.0 / 60);
    Raid();
    run.Advance(3);
    GetLatestTournamentInfo(client.Context());
    EXPECT_GT(AmountOf(*client.Player().coreInfo, "RaidEvent"), 0);
    EXPECT_EQ(Compare(), "");
}

struct FirstCup : testing::Test, protected LastSeconds {
    FirstCup() : LastSeconds("Raid") {}
};
TEST_F(FirstCup, HasItsLastRaidAlsoWhereTheWeeklyOneFollowsAtOnce) {
    constexpr int64_t kHourMs = 3'600'000;
    constexpr double kFirstSaturdayNoon = 2.5 * 86'400, kWeek = 7 * 86'400;  // of Unix time
    LogInAsSomebodyOnLand(30);
    KnowsAllLessons();
    const double sinceSaturday = std::fmod(static_cast<double>(Time::DeviceUtcMs()) / 1000 - kFirstSaturdayNoon, kWeek);
    ASSERT_TRUE(LogInAfter(kWeek - sinceSaturday));
    const int64_t firstRunsMs = client.Context().Config().MetaGameScheduleTotalTime();
    for (PlayerTO* record : {&client.Player(), &OnServer()}) {
        record->coreInfo->timeStartMetaGames =
            Time::DeviceUtcMs() - firstRunsMs + static_cast<int64_t>(kSecondsLeft * 1000);
    }
    run.Advance(2);
    SlowDown();
    Raid();
    ExpectSameAfterEnd();
    const PlayerCoreTO& core = *client.Player().coreInfo;
    EXPECT_EQ(AmountOf(core, "RaidEvent"), 0);
    EXPECT_GT(core.metaGameProgress.Find(id)->startTime, Time::DeviceUtcMs() - 24 * kHourMs) << "the next one is on";
}

struct BingoCard : testing::Test, protected LastSeconds {
    BingoCard() : LastSeconds("BingoBalls") {}
};
TEST_F(BingoCard, IsPaidAsItWasStruckAlsoForWhoHasLeftItBefore) {
    ASSERT_TRUE(Begin());
    for (int i = 0; i < 3; ++i) GiveTickets();
    GetLatestTournamentInfo(client.Context());
    run.Advance(0.5);
    network.fate = [](const std::string& frame) { return std::vector<Delivery>{{frame, 5}}; };
    MetaGameUI::Of(Event())->ShowMetaGameDialog(client.Context(), {});
    run.Advance(1);
    EXPECT_EQ(run.PressKey("Escape"), "");
    run.Advance(kSecondsLeft + 10);
    network.fate = {};
    EXPECT_EQ(Compare(), "");
}

}  // namespace
