#include "devtools/GameRun.h"

#include "app/GlobalContext.h"
#include "engine/ui/Button.h"
#include "start/Game.h"

namespace {

constexpr double kFrame = 1.0 / 60;

bool Matches(const Object& object, std::string_view part) {
    if (object.name == part) return true;
    return std::any_of(object.Components().begin(), object.Components().end(),
                       [part](const auto& component) { return component->IsA(part); });
}

// In drawing order, so that what comes last lies above the others.
void FindAll(Object& object, std::string_view path, std::vector<Object*>& found) {
    if (!object.IsActive()) return;
    const size_t slash = path.find('/');
    if (Matches(object, path.substr(0, slash))) {
        if (slash == path.npos) {
            found.push_back(&object);
        } else {
            for (const auto& child : object.Children()) FindAll(*child, path.substr(slash + 1), found);
        }
    }
    for (const auto& child : object.Children()) FindAll(*child, path, found);
}

}  // namespace

GameRun::GameRun(const AppSettings& settings) : settings(settings) {
    Start();
}
GameRun::~GameRun() = default;

void GameRun::Start() {
    app = std::make_unique<App>(settings);
    game = Game::Start(app->GetScene().Root());
}

void GameRun::Restart() {
    app.reset();
    Start();
}

void GameRun::Advance(double seconds) {
    for (double time = 0; time < seconds - kFrame / 2; time += kFrame) app->Step(kFrame);
}

GlobalContext& GameRun::Context() {
    return game->Context();
}

Object* GameRun::Find(const std::string& field) {
    const size_t number = field.find('#');
    std::vector<Object*> found;
    FindAll(app->GetScene().Root(), std::string_view(field).substr(0, number), found);
    if (number == field.npos) return found.empty() ? nullptr : found.back();
    const size_t wanted = std::stoul(field.substr(number + 1));
    return wanted >= 1 && wanted <= found.size() ? found[wanted - 1] : nullptr;
}

std::string GameRun::TextOf(Object& object) const {
    const Text* text = object.GetInChildren<Text>();
    return text ? text->GetText() : "";
}

bool GameRun::WaitFor(const std::string& field, double seconds) {
    for (double time = 0; time < seconds; time += kFrame) {
        if (Find(field)) return true;
        app->Step(kFrame);
    }
    return Find(field) != nullptr;
}

std::string GameRun::Tap(const std::string& field) {
    Object* object = Find(field);
    if (!object) return "nothing is named " + field;
    const Vec2 middle = object->WorldRect().Center();
    const Object* hit = PointerInput::ObjectAt(app->GetScene(), middle);
    if (!hit) return field + " catches no touches";
    if (!hit->IsBelow(*object)) return field + " is covered by " + (hit->name.empty() ? "an element" : hit->name);
    app->Pointer().Down(0, middle);
    Advance(0.05);
    app->Pointer().Up(0, middle);
    app->Step(kFrame);
    return {};
}
