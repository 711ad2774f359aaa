// Binds the named elements of a template to the fields of the components above them.
#include "engine/core/Contains.h"
#include "engine/template/Builder.h"
#include "engine/ui/Button.h"
#include "engine/ui/Clips.h"

class TemplateBuilder::FieldBinder final : public TemplateFields {
public:
    FieldBinder(TemplateBuilder& builder, Object& object, Component& component, const Node& node,
                std::vector<Name>& names)
        : builder(builder), object(object), component(component), node(node), names(names) {}

    void Visit(const char* field, const FieldType& type, void* value) override {
        if (type.kind == FieldType::Value) return;
        const bool reported = type.kind == FieldType::SubTemplate ? BindSubTemplate(field, type, value)
                                                                  : BindElements(field, type, value);
        if (std::string_view(type.wants) == Animator::kTypeName) BindAnimatorField(field, type, value);
        if (type.required && !type.isSet(value) && !reported) ReportMissing(field, type);
    }

private:
    std::string FieldName(const char* field) const { return std::string(field) + " of " + component.TypeName(); }

    bool BindSubTemplate(const char* field, const FieldType& type, void* value) {
        for (SubTemplate& candidate : builder.subTemplates) {
            if (!candidate.tree || candidate.node->name != field) continue;
            if (!type.set(value, *candidate.tree)) {
                builder.Report(*candidate.node, FieldName(field) + " wants a " + type.wants);
                candidate.tree.reset();
                return true;
            }
            type.adopt(value, std::move(candidate.tree));
        }
        return false;
    }

    bool BindElements(const char* field, const FieldType& type, void* value) {
        const Node* first = nullptr;
        bool reported = false;
        for (Name& name : names) {
            if (name.used || name.name != field) continue;
            name.used = true;
            if (!name.object) {
                reported = true;
            } else if (first && type.kind == FieldType::Reference) {
                builder.Report(*name.node, FieldName(field) + " is one element, but line " +
                                               std::to_string(first->place.line) + " has that name too");
            } else if (!type.set(value, *name.object)) {
                builder.Report(*name.node,
                               FieldName(field) + " wants a " + type.wants + ", but this is a " + name.node->kind);
                reported = true;
            }
            first = name.node;
        }
        return reported;
    }

    // A template may leave the animation out: a trigger without a clip makes the calls it owes in the next step.
    void BindAnimatorField(const char* field, const FieldType& type, void* value) {
        Object* holder = &object;
        for (const Name& name : names) {
            if (name.isAnimator && name.name == field) holder = name.object;
        }
        Animator* animator = nullptr;
        if (type.isSet(value)) {
            animator = holder->Get<Animator>();
        } else {
            if (object.Get<Animator>()) {  // that one belongs to another field
                holder = object.AddChild(field);
                holder->SetIgnoreLayout(true);
            }
            animator = holder->Add<Animator>();
            type.set(value, *holder);
        }
        builder.BindAnimator(*animator, component, field, node);
    }

    void ReportMissing(const char* field, const FieldType& type) {
        const std::string lacks = std::string(component.TypeName()) + " needs '" + field + ":' (" +
                                  (type.kind == FieldType::List ? "one or more " : "") + type.wants + ")";
        std::vector<std::string> unused;
        for (const Name& name : names) {
            if (!name.used) unused.push_back(name.name);
        }
        for (Name& name : names) {  // a misspelt name is reported where it stands
            if (name.used || Nearest(field, unused).find(Quoted(name.name)) == std::string::npos) continue;
            name.used = true;
            return builder.Report(*name.node, Quoted(name.name) + " should be '" + field + "'? " + lacks);
        }
        builder.Report(node, lacks);
    }

    TemplateBuilder& builder;
    Object& object;
    Component& component;
    const Node& node;
    std::vector<Name>& names;
};

void TemplateBuilder::BindFields(Object& object, const Node& node, std::vector<Name>& names) {
    for (size_t i = 0; i < object.components.size(); ++i) {
        Component& component = *object.components[i];
        if (component.IsA(Animator::kTypeName)) continue;
        FieldBinder binder(*this, object, component, node, names);
        component.BindTemplate(binder);
        FindClickReceivers(component, names);
    }
}

void TemplateBuilder::FindClickReceivers(Component& component, std::vector<Name>& names) {
    std::erase_if(openClicks, [&](OpenClick& open) {
        if (!open.button->object->IsBelow(*component.object)) return false;
        const auto known = Operations::Names(component);
        open.known.insert(open.known.end(), known.begin(), known.end());
        if (!Operations::Find(component, open.button->click)) return false;
        open.button->receiver = &component;
        for (Name& name : names) name.used |= name.object == open.button->object;  // no field needs to know it
        return true;
    });
}
void TemplateBuilder::ReportOpenClicks(size_t first) {
    for (size_t i = first; i < openClicks.size(); ++i) {
        const OpenClick& open = openClicks[i];
        Report(*open.node, "no component above has the operation " + Quoted(open.button->click) +
                               Nearest(open.button->click, open.known));
    }
    openClicks.resize(std::min(first, openClicks.size()));
}

void TemplateBuilder::CheckCalls(const std::vector<TriggerContract>& contract, const Component& component,
                                 const Node& node) {
    for (const TriggerContract& trigger : contract) {
        for (const char* call : trigger.owedCalls) {
            if (Operations::Find(component, call)) continue;
            Report(node, std::string(component.TypeName()) + " has no UI_CALLS for " + call + ", which '" +
                             trigger.trigger + "' owes");
        }
    }
}

void TemplateBuilder::BindAnimator(Animator& animator, Component& component, const char* field, const Node& node) {
    animator.owner = &component;
    animator.contract = TriggerContract::Find(component, field);
    if (animator.contract) CheckCalls(*animator.contract, component, node);
    if (!animator.clips) return;
    FindReceivers(animator, component);
    if (animator.contract) {
        CheckContract(animator, component, field, node);
    } else {
        Report(node, std::string(component.TypeName()) + " has no UI_TRIGGERS for " + field +
                         ": its clips cannot be checked");
    }
}

void TemplateBuilder::CheckContract(const Animator& animator, const Component& component, const char* field,
                                    const Node& node) {
    const std::vector<Clip>& clips = animator.clips->all;
    const auto find = [&](const std::string& name) {
        const auto found =
            std::find_if(clips.begin(), clips.end(), [&](const Clip& clip) { return clip.name == name; });
        return found == clips.end() ? nullptr : &*found;
    };
    const auto reportAt = [&](const Clip& clip, const std::string& message) {
        mistakes.Add(clip.place, message, node.part);
    };
    std::vector<std::string> triggers;
    for (const TriggerContract& trigger : *animator.contract) {
        triggers.push_back(trigger.trigger);
        for (const Clip& clip : clips) {
            if (clip.on != trigger.trigger) continue;
            for (const char* owed : trigger.owedCalls) {
                const Operation operation = Operations::Find(component, owed);
                bool called = false;
                const Clip* next = &clip;  // the call may come in a clip that follows
                for (size_t hop = 0; next && hop < clips.size(); ++hop) {
                    for (const ClipCall& call : next->calls) called |= call.run && call.run == operation;
                    next = find(next->then);
                }
                if (!called) {
                    reportAt(clip, "clip '" + clip.name + "' of " + field + " never calls " + owed + ": " +
                                       component.TypeName() + " would wait for ever");
                }
            }
        }
    }
    if (Contains(triggers, "*")) return;  // the component plays clips by name
    for (const Clip& clip : clips) {
        const bool fired = Contains(triggers, clip.on);
        const bool follows =
            clip.name == animator.start ||
            std::any_of(clips.begin(), clips.end(), [&](const Clip& other) { return other.then == clip.name; });
        if (fired || (follows && clip.on == clip.name)) continue;
        reportAt(clip, clip.on == clip.name
                           ? "clip '" + clip.name + "' is never played: no start=, no then=, and " +
                                 component.TypeName() + " fires no such trigger" + Nearest(clip.name, triggers)
                           : std::string(component.TypeName()) + " never fires '" + clip.on + "' on " + field +
                                 Nearest(clip.on, triggers));
    }
}

void TemplateBuilder::ReportUnused(const std::vector<Name>& names, const Object& root) {
    struct FieldNames final : TemplateFields {
        void Visit(const char* name, const FieldType& type, void*) override {
            if (type.kind != FieldType::Value) all.push_back(name);
        }
        std::vector<std::string> all;
    } fields;
    for (const auto& component : root.components) component->BindTemplate(fields);
    for (const Name& name : names) {
        const bool animated = Contains(animatedNames, name.name);
        if (name.used || !name.object || animated || name.name == "label") continue;
        Report(*name.node, "nothing uses the name " + Quoted(name.name) + Nearest(name.name, fields.all));
    }
}

// Each animator shows its own clip in every frame, so of two that move the same the last one would win.
void TemplateBuilder::CheckAnimators() {
    std::map<std::pair<const Object*, ClipProperty>, const Animator*> movedBy;
    for (const Ref<const Animator>& built : animators) {
        const Animator* animator = built.get();
        if (!animator || !animator->clips) continue;
        for (const Clip& clip : animator->clips->all) {
            for (const ClipTrack& track : clip.tracks) {
                for (const int target : track.targets) {
                    const Object* object = animator->targets[static_cast<size_t>(target)].get();
                    const auto [known, isNew] = movedBy.try_emplace({object, track.property}, animator);
                    if (isNew || known->second == animator) continue;
                    known->second = animator;  // once is enough
                    mistakes.Add(clip.place, "clip " + Quoted(clip.name) + " moves " + Quoted(object->name) +
                                                 " as another animator does: put one of them on an element around it");
                }
            }
        }
    }
}
