// The robot's steps, on the theme's own controls.
#include "devtools/Robot.h"

#include <gtest/gtest.h>

#include <atomic>
#include <filesystem>
#include <fstream>

#include "engine/device/DeviceFiles.h"
#include "engine/device/Resources.h"
#include "engine/net/Http.h"
#include "engine/scene/Scene.h"
#include "engine/template/Fields.h"
#include "engine/template/Templates.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Toggle.h"
#include "tests/device/TestServer.h"

namespace {

// Goes with the finger and tells where it was let go.
class Parcel : public Component, public DragHandler {
    UI_COMPONENT(Parcel, Component)
public:
    void OnDrag(PointerEvent& event) override { object->SetWorldPosition(event.position); }
};
UI_TEMPLATE(Parcel)
class Shelf : public Component, public DropHandler {
    UI_COMPONENT(Shelf, Component)
public:
    Ref<Text> content;
    void OnDrop(PointerEvent& event) override { content->SetText(event.dragged->name); }
};
UI_TEMPLATE(Shelf, content)

class Counter : public Component {  // names every control, and counts the frames of a press
    UI_COMPONENT(Counter, Component)
public:
    Ref<Toggle> sound;
    Ref<DragSlider> volume;
    Ref<TextInput> nameInput;
    Ref<Dropdown> language;
    Ref<ScrollView> list;
    Ref<Parcel> parcel;
    Ref<Shelf> shelf;
    Ref<CustomButton> holdButton;
    Ref<Text> held;

protected:
    void OnFrame(float seconds) override {
        if (holdButton->State() == ButtonState::Pressed) heldSeconds += seconds;
        held->SetText(heldSeconds > 0.45f && heldSeconds < 0.55f ? "half" : "no");
    }
    float heldSeconds = 0;
};
UI_TEMPLATE(Counter, sound, volume, nameInput, language, list, parcel, shelf, holdButton, held)

constexpr const char* kScreen = R"(Counter
  image sprite=white color=cream
  column pad=60 gap=20
    sound: toggle
    volume: slider value=.2
    nameInput: input hint=Name characterLimit=12
    language: dropdown options="English,ไทย,繁體中文"
    list: scroll *x200
      column
        greenButton "One"
        greenButton "Two"
        greenButton "Three"
        greenButton "Four"
    holdButton: greenButton "Hold"
    held: text "no"
    row *x140 gap=300
      parcel: Parcel+image sprite=gold_chest_closed 130x130
      shelf: Shelf 300x130 sprite=well
        content: text "empty"
)";

class RobotTest : public testing::Test {
protected:
    RobotTest() {
        std::string name = (std::filesystem::temp_directory_path() / "robot-XXXXXX").string();
        folder = mkdtemp(name.data());
        run = std::make_unique<GameRun>(AppSettings{.assetsFolder = ASSETS_FOLDER, .dataFolder = folder, .seed = 1});
        std::vector<std::string> mistakes;
        const auto built = Templates::Build("test", kScreen, mistakes);
        EXPECT_EQ(mistakes, std::vector<std::string>());
        screen = Instantiate<Counter>(*built, &run->GetApp().GetScene().Root());
    }
    ~RobotTest() override {
        run.reset();
        std::filesystem::remove_all(folder);
    }
    std::string Play(const std::string& steps) {
        std::ofstream(folder + "/play.txt") << steps;
        return PlayScript(*run, folder + "/play.txt", folder);
    }

    std::string folder;
    std::unique_ptr<GameRun> run;
    Counter* screen = nullptr;
};

TEST_F(RobotTest, OperatesEveryControl) {
    EXPECT_EQ(Play(R"(
        tap sound
        tap volume
        tap nameInput
        type Anna Lind
        key Backspace
        key Enter
        expect nameInput Anna Lin
        tap language
        tap DropdownOption#2
        expect language ไทย
        hold holdButton 0.5
        expect held half
        drag parcel shelf
        expect shelf parcel
        expect list#1/Text#2 Two
        scroll list 120
    )"),
              "");
    EXPECT_TRUE(screen->sound->IsOn());
    EXPECT_NEAR(screen->volume->Value(), 0.5f, 0.01f);
    EXPECT_EQ(screen->nameInput->GetText(), "Anna Lin");
    EXPECT_NEAR(screen->list->ContentPosition().y, 120, 0.1f);
}

TEST_F(RobotTest, TellsWhatALineLacks) {
    const std::pair<const char*, const char*> rows[] = {
        {"tpa sound", "did you mean 'tap'?"},
        {"hold sound long", "expected seconds, not 'long'"},
        {"tap sounds", "nothing is named sounds; did you mean 'sound'?"},
        {"tap Countr#1/list", "did you mean 'Counter'?"},
        {"off holdButton", "holdButton can be pressed"},
        {"on held", "no control is named held"},
    };
    for (const auto& [line, why] : rows) EXPECT_NE(Play(line).find(why), std::string::npos) << line;
}

TEST_F(RobotTest, AcceptsNewNumbersAndNothingElse) {
    const std::string play = folder + "/play.txt";
    const auto accept = [&](const std::string& shown, const std::string& expected) {
        screen->shelf->content->SetText(shown);
        std::ofstream(play) << "# Prices\n  expect shelf " << expected << "\n";
        const std::string wrong = PlayScript(*run, play, folder, true);
        return wrong.empty() ? *DeviceFiles::Read(play) : "refused";
    };
    EXPECT_EQ(accept("Win 1,200 or 3M", "Win 950 or 2.5M"), "# Prices\n  expect shelf Win 1,200 or 3M\n");
    EXPECT_EQ(accept("Ends in 12m", "@Standard_EndsIn 9m"), "# Prices\n  expect shelf @Standard_EndsIn 12m\n");
    EXPECT_EQ(accept("Lose 1,200", "Win 950"), "refused");
    EXPECT_EQ(accept("Ends in 12h", "@Standard_EndsIn 9m"), "refused");
}

std::atomic<int> frames = 0;

// Asks a server where the picture is, then for the picture.
class Portrait : public Component {
    UI_COMPONENT(Portrait, Component)
public:
    Routine Load(std::string list) {
        HttpRequest question(std::move(list));
        question.Send();
        co_await question;
        co_await NextFrame{};
        HttpRequest answer(question.TakeBody());
        answer.SendForPicture();
        co_await answer;
        object->Get<Image>()->SetSprite(answer.Picture());
        face->SetActive(true);
    }

    Ref<Object> face;

protected:
    void OnFrame(float) override { ++frames; }
};
UI_TEMPLATE(Portrait, face)

TEST_F(RobotTest, WaitsForWhatAScreenDownloads) {
    std::vector<std::string> mistakes;
    const auto built =
        Templates::Build("test", "Portrait 90x90 sprite=white\n  face: text \"Anna\" hidden\n", mistakes);
    ASSERT_EQ(mistakes, std::vector<std::string>());
    auto* portrait = Instantiate<Portrait>(*built, &run->GetApp().GetScene().Root());
    TestServer server;
    server.On("/list", [&](const std::string&, const TestServer::Send& send) {
        for (const int asked = frames; frames < asked + 3;) std::this_thread::yield();
        const std::string url = server.Url("/anna.png");
        send("HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(url.size()) + "\r\n\r\n" + url);
    });
    server.On("/anna.png", "200 OK", Resources::Read("../drawings/SlotMachine-0.png").value());

    portrait->StartRoutine(portrait->Load(server.Url("/list")));
    run->WaitForDownloads();
    EXPECT_TRUE(portrait->face->IsActive());
    portrait->face->SetActive(false);
    portrait->StartRoutine(portrait->Load(server.Url("/list")));
    EXPECT_EQ(Play("wait face 0.5"), "") << "the game's time does not run ahead of the server";
}

}  // namespace
