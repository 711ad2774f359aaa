#include "devtools/RandomPlay.h"

#include "app/GlobalContext.h"
#include "devtools/Monkey.h"
#include "engine/scene/Object.h"
#include "engine/ui/Aim.h"
#include "engine/ui/Pointer.h"
#include "start/MockGameRpcService.h"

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
    Aim::Forget();  // the first of them is meant
    for (; times > 0; --times) Press(place);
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
