#include "devtools/RandomPlay.h"

#include "app/GlobalContext.h"
#include "devtools/Monkey.h"
#include "devtools/Pupil.h"
#include "engine/scene/Object.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Aim.h"
#include "engine/ui/Pointer.h"
#include "start/MockGameRpcService.h"
#include "tutorial/TutorialUIDialog.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

void RandomPlay::Note(const std::string& what) {
    constexpr size_t kKept = 40;
    done.push_back(what);
    if (done.size() > kKept) done.pop_front();
}
std::string RandomPlay::Tell(const std::string& wrong) const {
    std::string text = wrong + "\nwith seed " + std::to_string(seed) + ", after:";
    for (const std::string& what : done) text += "\n  " + what;
    return text;
}

std::vector<Object*> RandomPlay::Buttons() {
    return ReachableButtons(run.GetApp().GetScene());
}
void RandomPlay::Press(Vec2 place, double seconds) {
    run.GetApp().Pointer().Down(1, place);
    Advance(seconds);
    run.GetApp().Pointer().Up(1, place);
    Advance(0.02);
}
void RandomPlay::Tap(const Object& element, int times) {
    Note("tap " + PathOf(element));
    const Vec2 place = element.WorldRect().Center();
    Aim::Forget();  // the first tap counts as meant, whatever has just come up there
    for (; times > 0; --times) Press(place);
}

bool RandomPlay::GoHome() {
    constexpr int kTries = 300, kQuietSeconds = 3;  // other news may follow
    if (Server()) Server()->trouble = {};
    Pupil pupil(run);  // who remembers what has not helped
    for (int i = 0, quiet = 0; i < kTries; ++i) {
        const RootUI& rootUI = *run.Context().rootUI;
        const auto* lesson = rootUI.GetDialog<TutorialUIDialog>();
        const bool isTaught = lesson && !lesson->IsHidden();
        const bool isHome = rootUI.GetMainDialog() && rootUI.IsMainDialogTop() && !rootUI.IsPopupOpen();
        quiet = isHome && !isTaught && !run.Find("closeMenuButton") ? quiet + 1 : 0;
        if (quiet == kQuietSeconds) return true;
        if (isTaught) {
            Note(pupil.DoNext());
        } else if (quiet == 0) {
            LeaveScreen(i);
        }
        Advance(1);
    }
    return false;
}
void RandomPlay::LeaveScreen(int tries) {
    const auto leadsOut = [](const Object* button) {
        return button->name.starts_with("close") || button->name.starts_with("btnConfirm") ||
               button->name == "btnMockLogin";
    };
    const std::vector<Object*> buttons = Buttons();
    const auto wayOut = std::ranges::find_if(buttons, leadsOut);
    if (wayOut != buttons.end() && tries % 4 < 2) return Tap(**wayOut);
    if (buttons.empty() || tries % 4 == 3) return (void)run.PressKey("Escape");
    Tap(*OneOf(buttons));
}

static int64_t Count(const Object& object) {
    int64_t count = 1;
    for (const auto& child : object.Children()) count += Count(*child);
    return count;
}
int64_t RandomPlay::CountObjects() const {
    return Count(run.GetApp().GetScene().Root());
}

MockGameRpcService* RandomPlay::Server() {
    return dynamic_cast<MockGameRpcService*>(run.Context().gameRpcService.get());
}
void RandomPlay::TroubleServer() {
    if (!Server()) return;
    constexpr ServerTrouble kTroubles[] = {
        {}, {}, {.refuses = true}, {.isSilent = true}, {.responseSeconds = 9}, {.responseSeconds = 0.05}};
    constexpr const char* kNames[] = {"well", "well", "refuses", "silent", "slow", "quick"};
    const int which = Below(std::size(kTroubles));
    Server()->trouble = kTroubles[which];
    wasSilent |= kTroubles[which].isSilent;
    Note(std::string("server ") + kNames[which]);
}
