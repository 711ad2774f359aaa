#include "devtools/GameRun.h"

#include <cctype>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <sstream>
#include <thread>

#include "app/FlagService.h"
#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "codec/Codec.h"
#include "devtools/Monkey.h"
#include "devtools/PNGSequenceExporter.h"
#include "devtools/testers/MergeGridTester.h"
#include "engine/core/Nearest.h"
#include "engine/device/Time.h"
#include "engine/motion/Calm.h"
#include "engine/net/Http.h"
#include "engine/ui/Aim.h"
#include "engine/ui/Keyboard.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Widgets.h"
#include "schema/config.h"
#include "schema/config_types.h"
#include "schema/device_files.h"
#include "schema/events.h"
#include "schema/rewards.h"
#include "start/Game.h"
#include "start/MockGameRpcService.h"
#include "start/MockLoginSequence.h"
#include "ui/main/NavigationBar.h"

namespace {

constexpr double kFrame = 1.0 / 60;
constexpr int64_t kFirstDayUtcMs = 1'798'065'000'000;  // a Wednesday evening

// Which events run depends on the day: what is to repeat itself begins on the same one, unless somebody has set a
// clock.
void StartOnTheSameDay() {
    const auto realMs = [] {
        const auto now = std::chrono::system_clock::now().time_since_epoch();
        return std::chrono::duration_cast<std::chrono::milliseconds>(now).count();
    };
    const int64_t start = realMs();
    if (Time::DeviceUtcMs() - start > 1000 || start - Time::DeviceUtcMs() > 1000) return;
    Time::SetDeviceClock([=] { return kFirstDayUtcMs + realMs() - start; });
}

// "Merge" on the button that leads to that page; nothing on all else.
std::string PageOf(const Object& object) {
    const auto* button = object.Get<NavigationBarButton>();
    return button ? protobuf::NameOf(button->PageType()) : "";
}

bool Matches(const Object& object, std::string_view part) {
    if (object.name == part) return true;
    if (part.empty() || !std::isupper(static_cast<unsigned char>(part[0]))) return false;
    return object.Has(part) || PageOf(object) == part;  // a class, or a page
}

// "LoginDialog/btnMockLogin": anywhere below something that the part before names.
bool IsAt(const Object* object, std::string_view path) {
    const size_t slash = path.rfind('/');
    if (!Matches(*object, path.substr(slash + 1))) return false;  // npos + 1 is 0
    if (slash == path.npos) return true;
    while ((object = object->Parent())) {
        if (IsAt(object, path.substr(0, slash))) return true;
    }
    return false;
}

void AnnounceEvents(GlobalContext& context, bool on) {
    constexpr int64_t kForGood = std::numeric_limits<int64_t>::max();
    auto& shown = context.localPlayerDataStore->localData->metaGamePopupCooldownData;
    const auto& ofLessons = context.Config().root->newPlayerConfig->initialMetaGameEventSchedule->durations;
    for (const MetaGameTemplate& event : context.Config().metaGames) {
        const auto shows = [&event](const MetaGameDuration& slot) { return slot.metaGameId == event.id.view(); };
        if (std::ranges::any_of(ofLessons, shows)) continue;
        if (on) {
            const LocalMetaGamePopupCooldownData* before = shown.Find(event.id);
            if (before && before->lastTimeShownMs == kForGood) shown.Erase(event.id);
            continue;
        }
        Shared<LocalMetaGamePopupCooldownData> known = protobuf::Make<LocalMetaGamePopupCooldownData>();
        known->metaGameId = event.id;
        known->lastTimeShownMs = kForGood;
        shown.Put(event.id, known);
    }
}

}  // namespace

GameRun::GameRun(const AppSettings& settings) : settings(settings) {
    if (settings.seed != 0) StartOnTheSameDay();
    SetStartsReady(settings.seed != 0);
    Start();
}
GameRun::~GameRun() {
    app.reset();
    PNGSequenceExporter::camera = {};
    if (clockMs > 0) Time::SetDeviceClock({});
}

// The clock begins at the same time however long the start took: otherwise, on a busy machine, plays of an event's last
// seconds would miss them.
void GameRun::SetOwnClock() {
    constexpr int64_t kUsualStartMs = 500, kLongestStartMs = 60'000;
    const int64_t nowMs = Time::DeviceUtcMs(), takenMs = nowMs - kFirstDayUtcMs;
    const bool hasJustStarted = takenMs >= 0 && takenMs < kLongestStartMs;
    clockMs = static_cast<double>(hasJustStarted ? kFirstDayUtcMs + kUsualStartMs : nowMs);
    Time::SetDeviceClock([this] { return static_cast<int64_t>(clockMs); });
}

void GameRun::Start() {
    app = std::make_unique<App>(settings);
    game = Game::Start(app->GetScene().Root());
    if (MockLoginSequence::startsReady) SetStartsReady(true);
    if (settings.seed != 0) {
        AnnounceEvents(Context(), announcesEvents);
        MergeGridTester::Follow(Context());
    }
    MockGameRpcService::othersActByThemselves = settings.seed == 0 || othersAct;
    PNGSequenceExporter::camera =
        Unowned([this](const Object& effect, const std::string& file) { app->SavePictureOf(effect, file); });
}

// Against a game server each frame takes its real time, as the server knows no other.
void GameRun::StepFrame(double seconds) {
    if (clockMs > 0) clockMs += seconds * 1000;
    if (beforeFrame) beforeFrame();
    app->Step(seconds);
    if (afterFrame) afterFrame();
    if (keepsRealTime || Http::IsBusy()) std::this_thread::sleep_for(std::chrono::duration<double>(kFrame));
}

void GameRun::SetStartsReady(bool on) {
    MockLoginSequence::startsReady = on;
    if (game) Context().flagService->SetFlag(FlagService::Flag::SkipIntro, on);
}

void GameRun::Restart() {
    app.reset();
    looked.reset();
    if (settings.seed != 0) ++settings.seed;  // otherwise new messages would have the ids of earlier ones
    Start();
}

// Seconds between two touches while time passes, so that the game takes nobody for gone.
constexpr double kBetweenTouches = 3000;

void GameRun::Advance(double seconds) {
    for (; seconds > kBetweenTouches; seconds -= kBetweenTouches) {
        Advance(kBetweenTouches);
        Calm::Touch();
    }
    constexpr double kLongWait = 600, kLongestFrame = 0.1;  // which the game allows for
    const double frame = seconds < kLongWait ? kFrame : kLongestFrame;
    for (double time = 0; time < seconds - frame / 2; time += frame) StepFrame(frame);
}

void GameRun::PlayOn(double seconds) {
    for (; seconds > 0; seconds -= kBetweenTouches) {
        SkipTime(std::min(seconds, kBetweenTouches));
        Calm::Touch();
        StepFrame();
    }
}

GlobalContext& GameRun::Context() {
    return game->Context();
}

bool GameRun::HasFaded(const Object& object) {
    for (const Object* each = &object; each; each = each->Parent()) {
        const auto* group = each->Get<Group>();
        if (group && group->alpha <= 0) return true;
    }
    return false;
}

static Object* FindBelow(Object& top, std::string_view field, std::vector<Object*>& shown) {
    const size_t number = field.find('#');
    const std::string_view path = field.substr(0, number);
    shown.clear();
    top.CollectShown(shown);
    const auto isWanted = [path](const Object* object) { return IsAt(object, path) && !GameRun::HasFaded(*object); };
    if (number == field.npos) {
        const auto topmost = std::find_if(shown.rbegin(), shown.rend(), isWanted);
        return topmost == shown.rend() ? nullptr : *topmost;
    }
    std::erase_if(shown, std::not_fn(isWanted));
    const size_t wanted = std::stoul(std::string(field.substr(number + 1)));
    Object* found = wanted >= 1 && wanted <= shown.size() ? shown[wanted - 1] : nullptr;
    const size_t inside = field.find('/', number);
    return found && inside != field.npos ? FindBelow(*found, field.substr(inside + 1), shown) : found;
}
Object* GameRun::Find(const std::string& field) {
    return FindBelow(app->GetScene().Root(), field, shown);
}

// The first part of the path that fits nothing on the screen is the misspelt one.
std::string GameRun::Missing(const std::string& field) {
    const std::string wrong = "nothing is named " + field;
    shown.clear();
    app->GetScene().Root().CollectShown(shown);
    std::erase_if(shown, [](const Object* object) { return HasFaded(*object); });
    std::istringstream parts(field);
    for (std::string part; std::getline(parts, part, '/');) {
        part = part.substr(0, part.find('#'));
        if (std::ranges::any_of(shown, [&part](const Object* object) { return Matches(*object, part); })) continue;
        std::vector<std::string> names;
        for (Object* object : shown) {
            names.push_back(object->name);
            names.push_back(PageOf(*object));
            for (const auto& component : object->Components()) names.push_back(component->TypeName());
        }
        return wrong + Nearest(part, names);
    }
    return wrong;
}

std::string GameRun::TextOf(Object& object) const {
    const Text* text = object.GetInChildren<Text>();
    return text ? text->GetText() : "";
}

bool GameRun::WaitFor(const std::string& field, double seconds) {
    for (double time = 0; time < seconds; time += kFrame) {
        if (Find(field)) return true;
        StepFrame();
    }
    return Find(field) != nullptr;
}

bool GameRun::WaitUntilGone(const std::string& field, double seconds) {
    for (double time = 0; time < seconds && Find(field); time += kFrame) StepFrame();
    return !Find(field);
}

std::string GameRun::Locate(const std::string& fieldAndPlace, Object*& object, Vec2& place) {
    const size_t at = fieldAndPlace.find('@');
    const std::string field = fieldAndPlace.substr(0, at);
    Vec2 part{0.5f, 0.5f};
    if (at != field.npos && std::sscanf(fieldAndPlace.c_str() + at, "@%f,%f", &part.x, &part.y) != 2) {
        return "expected " + field + "@x,y with parts of its size";
    }
    object = Find(field);
    if (!object) return Missing(field);
    const Rect rect = object->WorldRect();
    place = rect.min + part * rect.Size();
    return {};
}

std::string GameRun::Reach(const std::string& field, Vec2& place) {
    Object* object = nullptr;
    if (std::string wrong = Locate(field, object, place); !wrong.empty()) return wrong;
    ScrollIntoView(*object, place);
    Locate(field, object, place);
    const Object* hit = PointerInput::ObjectAt(app->GetScene(), place);
    if (!hit) return field + " catches no touches";
    if (!hit->IsBelow(*object)) return field + " is covered by " + PathOf(*hit);
    return {};
}

void GameRun::ScrollIntoView(Object& object, Vec2 place) {
    constexpr float kMargin = 0.1f;  // of the view
    for (Object* above = object.Parent(); above; above = above->Parent()) {
        auto* view = above->Get<ScrollView>();
        if (!view) continue;
        const Rect frame = above->WorldRect();
        const Vec2 margin = frame.Size() * kMargin;
        const Vec2 inside{std::clamp(place.x, frame.min.x + margin.x, frame.max.x - margin.x),
                          std::clamp(place.y, frame.min.y + margin.y, frame.max.y - margin.y)};
        Vec2 way = (inside - place) / above->ToWorld().ScaleFactor();
        if (frame.Contains(place)) continue;
        if (!view->horizontal) way.x = 0;
        if (!view->vertical) way.y = 0;
        view->SetContentPosition(view->ContentPosition() + way);
        view->Stop();
        Advance(0.5);  // back from beyond its ends
    }
}

void GameRun::WaitForDownloads() {
    if (!Http::IsBusy()) return;
    // One answer may lead to the next question, a frame or two later.
    for (double time = 0, quiet = 0; quiet < 3 && time < 5; time += kFrame, quiet = Http::IsBusy() ? 0 : quiet + 1) {
        StepFrame();
    }
}

void GameRun::SavePicture(const std::string& file) {
    WaitForDownloads();
    if (!settings.pictures) return;
    std::filesystem::create_directories(std::filesystem::absolute(file).parent_path());
    app->SavePicture(file);
}

std::string GameRun::Press(const std::string& field) {
    Vec2 place;
    if (pressed) return "the finger is down already";
    if (std::string wrong = Reach(field, place); !wrong.empty()) return wrong;
    app->Pointer().Down(0, place);
    pressed = place;
    Advance(0.2);
    return {};
}
std::string GameRun::Release() {
    if (!pressed) return "the finger is not down";
    app->Pointer().Up(0, *pressed);
    pressed.reset();
    StepFrame();
    return {};
}

// A tap in another place, or after a second, counts as meant: by then a player has seen what is there.
void GameRun::LookAt(Vec2 place) {
    const Vec2 way = place - looked.value_or(place);
    const bool isThere = looked && std::hypot(way.x, way.y) < 180 * app->GetScene().CanvasScale();
    if (!isThere || Time::Seconds() - lookedSeconds > 1) Aim::Forget();
    looked = place;
    lookedSeconds = Time::Seconds();
}

std::string GameRun::Hold(const std::string& field, double seconds) {
    if (beforeTap) beforeTap(field);
    Vec2 middle;
    if (std::string wrong = Reach(field, middle); !wrong.empty()) return wrong;
    LookAt(middle);
    const auto touch = [&](double time) {
        app->Pointer().Down(0, middle);
        Advance(time);
        app->Pointer().Up(0, middle);
        StepFrame();
    };
    touch(seconds);
    if (!tapsTwice) return {};
    Advance(0.05);
    touch(0.05);
    return {};
}

std::string GameRun::Drag(const std::string& field, const std::string& target) {
    constexpr int kSteps = 15;
    Vec2 from, to;
    Object* goal = nullptr;
    if (std::string wrong = Reach(field, from); !wrong.empty()) return wrong;
    if (std::string wrong = Locate(target, goal, to); !wrong.empty()) return wrong;
    const Vec2 way = to - from;
    app->Pointer().Down(0, from);
    for (int i = 1; i <= kSteps; ++i) {
        StepFrame();
        app->Pointer().Move(0, from + way * (static_cast<float>(i) / kSteps));
    }
    Advance(0.2);  // what follows the finger smoothly arrives, and a list does not run on
    app->Pointer().Up(0, from + way);
    StepFrame();
    return {};
}

std::string GameRun::Scroll(const std::string& field, float pixels) {
    Vec2 middle;
    if (std::string wrong = Reach(field, middle); !wrong.empty()) return wrong;
    app->Pointer().Wheel(middle, {0, pixels});
    Advance(0.6);
    return {};
}

std::string GameRun::Type(const std::string& text) {
    if (!Keyboard::Focus()) return "no field has the focus: tap one first";
    Keyboard::Type(text);
    StepFrame();
    return {};
}

std::string GameRun::PressKey(const std::string& name) {
    const std::optional<Key> key = Keyboard::Find(name);
    if (!key) return "no key " + name;
    Keyboard::Press(*key);
    StepFrame();
    Keyboard::Release(*key);
    StepFrame();
    return {};
}
