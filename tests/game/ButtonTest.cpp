// Whatever looks like a button answers. Each screen opens on its sample data, and each of its buttons is pressed in a
// copy of the process, so that the next one finds the screen as it was: something must have changed that a copy in
// which nobody has pressed anything does not show.
#include <gtest/gtest.h>

#include <cmath>
#include <set>

#include "app/GlobalContext.h"
#include "codec/Codec.h"
#include "devtools/GameFolder.h"
#include "devtools/GameRun.h"
#include "devtools/InACopy.h"
#include "devtools/Look.h"
#include "devtools/Monkey.h"
#include "engine/device/System.h"
#include "engine/device/Time.h"
#include "engine/template/Templates.h"
#include "engine/ui/Aim.h"
#include "engine/ui/Button.h"
#include "engine/ui/Keyboard.h"
#include "engine/ui/Pointer.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/widgets/controls/ToggleButton.h"

namespace {

// Those that rightly do nothing, by the end of their path.
const std::pair<const char*, const char*> kSilent[] = {
    {"leaderboardButton", "the ranking of an event that is long over is gone"},
    {"navigationButtons/button", "the first page may be the one that is shown"},
    {"speech/closeButton", "a lesson's bubble stays until the player has done what it asks for"},
};

// A sum over all that a player can see.
class Impression {
public:
    template <class T>
    requires std::is_arithmetic_v<T> || std::is_same_v<T, Rect> || std::is_same_v<T, Color>
    void Add(const T& value) { Add(std::string_view(reinterpret_cast<const char*>(&value), sizeof value)); }
    void Add(std::string_view bytes) {
        for (const char byte : bytes) sum = (sum ^ static_cast<unsigned char>(byte)) * 1099511628211u;
    }
    void Add(Object& object) {
        if (!object.IsActive()) return;
        Add(object.WorldRect());
        if (const auto* text = object.Get<Text>()) Add(text->GetText()), Add(text->ShownColor());
        if (const auto* image = object.Get<Image>()) {
            Add(image->GetColor());
            if (image->GetSprite()) Add(image->GetSprite()->name);
        }
        if (const auto* group = object.Get<Group>()) Add(group->alpha);
        if (const auto* control = object.Get<Control>()) Add(control->IsInteractable());
        for (const auto& child : object.Children()) Add(*child);
    }
    uint64_t sum = 14695981039346656037u;
};

class ButtonTest : public testing::TestWithParam<size_t> {
protected:
    ButtonTest() {
        // Always the same day of the four weeks in which events take turns: a Wednesday, since most run then.
        constexpr double kDay = 86400;
        run.SetOwnClock();
        run.SkipTime((28 + 6.5) * kDay - std::fmod(static_cast<double>(Time::DeviceUtcMs()) / 1000, 28 * kDay));
        System::SetOpener([this](const std::string& address) {
            shownElsewhere += address;
            return true;
        });
    }
    ~ButtonTest() override { System::SetOpener({}); }

    // What is open and what has left the game. Where that has changed nobody need look closer.
    std::string Outline() {
        std::vector<UIDialog*> dialogs;
        run.GetApp().GetScene().Root().CollectInChildren(dialogs);
        const auto* main = run.Context().rootUI->GetMainDialog();
        std::string all = shownElsewhere + System::Clipboard() + (Keyboard::Focus() ? "typing" : "") +
                          std::to_string(main ? static_cast<int>(main->CurrentPageType()) : -1);
        for (const UIDialog* dialog : dialogs) all += "," + dialog->object->name + (dialog->isClosing() ? "-" : "");
        return all;
    }

    struct Outcome {
        bool isOutlineNew = false;
        uint64_t impression = 0;
        std::string error;
    };
    Outcome Press(const std::optional<Vec2>& place) {
        constexpr int kFrames = 12, kFramesALook = 4;  // a look through all there is takes longer than a frame
        Outcome outcome;
        const std::string before = Outline();
        Aim::Forget();  // it was a while ago
        if (place) run.GetApp().Pointer().Down(1, *place);
        run.Advance(0.05);
        if (place) run.GetApp().Pointer().Up(1, *place);
        for (int i = 0; i < kFrames / kFramesALook && !outcome.isOutlineNew; ++i) {
            run.Advance(kFramesALook / 60.0);
            outcome.isOutlineNew = Outline() != before;
        }
        Impression seen;
        if (!outcome.isOutlineNew) seen.Add(run.GetApp().GetScene().Root());
        seen.Add(protobuf::MessageWriter::ToBytes(*run.Context().player));
        outcome.impression = seen.sum;
        return outcome;
    }
    Outcome PressInACopy(const std::optional<Vec2>& place) {
        try {
            const std::string told = InACopy([&] {
                const Outcome outcome = Press(place);
                return std::to_string(outcome.isOutlineNew) + std::to_string(outcome.impression);
            });
            return {told[0] == '1', std::stoull(told.substr(1))};
        } catch (const std::exception& failure) {
            return {.error = failure.what()};
        }
    }

    // Those that move or sound when they are pressed. Frames' own are in PopupTest.
    std::vector<Object*> Buttons(Object& screen) {
        std::vector<Object*> buttons;
        std::set<std::string> known;  // rows of a list are all alike
        for (Object* object : ReachableButtons(run.GetApp().GetScene())) {
            const auto* button = object->Get<CustomButton>();
            const auto* tab = object->GetInParents<ToggleButton>();
            const bool isShown = button && (button->State() == ButtonState::Selected || (tab && tab->IsOn()));
            if (!button || !button->IsInteractable() || !button->clickSound || isShown) continue;
            if (object->IsBelow(screen) && known.insert(PathOf(*object)).second) buttons.push_back(object);
        }
        return buttons;
    }

    std::string shownElsewhere;
    const GameFolder folder{"buttons"};
    GameRun run{{.assetsFolder = ASSETS_FOLDER, .dataFolder = folder.path, .seed = 3}};
};

bool HasButtons(const std::string& path) {
    const Object* prefab = path.starts_with("Samples/") ? nullptr : Templates::Find(path);
    return prefab && !prefab->Get<PopUpDialog>() &&
           (prefab->Get<UIPopup>() || prefab->Get<UIDialog>() || prefab->Get<MainDialogPage>());
}

constexpr size_t kTests = 16;

TEST_P(ButtonTest, EachAnswers) {
    constexpr double kOpeningSeconds = 1.5;
    ASSERT_EQ(OpenScreen(run, "UI/MainDialog"), "");
    RootUI& rootUI = *run.Context().rootUI;
    const std::vector<std::string> all = Templates::Paths();
    for (size_t i = GetParam(); i < all.size(); i += kTests) {
        if (!HasButtons(all[i])) continue;
        SCOPED_TRACE(all[i]);
        ASSERT_EQ(OpenScreen(run, all[i]), "");
        run.Advance(kOpeningSeconds);
        Object& top = *rootUI.DialogLayer().Children().back();
        const bool isPage = all[i].starts_with("UI/Pages/");
        std::optional<Outcome> untouched;
        for (Object* button : Buttons(isPage ? *rootUI.GetMainDialog()->GetCurrentPage()->object : top)) {
            const std::string path = PathOf(*button);
            const Outcome pressed = PressInACopy(button->WorldRect().Center());
            EXPECT_EQ(pressed.error, "") << path;
            if (pressed.isOutlineNew) continue;
            if (!untouched) untouched = PressInACopy({});
            const bool isSilent = std::any_of(std::begin(kSilent), std::end(kSilent),
                                              [&](const auto& known) { return path.ends_with(known.first); });
            EXPECT_TRUE(isSilent || pressed.impression != untouched->impression) << path << " does nothing";
        }
        if (!top.Get<MainDialog>()) top.Destroy();
        run.Advance(0.1);
    }
}
INSTANTIATE_TEST_SUITE_P(Part, ButtonTest, testing::Range(size_t{0}, kTests));

}  // namespace
