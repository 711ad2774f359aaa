#include <SDL.h>

#include <filesystem>
#include <fstream>
#include <future>

#include "DrawRun.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/Threads.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/SpritePage.h"
#include "engine/template/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextInput.h"

namespace {

constexpr Pixel kBlack{0, 0, 0}, kRed{255, 0, 0}, kGreen{0, 255, 0}, kBlue{0, 0, 255}, kWhite{255, 255, 255};

#define EXPECT_PIXEL(x, y, wanted) EXPECT_TRUE(At(x, y).IsNear(wanted)) << At(x, y) << " instead of " << (wanted)

class PictureTest : public DrawRun {
protected:
    PictureTest() { Start(true); }
};

TEST_F(PictureTest, SpritesKeepTheirPlaceSizeAndColour) {
    Show(
        "box\n"
        "  image sprite=red at=bottomleft 300x200 pos=100,100\n"
        "  image sprite=white color=#00ff00 at=topright 100x100\n"
        "  image sprite=blue at=center 400x40 rotation=90\n");
    TakePicture();
    for (const auto& [x, y] : {std::pair{110, 110}, {390, 110}, {390, 290}, {110, 290}}) EXPECT_PIXEL(x, y, kRed);
    for (const auto& [x, y] : {std::pair{90, 110}, {410, 110}, {390, 310}, {110, 90}}) EXPECT_PIXEL(x, y, kBlack);
    EXPECT_PIXEL(1070, 1910, kGreen);
    EXPECT_PIXEL(540, 1150, kBlue);
    EXPECT_PIXEL(580, 960, kBlack);
}

TEST_F(PictureTest, GroupsFadeAndLightAdds) {
    Object* shown = Show(
        "box\n"
        "  image sprite=green color=#00800080\n"
        "  image sprite=red additive at=bottomleft 200x200\n"
        "  box alpha=.5\n"
        "    box alpha=.5\n"
        "      image sprite=white at=topright 200x200\n");
    TakePicture();
    EXPECT_PIXEL(500, 500, (Pixel{0, 64, 0}));
    EXPECT_PIXEL(100, 100, (Pixel{255, 64, 0}));
    EXPECT_PIXEL(1000, 1850, (Pixel{64, 112, 64}));
    shown->GetInChildren<Group>()->SetEnabled(false);
    TakePicture();
    EXPECT_PIXEL(1000, 1850, (Pixel{128, 160, 128}));
}

// Each effect on the same green square, and what it makes of its middle and of the place just beside it.
TEST_F(PictureTest, EffectsChangeHowAPictureIsShown) {
    const Pixel dark{0, 128, 0}, grey{150, 150, 150};
    const struct {
        const char* effect;
        Pixel inside, beside;
    } cases[] = {
        {"", kGreen, kBlue},
        {"effect=lined", kGreen, kRed},
        {"effect=lined alpha=.5", {0, 128, 128}, {128, 0, 128}},
        {"effect=grey", grey, kBlue},
        {"effect=dark", dark, kBlue},
        {"effect=lit", {128, 255, 0}, kBlue},
        {"effect=shape color=#ff0000", kRed, kBlue},
        {"tint=#ff8000 color=#ffffff", dark, kBlue},
        {"grey=1", grey, kBlue},
    };
    for (const auto& [effect, inside, beside] : cases) {
        Object* shown =
            Show(std::string("box\n  image sprite=blue\n  image sprite=green at=center 400x400 ") + effect + "\n");
        TakePicture();
        EXPECT_TRUE(At(540, 960).IsNear(inside)) << effect << " inside: " << At(540, 960);
        for (const auto& [x, y] : {std::pair{330.f, 960.f}, {750.f, 960.f}, {540.f, 750.f}, {540.f, 1170.f}}) {
            EXPECT_TRUE(At(x, y).IsNear(beside)) << effect << " beside: " << At(x, y);
        }
        shown->Destroy();
    }
    EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(PictureTest, PicturesRepeatScrollAndAreMirrored) {
    Sprites::SetSlice("white", {});
    Object* shown = Show(
        "box\n"
        "  image sprite=red fill=.25 at=bottomleft 400x400\n"
        "  image sprite=red fill=.25 mirror at=bottomright 400x400\n"
        "  image sprite=blue uv=.5,0,2,2 at=topleft 400x400\n");
    TakePicture();
    EXPECT_PIXEL(50, 200, kRed);
    EXPECT_PIXEL(150, 200, kBlack);
    EXPECT_PIXEL(1030, 200, kRed);
    EXPECT_PIXEL(930, 200, kBlack);
    for (int at = 15; at < 390; at += 25) EXPECT_PIXEL(at, 1920 - at, kBlue);
    EXPECT_PIXEL(410, 1700, kBlack);
    shown->Children()[2]->Get<Image>()->uv = {{0, 0}, {0, 0}};  // nothing of it
    TakePicture();
    EXPECT_PIXEL(200, 1700, kBlack);
}

TEST_F(PictureTest, TheSameSceneGivesTheSamePictureInEveryRun) {
    const auto take = [this] {
        Start(true);
        Show(
            "box sprite=blue\n"
            "  text \"Twice 12,500 每日 รางวัล\" style=loud\n"
            "  image sprite=red effect=lined at=top 200x200 rotation=20\n"
            "  mask radius=90 at=bottom 300x300 alpha=.7\n"
            "    image sprite=green rotation=45\n");
        for (int frame = 0; frame < 3; ++frame) app->Step(1.0 / 60);
        app->SavePicture(folder + "/same.png");
        return *DeviceFiles::Read(folder + "/same.png");
    };
    const std::string first = take();
    EXPECT_TRUE(first == take());
}

// What a mask leaves open is seen, and only there may a hit test find something.
TEST_F(PictureTest, MasksCutOffAndRoundTheirCorners) {
    Object* shown = Show(
        "box\n"
        "  mask radius=100 at=bottomleft 400x400\n"
        "    image sprite=red 2000x2000 at=center\n"
        "    mask at=bottomleft 800x200\n"
        "      image sprite=blue\n");
    TakePicture();
    EXPECT_PIXEL(200, 300, kRed);
    EXPECT_PIXEL(200, 100, kBlue);
    const Object& mask = *shown->Children()[0];
    const auto inside = Renderer::Place::OfRoot(app->GetScene()).Of(*shown).Of(mask).Inside(mask);
    for (float x = 7.5f; x < 500; x += 35) {
        for (float y = 7.5f; y < 500; y += 35) {
            EXPECT_EQ(inside.clip.Contains(Vec2{x, y} * app->GetScene().CanvasScale()), !At(x, y).IsNear(kBlack, 120))
                << x << ", " << y;
        }
    }
    shown->GetInChildren<Mask>()->SetEnabled(false);
    TakePicture();
    EXPECT_PIXEL(600, 600, kRed);
    EXPECT_PIXEL(600, 100, kBlue);
}

// A lifted element is drawn above what comes later in the tree, and masks above it do not cut it.
TEST_F(PictureTest, SortingOrderLiftsElementsOutOfTheTree) {
    Object* shown = Show(
        "box\n"
        "  mask at=bottomleft 200x200\n"
        "    SubCanvas overrideSorting=yes sortingOrder=2 600x100 at=bottomleft\n"
        "      image sprite=red\n"
        "  image sprite=blue at=bottomleft 400x400\n"
        "  SubCanvas overrideSorting=yes sortingOrder=-1\n"
        "    image sprite=green\n");
    TakePicture();
    EXPECT_PIXEL(300, 50, kRed);
    EXPECT_PIXEL(500, 50, kRed);
    EXPECT_PIXEL(300, 300, kBlue);
    EXPECT_PIXEL(800, 800, kGreen);
    // Touches go the same way: to what is seen.
    const auto touched = [&](float x, float y) {
        return PointerInput::ObjectAt(app->GetScene(), Vec2{x, y} * app->GetScene().CanvasScale());
    };
    EXPECT_EQ(touched(500, 50)->Parent(), shown->Children()[0]->Children()[0].get());
    EXPECT_EQ(touched(300, 300), shown->Children()[1].get());
    shown->GetInChildren<SubCanvas>()->overrideSorting = false;
    EXPECT_EQ(touched(300, 50), shown->Children()[1].get());
    TakePicture();
    EXPECT_PIXEL(150, 50, kBlue);
    EXPECT_PIXEL(500, 50, kGreen);
}

TEST_F(PictureTest, EnlargedCornersKeepTheirSizeAndHaveNoSeams) {
    Sprites::SetSlice("white", {4, 4, 4, 4});
    Show("image sprite=white at=center 1000x1000\n");
    TakePicture();
    for (int at = 50; at < 1030; at += 5) EXPECT_PIXEL(at, at + 420, kWhite);
}

// Five times smaller than its picture: were the stretched middle taken from a sharper copy, it would show.
TEST_F(PictureTest, ReducedCornersAreAsSharpAsTheMiddle) {
    Sprites::SetSlice("white", {7, 0, 7, 0});
    Show("image sprite=white at=bottomleft 400x16 pos=100,102\n");
    TakePicture();
    for (const int y : {102, 107, 117}) EXPECT_PIXEL(102, y, At(302, y));
}

TEST_F(PictureTest, ABrokenPageIsReportedAndSeen) {
    Show("image sprite=broken\n");
    TakePicture();
    ASSERT_EQ(errors.size(), 1u);
    EXPECT_NE(errors[0].find("sheets/Broken-0.png"), std::string::npos);
    const Pixel seen = At(500, 500);
    EXPECT_TRUE(seen.r > 50 && seen.g == 0) << seen;
}

TEST_F(PictureTest, WithoutFontsLettersAreBlocks) {
    std::filesystem::remove(folder + "/fonts");
    Start(true);
    Show("text \"I\" fontSize=600 style=loud\n");
    TakePicture();
    EXPECT_PIXEL(500, 960, kRed);
    EXPECT_FALSE(errors.empty());
}

TEST_F(PictureTest, BrokenTemplatesAreListedOnTheScreen) {
    TakePicture();
    EXPECT_PIXEL(200, 40, kBlack);
    std::ofstream(folder + "/ui/Broken.ui") << "image sprit=red\n";
    Start(true);
    EXPECT_EQ(Templates::Find("Broken"), nullptr);
    TakePicture();
    bool seen = false;
    for (float x = 5; x < 500; x += 5) seen = seen || !At(x, 40).IsNear(kBlack);
    EXPECT_TRUE(seen);
    ASSERT_EQ(errors.size(), 1u);
    EXPECT_EQ(errors[0], "Broken.ui:1:7: 'image' has no attribute 'sprit'; did you mean 'sprite'?");
}

TEST_F(PictureTest, TextIsDrawnWhereItsLayoutSays) {
    Object* shown = Show("text \"I\" style=loud fontSize=800 color=#0000ff align=left\n");
    TakePicture();
    const TextItem& letter = shown->Get<Text>()->Layout().items.at(0);
    const float middle = letter.origin.x + letter.advance / 2, foot = letter.origin.y;
    EXPECT_PIXEL(middle, foot + 100, kBlue);
    EXPECT_PIXEL(middle, foot - 40, kWhite);  // its outline
    EXPECT_PIXEL(middle, foot - 120, kBlack);
}

TEST_F(PictureTest, DownloadedPicturesAreShownLikeOthers) {
    EXPECT_FALSE(Sprites::FromPng("no picture"));
    std::ifstream file(folder + "/sheets/Test-0.png", std::ios::binary);
    const Sprite whole = Sprites::FromPng({std::istreambuf_iterator<char>(file), {}});
    Object* shown = Show("image at=bottomleft 1024x1024\n");
    shown->Get<Image>()->SetSprite(whole);
    TakePicture();
    EXPECT_PIXEL(128, 1024 - 128, kRed);  // the first square of the sheet
    EXPECT_PIXEL(320, 1024 - 128, kGreen);
    EXPECT_PIXEL(320, 500, kBlack);
}

TEST_F(PictureTest, ComesBackAfterTheGlContextIsLost) {
    Show("box sprite=blue\n  text \"I\" fontSize=600 style=loud\n");
    TakePicture();
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    SDL_GL_DeleteContext(SDL_GL_GetCurrentContext());
    ASSERT_TRUE(SDL_GL_CreateContext(window)) << SDL_GetError();
    SDL_Event lost{};
    lost.type = SDL_RENDER_DEVICE_RESET;
    SDL_PushEvent(&lost);
    TakePicture();
    EXPECT_PIXEL(100, 100, kBlue);
    EXPECT_PIXEL(540, 960, kRed);
    EXPECT_EQ(errors, std::vector<std::string>());
}

// The first picture of a run is whole; later ones leave out what is still being read, and show it when it is there.
TEST_F(PictureTest, TheWindowWaitsForNoPicture) {
    Object* shown = Show("box sprite=blue\n  image sprite=red at=center 400x400\n");
    Renderer window(true);
    const auto take = [&] {
        app->Step(1.0 / 60);
        const bool changed = window.Draw(app->GetScene(), false);
        window.SavePicture(app->GetScene(), folder + "/picture.png");
        ReadPicture();
        return changed;
    };
    take();
    EXPECT_PIXEL(540, 960, kRed);

    std::promise<void> arrival;
    auto late = std::make_shared<SpriteInfo>(*Sprites::Find("green"));
    late->page = std::make_shared<SpritePage>([arrived = arrival.get_future().share()] {
        arrived.wait();
        const Sprite green = Sprites::Find("green");
        return green->page->ReadSprite(*green);
    });
    shown->Children()[0]->Get<Image>()->SetSprite(Sprite(late));
    take();
    EXPECT_PIXEL(540, 960, kBlue);
    arrival.set_value();
    for (int i = 0; i < 1000 && !At(540, 960).IsNear(kGreen); ++i) EXPECT_TRUE(take());
    EXPECT_PIXEL(540, 960, kGreen);
    EXPECT_FALSE(take());
}

// Whoever needs a released page later has it read again.
TEST_F(PictureTest, ReleasedSheetsStayAsLongAsTheyAreShown) {
    const Sprite red = Sprites::Find("red");
    Object* shown = Show("image sprite=red\n");
    TakePicture();
    std::filesystem::remove(folder + "/sheets/Test-0.png");  // it cannot be read a second time
    Sprites::ReleaseSheet("Test");
    TakePicture();
    EXPECT_PIXEL(500, 500, kRed);
    shown->SetActive(false);
    TakePicture();
    shown->SetActive(true);
    TakePicture();
    EXPECT_FALSE(At(500, 500).IsNear(kRed)) << "the page was not freed";
    EXPECT_EQ(errors.size(), 1u);
}

TEST_F(PictureTest, NothingIsDrawnTwice) {
    Object* shown = Show("image sprite=red at=center 100x100\n");
    app->Step(0.1);
    Renderer renderer(false);
    EXPECT_TRUE(renderer.Draw(app->GetScene(), false));
    EXPECT_FALSE(renderer.Draw(app->GetScene(), false));
    EXPECT_EQ(renderer.LastFrame().quads, 1);
    shown->SetPosition({5, 0});
    EXPECT_TRUE(renderer.Draw(app->GetScene(), false));
}

// ---- The window's events

struct Watcher : Component {
    UI_COMPONENT(Watcher, Component)
public:
    std::vector<std::string> calls;

protected:
    void OnApplicationPause(bool on) override { calls.push_back(on ? "pause" : "resume"); }
    void OnApplicationFocus(bool on) override { calls.push_back(on ? "focus" : "blur"); }
    void OnApplicationQuit() override { calls.push_back("quit"); }
};
UI_TEMPLATE(Watcher)

TEST_F(PictureTest, WindowEventsReachTheScene) {
    auto* watcher = app->GetScene().Root().AddChild("watcher")->Add<Watcher>();
    app->Step(0.1);
    SDL_Event event{};
    event.type = SDL_WINDOWEVENT;
    for (const auto what : {SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_RESTORED,
                            SDL_WINDOWEVENT_FOCUS_GAINED}) {
        event.window.event = static_cast<Uint8>(what);
        SDL_PushEvent(&event);
    }
    event.type = SDL_QUIT;
    SDL_PushEvent(&event);
    app->Step(0.1);
    EXPECT_EQ(watcher->calls, (std::vector<std::string>{"blur", "pause", "focus", "resume", "quit"}));
}

TEST_F(PictureTest, MouseAndFingersPressButtons) {
    Object* shown = Show("button sprite=red at=bottomleft 540x400\n");
    int clicks = 0;
    shown->Get<CustomButton>()->onClick.Add(Unowned([&] { ++clicks; }));
    app->Step(0.1);
    const auto click = [&](int x, int y) {
        SDL_Event event{};
        event.button.button = SDL_BUTTON_LEFT;
        event.button.x = x;
        event.button.y = y;
        for (const auto type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
            event.type = type;
            SDL_PushEvent(&event);
        }
        app->Step(0.2);
    };
    click(50, 350);
    EXPECT_EQ(clicks, 1);
    click(150, 350);
    click(50, 100);
    EXPECT_EQ(clicks, 1);
    for (const auto type : {SDL_FINGERDOWN, SDL_FINGERUP}) {
        SDL_Event event{};
        event.type = type;
        event.tfinger.fingerId = 77;
        event.tfinger.x = 0.25f;
        event.tfinger.y = 0.9f;
        SDL_PushEvent(&event);
    }
    app->Step(0.1);
    EXPECT_EQ(clicks, 2);
}

TEST_F(PictureTest, KeysTypingAndTheWheelReachTheirFields) {
    Object* shown = Show(
        "column at=topleft 1080x1920 align=start\n"
        "  TextInput *x100\n"
        "    text: text align=left at=left\n"
        "  scroll *x300\n"
        "    image sprite=red 100x900\n");
    auto* input = shown->GetInChildren<TextInput>();
    auto* scroll = shown->GetInChildren<ScrollView>();
    app->Step(0.1);
    EXPECT_FALSE(SDL_IsTextInputActive());
    input->Focus();
    app->Step(0.1);
    EXPECT_TRUE(SDL_IsTextInputActive()) << "a phone shows its keyboard now";

    const auto send = [](Uint32 type, auto fill) {
        SDL_Event event{};
        event.type = type;
        fill(event);
        SDL_PushEvent(&event);
    };
    const auto key = [&](SDL_Keycode code, Uint16 mod = 0) {
        send(SDL_KEYDOWN, [&](SDL_Event& event) { event.key.keysym = {.sym = code, .mod = mod}; });
        send(SDL_KEYUP, [&](SDL_Event& event) { event.key.keysym = {.sym = code, .mod = mod}; });
    };
    send(SDL_TEXTINPUT, [](SDL_Event& event) { strcpy(event.text.text, "ส你x"); });
    key(SDLK_BACKSPACE);
    SDL_SetClipboardText("pasted");
    key(SDLK_v, KMOD_CTRL);
    app->Step(0.1);
    EXPECT_EQ(input->GetText(), "ส你pasted");
    send(SDL_KEYDOWN, [](SDL_Event& event) { event.key.keysym.sym = SDLK_AC_BACK; });
    send(SDL_KEYDOWN, [](SDL_Event& event) { event.key.keysym.sym = SDLK_AC_BACK, event.key.repeat = 1; });
    send(SDL_KEYUP, [](SDL_Event& event) { event.key.keysym.sym = SDLK_AC_BACK; });
    bool closes = false;
    MainThread::Post([&] { closes = Keyboard::WentUp(Key::Escape); });
    app->Step(0.1);
    EXPECT_FALSE(closes) << "it was only held for long";
    EXPECT_FALSE(input->IsFocused());
    EXPECT_FALSE(SDL_IsTextInputActive());

    send(SDL_KEYDOWN, [](SDL_Event& event) { event.key.keysym.sym = SDLK_b; });
    bool seen = false;
    MainThread::Post([&] { seen = Keyboard::WentDown(Key('B')); });
    app->Step(0.1);
    EXPECT_TRUE(seen);
    EXPECT_FALSE(Keyboard::WentDown(Key('B'))) << "only in its frame";

    send(SDL_MOUSEWHEEL, [](SDL_Event& event) {
        event.wheel.mouseX = 100, event.wheel.mouseY = 60;
        event.wheel.preciseY = -1;
    });
    for (int i = 0; i < 20; ++i) app->Step(0.1);
    EXPECT_GT(scroll->ContentPosition().y, 100);
}

TEST_F(DrawRun, WithoutPicturesThereIsNoDisplay) {
    Start(false);
    Show("image sprite=red\n");
    app->Step(0.1);
    EXPECT_EQ(SDL_WasInit(SDL_INIT_VIDEO), 0u);
    EXPECT_THROW(app->SavePicture(folder + "/none.png"), std::logic_error);
}

TEST_F(DrawRun, HandOversRunInOrderAndFailAlone) {
    Start(false);
    std::string done;
    MainThread::Post([&] { done += "a"; });
    MainThread::Post([&] {
        MainThread::Post([&] { done += "d"; });
        throw std::runtime_error("broken");
    });
    MainThread::Post([&] { done += "c"; });
    EXPECT_EQ(done, "");
    app->Step(0.1);
    EXPECT_EQ(done, "ac");
    app->Step(0.1);
    EXPECT_EQ(done, "acd");
    EXPECT_EQ(errors.size(), 1u);
}

}  // namespace
