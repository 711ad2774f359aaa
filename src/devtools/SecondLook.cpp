#include "devtools/SecondLook.h"

#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <map>
#include <regex>
#include <set>
#include <sstream>

#include "app/GlobalContext.h"
#include "codec/Codec.h"
#include "devtools/GameRun.h"
#include "devtools/Robot.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/Threads.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Control.h"
#include "engine/ui/Widgets.h"
#include "schema/model_types.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/MainMenu.h"

namespace {

// What rightly differs: the screen and the element, and why.
const std::pair<std::regex, const char*> kMayDiffer[] = {
    {std::regex("/backpack/notificationObj"), "is told once in each game"},
    {std::regex("/achievementElementParent"), "rows further down come when the list gets there"},
    {std::regex("^FriendsPopup .*/(friendsArea|searchResultView|searchField)"), "a search begins anew"},
    {std::regex("^CreateTribePopup .*/(nameInput|sloganInput)"), "what was typed there is not kept"},
    {std::regex("/mailContentText"), "letters are folded"},
    {std::regex("(MetaGameButton/positionObject|playerTribeScreen/leaderboardButton)"), "the ranking comes later"},
    {std::regex("/tribeChat/|/chatNotificationObject"),
     "others talk meanwhile, and what was refused stands there again"},
    {std::regex("^OtherPlayerProfilePopup "), "who was asked accepts meanwhile"},
    {std::regex("/energyGiftNotificationObject"), "friends send something meanwhile"},
    {std::regex("^PlatformGameDialog "), "the scene of the last turn is not kept"},
    {std::regex("/selectedItem(Indicator|Bar)"), "what is chosen on the board is not kept"},
    {std::regex("^SlotMachineMiniGameDialog .*/(even|odd)$"), "lamps blink"},
};

using Notes = std::multiset<std::string>;                // "path: what is seen there"
using Differences = std::map<std::string, std::string>;  // by path

void Note(const Object& object, const std::string& above, Notes& notes) {
    const Group* group = object.Get<Group>();
    const bool isSeen = object.IsActive() && !object.IsDestroyed() && object.pose.alpha >= 0.01f;
    if (!isSeen || (group && group->alpha < 0.01f)) return;
    const std::string path = object.name.empty() ? above : above + "/" + object.name;
    std::string look;
    if (const auto* text = object.Get<Text>()) {
        static const std::regex kTimes("\\d+[ywdhms]( \\d+[ywdhms])?|just now|\\d+:\\d\\d");
        look += " '" + std::regex_replace(text->GetText(), kTimes, "TIME") + "'";
    }
    const auto* image = object.Get<Image>();
    if (image && image->GetSprite()) look += " " + image->GetSprite()->name;
    if (const auto* control = object.Get<Control>()) look += control->IsInteractable() ? " on" : " off";
    if (!look.empty()) notes.insert(path + ":" + look);
    for (const auto& child : object.Children()) Note(*child, path, notes);
}

Differences Compare(const Notes& before, const Notes& anew) {
    Differences found;
    const auto tell = [&](const Notes& some, const Notes& others, const char* when) {
        for (auto note = some.begin(); note != some.end(); note = some.upper_bound(*note)) {
            if (some.count(*note) <= others.count(*note)) continue;
            std::string path = note->substr(0, note->find(':'));
            std::erase_if(path, [](unsigned char c) { return std::isdigit(c); });  // the cells of a board are all alike
            found[path] += when + *note;
        }
    };
    tell(before, anew, "\n  before: ");
    tell(anew, before, "\n  anew:   ");
    return found;
}

class SecondLook {
public:
    explicit SecondLook(GameRun& run) : run(run) {}

    void BeforeTap(const std::string& field) {
        const Screen top = Top();
        if (top.object) {
            const std::string record = protobuf::MessageWriter::ToBytes(*run.Context().player);
            const bool isNew = Follow(top, record);
            if (isNew || open.back().record != record) LookAt(open.back(), isNew);
            open.back().record = record;
            taps.clear();
        }
        taps.push_back(field);
    }
    std::string wrong;

private:
    struct Screen {
        std::string name;
        Object* object = nullptr;  // null: the game is in the middle of something
    };
    struct Open {
        std::string name;
        Ref<Object> object;
        std::vector<std::string> way;     // the taps that led to it from the one before
        std::string record;               // when it was last looked at
        std::vector<std::string> chosen;  // taps there that changed nothing of the record, such as on a tab
    };

    Screen Top() const {
        const RootUI& rootUI = *run.Context().rootUI;
        MainDialog* main = rootUI.GetMainDialog();
        if (!main || !run.Context().player) return {};
        std::vector<UIDialog*> dialogs;
        if (rootUI.IsMainDialogTop() && !rootUI.IsPopupOpen()) {
            main->object->CollectInChildren(dialogs);
            const MainDialogPage* page = main->GetCurrentPage();
            const bool isBusy = !page || main->isChangingPage() || !page->CanChangePage() || main->mainMenu().isOpen();
            if (isBusy || dialogs.size() > 1) return {};  // such as a map in a page
            return {page->TypeName(), main->object};
        }
        rootUI.DialogLayer().CollectInChildren(dialogs);
        std::erase_if(dialogs, [](const UIDialog* one) { return one->isClosing() || one->object->IsDestroyed(); });
        if (dialogs.empty()) return {};
        const auto* frame = dynamic_cast<PopUpDialog*>(dialogs.back());
        if (frame && !frame->currentPopup()) return {};
        return {frame ? frame->currentPopup()->TypeName() : dialogs.back()->TypeName(), dialogs.back()->object};
    }
    std::vector<Open>::iterator Find(const Screen& top) {
        return std::find_if(open.begin(), open.end(), [&](const Open& one) {
            return top.object && one.name == top.name && one.object.get() == top.object;
        });
    }

    // Whether it has just opened. Those that were above it are closed.
    bool Follow(const Screen& top, const std::string& record) {
        const auto known = Find(top);
        if (known == open.end()) {
            if (top.object->Get<MainDialog>()) open.clear();
            open.push_back({top.name, top.object, taps, record, {}});
            return true;
        }
        const bool hasStayed = known + 1 == open.end();
        open.erase(known + 1, open.end());
        if (hasStayed && known->record == record) known->chosen.insert(known->chosen.end(), taps.begin(), taps.end());
        return false;
    }

    void LookAt(const Open& screen, bool isNew) {
        std::istringstream told(InACopy([&] { return Differing(screen); }));
        std::set<std::string>& always = differsAnyway[screen.name];
        std::string path, line, lines;
        while (std::getline(told, line)) {
            if (!line.starts_with("  ")) path = screen.name + " " + line;
            if (isNew) always.insert(path);
            const auto isIt = [&](const auto& known) { return std::regex_search(path, known.first); };
            const bool mayDiffer =
                always.contains(path) || std::any_of(std::begin(kMayDiffer), std::end(kMayDiffer), isIt);
            if (!mayDiffer && line.starts_with("  ")) lines += line + "\n";
        }
        if (!lines.empty()) wrong += screen.name + " after " + (taps.empty() ? "" : taps.back()) + "\n" + lines;
    }

    // ---- In the copy

    struct NoWayBack {};  // what opens by itself cannot be opened anew

    std::string Differing(const Open& screen) {
        run.beforeTap = {};
        const Notes before = NoteAtRest(screen);
        OpenAnew(screen);
        const Differences found = Compare(before, NoteAtRest(screen));
        if (found.empty()) return {};
        OpenAnew(screen);
        Repeat(screen.chosen);
        std::string same;  // in both: the rest is chance, or was chosen
        for (const auto& [path, lines] : Compare(before, NoteAtRest(screen))) {
            const auto first = found.find(path);
            if (first != found.end() && first->second == lines && !moving.contains(path)) same += path + lines + "\n";
        }
        return same;
    }

    Notes NoteAtRest(const Open& screen) {
        run.Advance(3);
        Notes notes;
        for (const double seconds : {0.0, 0.4, 1.1}) {
            run.Advance(seconds);
            const Screen top = Top();
            if (!top.object || top.name != screen.name) throw NoWayBack();
            Notes now;
            Note(*top.object, "", now);
            if (seconds > 0) {
                for (const auto& [path, lines] : Compare(notes, now)) moving.insert(path);
            }
            notes = std::move(now);
        }
        return notes;
    }

    void Repeat(const std::vector<std::string>& some) {
        for (const std::string& field : some) {
            if (!run.Tap(field).empty()) throw NoWayBack();
            run.Advance(1.5);
        }
    }
    void GoBackUntil(const std::function<bool()>& isThere) {
        for (int i = 0; i < 4 && !isThere(); ++i) {
            run.PressKey("Escape");
            run.Advance(1.5);
        }
        if (!isThere()) throw NoWayBack();
    }
    void OpenAnew(const Open& screen) {
        if (screen.object && screen.object->Get<MainDialog>()) return OpenMainDialogAnew();
        const auto last = open.end() - 1;
        auto below = last;
        GoBackUntil([&] { return (below = Find(Top())) < last; });
        for (auto next = below + 1; next != open.end(); ++next) {
            Repeat(next->way);
            if (next != last) Repeat(next->chosen);
        }
    }
    void OpenMainDialogAnew() {
        RootUI& rootUI = *run.Context().rootUI;
        GoBackUntil([&] { return !rootUI.IsPopupOpen(); });
        const MainDialogPageType page = rootUI.GetMainDialog()->CurrentPageType();
        rootUI.CloseDialog("MainDialog");
        run.Advance(0.1);
        open.back().object = rootUI.ShowMainDialog()->object;
        run.Advance(0.5);
        rootUI.GetMainDialog()->SetPageImmediate(page);
        run.Advance(1);
    }

    std::string InACopy(const std::function<std::string()>& work) {
        Background::Finish();
        int ends[2];
        if (pipe(ends) != 0) throw std::runtime_error("no pipe");
        const pid_t copy = fork();
        if (copy == 0) {
            const std::string folder = DeviceFiles::Folder(), own = folder + "-copy";
            std::filesystem::remove_all(own);
            std::filesystem::copy(folder, own, std::filesystem::copy_options::recursive);
            DeviceFiles::SetFolder(own);
            std::string told;
            try {
                told = work();
            } catch (const NoWayBack&) {
            }
            _exit(write(ends[1], told.data(), told.size()) < 0);
        }
        close(ends[1]);
        std::string told;
        char some[4096];
        for (ssize_t size; (size = read(ends[0], some, sizeof some)) > 0;) told.append(some, static_cast<size_t>(size));
        close(ends[0]);
        int status = 0;
        waitpid(copy, &status, 0);
        if (status != 0) wrong += "opening " + open.back().name + " anew ends the game\n";
        return told;
    }

    GameRun& run;
    std::vector<Open> open;                                      // the lowest first
    std::vector<std::string> taps;                               // since the last screen that was at rest
    std::map<std::string, std::set<std::string>> differsAnyway;  // by screen: though nobody has done anything there
    std::set<std::string> moving;
};

}  // namespace

std::string PlayWithSecondLooks(GameRun& run, const std::string& script) {
    SecondLook look(run);
    run.beforeTap = [&look](const std::string& field) { look.BeforeTap(field); };
    std::string wrong = PlayScript(run, script, "");
    if (wrong.empty()) look.BeforeTap("");
    run.beforeTap = {};
    wrong += look.wrong;
    return wrong.empty() ? "" : script + ":\n" + wrong;
}
