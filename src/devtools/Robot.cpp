#include "devtools/Robot.h"

#include <charconv>
#include <fstream>
#include <map>
#include <sstream>

#include "app/ExitFiles.h"
#include "app/GameReloader.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "codec/Codec.h"
#include "config/GameConfig.h"
#include "devtools/FirstError.h"
#include "devtools/Look.h"
#include "devtools/Monkey.h"
#include "devtools/Pupil.h"
#include "devtools/console/DebugConsole.h"
#include "engine/core/Milliseconds.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/System.h"
#include "engine/device/Time.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Pointer.h"
#include "offline/Logins.h"
#include "offline/NextResults.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "services/StandIns.h"
#include "start/MockGameRpcService.h"
#include "tutorial/TriggeredTutorialStage.h"
#include "ui/RootUI.h"

namespace {

std::string Number(const std::string& text, const char* what, double& number) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    const bool valid = error == std::errc() && end == text.data() + text.size();
    return valid ? "" : std::string("expected ") + what + ", not '" + text + "'";
}

std::string ForceFight(ForcedFight& fight, const std::string& how) {
    using Defence = ForcedFight::Defence;
    static const std::map<std::string, Defence> kDefences = {
        {"nobody", Defence::Nobody}, {"shield", Defence::Shield}, {"pet", Defence::Pet}};
    fight = {.hasChest = false};
    std::istringstream words(how);
    for (std::string word; words >> word;) {
        double finds = 0;
        if (const auto defence = kDefences.find(word); defence != kDefences.end()) {
            fight.defence = defence->second;
        } else if (word == "chest") {
            fight.hasChest = true;
        } else if (std::string wrong = Number(word, "nobody, shield, pet, chest or finds", finds); !wrong.empty()) {
            return wrong;
        } else {
            fight.finds = static_cast<int>(finds);
        }
    }
    return {};
}

std::string TroubleServer(GameRun& run, const std::string& how, const std::string& rest) {
    auto* server = dynamic_cast<MockGameRpcService*>(run.Context().gameRpcService.get());
    if (!server) return "no offline server is running: log in first";
    ServerTrouble trouble;
    if (how == "slow") {
        if (std::string wrong = Number(rest, "seconds", trouble.responseSeconds); !wrong.empty()) return wrong;
    } else if (how == "refuses") {
        trouble.refuses = true;
    } else if (how == "silent") {
        trouble.isSilent = true;
    } else if (how == "spins") {
        server->QueueMockSpinResult(rest);
        return {};
    } else if (how == "steps" || how == "scratch") {
        std::istringstream amounts(rest);
        auto& next = server->memory.Of<NextResults>();
        auto& forced = how == "steps" ? next.platformSteps : next.scratchCardPrizes;
        for (int32_t amount = 0; amounts >> amount;) {
            if (amount < 0) return "expected 0 or more, not " + std::to_string(amount);
            forced.push_back(amount);
        }
        return {};
    } else if (how == "fight") {
        return ForceFight(server->memory.Of<ForcedFight>(), rest);
    } else if (how != "well") {
        return "expected slow SECONDS, refuses, silent, well, spins RESULT, steps AMOUNTS, scratch PRIZES or fight HOW";
    }
    server->trouble = trouble;
    return {};
}

// It would be in the way. Plays about it begin with a player for whom it is due.
void PostponeDaysReward(PlayerTO& player) {
    if (player.coreInfo->loginDays == 0) player.coreInfo->nextLoginTime = Time::DeviceUtcMs() + DayMS;
}
void PostponeDaysReward() {
    const auto saved = DeviceFiles::Read(MockGameRpcService::PlayerFile());
    if (!saved) return;
    auto player = protobuf::MessageReader::Read<PlayerTO>(*saved);
    PostponeDaysReward(*player);
    DeviceFiles::Write(MockGameRpcService::PlayerFile(), protobuf::MessageWriter::ToBytes(*player));
}

// A new player's record with what the file changes, for the next login. Of the lessons that come on their occasions
// those are still to come that are named.
std::string PreparePlayer(GlobalContext& context, const std::string& file, const std::string& lessonsToCome) {
    std::ifstream changes(file);
    if (!changes) return file + " cannot be read";
    const std::string json{std::istreambuf_iterator<char>(changes), {}};
    Shared<PlayerTO> player = NewPlayer(context.Config(), context.serverTime->NowMs());
    player->coreInfo->currencies.Clear();
    player->coreInfo->timeStartMetaGames = 1;                // the events of the first days are over
    if (json.find("completedTutorialStage") == json.npos) {  // nor does a lesson come in between
        player->gameData->completedTutorialStage = 7;
        player->gameData->completedTutorialFlags.push_back("SkipTutorial");
    }
    PostponeDaysReward(*player);
    protobuf::MergeFromJson(*player, json);
    std::vector<std::string> flags = TriggeredTutorialStage::AllFlags(context);
    std::istringstream words(lessonsToCome);
    for (std::string lesson; words >> lesson;) {
        if (std::erase(flags, lesson) == 0) return "there is no lesson " + lesson;
    }
    const InitPlayerConfig& start = *context.Config().root->newPlayerConfig;
    if (json.find("usedTutorialSlotResults") == json.npos) {  // nor do the first turns explain themselves
        player->gameData->usedTutorialSlotResults = static_cast<int32_t>(start.tutorialSlotResults.size());
        const int32_t land = player->coreInfo->landProgress->landNumber;
        if (land >= start.levelThatAutoSpinUnlocks) flags.push_back("AutoSpinUnlocked");
        if (land >= start.levelThatBetMultiplierUnlocks) flags.push_back("BetMultiplierUnlocked");
    }
    for (const std::string& flag : flags) player->gameData->completedTutorialFlags.push_back(flag);
    DeviceFiles::Write(MockGameRpcService::PlayerFile(), protobuf::MessageWriter::ToBytes(*player));
    DeviceFiles::Write(MockGameRpcService::UnansweredFile(), "");
    return {};
}

// Empty: done. Otherwise why not.
std::string Step(GameRun& run, const std::string& line, const std::string& pictureFolder) {
    std::istringstream words(line);
    std::string what, field, rest;
    words >> what >> field;
    std::getline(words >> std::ws, rest);
    double seconds = 10;
    if (what == "open") return OpenScreen(run, field);
    if (what == "tap") return run.Tap(field);
    if (what == "hold") {
        if (std::string wrong = Number(rest, "seconds", seconds); !wrong.empty()) return wrong;
        return run.Hold(field, seconds);
    }
    if (what == "press") return run.Press(field);
    if (what == "release") return run.Release();
    if (what == "drag") return run.Drag(field, rest);
    if (what == "scroll") {
        double pixels = 0;
        if (std::string wrong = Number(rest, "pixels", pixels); !wrong.empty()) return wrong;
        return run.Scroll(field, static_cast<float>(pixels));
    }
    if (what == "type") return run.Type(rest.empty() ? field : field + " " + rest);
    if (what == "key") return run.PressKey(field);
    if (what == "wait") {
        if (!rest.empty()) {
            if (const std::string wrong = Number(rest, "seconds", seconds); !wrong.empty()) return wrong;
        }
        return run.WaitFor(field, seconds) ? "" : field + " did not come";
    }
    if (what == "gone") {
        if (!rest.empty()) {
            if (const std::string wrong = Number(rest, "seconds", seconds); !wrong.empty()) return wrong;
        }
        return run.WaitUntilGone(field, seconds) ? "" : field + " is still there";
    }
    if (what == "advance") {
        if (const std::string wrong = Number(field, "seconds", seconds); !wrong.empty()) return wrong;
        run.Advance(seconds);
        return {};
    }
    if (what == "expect") {
        Object* object = run.Find(field);
        if (!object) return "nothing is named " + field;
        const std::string shown = run.TextOf(*object);
        return shown == rest ? "" : field + " shows '" + shown + "', expected '" + rest + "'";
    }
    if (what == "shot") {
        run.SavePicture(pictureFolder + "/" + field);
        return {};
    }
    if (what == "others") {
        auto* server = dynamic_cast<MockGameRpcService*>(run.Context().gameRpcService.get());
        const auto type = protobuf::Parse<SentNotificationType>(field);
        if (!server || !type) return server ? "nobody can " + field : "no offline server is running: log in first";
        if (*type == SentNotificationType::FriendMessage && !rest.empty()) {
            const auto message = protobuf::Parse<FriendMessageType>(rest);
            if (!message) return "friends send no " + rest;
            server->SendFriendMessageNotification(*message);
            return {};
        }
        if (*type == SentNotificationType::Tribe && !rest.empty()) {
            const auto message = protobuf::Parse<TribeMessageType>(rest);
            if (!message) return "the tribe sends no " + rest;
            if (*message == TribeMessageType::ChatLottoHelp) {
                server->SendNewTribeChatLottoHelpNotification();
            } else {
                server->SendTribeNotification(*message);
            }
            return {};
        }
        if (*type == SentNotificationType::SocialGift && !rest.empty()) {
            server->SendSocialGiftNotification(rest == "Card");
            return {};
        }
        server->CreateNotification(*type);
        return {};
    }
    if (what == "videos") {
        Adverts& adverts = *run.Context().outsideServices->adverts;
        dynamic_cast<StandInAdverts&>(adverts).answer = ServiceResult::Success;
        adverts.Load(Advert::Rewarded, {});
        return {};
    }
    if (what == "edges") {
        double top = 0, bottom = 0;
        std::string wrong = Number(field, "pixels", top);
        if (wrong.empty()) wrong = Number(rest, "pixels", bottom);
        System::SetScreenEdges({.top = static_cast<float>(top), .bottom = static_cast<float>(bottom)});
        return wrong;
    }
    if (what == "announcements") {
        run.announcesEvents = true;
        return {};
    }
    if (what == "console") return RunConsole(run, rest.empty() ? field : field + " " + rest);
    if (what == "player") return PreparePlayer(run.Context(), field, rest);
    if (what == "learn" && field == "all") {
        Pupil pupil(run);
        return pupil.PlayFirstSession([&] { return pupil.KillGame(); });
    }
    if (what == "learn") {
        if (std::string wrong = Number(field, "a number of steps", seconds); !wrong.empty()) return wrong;
        Pupil pupil(run);
        for (int i = 0; i < static_cast<int>(seconds); ++i) {
            pupil.DoNext();
            run.Advance(1);
        }
        return {};
    }
    if (what == "beginner") {
        run.SetStartsReady(false);
        return {};
    }
    if (what == "server") return TroubleServer(run, field, rest);
    if (what == "restart") {
        double hours = 0;
        if (!field.empty()) {
            if (const std::string wrong = Number(field, "hours", hours); !wrong.empty()) return wrong;
        }
        // Who is not away for long has seen who came by, whenever that was: a popup with it would be in the way.
        if (hours == 0) ExitFiles::SaveExitTime(run.Context().serverTime->NowMs());
        run.SkipTime(hours * 3600);
        run.Restart();
        if (hours > 0) PostponeDaysReward();
        return {};
    }
    return "unknown step '" + what + "'";
}

// By its close button, or else by whatever can be tapped.
void LeaveWhatCame(GameRun& run, int attempt) {
    constexpr int kPatience = 3;
    Scene& scene = run.GetApp().GetScene();
    const Object* tapped = ReachableCloseButton(scene);
    std::vector<Object*> buttons = ReachableButtons(scene);
    std::erase_if(buttons, [](const Object* button) { return !button->Get<Control>()->IsInteractable(); });
    if (!buttons.empty() && (!tapped || attempt % kPatience == 0)) {
        tapped = buttons[static_cast<size_t>(attempt / kPatience) % buttons.size()];
    }
    const Vec2 place = (tapped ? *tapped : run.Context().rootUI->DialogLayer()).WorldRect().Center();
    run.GetApp().Pointer().Down(0, place);
    run.Advance(0.05);
    run.GetApp().Pointer().Up(0, place);
}

}  // namespace

std::string RunConsole(GameRun& run, const std::string& path) {
    constexpr double kSecondsForEach = 0.2;
    constexpr int kMostSteps = 100;
    const Ref<DebugConsole> console = DebugConsole::Find(run.GetApp().GetScene().Root());
    if (!console) return "this build has no console";
    if (path != "*") return console->Run(path);
    FirstError logged;
    const auto isBack = [&run] {
        const RootUI& rootUI = *run.Context().rootUI;
        return rootUI.GetMainDialog() && rootUI.IsMainDialogTop() && !run.Context().gameReloader->IsAsking();
    };
    for (const std::string& each : console->Menu().Search("")) {
        console->Run(each);  // some refuse: they need a server, or a tribe
        run.Advance(kSecondsForEach);
        for (int i = 0; i < kMostSteps && !isBack() && logged.Text().empty(); ++i) {
            LeaveWhatCame(run, i);
            run.Advance(1);
        }
        if (std::string error = logged.Text(); !error.empty()) return "after " + each + ": " + error;
        if (!isBack()) return "after " + each + " the main screen does not come back";
    }
    return {};
}

std::string PlayScript(GameRun& run, const std::string& file, const std::string& pictureFolder) {
    std::ifstream script(file);
    if (!script) return file + ": cannot be read";
    FirstError logged;
    System::SetScreenEdges({});
    std::string line;
    for (int number = 1; std::getline(script, line); ++number) {
        const size_t start = line.find_first_not_of(" \t");
        if (start == line.npos || line[start] == '#') continue;
        std::string wrong = Step(run, line.substr(start), pictureFolder);
        if (wrong.empty()) wrong = logged.Text();
        if (wrong.empty()) continue;
        const std::string picture = pictureFolder + "/failed.png";
        run.GetApp().SavePicture(picture);
        return file + ":" + std::to_string(number) + ": " + line + "\n  " + wrong + "\n  picture: " + picture;
    }
    return {};
}
