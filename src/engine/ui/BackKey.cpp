#include "engine/ui/BackKey.h"

#include "engine/scene/Scene.h"
#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

UI_TEMPLATE(BackKey, lastChoice)

bool BackKey::Press(Scene& scene) {
    std::vector<BackKey*> keys;
    scene.Root().CollectInChildren(keys);
    std::ranges::reverse(keys);  // the last one is drawn above the others
    std::ranges::stable_partition(keys, [](const BackKey* key) { return !key->lastChoice; });
    for (const BackKey* key : keys) {
        auto* button = key->object->Get<CustomButton>();
        const Object* touched = PointerInput::ObjectAt(scene, key->object->WorldRect().Center());
        if (!button || !touched || !touched->IsBelow(*key->object)) continue;
        PointerEvent click;
        button->OnPointerClick(click);
        return true;
    }
    return false;
}
