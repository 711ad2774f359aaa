// Short sounds, by name.
#include "Sounds.h"

void MakeEffects(std::map<std::string, std::function<void(const std::string&)>>& sounds) {
    sounds["click"] = [](const std::string& file) {
        Take take(.22);
        Blip(take, 0, 940, 420, 26, 1);
        take.Save(file, .6f);
    };
    sounds["error"] = [](const std::string& file) {
        Take take(.45);
        Blip(take, 0, 330, 262, 14, 1);
        Blip(take, .13, 262, 196, 12, 1);
        take.Save(file, .6f);
    };
    sounds["popup_open"] = [](const std::string& file) {
        Take take(.7);
        Whoosh(take, 0, .25, 500, 2600, .5);
        Bell(take, {.08, 79, .5}, 7);
        Bell(take, {.14, 84, .5}, 6);
        take.Reverb(.25f, false);
        take.FadeOut(.1);
        take.Save(file, .55f);
    };
    sounds["popup_close"] = [](const std::string& file) {
        Take take(.5);
        Whoosh(take, 0, .22, 2200, 400, .5);
        Blip(take, .05, 620, 330, 18, .6);
        take.FadeOut(.08);
        take.Save(file, .5f);
    };
    sounds["card_appear"] = [](const std::string& file) {
        Take take(.8);
        for (int i = 0; i < 3; ++i) Bell(take, {i * .05, 76. + 4 * i, .5, (i - 1) * .3}, 6);
        take.Reverb(.3f, false);
        take.FadeOut(.1);
        take.Save(file, .6f);
    };
    sounds["spin_press"] = [](const std::string& file) {
        Take take(.6);
        Kick(take, 0, .9);
        Blip(take, .02, 280, 720, 9, .5);
        Whoosh(take, .03, .4, 300, 1800, .5);
        take.FadeOut(.1);
        take.Save(file, .7f);
    };
    sounds["reel_spin"] = [](const std::string& file) {  // a loop: a tick for each symbol that passes
        Take take(12 / 13.);
        for (int i = 0; i < 12; ++i) {
            Marimba(take, {i / 13., 55. + (i % 3) * 5, .3, (i % 2) ? .3 : -.3});
            Shaker(take, i / 13., .5, 0, static_cast<uint32_t>(i + 1));
        }
        take.Save(file, .45f);
    };
    sounds["reel_stop"] = [](const std::string& file) {
        Take take(.4);
        Kick(take, 0, 1);
        Marimba(take, {0, 62, .6});
        take.FadeOut(.1);
        take.Save(file, .7f);
    };
    sounds["coins_fly"] = [](const std::string& file) {
        Take take(1.2);
        Whoosh(take, 0, .6, 400, 3000, .35);
        for (int i = 0; i < 12; ++i) Bell(take, {.3 + i * .045, 91. + (i * 5) % 12, .16, (i % 5 - 2) * .3}, 12);
        take.FadeOut(.2);
        take.Save(file, .55f);
    };
    sounds["coin_count"] = [](const std::string& file) {  // a loop
        Take take(.24);
        for (int i = 0; i < 4; ++i) Bell(take, {i * .06, (i % 2) ? 96. : 93., .3}, 30);
        take.Save(file, .5f);
    };
    sounds["reward"] = [](const std::string& file) {
        Take take(2);
        const double notes[] = {76, 79, 83, 88, 91};
        for (int i = 0; i < 5; ++i) Bell(take, {i * .07, notes[i], .5 + .08 * i, (i - 2) * .2}, i == 4 ? 2.4 : 5);
        for (int i = 0; i < 6; ++i) Bell(take, {.42 + i * .05, 100. + (i % 3) * 3, .08, (i % 2) - .5}, 9);
        take.Reverb(.35f, false);
        take.FadeOut(.2);
        take.Save(file, .7f);
    };
}
