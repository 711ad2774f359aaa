// What a game of many years brings: ten times as many events, friends, messages and cards cost at most ten times as
// much.

#include "Bench.h"
#include "NewGame.h"
#include "app/GlobalContext.h"
#include "app/PlayerCache.h"
#include "app/ServerTime.h"
#include "config/CardSetTemplate.h"
#include "config/GameConfigHandler.h"
#include "devtools/GameRun.h"
#include "devtools/Look.h"
#include "game/cards/CardCache.h"
#include "game/cards/CollectionDialog.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/social.h"
#include "social/FriendsPopup.h"
#include "social/base/FriendsService.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

constexpr int kMany = 10;
constexpr double kFrame = 1.0 / 60;

class Game {
public:
    Game() {
        if (const std::string wrong = OpenScreen(run, "UI/MainDialog"); !wrong.empty()) throw std::runtime_error(wrong);
        run.Advance(2);
        run.Context().player->coreInfo->landProgress->landNumber = 40;
    }

    // `prepare` is given 1 and then kMany: how often there is what the game has today. `work` tells what it has cost.
    static void Compare(const std::string& name, const std::function<void(int)>& prepare,
                        const std::function<double()>& work) {
        const auto cost = [&](int times) {
            prepare(times);
            double fastest = 1e9;
            for (int i = 0; i < 10; ++i) fastest = std::min(fastest, work());
            return fastest;
        };
        const double few = cost(1), many = cost(kMany);
        constexpr double kMeasuring = 1.2;  // the same work is never measured twice alike
        Report("growth." + name, many / few, "ratio", kMany * kMeasuring);
        Report("growth." + name + "_time", many, "ms");
    }

    void Events() {
        const Shared<GameConfig> today = Context().Config().Clone();
        Compare(
            "events",
            [&](int times) {
                Shared<GameConfig> config = today->Clone();
                for (const MetaGameTemplate& event : today->metaGames) {
                    for (int i = 1; i < times; ++i) {
                        Shared<MetaGameTemplate> other(event.CloneMessage());
                        other->id = event.id.str() + std::to_string(i);
                        config->metaGames.Put(other->id, other);
                    }
                }
                Context().gameConfigHandler->Use(config);
            },
            [&] {
                constexpr int64_t kHour = 3'600'000;
                const double start = ThreadMs();
                for (int hour = 0; hour < 168; ++hour) {
                    MetaGameService::GetAllInProgressMetaGames(*Context().player, Context().Config(),
                                                               Context().serverTime->NowMs() + hour * kHour);
                }
                return ThreadMs() - start;
            });
        Context().gameConfigHandler->Use(today);
    }

    void Friends() {
        const auto prepare = [&](int times) {
            for (int i = 0; i < 50 * times; ++i) {
                Shared<PlayerTO> known = Context().player->Clone();
                known->playerId = known->coreInfo->playerName = "friend" + std::to_string(i);
                if (Context().friendsService->IsFriend(known->playerId.str())) continue;
                Context().playerCache->CachePlayerData(known);
                Context().player->social->friends.emplace_back(known->playerId);
            }
        };
        Compare("friends", prepare, [&] { return Open<FriendsPopup>(); });
    }

    void Messages() {  // each login tells all of them again
        int count = 0;
        const auto login = [&] {
            FriendsService& friends = *Context().friendsService;
            friends.friendNotifications.clear();
            const double start = ThreadMs();
            for (int i = 0; i < count; ++i) {
                auto message = protobuf::Make<FriendMessageNotificationTO>();
                message->messageType = FriendMessageType::MetaGameTokenRequest;
                message->fromInfo = protobuf::Make<PlayerInfoTO>();
                message->fromInfo->playerId = "friend" + std::to_string(i);
                message->time = Context().serverTime->NowMs() - i * int64_t{60'000};
                friends.CacheNewNotification(FriendNotification{"message" + std::to_string(i), message});
            }
            return ThreadMs() - start + Open<FriendsPopup>();
        };
        Compare(
            "messages", [&](int times) { count = 50 * times; }, login);
    }

    void Cards() {
        const Shared<GameConfig> today = Context().Config().Clone();
        const auto prepare = [&](int times) {
            Shared<GameConfig> config = today->Clone();
            for (const CardSetTemplate& set : today->cardSets) {
                for (int i = 1; i < times; ++i) {
                    Shared<CardSetTemplate> other = set.Clone();
                    const std::string mark = "-" + std::to_string(i);
                    other->cardSetId = set.cardSetId.str() + mark;
                    for (auto& card : other->currencyTemplateIds) {
                        Shared<CurrencyTemplate> currency = today->currencies.Find(card)->Clone();
                        card = currency->id = card.str() + mark;
                        config->currencies.Put(card, currency);
                    }
                    config->cardSets.Put(other->cardSetId, other);
                }
            }
            Context().gameConfigHandler->Use(config);
            PlayerCoreTO& core = *Context().player->coreInfo;
            for (const CardSetTemplate& set : config->cardSets) {
                for (const auto& card : set.currencyTemplateIds) {
                    PlayerCurrencyService().TopUpCurrency(core.lessUsedCurrencies, card, 2);
                }
            }
        };
        Compare("cards", prepare, [&] {
            const double start = ThreadMs();
            Context().cardCache->LoadCardCache(*Context().player->coreInfo);
            return ThreadMs() - start + Open<CollectionDialog>();
        });
    }

private:
    GlobalContext& Context() { return run.Context(); }
    template <class Screen>
    double Open() {  // with the frames in which the screen fills
        const double start = ThreadMs();
        Screen* screen = Context().rootUI->Open<Screen>();
        for (int frame = 0; frame < 10; ++frame) run.GetApp().Step(kFrame);
        const double took = ThreadMs() - start;
        screen->Close();
        run.Advance(1);
        return took;
    }

    GameRun run{NewGame()};
};

void Run() {
    Game().Events();
    Game().Friends();
    Game().Messages();
    Game().Cards();
}
const BenchGroup group("growth", Run);

}  // namespace
