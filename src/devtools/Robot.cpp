#include "devtools/Robot.h"

#include <charconv>
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>
#include <stdexcept>

#include "app/GameReloader.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "codec/Codec.h"
#include "config/GameConfig.h"
#include "devtools/Ending.h"
#include "devtools/Expectation.h"
#include "devtools/FirstError.h"
#include "devtools/Flashes.h"
#include "devtools/Look.h"
#include "devtools/Monkey.h"
#include "devtools/Pupil.h"
#include "devtools/Teller.h"
#include "devtools/console/DebugConsole.h"
#include "engine/core/Milliseconds.h"
#include "engine/core/Nearest.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/System.h"
#include "engine/device/Time.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Widgets.h"
#include "offline/Logins.h"
#include "offline/NextResults.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "services/StandIns.h"
#include "start/MockGameRpcService.h"
#include "start/MockLoginSequence.h"
#include "start/MockPurchaser.h"
#include "tutorial/TriggeredTutorialStage.h"
#include "ui/RootUI.h"

namespace {

double Number(const std::string& text, const char* what = "seconds") {
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error == std::errc() && end == text.data() + text.size()) return number;
    throw std::invalid_argument(std::string("expected ") + what + ", not '" + text + "'");
}

void ForceFight(ForcedFight& fight, const std::string& how) {
    using Defence = ForcedFight::Defence;
    static const std::map<std::string, Defence> kDefences = {
        {"nobody", Defence::Nobody}, {"shield", Defence::Shield}, {"pet", Defence::Pet}};
    fight = {.hasChest = false};
    std::istringstream words(how);
    for (std::string word; words >> word;) {
        if (const auto defence = kDefences.find(word); defence != kDefences.end()) {
            fight.defence = defence->second;
        } else if (word == "chest") {
            fight.hasChest = true;
        } else {
            fight.finds = static_cast<int>(Number(word, "nobody, shield, pet, chest or finds"));
        }
    }
}

std::string TroubleServer(GameRun& run, const std::string& how, const std::string& rest) {
    auto* server = dynamic_cast<MockGameRpcService*>(run.Context().gameRpcService.get());
    if (!server) return "no offline server is running: log in first";
    ServerTrouble trouble;
    if (how == "slow") {
        trouble.responseSeconds = Number(rest);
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
        ForceFight(server->memory.Of<ForcedFight>(), rest);
        return {};
    } else if (how != "well") {
        return "expected slow SECONDS, refuses, silent, well, spins RESULT, steps AMOUNTS, scratch PRIZES or fight HOW";
    }
    server->trouble = trouble;
    return {};
}

// The day's reward would be in the way of a play. Plays about it begin with a player for whom it is due.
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

// Prepares a new player's record, with what the file changes, for the next login. Of the lessons that come on their
// occasions, only the named ones are still to come.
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
    DeviceFiles::Write(MockGameRpcService::MemoryFile(), "");
    return {};
}

std::string LetOthersAct(GameRun& run, const std::string& who, const std::string& what) {
    auto* server = dynamic_cast<MockGameRpcService*>(run.Context().gameRpcService.get());
    const auto type = protobuf::Parse<SentNotificationType>(who);
    if (!server || !type) return server ? "nobody can " + who : "no offline server is running: log in first";
    bool isDone = false;
    if (what.empty()) {
        isDone = server->CreateNotification(*type);
    } else if (*type == SentNotificationType::FriendMessage) {
        const auto message = protobuf::Parse<FriendMessageType>(what);
        if (!message) return "friends send no " + what;
        isDone = server->SendFriendMessageNotification(*message);
    } else if (*type == SentNotificationType::Tribe) {
        const auto message = protobuf::Parse<TribeMessageType>(what);
        if (!message) return "the tribe sends no " + what;
        isDone = *message == TribeMessageType::ChatLottoHelp ? server->SendNewTribeChatLottoHelpNotification()
                                                             : server->SendTribeNotification(*message);
    } else if (*type == SentNotificationType::SocialGift) {
        isDone = server->SendSocialGiftNotification(what == "Card");
    } else {
        return who + " has no kinds";
    }
    return isDone ? "" : "nobody can do that now";
}

std::string Learn(GameRun& run, const std::string& howMuch) {
    Pupil pupil(run);
    if (howMuch == "all") return pupil.PlayFirstSession([&] { return pupil.KillGame(); });
    for (double left = Number(howMuch, "a number of steps"); left >= 1; --left) {
        const auto& rootUI = run.Context().rootUI;
        const bool isPlaying = rootUI && (rootUI->GetMainDialog() || run.Find("IntroDialog"));
        if (!isPlaying) return "nobody has logged in";
        pupil.DoNext();
        run.Advance(1);
    }
    return {};
}

void Restart(GameRun& run, double hoursLater) {
    run.SkipTime(hoursLater * 3600);
    run.Restart();
    const bool isBeginner = !MockLoginSequence::startsReady;  // beginners' plays want the day's reward, too
    if (hoursLater > 0 && !isBeginner) PostponeDaysReward();
}

// The device sleeps, as in somebody's pocket, and the game goes on where it was.
void Sleep(GameRun& run, double hours) {
    Scene& scene = run.GetApp().GetScene();
    scene.FocusChanged(false);
    scene.PauseChanged(true);
    run.SkipTime(hours * 3600);
    if (run.Context().player) PostponeDaysReward(*run.Context().player);
    PostponeDaysReward();
    scene.FocusChanged(true);
    scene.PauseChanged(false);
}

// ---- The steps

struct Line {
    GameRun& run;
    const std::string& pictureFolder;
    std::string step, field, rest;  // its name, the word behind that, and all after it

    std::string Text() const { return rest.empty() ? field : field + " " + rest; }
    double SecondsOr(double otherwise) const { return rest.empty() ? otherwise : Number(rest); }
};

struct Step {
    const char* name;
    std::string (*play)(const Line& line);  // empty: done; else why not
};

constexpr double kPatienceSeconds = 10;

std::string CheckControl(GameRun& run, const std::string& field, bool isOn) {
    const Object* object = run.Find(field);
    if (!object) return run.Missing(field);
    const auto* control = object->GetInChildren<Control>();
    if (!control) return "no control is named " + field;
    return control->IsInteractable() == isOn ? "" : field + (isOn ? " is off" : " can be pressed");
}

// As docs/robot.md explains them.
constexpr Step kSteps[] = {
    {"login",
     [](const Line& line) -> std::string {
         if (std::string wrong = PassLogin(line.run); !wrong.empty()) return wrong;
         const std::string first = line.field.empty() ? "MainDialog" : line.field;
         return line.run.WaitFor(first, line.SecondsOr(kPatienceSeconds)) ? "" : first + " did not come";
     }},
    {"open", [](const Line& line) { return OpenScreen(line.run, line.field); }},
    {"tap", [](const Line& line) { return line.run.Tap(line.field); }},
    {"hold", [](const Line& line) { return line.run.Hold(line.field, Number(line.rest)); }},
    {"press", [](const Line& line) { return line.run.Press(line.field); }},
    {"release", [](const Line& line) { return line.run.Release(); }},
    {"drag", [](const Line& line) { return line.run.Drag(line.field, line.rest); }},
    {"scroll",
     [](const Line& line) { return line.run.Scroll(line.field, static_cast<float>(Number(line.rest, "pixels"))); }},
    {"type", [](const Line& line) { return line.run.Type(line.Text()); }},
    {"key", [](const Line& line) { return line.run.PressKey(line.field); }},
    {"wait",
     [](const Line& line) {
         const bool came = line.run.WaitFor(line.field, line.SecondsOr(kPatienceSeconds));
         return came ? "" : line.field + " did not come";
     }},
    {"gone",
     [](const Line& line) {
         const bool isGone = line.run.WaitUntilGone(line.field, line.SecondsOr(kPatienceSeconds));
         return isGone ? "" : line.field + " is still there";
     }},
    {"advance",
     [](const Line& line) {
         line.run.Advance(Number(line.field));
         return std::string();
     }},
    {"expect", [](const Line& line) { return CheckExpectation(line.run, line.field, line.rest); }},
    {"shot",
     [](const Line& line) {
         line.run.SavePicture(line.pictureFolder + "/" + line.field);
         return std::string();
     }},
    {"edges",
     [](const Line& line) {
         System::SetScreenEdges({.top = static_cast<float>(Number(line.field, "pixels")),
                                 .bottom = static_cast<float>(Number(line.rest, "pixels"))});
         return std::string();
     }},
    {"others", [](const Line& line) { return LetOthersAct(line.run, line.field, line.rest); }},
    {"videos",
     [](const Line& line) {
         Adverts& adverts = *line.run.Context().outsideServices->adverts;
         const bool isClosedEarly = line.field == "closed";
         dynamic_cast<StandInAdverts&>(adverts).answer =
             isClosedEarly ? ServiceResult::Cancelled : ServiceResult::Success;
         adverts.Load(Advert::Rewarded, {});
         return std::string();
     }},
    {"facebook",
     [](const Line& line) {
         auto& network = dynamic_cast<StandInSocialNetwork&>(*line.run.Context().outsideServices->socialNetwork);
         network.answer = ServiceResult::Success;
         network.invited = R"({"to": ")" + line.field + "\"}";
         return std::string();
     }},
    {"store",
     [](const Line& line) -> std::string {
         if (line.field != "cancels" && line.field != "sells") return "expected cancels or sells, not " + line.field;
         const bool cancels = line.field == "cancels";
         GlobalContext& context = line.run.Context();
         auto& deviceStore = dynamic_cast<StandInStore&>(*context.outsideServices->store);
         deviceStore.answer = cancels ? ServiceResult::Cancelled : ServiceResult::Success;
         if (auto* offline = dynamic_cast<MockPurchaser*>(&context.purchaser())) offline->cancels = cancels;
         return {};
     }},
    {"impatient",
     [](const Line& line) {
         line.run.tapsTwice = line.field != "no";
         return std::string();
     }},
    {"tell",
     [](const Line& line) {
         line.run.beforeTap = TellChanges(line.run);
         return std::string();
     }},
    {"on", [](const Line& line) { return CheckControl(line.run, line.field, true); }},
    {"off", [](const Line& line) { return CheckControl(line.run, line.field, false); }},
    {"announcements",
     [](const Line& line) {
         line.run.announcesEvents = true;
         return std::string();
     }},
    {"player", [](const Line& line) { return PreparePlayer(line.run.Context(), line.field, line.rest); }},
    {"beginner",
     [](const Line& line) {
         line.run.SetStartsReady(false);
         return std::string();
     }},
    {"learn", [](const Line& line) { return Learn(line.run, line.field); }},
    {"server", [](const Line& line) { return TroubleServer(line.run, line.field, line.rest); }},
    {"console", [](const Line& line) { return RunConsole(line.run, line.Text()); }},
    {"sleep",
     [](const Line& line) {
         Sleep(line.run, Number(line.field, "hours"));
         return std::string();
     }},
    {"restart",
     [](const Line& line) {
         Restart(line.run, line.field.empty() ? 0 : Number(line.field, "hours"));
         return std::string();
     }},
};

Line ReadLine(GameRun& run, const std::string& text, const std::string& pictureFolder) {
    std::istringstream words(text);
    Line line{run, pictureFolder, {}, {}, {}};
    words >> line.step >> line.field;
    std::getline(words >> std::ws, line.rest);
    return line;
}

std::string PlayLine(const Line& line) {
    const auto step = std::ranges::find(kSteps, line.step, &Step::name);
    if (step == std::end(kSteps)) {
        std::vector<std::string> names;
        for (const Step& known : kSteps) names.push_back(known.name);
        return "unknown step '" + line.step + "'" + Nearest(line.step, names);
    }
    try {
        return step->play(line);
    } catch (const std::invalid_argument& mistake) {
        return mistake.what();
    }
}

// Closes what has come up by its close button, or else by whatever can be tapped.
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

std::string PlayScript(GameRun& run, const std::string& file, const std::string& pictureFolder, bool acceptsNumbers) {
    std::ifstream script(file);
    if (!script) return file + ": cannot be read";
    std::vector<std::string> lines;
    for (std::string line; std::getline(script, line);) lines.push_back(line);
    bool hasNewNumbers = false;

    FirstError logged;
    Flashes flashes;
    run.afterFrame = [&] { flashes.Look(run.GetApp().GetScene()); };
    struct AtTheEnd {
        GameRun& run;
        ~AtTheEnd() { run.afterFrame = {}; }
    } const atTheEnd{run};
    System::SetScreenEdges({});
    if (run.GetApp().CanSavePictures()) std::filesystem::remove(pictureFolder + "/failed.png");  // of an earlier play
    std::string wrong;
    for (size_t i = 0; i < lines.size() && wrong.empty(); ++i) {
        const size_t start = lines[i].find_first_not_of(" \t");
        if (start == lines[i].npos || lines[i][start] == '#') continue;
        const Line line = ReadLine(run, lines[i], pictureFolder);
        wrong = PlayLine(line);
        if (!wrong.empty() && acceptsNumbers && line.step == "expect") {
            if (const std::string now = WithNewNumbers(run, line.field, line.rest); !now.empty()) {
                lines[i] = lines[i].substr(0, start) + "expect " + line.field + " " + now;
                hasNewNumbers = true;
                wrong.clear();
            }
        }
        if (wrong.empty()) wrong = logged.Text();
        if (wrong.empty()) continue;
        wrong = file + ":" + std::to_string(i + 1) + ": " + lines[i] + "\n  " + wrong;
        if (!run.GetApp().CanSavePictures()) continue;
        const std::string picture = pictureFolder + "/failed.png";
        run.SavePicture(picture);
        wrong += "\n  picture: " + picture;
    }
    if (hasNewNumbers) {
        std::ofstream changed(file);  // DeviceFiles would hide it from other users
        for (const std::string& line : lines) changed << line << "\n";
        if (!changed.flush()) return file + ": cannot be written";
    }
    if (!wrong.empty()) return wrong;
    if (run.beforeTap) run.beforeTap("");
    wrong = WaitForEnding(run) + flashes.Found();
    return wrong.empty() ? "" : file + ": " + wrong;
}
