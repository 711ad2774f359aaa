#include "ui/main/Greetings.h"

#include <map>

#include "engine/scene/Scene.h"

namespace {
struct Greeting {
    const char* name;
    Greetings::Greet greet;
};
auto& All() {
    static std::multimap<int, Greeting> all;
    return all;
}
}  // namespace

bool Greetings::Register(int place, const char* name, Greet greet) {
    All().emplace(place, Greeting{name, greet});
    return true;
}

void Greetings::GreetPlayer(GlobalContext& context) {
    for (const auto& [place, greeting] : All()) {
        RunGuarded(greeting.name, nullptr, [&] { greeting.greet(context); });
    }
}
