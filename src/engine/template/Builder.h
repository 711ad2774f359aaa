// Turns the nodes of one template into an object tree, and checks all that can be known before it is shown.
#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "engine/template/Fields.h"
#include "engine/template/Parts.h"
#include "engine/ui/Animator.h"

enum class WrapMode : int32_t;

class TemplateBuilder {
public:
    TemplateBuilder(const ThemeParts& parts, Mistakes& mistakes) : parts(parts), mistakes(mistakes) {}
    std::unique_ptr<Object> Build(const Node& root);

    struct UsedKey {  // of a translation; checked once the translations are known
        std::string key;
        Place place;
    };
    std::vector<UsedKey> usedKeys;

private:
    // A named element that still looks for the field it binds to: that of the nearest component above which has one.
    struct Name {
        std::string name;
        Object* object = nullptr;  // null: it had a mistake, already reported
        const Node* node = nullptr;
        bool isAnimator = false, used = false;
    };
    struct SubTemplate {
        const Node* node;
        std::unique_ptr<Object> tree;
    };
    class FieldBinder;

    void Report(const Node& node, int column, const std::string& message) {
        mistakes.Add(node.At(column), message, node.part);
    }
    void Report(const Node& node, const std::string& message) { Report(node, node.place.column, message); }

    // Builder.cpp: elements
    const Node& Expand(const Node& use);  // what a part of the theme makes of it
    std::unique_ptr<Object> BuildElement(const Node& use, bool inLayout, std::vector<Name>& outerNames);
    void BuildChild(Object& object, const Node& child, std::vector<Name>& names, const Node*& animator);
    bool AddKinds(Object& object, const Node& node);
    bool AddKind(Object& object, const std::string& kind, const Node& node);
    void SetText(Object& object, const Node& node);
    void CheckSize(const Object& object, const Node& node);

    // Placement.cpp: where it lies, and the values of its attributes
    void PlaceElement(Object& object, const Node& node, bool inLayout);
    Vec2 CornerOf(const Node& node);  // the corner of its parent that at= names; else the middle
    void SetValues(Object& object, const Node& node);
    void SetValue(Object& object, const Node& node, const std::string& key, const std::string& value, int column);

    // Binding.cpp: names to fields
    void BindFields(Object& object, const Node& node, std::vector<Name>& names);
    void BindAnimator(Animator& animator, Component& component, const char* field, const Node& node);
    void CheckCalls(const std::vector<TriggerContract>& contract, const Component& component, const Node& node);
    void CheckContract(const Animator& animator, const Component& component, const char* field, const Node& node);
    void CheckAnimators();
    void ReportUnused(const std::vector<Name>& names, const Object& root);
    struct OpenClick {  // of a button, as long as no component above it has the operation
        CustomButton* button;
        const Node* node;
        std::vector<std::string> known;
    };
    void FindClickReceivers(Component& component, std::vector<Name>& names);
    void ReportOpenClicks(size_t first);

    // ClipBuilder.cpp
    void BuildClips(Object& object, Animator& animator, const Node& node);
    struct Clip BuildClip(Object& object, Animator& animator, const Node& node);
    void AddCall(Object& object, Animator& animator, Clip& clip, const Node& node);
    struct OpenCall {  // of a clip, as long as nobody has been found who offers the operation
        Animator* animator;
        Animator::Clips* clips;
        size_t clip, call;
        std::string operation;
        const Node* node;
        std::vector<std::string> known;  // operations that there are
    };
    bool FindReceiver(OpenCall& open, struct ClipCall& call, Component& component);
    void FindReceivers(const Animator& animator, Component& owner);
    void ReportOpenCalls();
    void AddTracks(Object& object, Animator& animator, Clip& clip, const Node& node);

    // ClipPlayerBuilder.cpp
    template <class Make>
    std::vector<std::string> BuildClipsOf(const Node& node, Make make);  // their names
    std::optional<size_t> SetPlayerValues(Object& object, const Node& node, const std::vector<std::string>& names);
    void SetWrapMode(WrapMode& mode, const Node& clip);
    void SetHolds(float& atStart, float& atEnd, const Node& clip);
    void BuildFlipBook(Object& object, const Node& node);
    void BuildClipPlayer(Object& object, const Node& node);
    std::shared_ptr<struct SimpleAnimationClip> BuildPlayerClip(const Node& node);

    const ThemeParts& parts;
    Mistakes& mistakes;
    std::deque<Node> expanded;  // names point into them
    std::vector<SubTemplate> subTemplates;
    std::vector<Ref<const Animator>> animators;  // all that were built
    std::vector<OpenCall> openCalls;
    std::vector<OpenClick> openClicks;
    std::vector<std::string> animatedNames;  // used by a clip, so they need no field
};
