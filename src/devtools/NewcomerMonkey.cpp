#include "app/GlobalContext.h"
#include "devtools/Monkey.h"
#include "devtools/Pupil.h"
#include "devtools/RandomPlay.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Pointer.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "tutorial/TutorialUIDialog.h"
#include "ui/RootUI.h"

namespace {

class NewcomerMonkey : RandomPlay {
public:
    NewcomerMonkey(GameRun& run, uint64_t seed) : RandomPlay(run, seed), pupil(run) { run.SetStartsReady(false); }

    std::string Play(double seconds) {
        if (!pupil.LogIn()) return "the login does not end";
        while (played < seconds) {
            const int what = Below(100);
            if (what < 8) {
                Note(pupil.DoNext());
            } else if (what == 8 && Below(10) == 0) {
                Note("the game is killed");
                run.Restart();
                if (!pupil.LogIn()) return Tell("the login does not end");
            } else {
                DoSomethingElse();
            }
            Advance(Below(4) == 0 ? 1.5 : 0.2);
            if (const std::string text = error.Text(); !text.empty()) return Tell(text);
        }
        return GoOn();
    }

private:
    bool IsAskedFor(const Object& element) {
        const auto* lesson = run.Context().rootUI->GetDialog<TutorialUIDialog>();
        if (!lesson || lesson->IsHidden()) return false;
        const auto& targets = lesson->ShownGuide().targets;
        return std::any_of(targets.begin(), targets.end(),
                           [&](const Ref<Object>& target) { return target && element.IsBelow(*target); });
    }

    void DoSomethingElse() {
        Scene& scene = run.GetApp().GetScene();
        const auto anywhere = [&] {
            const Vec2 size = scene.ScreenSize();
            return Vec2{static_cast<float>(Below(1000)) / 1000 * size.x,
                        static_cast<float>(Below(1000)) / 1000 * size.y};
        };
        std::vector<Object*> buttons = Buttons();
        std::erase_if(buttons, [this](const Object* button) { return IsAskedFor(*button); });
        const bool drags = Below(5) == 0;
        Vec2 from = anywhere(), to = drags ? anywhere() : from;
        if (!drags && !buttons.empty() && Below(4) > 0) {
            const Object& chosen = *OneOf(buttons);
            Note("tap " + PathOf(chosen));
            from = to = chosen.WorldRect().Center();
        } else {
            const Object* hit = PointerInput::ObjectAt(scene, from);
            if (hit && IsAskedFor(*hit)) return;
            Note(drags ? "drag" : "tap anywhere");
        }
        run.GetApp().Pointer().Down(1, from);
        for (int i = 1; drags && i <= 10; ++i) {
            Advance(1.0 / 60);
            run.GetApp().Pointer().Move(1, from + (to - from) * (static_cast<float>(i) / 10));
        }
        Advance(Below(10) == 0 ? 1 : 0.05);
        run.GetApp().Pointer().Up(1, to);
        if (Below(30) == 0) run.PressKey("Escape");
    }

    // Whatever has happened, who now follows the lessons finds something to build before long.
    std::string GoOn() {
        constexpr int kSteps = 400;
        const int built = Built();
        for (int i = 0; i < kSteps; ++i) {
            if (Built() > built) return {};
            const int64_t energy = PlayerCurrencyService().GetTotalAvailableCurrencyAmount(
                *run.Context().player->coreInfo, CurrencyType::Energy);
            if (energy == 0) {
                Note("comes back the next day");
                Advance(6);
                run.SkipTime(24 * 3600);
                run.Restart();
                if (!pupil.LogIn()) return Tell("the login does not end");
            }
            Note(pupil.DoNext());
            Advance(1);
            if (const std::string text = error.Text(); !text.empty()) return Tell(text);
        }
        return Tell("nothing more is built; what is open: " + WhatIsOpen());
    }
    std::string WhatIsOpen() {
        std::string open;
        for (const auto& screen : run.Context().rootUI->DialogLayer().Children()) {
            if (!screen->IsActive()) continue;
            for (const auto& part : screen->Components()) open += std::string(part->TypeName()) + " ";
            const auto* frame = screen->Get<PopUpDialog>();
            if (frame && frame->currentPopup()) open += "with " + std::string(frame->currentPopup()->TypeName()) + " ";
        }
        open += "; buttons:";
        for (const Object* button : Buttons()) open += " " + PathOf(*button);
        return open;
    }
    int Built() {  // on all lands
        const LandProgressTO& land = *run.Context().Player().coreInfo->landProgress;
        int levels = land.landNumber * 1000;
        for (const LandFeatureProgressTO& feature : land.featureProgress) levels += feature.levelNumber + 1;
        return levels;
    }

    Pupil pupil;
};

}  // namespace

std::string LetMonkeyBegin(GameRun& run, uint64_t seed, double seconds) {
    return NewcomerMonkey(run, seed).Play(seconds);
}
