#include "devtools/Teller.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <memory>
#include <sstream>

#include "app/GlobalContext.h"
#include "devtools/GameRun.h"
#include "devtools/InACopy.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Control.h"
#include "engine/ui/Widgets.h"
#include "ui/RootUI.h"

namespace {

constexpr std::string_view kExpect = "expect ";

// What is seen, by the element that shows it. In a copy of the process the elements have the same addresses.
using Looks = std::map<const Object*, std::string>;

Looks WhatIsShown(GameRun& run) {
    Scene& scene = run.GetApp().GetScene();
    Object* top = &scene.Root();
    if (const RootUI* rootUI = run.Context().rootUI.get(); rootUI && !rootUI->IsMainDialogTop()) {
        top = rootUI->DialogLayer().Children().back().get();
    }
    std::vector<Object*> shown;
    top->CollectShown(shown);
    const Rect screen{{}, scene.ScreenSize()};
    Looks looks;
    for (const Object* object : shown) {
        const bool isOnPage = screen.Contains(object->WorldRect().Center());
        if (!isOnPage || GameRun::HasFaded(*object)) continue;
        const auto* control = object->Get<Control>();
        const auto* text = object->Get<Text>();
        looks[object] = text      ? std::string(kExpect) + text->GetText()
                        : control ? control->IsInteractable() ? "on" : "off"
                                  : "";
    }
    return looks;
}

class Teller {
public:
    explicit Teller(GameRun& run) : run(run) {}

    void Tell(const std::string& field) {
        const Looks now = WhatIsSteady();
        std::string steps, ofWhatIsNew;
        for (const auto& [object, look] : now) {
            const auto old = before.find(object);
            const bool isNew = old == before.end();
            if (!isNew && old->second == look) continue;
            const std::string name = NameOf(*object);
            const bool isText = look.starts_with(kExpect);
            if (name.empty() || look == kExpect || (look.empty() && !isNew)) continue;
            if (isText) {
                (isNew ? ofWhatIsNew : steps) += "expect " + name + look.substr(kExpect.size() - 1) + "\n";
            } else if (!isNew) {
                steps += look + " " + name + "\n";
            } else if (before.contains(object->Parent())) {
                steps += "wait " + name + " 1\n";
            }
        }
        for (const auto& [object, name] : names) {
            if (now.contains(object) || !now.contains(parents[object]) || run.Find(name)) continue;
            steps += "gone " + name + "\n";
        }
        if (!ofWhatIsNew.empty()) steps += "# new:\n" + ofWhatIsNew;
        std::printf("# before the tap on %s\n%s\n", field.c_str(), steps.c_str());
        std::fflush(stdout);
        before = now;
        names.clear();
        parents.clear();
        for (const auto& [object, look] : now) {
            if (object->name.empty() || run.Find(object->name) != object) continue;
            names[object] = object->name;
            parents[object] = object->Parent();
        }
    }

private:
    // What is shown, and still looks the same a moment later.
    Looks WhatIsSteady() {
        Looks looks = WhatIsShown(run);
        const std::string changed = InACopy([&] {
            std::string all;
            for (const double seconds : {0.3, 1.0}) {
                run.Advance(seconds);
                const Looks later = WhatIsShown(run);
                for (const auto& [object, look] : looks) {
                    const auto same = later.find(object);
                    if (same != later.end() && same->second == look) continue;
                    all += std::to_string(reinterpret_cast<uintptr_t>(object)) + " ";
                }
            }
            return all;
        });
        std::istringstream addresses(changed);
        for (uintptr_t address; addresses >> address;) looks.erase(reinterpret_cast<const Object*>(address));
        return looks;
    }

    // As the robot finds it: by its name, with one above it where that is needed, or by its number.
    std::string NameOf(const Object& object) {
        if (object.name.empty()) return {};
        if (run.Find(object.name) == &object) return object.name;
        for (const Object* above = object.Parent(); above; above = above->Parent()) {
            const std::string name = above->name + "/" + object.name;
            if (!above->name.empty() && run.Find(name) == &object) return name;
        }
        constexpr int kMost = 9;
        for (int i = 1; i <= kMost; ++i) {
            const std::string name = object.name + "#" + std::to_string(i);
            if (run.Find(name) == &object) return name;
        }
        return {};
    }

    GameRun& run;
    Looks before;
    std::map<const Object*, std::string> names;
    std::map<const Object*, const Object*> parents;
};

}  // namespace

std::function<void(const std::string& field)> TellChanges(GameRun& run) {
    return [teller = std::make_shared<Teller>(run)](const std::string& field) { teller->Tell(field); };
}
