#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "devtools/Monkey.h"
#include "devtools/RandomPlay.h"
#include "engine/scene/Scene.h"
#include "game/combat/AttackRaidService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/pets.h"
#include "schema/profiles.h"
#include "schema/progress.h"
#include "start/MockGameRpcService.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

class FightMonkey : RandomPlay {
public:
    FightMonkey(GameRun& run, uint64_t seed) : RandomPlay(run, seed) {}

    std::string Play(double seconds) {
        if (!LogIn(run)) return "the login does not end";
        for (played = 0; played < seconds;) {
            Prepare();
            if (const std::string wrong = Fight(); !wrong.empty()) return Tell(wrong);
            if (const std::string text = error.Text(); !text.empty()) return Tell(text);
            if (const std::string wrong = Settle(); !wrong.empty()) return Tell(wrong);
        }
        return {};
    }

private:
    PlayerTO& Player() { return *run.Context().player; }
    MainDialog* Main() { return run.Context().rootUI->GetMainDialog(); }

    // ---- A fight of any kind

    void Prepare() {
        PlayerTO& player = Player();
        Server()->trouble = {};
        PlayerCurrencyService().TopUpCurrency(*player.coreInfo, CurrencyType::Spins, 10);
        const auto& pets = run.Context().Config().pets;
        player.coreInfo->activePets.Clear();
        for (const PetTemplate& pet : pets) {
            if (Below(4) > 0) continue;
            Shared<PetTO> own = protobuf::Make<PetTO>();
            own->petId = pet.petId;
            own->level = 1;
            own->mana = Below(2) * 100;
            own->lastManaSync = run.Context().serverTime->NowMs();
            player.coreInfo->activePets.Put(pet.petId, own);
        }
        if (Shared<PlayerLandInfoTO> target = player.social->targetPlayer; target && Below(10) == 0) {
            Note("whoever is attacked has no land");
            target->landProgress = {};
        }
        Server()->SaveSoon();
        Main()->SetPageImmediate(MainDialogPageType::SlotMachine);
        Advance(1);
    }

    void BeginFight() {
        constexpr const char* kResults[] = {"Attack-3", "DoubleAttack-3", "Raid-3"};
        const auto& avengeable = Player().social->revengePlayers;
        if (Below(6) == 0 && !avengeable.empty()) {  // as a warrant does
            const protobuf::Str id = OneOf(avengeable).playerId;
            Note("revenge on " + id);
            Player().gameData->revengePlayerId = id;
            return run.Context().attackRaidService->AttackPlayer(1, 1, {});
        }
        if (Below(3) == 0) run.Tap("changeBetButton");
        const char* result = OneOf(kResults);
        Note(std::string("spin for ") + result);
        Server()->QueueMockSpinResult(result);
        if (const std::string why = run.Tap("playButton"); !why.empty()) Note(why);
    }

    bool IsFighting() { return run.Find("AttackDialog") || run.Find("RaidDialog"); }

    std::string Fight() {
        constexpr double kLongestSeconds = 300;
        BeginFight();
        for (int i = 0; i < 150 && !IsFighting(); ++i) Advance(0.1);
        if (!IsFighting()) return "no fight begins";
        const double begin = played;
        for (int quiet = 0; quiet < 4;) {
            if (played - begin > kLongestSeconds) return "the fight does not end";
            if (Below(8) == 0) TroubleServer();
            TapSomething();
            quiet = run.Context().rootUI->IsMainDialogTop() && !IsFighting() ? quiet + 1 : 0;
        }
        return {};
    }

    // Taps something in whatever lies over the main screen.
    void TapSomething() {
        std::vector<Object*> buttons = Buttons();
        std::erase_if(buttons, [&](const Object* button) { return button->IsBelow(*Main()->object); });
        if (!buttons.empty()) Tap(*OneOf(buttons), Below(6) == 0 ? 2 : 1);
        Advance(Below(3) == 0 ? 1.5 : 0.3);
    }

    // ---- And what is left of it

    // Requests that were never answered have changed the server's record all the same; a new login brings it.
    std::string Settle() {
        constexpr int kMoreObjects = 40;  // news and the like
        Server()->trouble = {};
        Advance(25);  // late answers have come by now
        if (!GoHome()) return "the main screen does not come back";
        if (std::exchange(wasSilent, false) && !StartAnew()) return "no login after a restart";
        Advance(2);
        if (std::string lost = LostBalances(run); !lost.empty()) return lost;
        const int64_t now = CountOnSlotPage();
        if (objects == 0) objects = now;
        if (now <= objects + kMoreObjects) return {};
        // Objects that belong there, such as the buttons of new events, are there after a new start, too.
        if (!StartAnew()) return "no login after a restart";
        objects = CountOnSlotPage();
        if (now > objects + kMoreObjects) return std::to_string(now - objects) + " objects are left over";
        return {};
    }

    bool StartAnew() {
        Note("restart");
        run.Restart();
        objects = 0;
        return LogIn(run) && GoHome();
    }

    int64_t CountOnSlotPage() {
        Main()->SetPageImmediate(MainDialogPageType::SlotMachine);
        Advance(3);
        return CountObjects();
    }

    int64_t objects = 0;  // on the slot page; 0: not known yet
};

}  // namespace

std::string LetMonkeyFight(GameRun& run, uint64_t seed, double seconds) {
    return FightMonkey(run, seed).Play(seconds);
}
