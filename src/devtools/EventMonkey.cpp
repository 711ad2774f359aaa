#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "config/MergeItems.h"
#include "devtools/Monkey.h"
#include "devtools/RandomPlay.h"
#include "engine/core/Contains.h"
#include "engine/core/Milliseconds.h"
#include "events/base/MetaGameUI.h"
#include "game/board/items/MergeItemService.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/items.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/tournaments.h"
#include "start/MockGameRpcService.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

using Amounts = std::map<std::string, int64_t>;
using Item = MergeItemService::Item;

// A level, column or stage that an event pays as soon as the player has enough for it.
struct Prize {
    const MetaGameReward* reward;
    bool isClaimed;
    Amounts needed;  // to have, not to pay
};

class EventMonkey : RandomPlay {
public:
    EventMonkey(GameRun& run, uint64_t seed) : RandomPlay(run, seed) {}

    std::string Play(double seconds) {
        if (!LogIn(run) || !GoHome()) return Tell("the login does not end");
        BecomeSomebody();
        while (IsAnyNew() || played < seconds) {
            std::string wrong = GoToNextRun();
            for (size_t i = 0; wrong.empty() && i < visited.size(); ++i) wrong = Visit(visited[i]);
            if (wrong.empty()) wrong = error.Text();
            if (!wrong.empty()) return Tell(wrong);
        }
        return {};
    }

private:
    MergeItemService& Board() { return *run.Context().mergeItemService; }
    PlayerTO& Player() { return *run.Context().player; }
    const PlayerCoreTO& Core() { return *std::as_const(Player()).coreInfo; }
    const GameConfig& Config() { return run.Context().Config(); }
    const MetaGameTemplate& Event(const std::string& id) { return *Config().GetMetaGameById(id); }
    int64_t Now() { return run.Context().serverTime->NowMs(); }
    int64_t Balance(std::string_view currency) {
        const CurrencyAmount* owned = Core().currencies.Find(currency);
        return owned ? owned->amount : 0;
    }

    // ---- Who plays

    // Makes the player one for whom each event is open, and whose balances do not fill up by themselves.
    void BecomeSomebody() {
        PlayerTO& player = Player();
        LandProgressTO& land = *player.coreInfo->landProgress;
        for (const MetaGameTemplate& event : Config().metaGames) {
            land.landNumber = std::max<int32_t>(land.landNumber, event.requiredLand);
        }
        land.landId = std::to_string(land.landNumber);
        const PlayerCurrencyService balances;
        balances.TopUpCurrency(*player.coreInfo, CurrencyType::Energy, 100'000);
        balances.TopUpCurrency(*player.coreInfo, CurrencyType::Spins, 100'000);
        balances.TopUpCurrency(*player.coreInfo, CurrencyType::Premium, 5000);
        Server()->SaveSoon();
        Advance(0.1);  // until it is saved
    }

    // ---- From run to run

    bool IsAnyNew() {
        return std::ranges::any_of(Config().metaGames, [this](const auto& event) { return runs[event.id.str()] < 2; });
    }
    // Events whose run at that time has begun since their last visit. While some have not been visited twice, only
    // those.
    std::vector<std::string> NewRuns(int64_t atMs) {
        std::vector<std::string> ids;
        const bool seesAll = !IsAnyNew();
        for (const MetaGameTemplate& event : Config().metaGames) {
            const std::string id = event.id.str();
            if ((seesAll || runs[id] < 2) && MetaGameService::IsInProgress(Player(), Config(), event, atMs) &&
                MetaGameService::GetStartTime(Player(), Config(), event, atMs) > lastStart[id]) {
                ids.push_back(id);
            }
        }
        return ids;
    }

    // The time until the next run passes while the game runs, or the game is started again afterwards.
    std::string GoToNextRun() {
        constexpr int64_t kStepMs = 5 * HourMS, kLongestMs = 800 * DayMS;
        leftMs = Now();
        int64_t next = leftMs + kStepMs;
        for (const int64_t last = next + kLongestMs; next < last && NewRuns(next).empty();) next += kStepMs;
        visited = NewRuns(next);
        if (visited.empty()) return "some events never run";
        const std::map<std::string, int64_t> ending = RankedEventsThatEndBefore(next);
        const Amounts owed = OwedBy(next), before = Core().currencies.empty() ? Amounts() : Balances();
        Note("away for " + std::to_string((next - Now()) / HourMS) + " hours");
        const double seconds = static_cast<double>(next - Now()) / 1000;
        if (Below(4) == 0) {
            run.PlayOn(seconds);
            Advance(6);
        } else {
            run.SkipTime(seconds);
            run.Restart();
            if (!LogIn(run)) return "the login does not end";
        }
        for (const auto& [currency, amount] : owed) {
            const int64_t gained = Balance(currency) - (before.contains(currency) ? before.at(currency) : 0);
            if (gained < amount) return std::to_string(amount - gained) + " " + currency + " were won and never paid";
        }
        std::erase_if(visited, [this](const std::string& id) {  // another season pass may have begun on the way
            return !MetaGameService::IsInProgress(Player(), Config(), Event(id), Now());
        });
        if (const std::string wrong = CheckFreshRuns(); !wrong.empty()) return wrong;
        if (!GoHome()) return "the main screen does not come back";
        const auto isTold = [this](const auto& ended) {
            const TournamentInfo* info = std::as_const(Player()).social->tournamentInfo.Find(ended.first);
            return info && (info->endTime > ended.second || info->rewarded);
        };
        for (const auto& ended : ending) {
            for (int i = 0; i < 15 && !isTold(ended); ++i) {  // other news may come first
                Advance(2);
                if (!GoHome()) return "the main screen does not come back";
            }
            if (!isTold(ended)) return ended.first + " has ended, and nobody told the place";
        }
        return {};
    }
    Amounts Balances() {
        Amounts all;
        for (const CurrencyAmount& balance : Core().currencies) all[balance.currencyTemplateId.str()] = balance.amount;
        return all;
    }
    Amounts OwedBy(int64_t atMs) {
        Amounts owed;
        for (const MetaGameTemplate& event : Config().metaGames) {
            const MetaGameProgress* progress = Core().metaGameProgress.Find(event.id);
            const bool isOver =
                progress && (!MetaGameService::IsInProgress(Player(), Config(), event, atMs) ||
                             MetaGameService::GetStartTime(Player(), Config(), event, atMs) > progress->startTime);
            if (!isOver) continue;
            Shared<MetaGameProgress> copy = progress->Clone();
            const EventPrizes prizes = MetaGame::Of(event)->TakeWhatIsLeft(*copy, Core(), Config());
            for (const CurrencyAmount& left : prizes.currencies) {
                owed[left.currencyTemplateId.str()] += left.amount;
            }
        }
        return owed;
    }
    std::map<std::string, int64_t> RankedEventsThatEndBefore(int64_t atMs) {
        std::map<std::string, int64_t> ending;
        for (const MetaGameTemplate* event : MetaGameService::GetAllInProgressMetaGames(Player(), Config(), Now())) {
            const auto behaviour = MetaGame::Of(*event);
            const ITournamentMetaGame* tournament = behaviour->AsTournament();
            const int64_t endMs = MetaGameService::GetEndTime(Player(), Config(), *event, Now());
            if (tournament && endMs < atMs && MetaGameService::IsPlayerInLeaderboard(Core(), *tournament)) {
                ending[event->id.str()] = endMs;
            }
        }
        return ending;
    }

    // A new run must have nothing left of the last one, except tickets and what was bought.
    std::string CheckFreshRuns() {
        for (const std::string& id : visited) {
            const MetaGameTemplate& event = Event(id);
            const auto behaviour = MetaGame::Of(event);
            const ITournamentMetaGame* tournament = behaviour->AsTournament();
            const std::string_view own = behaviour->GetAssociatedCurrencyID();
            const bool hasTickets = tournament && tournament->GetTournamentCurrencyID() != own;
            lastStart[id] = MetaGameService::GetStartTime(Player(), Config(), event, Now());
            const MetaGameProgress* progress = Core().metaGameProgress.Find(id);
            if (!progress || progress->startTime < lastStart[id]) return "no new run of " + id + " has begun";
            if (++runs[id] == 1) continue;         // what the player had before the first run stays
            if (lastStart[id] < leftMs) continue;  // others were visited since it has begun, and brought something
            if (progress->lastClaimedLevel > 0 || !progress->roundsProgress.empty()) {
                return id + " begins with what was claimed in the last run";
            }
            if (!behaviour->CanResetCurrency(Player())) continue;
            for (const auto& [currency, amount] : Balances()) {
                const bool isTicket = hasTickets && currency == own;
                const bool isPoint = tournament && currency == tournament->GetTournamentCurrencyID();
                if (amount > 0 && !isTicket && (isPoint || behaviour->CountsCurrency(currency))) {
                    return id + " begins with " + std::to_string(amount) + " " + currency;
                }
            }
        }
        return {};
    }

    // ---- What is paid as soon as it is reached

    std::vector<Prize> PrizesOf(const MetaGameTemplate& event) {
        const MetaGameProgress* known = Core().metaGameProgress.Find(event.id);
        if (!known) return {};
        std::vector<Prize> prizes;
        const auto* market = dynamic_cast<const FruitLottoTournamentMetaGameTemplate*>(&event);
        const auto* jigsaw = dynamic_cast<const JigsawLottoTournamentMetaGameTemplate*>(&event);
        if (market || jigsaw) {
            for (const MetaGameReward& reward : market ? market->columnRewards : jigsaw->stageRewards) {
                Prize& prize = prizes.emplace_back(&reward, Contains(known->roundsProgress, reward.level));
                for (const CurrencyAmount& cost : reward.cost)
                    prize.needed[cost.currencyTemplateId.str()] = cost.amount;
            }
            return prizes;
        }
        const auto kind = MetaGame::Of(event);
        if (kind->IsClaimedByHand()) return {};
        static std::map<std::string, MetaGame::Levels> levels;  // the prizes point into it
        int64_t points = 0;
        for (const MetaGameReward& level : levels[event.id.str()] = kind->GetAllRewards()) {
            if (level.cost.empty()) return {};
            Prize& prize = prizes.emplace_back(&level, level.level <= known->lastClaimedLevel);
            const CurrencyAmount& cost = level.cost[0];
            if (kind->KeepsPoints()) {
                prize.needed[std::string(kind->GetAssociatedCurrencyID())] = points += cost.amount;
            }
        }
        return prizes;
    }
    bool Covers(const Prize& prize) {
        if (prize.needed.empty())
            return Balance(prize.reward->cost[0].currencyTemplateId) >= prize.reward->cost[0].amount;
        return std::ranges::all_of(prize.needed, [this](const auto& one) { return Balance(one.first) >= one.second; });
    }

    // Checks that the balances have changed by the prizes that the record calls claimed, and by nothing else.
    class Ledger {
    public:
        explicit Ledger(EventMonkey& monkey) : monkey(monkey), before(monkey.Balances()) {
            for (const MetaGameTemplate* event : Running()) {
                for (const Prize& prize : monkey.PrizesOf(*event)) claimed[prize.reward] = prize.isClaimed;
            }
        }
        std::string Close(const CurrencyList& earned) {
            Amounts least = before;
            for (const CurrencyAmount& one : earned) least[one.currencyTemplateId.str()] += one.amount;
            Amounts most = least;
            for (const MetaGameTemplate* event : Running()) {
                const std::string id = event->id.str();
                bool isFirstOpen = true;
                for (const Prize& prize : monkey.PrizesOf(*event)) {
                    const std::string name = id + " " + std::to_string(prize.reward->level);
                    if (prize.isClaimed && !claimed[prize.reward]) {
                        if (!prize.needed.empty() && !monkey.Covers(prize)) return name + " was paid too early";
                        Add(*event, prize, least, most);
                    } else if (!prize.isClaimed && (isFirstOpen || !prize.needed.empty()) && monkey.Covers(prize)) {
                        return name + " is reached and not paid";
                    }
                    isFirstOpen = isFirstOpen && prize.isClaimed;
                }
            }
            for (const auto& [currency, amount] : monkey.Balances()) {
                if (amount < least[currency] || amount > most[currency]) {
                    return "there are " + std::to_string(amount) + " " + currency + ", and should be " +
                           std::to_string(least[currency]);
                }
            }
            return {};
        }

    private:
        MetaGameService::Events<> Running() {
            return MetaGameService::GetAllInProgressMetaGames(monkey.Player(), monkey.Config(), monkey.Now());
        }
        void Add(const MetaGameTemplate& event, const Prize& prize, Amounts& least, Amounts& most) {
            const MetaGameReward& reward = *prize.reward;
            const int32_t land = MetaGameService::GetRewardLandNumber(event.id, monkey.Core());
            for (const CurrencyAmount& paid : monkey.Config().GetRewardKeyCurrencyAmounts(reward.rewardkeys, land)) {
                least[paid.currencyTemplateId.str()] += paid.amount;
                most[paid.currencyTemplateId.str()] +=  // those who are early get more
                    paid.amount + paid.amount * reward.additionalRewardsPercentage / 100;
            }
            if (!prize.needed.empty()) return;
            for (Amounts* amounts : {&least, &most}) {
                (*amounts)[reward.cost[0].currencyTemplateId.str()] -= reward.cost[0].amount;
            }
        }

        EventMonkey& monkey;
        const Amounts before;
        std::map<const MetaGameReward*, bool> claimed;
    };

    // ---- A visit

    std::string Visit(const std::string& id) {
        Note("visit " + id);
        std::string wrong = EarnOnBoard(id, runs[id] > 1);
        if (wrong.empty()) wrong = EarnOnReels(id);
        if (wrong.empty()) wrong = PlayGame(id);
        return wrong;
    }

    // An item of the event, of any level.
    Item NewItem(const MetaGameTemplate& event) {
        std::vector<std::string> groups;
        for (const ItemWeight& item : event.itemWeights) {
            groups.emplace_back(MergeItemHelper::GetID(item.groupIdAndLevel));
        }
        if (groups.empty() && !event.associatedMergeGroupId.empty()) groups.emplace_back(event.associatedMergeGroupId);
        if (groups.empty()) return nullptr;
        const std::string& group = OneOf(groups);
        int levels = 0;
        while (Config().GetMergeItemLevel(group, levels + 1)) ++levels;
        Item item = protobuf::Make<MergeItemTO>();
        item->groupId = group;
        item->level = 1 + Below(levels);
        item->mergeItemStatus = MergeItemStatus::Open;
        return Board().GetMergeItemCurrencyRewards(*item).empty() ? nullptr : item;
    }
    // Uses items of the event. With `toTheEnd` each prize must be reached by what the board brings.
    std::string EarnOnBoard(const std::string& id, bool toTheEnd) {
        run.Context().rootUI->GetMainDialog()->SetPageImmediate(MainDialogPageType::Merge);
        const int most = toTheEnd ? 600 : 3 + Below(10);
        for (int i = 0; i < most; ++i) {
            const auto prizes = PrizesOf(Event(id));
            const bool isDone = std::ranges::all_of(prizes, &Prize::isClaimed);
            if (toTheEnd && isDone && i > 10) return {};
            if (const std::string wrong = UseItem(id, i < 3); !wrong.empty()) return wrong;
        }
        if (!toTheEnd || !NewItem(Event(id))) return {};
        for (const Prize& prize : PrizesOf(Event(id))) {
            if (!prize.isClaimed) return id + " " + std::to_string(prize.reward->level) + " is out of reach";
        }
        return {};
    }
    std::string UseItem(const std::string& id, bool byHand) {
        const Item item = NewItem(Event(id));
        if (!item) return {};
        while (!Board().DoesGridHaveEmptySpaces()) {
            const auto& items = std::as_const(Player()).gameData->mergeItems;
            Board().RemoveMergeItem(items.At(static_cast<size_t>(Below(static_cast<int>(items.size())))));
        }
        const auto cell = Board().GetFirstEmptyPosition();
        Board().AddMergeItem(item, *cell);
        if (byHand) {
            if (!GoHome()) return "the main screen does not come back";
            Advance(0.5);
        }
        const CurrencyList worth = Board().GetMergeItemCurrencyRewards(*item);
        Ledger ledger(*this);
        Note((byHand ? "tap " : "use ") + item->groupIdAndLevel());
        if (byHand) {
            const std::string field = "Cell " + std::to_string(cell->x) + ", " + std::to_string(cell->y);
            for (int taps = 0; taps < 2; ++taps) run.Tap(field);
        } else {
            Board().UseCurrencyItem(item);
        }
        const bool isUsed = Board().GetMergeItem(*cell) != item;
        Advance(0.05);
        if (!isUsed) Board().RemoveMergeItem(item);
        return ledger.Close(isUsed ? worth : CurrencyList());
    }

    std::string EarnOnReels(const std::string& id) {
        if (Event(id).resultWeightings.empty()) return {};
        if (const auto* pass = dynamic_cast<const TravelPassMetaGameTemplate*>(&Event(id))) {
            // As many points as a month of fights and turns brings: some levels stay unclaimed until the season ends.
            PlayerCurrencyService().TopUpCurrency(*Player().coreInfo, pass->associatedCurrency, 50 + Below(300));
            Server()->SaveSoon();
        }
        if (!GoHome()) return "the main screen does not come back";
        run.Context().rootUI->GetMainDialog()->SetPageImmediate(MainDialogPageType::SlotMachine);
        for (int spins = 1 + Below(3); spins > 0; --spins) {
            Note("spin for " + id);
            Server()->QueueMockSpinResult(id + "-3");
            run.Tap("playButton");
            Advance(5);
            if (!GoHome()) return "the main screen does not come back";
        }
        return Ledger(*this).Close({});  // all that was reached must be paid
    }

    // The game itself, with a server that is late, refuses or says nothing.
    std::string PlayGame(const std::string& id) {
        if (!GoHome()) return "the main screen does not come back";
        Note("open " + id);
        MetaGameUI::Of(Event(id))->ShowMetaGameDialog(run.Context(), {});
        Advance(1.5);
        wasSilent = false;
        for (int taps = 15 + Below(30); taps > 0; --taps) {
            if (Below(8) == 0) TroubleServer();
            std::vector<Object*> buttons = Buttons();
            std::erase_if(buttons, [](const Object* button) { return button->name.starts_with("close"); });
            if (!buttons.empty()) Tap(*OneOf(buttons));
            Advance(Below(3) == 0 ? 1.5 : 0.3);
            if (const std::string text = error.Text(); !text.empty()) return text;
        }
        Advance(25);  // late answers have come by now
        if (!GoHome()) return "the main screen does not come back";
        if (wasSilent) {  // a new login brings what was never answered
            Note("restart");
            run.Restart();
            if (!LogIn(run) || !GoHome()) return "no login after a restart";
        }
        for (const auto& [currency, amount] : Balances()) {
            if (amount < 0) return "there are " + std::to_string(amount) + " " + currency;
        }
        return Ledger(*this).Close({});
    }

    std::map<std::string, int> runs;  // of each event, that were visited
    std::map<std::string, int64_t> lastStart;
    int64_t leftMs = 0;  // when the last visit was over
    std::vector<std::string> visited;
};

}  // namespace

std::string LetMonkeyPlayEvents(GameRun& run, uint64_t seed, double seconds) {
    return EventMonkey(run, seed).Play(seconds);
}
