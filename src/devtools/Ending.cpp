#include "devtools/Ending.h"

#include "app/GlobalContext.h"
#include "devtools/GameRun.h"
#include "engine/motion/Calm.h"
#include "engine/sound/Sounds.h"
#include "ui/RootUI.h"

std::string WaitForEnding(GameRun& run) {
    constexpr double kLongest = 30;
    for (double time = 0; Calm::Pace() > 0; ++time) {
        if (time == kLongest) return "half a minute later something still moves that is no loop";
        run.Advance(1);
    }
    const RootUI* rootUI = run.Context().rootUI.get();
    // Popups above the main screen have no music of their own.
    const bool isOnMainScreen = rootUI && rootUI->IsMainDialogTop();
    for (const std::string& sound : Sounds::Loops()) {
        const bool isMusic = sound.starts_with("music/");
        if (!isMusic) return "the sound " + sound + " does not end";
        if (isOnMainScreen && sound != "music/land") return "the main screen has the music " + sound;
    }
    return {};
}
