// Copying object trees: templates into living screens, and living objects.
#include "engine/scene/Object.h"
#include "engine/template/Fields.h"
#include "engine/ui/Control.h"
#include "engine/ui/Widgets.h"

namespace {
// The copies made by the current run, by the originals' slots. Null: it will be copied.
struct Copies {
    struct Entry {
        uint32_t run = 0;
        Tracked* copy = nullptr;
    };
    std::vector<Entry> bySlot;
    uint32_t run = 0;
};
Copies copies;

// The same field of the original stands at the same distance from the start of its component.
struct Remapper final : TemplateFields {
    Remapper(const Component& original, Component& copy)
        : original(reinterpret_cast<const char*>(&original)), copy(reinterpret_cast<char*>(&copy)) {}
    void Visit(const char*, const FieldType& type, void* field) override {
        type.remap(field, original + (static_cast<char*>(field) - copy));
    }
    const char* original;
    char* copy;
};
}  // namespace

bool Tracked::IsBeingCopied(uint32_t slot) {
    return slot < copies.bySlot.size() && copies.bySlot[slot].run == copies.run;
}

Tracked* CopyOf(Tracked* original) {
    return Tracked::IsBeingCopied(original->Slot()) ? copies.bySlot[original->Slot()].copy : original;
}

class ObjectCopier {
public:
    static std::unique_ptr<Object> Copy(const Object& original) {
        ++copies.run;
        Announce(original);
        std::unique_ptr<Object> copy = CopyTree(original);
        Remap(original, *copy);
        return copy;
    }

private:
    static void Remember(const Tracked& original, Tracked* copy) {
        if (original.Slot() >= copies.bySlot.size()) copies.bySlot.resize(original.Slot() * 3 / 2 + 64);
        copies.bySlot[original.Slot()] = {copies.run, copy};
    }
    static void Announce(const Object& original) {
        Remember(original, nullptr);
        for (const auto& component : original.components) Remember(*component, nullptr);
        for (const auto& child : original.children) Announce(*child);
    }
    template <class T>
    static T* Counterpart(T* original) {
        return original ? static_cast<T*>(CopyOf(original)) : nullptr;
    }

    static std::unique_ptr<Object> CopyTree(const Object& from) {
        auto copy = std::make_unique<Object>(from.name);
        Remember(from, copy.get());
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
            Remember(*component, part.get());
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

    static void Remap(const Object& original, Object& copy) {
        for (size_t i = 0; i < copy.components.size(); ++i) {
            Remapper remapper(*original.components[i], *copy.components[i]);
            copy.components[i]->BindTemplate(remapper);
        }
        for (size_t i = 0; i < copy.children.size(); ++i) Remap(*original.children[i], *copy.children[i]);
    }
};

std::unique_ptr<Object> CopyTree(const Object& original) {
    return ObjectCopier::Copy(original);
}

Object* Instantiate(const Object& prototype, Object* parent) {
    return parent->AddChild(CopyTree(prototype));
}
