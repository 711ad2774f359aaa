#include "devtools/SecondLook.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <map>
#include <regex>
#include <set>
#include <sstream>

#include "app/GameReloader.h"
#include "app/GlobalContext.h"
#include "codec/Codec.h"
#include "devtools/GameRun.h"
#include "devtools/InACopy.h"
#include "devtools/Look.h"
#include "devtools/Robot.h"
#include "engine/device/System.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Control.h"
#include "engine/ui/Widgets.h"
#include "net/AskServer.h"
#include "schema/model_types.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/EventLists.h"
#include "ui/main/MainMenu.h"

namespace {

// Differences that are right: "SCREEN after TAP /the/element", and why.
const std::pair<std::regex, const char*> kMayDiffer[] = {
    {std::regex("/backpack/notificationObj"), "is told once in each game"},
    {std::regex("/achievementElementParent"), "rows further down come when the list gets there"},
    {std::regex("^FriendsPopup .*/(friendsArea|searchResultView|searchField)"), "a search begins anew"},
    {std::regex("^LeaderBoardPopup after friendLeaderboard/searchButton "), "likewise"},
    {std::regex("^TribeDialog .*/findTribeScreen/"), "likewise"},
    {std::regex("^CreateTribePopup .*/(nameInput|sloganInput)"), "what was typed there is not kept"},
    {std::regex("/mailContentText"), "letters are folded"},
    {std::regex("/newCardBannerObj"), "a card is new until it was seen"},
    {std::regex("(MetaGameButton/positionObject|/leaderboardButton)"), "the ranking comes later"},
    {std::regex("^(EasterBunnyMetaGameDialog after startRoundButton|PickOrBankMetaGameDialog after spinButton) "),
     "a round that the player leaves is over"},
    {std::regex("^EasterBunnyMetaGameDialog .*/burrows/"), "all guests greet who comes"},
    {std::regex("^DealOrNoDealMetaGameDialog "), "its sample begins another game"},
    {std::regex("^Bingo(GameBoard|Balls)Dialog after callButton "), "who leaves sees the prize elsewhere"},
    {std::regex("^CollectionDialog after cardSetButton#2 "), "its sample brings the new card again"},
    {std::regex("^LunarNewYearGameDialog .*/packets/"), "what was opened lies there until the next game"},
    {std::regex("^TribeAskSelectionPopup after items#1 "), "the event whose items were asked for ends meanwhile"},
    {std::regex("^TribeMemberApprovalPopup "), "its sample brings the requests again"},
    {std::regex("^Tribe(Info|InviteFriends)Popup after "
                "(PopUpDialog/closeButton|promoteButton|demoteButton|btnConfirm|CreateTribePopup/"
                "editTribeButton|inviteButton) "),
     "their sample founds the tribe again"},
    {std::regex("/tribeChat/|/chatNotificationObject"),
     "others talk meanwhile, and what was refused stands there again"},
    {std::regex("^(OtherPlayerProfilePopup|LeaderBoardPopup after .*inviteButton)"), "who was asked accepts meanwhile"},
    {std::regex("^TribeDialog after TribeAskSelectionPopup/confirmButton "), "the chat was chosen before it"},
    {std::regex("^TribeDialog after searchButton "), "the tribe that was asked lets the player in meanwhile"},
    {std::regex("^ShopPage after premiumSection/buyButton#1 "), "the store has not answered yet"},
    {std::regex("/energyGiftNotificationObject"), "friends send something meanwhile"},
    {std::regex("^HugsMetaGamePopup .*/markerProgressBar/"), "friends hug back meanwhile"},
    {std::regex("^LeaderBoardPopup .*/(messagesNotificationDot|messageReadImg)"), "friends answer meanwhile"},
    {std::regex("^FriendChatPopup after TribeAskSelectionPopup/confirmButton .*/chatList"), "likewise"},
    {std::regex("^Wheel .*/goldAhead"), "pictures are read ahead behind the scene, where nobody sees them"},
    {std::regex("^PlatformGameDialog "), "the scene of the last turn is not kept"},
    {std::regex("/selectedItem(Indicator|Bar)"), "what is chosen on the board is not kept"},
    {std::regex("^SlotMachineMiniGameDialog .*/(even|odd)$"), "lamps blink"},
    {std::regex("^Wheel after spinButton "), "who leaves takes what was won, and the next turn is another one"},
    {std::regex("/fillArea$"), "bars run with the time"},
    {std::regex("^SlotMachineMiniGameDialog .*/spinShop/"), "comes by itself when the spins have run out"},
    {std::regex("^SlotMachineMiniGameDialog after (miniShop|play)Button .*/m_MetaGameManager/"),
     "gives way to that shop"},
};

// What is seen, by the path of the element that shows it. The cells of a board are all alike: numbers are left out
// there.
using Notes = std::map<std::string, std::multiset<std::string>>;
using Differences = std::map<std::string, std::string>;  // likewise

void Note(const Object& object, const std::string& above, Notes& notes) {
    const Group* group = object.Get<Group>();
    const bool isSeen = object.IsActive() && !object.IsDestroyed() && object.pose.alpha >= 0.01f;
    if (!isSeen || (group && group->alpha < 0.01f)) return;
    const std::string path = object.name.empty() ? above : above + "/" + object.name;
    std::string look;
    if (const auto* text = object.Get<Text>()) {
        static const std::regex kTimes("\\d+[ywdhms]( \\d+[ywdhms])?( ago)?|just now|\\d+:\\d\\d");
        look += " '" + std::regex_replace(text->GetText(), kTimes, "TIME") + "'";
    }
    const auto* image = object.Get<Image>();
    if (image && image->IsEnabled() && image->GetSprite()) {
        const auto rough = [](float units) { return std::to_string(std::lround(units / 20) * 20); };
        look += " " + image->GetSprite()->name + " " + rough(object.Size().x) + "x" + rough(object.Size().y);
    }
    if (const auto* control = object.Get<Control>()) look += control->IsInteractable() ? " on" : " off";
    if (!look.empty()) {
        std::string place = path;
        std::erase_if(place, [](unsigned char c) { return std::isdigit(c); });
        notes[place].insert(path + ":" + look);
    }
    for (const auto& child : object.Children()) Note(*child, path, notes);
}

Differences Compare(const Notes& before, const Notes& anew) {
    Differences found;
    const auto tell = [&found](const Notes& some, const Notes& others, const char* when) {
        for (const auto& [place, looks] : some) {
            const auto there = others.find(place);
            const std::multiset<std::string> rest = there == others.end() ? Notes::mapped_type() : there->second;
            std::set<std::string> missing;  // rows that look alike are told once
            std::set_difference(looks.begin(), looks.end(), rest.begin(), rest.end(),
                                std::inserter(missing, missing.end()));
            for (const std::string& look : missing) found[place] += when + look + "\n";
        }
    };
    tell(before, anew, "  before: ");
    tell(anew, before, "  anew:   ");
    return found;
}

// The topmost screen. Null while the game is in the middle of something.
struct Screen {
    std::string name;
    Object* object = nullptr;
};
Screen Top(const GlobalContext& context) {
    const RootUI& rootUI = *context.rootUI;
    MainDialog* main = rootUI.GetMainDialog();
    if (!main || !context.player || context.gameReloader->IsAsking()) return {};  // or the game is about to begin anew
    std::vector<UIDialog*> dialogs;
    if (rootUI.IsMainDialogTop() && !rootUI.IsPopupOpen()) {
        main->object->CollectInChildren(dialogs);
        const MainDialogPage* page = main->GetCurrentPage();
        const bool isBusy = !page || main->isChangingPage() || !page->CanChangePage() || main->mainMenu().isOpen();
        // An answer may still bring something for an event that is over: its button waits.
        if (isBusy || IsAnswerDue(context) || dialogs.size() > 1) return {};  // more than one: such as a map in a page
        return {page->TypeName(), main->object};
    }
    rootUI.DialogLayer().CollectInChildren(dialogs);
    std::erase_if(dialogs, [](const UIDialog* one) { return one->isClosing() || one->object->IsDestroyed(); });
    if (dialogs.empty()) return {};
    const auto* frame = dynamic_cast<PopUpDialog*>(dialogs.back());
    if (frame && !frame->currentPopup()) return {};
    return {frame ? frame->currentPopup()->TypeName() : dialogs.back()->TypeName(), dialogs.back()->object};
}

class SecondLook {
public:
    explicit SecondLook(GameRun& run) : run(run) {}

    void BeforeTap(const std::string& field) {
        if (isCopy) return;
        const Screen top = Top(run.Context());
        if (top.object) {
            const std::string record = protobuf::MessageWriter::ToBytes(*run.Context().player);
            if (Follow(top, record)) {
                LookFirst();
            } else if (open.back().record != record) {
                TellWhatDiffers(Look(Window::Same), Window::Same);
            }
            open.back().record = record;
            taps.clear();
        }
        taps.push_back(field);
    }
    std::string wrong;

private:
    enum class Window { Same, Turned };
    struct Open {
        std::string name;
        Ref<Object> object;
        std::vector<std::string> way;     // the taps that led to it from the one before, which may have closed
        std::string record;               // when it was last looked at
        std::vector<std::string> chosen;  // taps there that changed nothing of the record, such as on a tab
    };

    // How many are open up to this one; 0: it is not among them.
    size_t Find(const Screen& screen) const {
        for (size_t i = open.size(); i > 0; --i) {
            if (screen.object && open[i - 1].name == screen.name && open[i - 1].object.get() == screen.object) return i;
        }
        return 0;
    }

    // Whether it has just opened. Those that were above it have closed.
    bool Follow(const Screen& top, const std::string& record) {
        const size_t known = Find(top);
        if (known == 0) {
            if (top.object->Get<MainDialog>()) open.clear();
            open.push_back({top.name, top.object, taps, record, {}});
            return true;
        }
        const bool hasStayed = known == open.size();
        open.resize(known);
        std::vector<std::string>& chosen = open.back().chosen;
        if (hasStayed && open.back().record == record) chosen.insert(chosen.end(), taps.begin(), taps.end());
        return false;
    }

    // Looks at a screen that has just opened, where nobody has done anything yet: what differs already now says nothing
    // later. What differs only when the window has turned meanwhile has not followed the turn.
    void LookFirst() {
        const Differences turned = Look(Window::Turned);
        if (turned.empty()) return;
        for (const auto& [place, looks] : Look(Window::Same)) differsAnyway[open.back().name].insert(place);
        TellWhatDiffers(turned, Window::Turned);
    }
    void TellWhatDiffers(const Differences& differing, Window window) {
        std::string all;
        for (const auto& [place, looks] : differing) {
            const std::string path = ScreenAndTap() + " " + place;
            const bool mayDiffer = std::ranges::any_of(
                kMayDiffer, [&](const auto& known) { return std::regex_search(path, known.first); });
            if (!mayDiffer && !differsAnyway[open.back().name].contains(place)) all += looks;
        }
        if (!all.empty()) Tell(all, window);
    }
    std::string ScreenAndTap() const { return open.back().name + " after " + (taps.empty() ? "nothing" : taps.back()); }
    void Tell(const std::string& what, Window window) {
        wrong += ScreenAndTap() + (window == Window::Turned ? ", when the window has turned" : "") + "\n" + what;
    }
    Differences Look(Window window) {
        std::istringstream answer;
        try {
            answer.str(InACopy([&] {
                isCopy = true;
                const Vec2 screen = System::ScreenSize();
                if (window == Window::Turned) run.GetApp().GetScene().SetScreen({screen.y, screen.x});
                std::string all;
                for (const auto& [place, looks] : Differing()) all += place + "\n" + looks;
                return all;
            }));
        } catch (const std::exception& failure) {
            Tell(std::string("  opened anew: ") + failure.what() + "\n", window);
        }
        Differences found;
        std::string place;
        for (std::string line; std::getline(answer, line);) {
            if (line.starts_with('/')) {
                place = line;
            } else {
                found[place] += line + "\n";
            }
        }
        return found;
    }

    // ---- In the copy

    struct NoWayBack {};  // what opens by itself cannot be opened anew

    // What the topmost screen shows differently when it is opened anew, and still does when the earlier choices there
    // are repeated: the rest is chance, or such a choice.
    Differences Differing() {
        try {
            const Notes before = NoteAtRest();
            OpenAnew();
            const Differences first = Compare(before, NoteAtRest());
            if (first.empty()) return {};
            OpenAnew();
            Repeat(open.back().chosen);
            Differences second = Compare(before, NoteAtRest());
            std::erase_if(second, [&](const auto& one) {
                const auto same = first.find(one.first);
                return same == first.end() || same->second != one.second || moving.contains(one.first);
            });
            return second;
        } catch (const NoWayBack&) {
            return {};
        }
    }

    Notes NoteAtRest() {
        run.Advance(3);
        Notes notes;
        for (const double seconds : {0.0, 0.4, 1.1}) {
            run.Advance(seconds);
            const Screen top = Top(run.Context());
            if (!top.object || top.name != open.back().name) throw NoWayBack();
            Notes now;
            Note(*top.object, "", now);
            if (seconds > 0) {
                for (const auto& [place, looks] : Compare(notes, now)) moving.insert(place);
            }
            notes = std::move(now);
        }
        return notes;
    }

    void OpenAnew() {
        if (open.back().object && open.back().object->Get<MainDialog>()) return OpenMainDialogAnew();
        for (size_t next = GoBack(); next < open.size(); ++next) {
            Repeat(open[next].way);
            if (next + 1 < open.size()) Repeat(open[next].chosen);
        }
    }
    // Leaves the topmost screen for one below it, or for the main screen, which is below them all. Returns the place in
    // `open` of the screen above that.
    size_t GoBack() {
        for (int i = 0; i < 4; ++i) {
            run.PressKey("Escape");
            run.Advance(1.5);
            const Screen here = Top(run.Context());
            const size_t known = Find(here);
            if (known < open.size() && (known > 0 || (here.object && here.object->Get<MainDialog>()))) return known;
        }
        throw NoWayBack();
    }
    // A tap whose target is gone is left out: it was needed only once, such as that on the button that begins a game.
    void Repeat(const std::vector<std::string>& some) {
        constexpr std::string_view kOpen = "open ";
        for (const std::string& step : some) {
            const bool opens = step.starts_with(kOpen);
            if ((opens ? OpenSample(step.substr(kOpen.size())) : run.Tap(step)).empty()) run.Advance(1.5);
        }
    }
    // The sample gives the player what the screen is for, such as tickets: the balances stay what they have become.
    std::string OpenSample(const std::string& templatePath) {
        PlayerCoreTO& core = *run.Context().player->coreInfo;
        const Shared<PlayerCoreTO> before = core.Clone();
        const std::string wrong = OpenScreen(run, templatePath);
        run.Advance(0.1);  // otherwise nobody notices that the balances change
        core.currencies = before->currencies;
        core.lessUsedCurrencies = before->lessUsedCurrencies;
        return wrong;
    }
    void OpenMainDialogAnew() {
        RootUI& rootUI = *run.Context().rootUI;
        const MainDialogPageType page = rootUI.GetMainDialog()->CurrentPageType();
        rootUI.CloseDialog("MainDialog");
        run.Advance(0.1);
        MainDialog& main = *rootUI.ShowMainDialog();
        main.metaGameManager().Init(run.Context());  // as after a login
        open.back().object = main.object;
        run.Advance(0.5);
        main.SetPageImmediate(page);
        run.Advance(1);
    }

    GameRun& run;
    std::vector<Open> open;                                      // the lowest first
    std::vector<std::string> taps;                               // since the last screen that was at rest
    std::map<std::string, std::set<std::string>> differsAnyway;  // places, by screen
    bool isCopy = false;
    std::set<std::string> moving;  // places, in the copy
};

}  // namespace

std::string PlayWithSecondLooks(GameRun& run, const std::string& script) {
    SecondLook look(run);
    run.beforeTap = [&look](const std::string& field) { look.BeforeTap(field); };
    std::string wrong = PlayScript(run, script, "");
    run.beforeTap = {};
    wrong += look.wrong;
    return wrong.empty() ? "" : script + ":\n" + wrong;
}
