// Copying object trees: templates into living screens, and living objects.
#include "engine/scene/Object.h"
#include "engine/template/Fields.h"
#include "engine/ui/Control.h"
#include "engine/ui/Widgets.h"

namespace {
// The copies made by the current run, by the originals' slots.
struct Copies {
    struct Entry {
        uint32_t run = 0;
        Tracked* copy = nullptr;
    };
    std::vector<Entry> bySlot;
    uint32_t run = 0;
};
Copies copies;

struct Remapper final : TemplateFields {
    void Visit(const char*, const FieldType& type, void* field) override { type.remap(field); }
};
}  // namespace

Tracked* CopyOf(Tracked* original) {
    const uint32_t slot = original->Slot();
    if (slot >= copies.bySlot.size() || copies.bySlot[slot].run != copies.run) return original;
    return copies.bySlot[slot].copy;
}

class ObjectCopier {
public:
    static std::unique_ptr<Object> Copy(const Object& original) {
        ++copies.run;
        std::unique_ptr<Object> copy = CopyTree(original);
        Remap(*copy);
        return copy;
    }

private:
    static void Remember(const Tracked& original, Tracked& copy) {
        if (original.Slot() >= copies.bySlot.size()) copies.bySlot.resize(original.Slot() * 3 / 2 + 64);
        copies.bySlot[original.Slot()] = {copies.run, &copy};
    }
    template <class T>
    static T* Counterpart(T* original) {
        return original ? static_cast<T*>(CopyOf(original)) : nullptr;
    }

    static std::unique_ptr<Object> CopyTree(const Object& from) {
        auto copy = std::make_unique<Object>(from.name);
        Remember(from, *copy);
        copy->placement = from.placement;
        copy->width = from.width;
        copy->height = from.height;
        copy->measured = from.measured;
        copy->measuredFor = from.measuredFor;
        copy->active = from.active;
        copy->ignoreLayout = from.ignoreLayout;
        copy->wanted = from.wanted;

        copy->components.reserve(from.components.size());
        for (const auto& component : from.components) {
            copyingElement = true;
            std::unique_ptr<Component> part = component->Clone();
            copyingElement = false;
            part->object = copy.get();
            part->awake = part->running = part->started = part->listed = false;
            Remember(*component, *part);
            copy->components.push_back(std::move(part));
        }
        copy->group = Counterpart(from.group);
        copy->mask = Counterpart(from.mask);
        copy->subCanvas = Counterpart(from.subCanvas);
        copy->control = Counterpart(from.control);
        copy->layout = Counterpart(from.layout);
        copy->aspect = Counterpart(from.aspect);

        copy->children.reserve(from.children.size());
        for (const auto& child : from.children) {
            copy->children.push_back(CopyTree(*child));
            copy->children.back()->parent = copy.get();
        }
        return copy;
    }

    static void Remap(Object& object) {
        Remapper remapper;
        for (const auto& component : object.components) component->BindTemplate(remapper);
        for (const auto& child : object.children) Remap(*child);
    }
};

std::unique_ptr<Object> CopyTree(const Object& original) {
    return ObjectCopier::Copy(original);
}

Object* Instantiate(const Object& prototype, Object* parent) {
    return parent->AddChild(CopyTree(prototype));
}
