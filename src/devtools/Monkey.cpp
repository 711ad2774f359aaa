#include "devtools/Monkey.h"

#include "app/GlobalContext.h"
#include "codec/Codec.h"
#include "codec/Pool.h"
#include "devtools/RandomPlay.h"
#include "devtools/ReportCheck.h"
#include "engine/device/DeviceFiles.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Keyboard.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Widgets.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"
#include "schema/currency.h"
#include "schema/items.h"
#include "schema/model_types.h"
#include "schema/player.h"
#include "start/MockGameRpcService.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

std::vector<Object*> ReachableButtons(Scene& scene) {
    std::vector<Control*> all;
    scene.Root().CollectInChildren(all);
    std::vector<Vec2> middles;
    std::erase_if(all, [&](const Control* button) {
        const Vec2 middle = button->object->WorldRect().Center();
        const bool isOnScreen = Rect{{}, scene.ScreenSize()}.Contains(middle);  // else it has slid away
        if (isOnScreen) middles.push_back(middle);
        return !isOnScreen;
    });
    const std::vector<Object*> hits = PointerInput::ObjectsAt(scene, middles);
    std::vector<Object*> reachable;
    for (size_t i = 0; i < all.size(); ++i) {
        if (hits[i] && hits[i]->IsBelow(*all[i]->object)) reachable.push_back(all[i]->object);
    }
    return reachable;
}

Object* ReachableCloseButton(Scene& scene) {
    for (Object* button : ReachableButtons(scene)) {
        if (button->name.starts_with("close")) return button;
    }
    return nullptr;
}

std::string PathOf(const Object& object) {
    std::string path = object.name;
    int named = 0;
    for (const Object* above = object.Parent(); above && named < 3; above = above->Parent()) {
        if (above->name.empty()) continue;
        path = above->name + "/" + path;
        ++named;
    }
    return path;
}

bool LogIn(GameRun& run) {
    if (!run.WaitFor("btnMockLogin", 20)) return false;
    ReportCheck::Watch(run.Context());  // before the first popup opens
    run.Advance(0.5);
    run.Tap("btnMockLogin");
    return run.WaitFor("MainDialog", 20);
}

std::string LostBalances(GameRun& run) {
    const auto bytes = DeviceFiles::Read(MockGameRpcService::PlayerFile());
    const Shared<PlayerTO> saved = protobuf::MessageReader::Read<PlayerTO>(bytes.value_or(""));
    const PlayerCoreTO &server = *saved->coreInfo, &client = *run.Context().player->coreInfo;
    std::string lost;
    const auto compare = [&](const Balances& from, const Balances& to, const char* where) {
        for (const CurrencyAmount& one : from) {
            const CurrencyAmount* other = to.Find(one.currencyTemplateId);
            if (one.amount == (other ? other->amount : 0)) continue;
            lost += std::string("\n  ") + where + " " + one.currencyTemplateId + " " + std::to_string(one.amount);
        }
    };
    for (const auto balances : {&PlayerCoreTO::currencies, &PlayerCoreTO::lessUsedCurrencies}) {
        compare(server.*balances, client.*balances, "server:");
        compare(client.*balances, server.*balances, "client:");
    }
    return lost.empty() ? "" : "the balances differ:" + lost;
}

namespace {

struct Held {  // what a page of the main screen holds
    int64_t objects = 0, messages = 0;
};

class Monkey : RandomPlay {
public:
    Monkey(GameRun& run, uint64_t seed) : RandomPlay(run, seed) {}

    std::string Play(double seconds) {
        if (!LogIn(run)) return "the login does not end";
        return PlayOn(seconds, [this] { return CheckPage(); });
    }
    std::string PlayOn(double seconds, const std::function<std::string()>& check) {
        constexpr double kRoundSeconds = 30;
        for (; seconds > 0; seconds -= kRoundSeconds) {
            for (played = 0; played < kRoundSeconds;) {
                if (Below(12) == 0) TroubleServer();
                DoSomething();
                if (const std::string text = error.Text(); !text.empty()) return Tell(text);
            }
            if (!GoToAPage()) return Tell("the main screen does not come back");
            if (const std::string wrong = check(); !wrong.empty()) return Tell(wrong);
            if (const std::string stuck = IsHome() ? WhatStaysStuck() : ""; !stuck.empty()) return Tell(stuck);
        }
        return {};
    }

private:
    Scene& TheScene() { return run.GetApp().GetScene(); }

    // Puts a copy in the record's place while any screen may be open, as happens when client and server were at odds.
    void ReplaceRecord() {
        GlobalContext& context = run.Context();
        PlayerTO& player = *context.player;
        const Shared<PlayerGameDataTO> gameData = player.gameData;
        const bool isBoardNew = Below(2) == 0;
        Note(isBoardNew ? "a new record" : "a new record without a board");
        player.SetNonNullPlayerElements(*player.Clone());
        if (!isBoardNew) player.gameData = gameData;
        context.onRecordReplaced(isBoardNew);
    }

    // ---- What it does

    Vec2 AnyPlace() {
        const Vec2 size = TheScene().ScreenSize();
        return {static_cast<float>(Below(1000)) / 1000 * size.x, static_cast<float>(Below(1000)) / 1000 * size.y};
    }
    // A second finger stays down, or drags something about, while the first one goes on.
    void UseSecondFinger() {
        constexpr int kFinger = 2;
        PointerInput& pointer = run.GetApp().Pointer();
        const std::vector<Object*> buttons = Buttons();
        const bool onButton = Below(3) > 0 && !buttons.empty();
        const Vec2 place = onButton ? OneOf(buttons)->WorldRect().Center() : AnyPlace();
        Note(std::string("second finger ") + (isSecondDown ? "up" : "down"));
        if (isSecondDown) {
            pointer.Move(kFinger, place);
        } else {
            pointer.Down(kFinger, place);
        }
        Advance(0.05);
        if (isSecondDown) {
            pointer.Up(kFinger, place);
        } else {
            pointer.Move(kFinger, place + Vec2{40, 30});
        }
        isSecondDown = !isSecondDown;
        Advance(0.05);
    }
    void TapAButton() {
        const std::vector<Object*> buttons = Buttons();
        if (buttons.empty()) return Advance(0.5);
        const Object& chosen = *OneOf(buttons);
        Note("tap " + PathOf(chosen));
        const Vec2 place = chosen.WorldRect().Center();
        Press(place, Below(10) == 0 ? 2 : 0.05);
        if (Below(5) == 0) Press(place, 0.05);  // twice, as impatient players do
    }
    void Drag() {
        constexpr int kSteps = 10;
        const Vec2 from = AnyPlace(), way = AnyPlace() - from;
        Note("drag");
        run.GetApp().Pointer().Down(1, from);
        for (int i = 1; i <= kSteps; ++i) {
            Advance(1.0 / 60);
            run.GetApp().Pointer().Move(1, from + way * (static_cast<float>(i) / kSteps));
        }
        run.GetApp().Pointer().Up(1, from + way);
    }
    // Merges two items that match, when the merge board is open: a drag at random hardly ever finds them.
    void Merge() {
        const auto& items = run.Context().Player().gameData->mergeItems;
        const auto cellOf = [](const MergeItemTO& item) {
            return "Cell " + std::to_string(item.position->x) + ", " + std::to_string(item.position->y);
        };
        for (const MergeItemTO& moved : items) {
            for (const MergeItemTO& receiver : items) {
                const bool isOpen = moved.mergeItemStatus == MergeItemStatus::Open;
                if (!isOpen || !receiver.CanMerge(moved, run.Context().Config())) continue;
                const std::string from = cellOf(moved), to = cellOf(receiver);
                if (!run.Find(from)) return;
                Note("merge " + from + " into " + to);
                run.Drag(from, to);
                return;
            }
        }
    }
    void Write() {
        constexpr const char* kTexts[] = {"a", "Moe", " ", "<b>", "{0}", "Ä€😀", "0123456789012345678901234567890"};
        const char* text = OneOf(kTexts);
        Note(std::string("type ") + text);
        if (Keyboard::Focus()) Keyboard::Type(text);
    }
    void DoSomething() {
        if (Server() && Below(100) == 0) ReplaceRecord();
        if (Below(isSecondDown ? 4 : 16) == 0) UseSecondFinger();
        const int what = Below(22);
        if (what < 13) {
            TapAButton();
        } else if (what < 15) {
            Note("tap anywhere");
            Press(AnyPlace(), 0.05);
        } else if (what < 18) {
            Drag();
        } else if (what == 18) {
            Write();
        } else if (what >= 20) {
            Merge();
        } else {
            GoBack();
        }
        Advance(Below(4) == 0 ? 1.5 : 0.1);
    }
    void GoBack() {
        Note("back");
        run.PressKey("Escape");
    }

    // ---- Home

    bool IsHome() {
        const RootUI& rootUI = *run.Context().rootUI;
        return rootUI.GetMainDialog() && rootUI.IsMainDialogTop() && run.Find("navigationButtons#1") &&
               run.Tap("navigationButtons#" + std::to_string(page + 1)).empty();
    }
    bool GoToAPage() {
        if (Server()) Server()->trouble = {};
        if (isSecondDown) UseSecondFinger();
        page = Below(5);
        Note("go home, to page " + std::to_string(page + 1));
        Advance(25);  // whatever waits for an answer has given up by now
        return GoHome();
    }

    // Without those of the player's record, which may grow.
    int64_t LiveMessages() const {
        const int64_t all = protobuf::LiveMessages();
        const Shared<PlayerTO> copy = run.Context().player->Clone();
        return all - (protobuf::LiveMessages() - all);
    }
    // What the player waits for in vain: popups, amounts that never land, and controls that stay off.
    std::string WhatIsStuck() {
        const GlobalContext& context = run.Context();
        if (!context.dialogQueue->queueEnabled()) return "popups no longer come";
        const MainDialogPageType shown = context.rootUI->GetMainDialog()->CurrentPageType();
        const auto isOff = [this](const char* field) {
            const Object* part = run.Find(field);
            const auto* button = part ? part->Get<CustomButton>() : nullptr;
            const auto* group = part ? part->GetInChildren<Group>() : nullptr;
            return !part || (button ? !button->IsInteractable() : group && !group->IsInteractable());
        };
        if (shown == MainDialogPageType::SlotMachine && isOff("playButton")) return "nobody can spin";
        if (shown != MainDialogPageType::Merge) return {};
        if (isOff("mergeGrid")) return "the board cannot be touched";
        for (const CurrencyTemplate& currency : context.Config().currencies) {  // some wait until the board is shown
            const int64_t held = context.playerCurrencyService->GetHeldAmount(currency.id.view());
            if (held != 0) return std::to_string(held) + " " + currency.id + " never land";
        }
        return {};
    }
    std::string WhatStaysStuck() {
        constexpr int kPatienceSeconds = 30;
        std::string stuck = WhatIsStuck();
        for (int i = 0; i < kPatienceSeconds && !stuck.empty(); ++i) {
            Advance(1);
            if (!IsHome()) return {};
            stuck = WhatIsStuck();
        }
        return stuck;
    }
    std::string CheckPage() {
        Advance(6);
        if (!IsHome()) return {};  // something has come up by itself
        if (std::string stuck = WhatStaysStuck(); !stuck.empty()) return stuck;
        const Held now{CountObjects(), LiveMessages()};
        const auto [known, isNew] = held.try_emplace(page, now);
        if (isNew) return {};
        // More than the board, the shop and the tribe's lists fill up by, which takes half a day.
        constexpr int kObjects = 2000, kMessages = 6000;
        const int64_t objects = now.objects - known->second.objects, messages = now.messages - known->second.messages;
        if (objects > kObjects || messages > kMessages) {
            return "page " + std::to_string(page + 1) + " holds " + std::to_string(objects) + " objects and " +
                   std::to_string(messages) + " messages more than at first";
        }
        return {};
    }

    int page = 0;
    bool isSecondDown = false;
    std::map<int, Held> held;
};

}  // namespace

std::string LetMonkeyPlay(GameRun& run, uint64_t seed, double seconds) {
    run.othersAct = MockGameRpcService::othersActByThemselves = true;
    return Monkey(run, seed).Play(seconds);
}
std::string LetMonkeyPlayOn(GameRun& run, uint64_t seed, double seconds, const std::function<std::string()>& check) {
    return Monkey(run, seed).PlayOn(seconds, check);
}
