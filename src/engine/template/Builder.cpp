#include "engine/template/Builder.h"

#include "engine/motion/Particles.h"
#include "engine/motion/SpriteAnimation.h"
#include "engine/template/Templates.h"
#include "engine/template/Values.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Widgets.h"

namespace {
const std::vector<std::string> kElements = {"box",      "image",    "text",   "button",   "row",
                                            "column",   "grid",     "scroll", "mask",     "group",
                                            "template", "animator", "clips",  "flipbook", "particles"};

void AddLayout(Object& object, LayoutGroup::Kind kind) {
    object.Add<LayoutGroup>()->kind = kind;
}
}  // namespace

std::unique_ptr<Object> TemplateBuilder::Build(const Node& root) {
    std::vector<Name> names;
    std::unique_ptr<Object> object = BuildElement(root, false, names);
    if (object) ReportUnused(names, *object);
    ReportOpenCalls();
    ReportOpenClicks(0);
    CheckAnimators();
    for (const SubTemplate& left : subTemplates) {
        if (left.tree) Report(*left.node, "no component above has a template field " + Quoted(left.node->name));
    }
    return object;
}

const Node& TemplateBuilder::Expand(const Node& use) {
    std::optional<Node> whole = parts.Expand(use);
    return whole ? expanded.emplace_back(std::move(*whole)) : use;
}

std::unique_ptr<Object> TemplateBuilder::BuildElement(const Node& use, bool inLayout, std::vector<Name>& outerNames) {
    const Node& node = Expand(use);
    std::unique_ptr<Object> object;
    if (node.kind.find('/') != std::string::npos) {  // another template as an element
        const Object* other = Templates::Find(node.kind);
        if (!other) {
            Report(node, "template " + Quoted(node.kind) + " is missing or has mistakes" +
                             Nearest(node.kind, Templates::Paths()));
            return nullptr;
        }
        object = CopyTree(*other);
        std::vector<const Animator*> within;
        std::as_const(*object).CollectInChildren(within, true);
        animators.insert(animators.end(), within.begin(), within.end());
        object->name = node.name;
        const Length width = object->width, height = object->height;
        PlaceElement(*object, node, inLayout);
        if (object->width.mode == Length::Content) object->width = width;  // its own, where the use gives none
        if (object->height.mode == Length::Content) object->height = height;
        SetValues(*object, node);
        if (!node.text.empty()) SetText(*object, node);
        if (!node.children.empty())
            Report(node.children[0], "a template that is used as an element takes none below it");
        return object;
    }

    object = std::make_unique<Object>(node.name);
    if (!AddKinds(*object, node)) return nullptr;
    PlaceElement(*object, node, inLayout);
    SetValues(*object, node);
    if (Text* text = object->Get<Text>(); text && !text->style) ParseValue(text->style, "body");

    std::vector<Name> names;
    const Node* animator = nullptr;
    for (const Node& child : node.children) BuildChild(*object, child, names, animator);
    if (inLayout) CheckSize(*object, node);
    if (!node.text.empty()) SetText(*object, node);
    if (animator) BuildClips(*object, *object->Get<Animator>(), *animator);
    BindFields(*object, node, names);
    const bool isWholePart = node.part != use.part;
    for (Name& name : names) {
        const bool staysInside = isWholePart && name.name == "label";  // a part that shows texts may stand on a button
        if (!name.used && !staysInside) outerNames.push_back(std::move(name));
    }
    return object;
}

void TemplateBuilder::BuildChild(Object& object, const Node& child, std::vector<Name>& names, const Node*& animator) {
    const std::string_view partKind = parts.KindOf(child.kind);
    if (partKind == "animator" || partKind == "clips" || partKind == "flipbook") {  // movement that the theme holds
        return BuildChild(object, Expand(child), names, animator);
    }
    if (child.kind == "animator") {
        const bool runsAlone = child.name.empty() && child.Find("start");
        if (child.name.empty() && !runsAlone) {
            Report(child, "an animator needs the name of the field that drives it, or start= to run alone");
        }
        if (animator) return Report(child, "a second animator on one element: put it on a child");
        object.Add<Animator>();
        animator = &child;
        if (!runsAlone) names.push_back({child.name, &object, &child, true, false});
    } else if (child.kind == "clips" || child.kind == "flipbook") {
        const bool pictures = child.kind == "flipbook";
        if (pictures ? object.Get<SpriteAnimation>() != nullptr : object.Get<SimpleAnimation>() != nullptr) {
            return Report(child, "a second " + child.kind + " on one element: put it on a child");
        }
        if (pictures) {
            BuildFlipBook(object, child);
        } else {
            BuildClipPlayer(object, child);
        }
        if (!child.name.empty()) names.push_back({child.name, &object, &child, false, false});
    } else if (child.kind == "template") {
        if (child.children.size() != 1 || child.name.empty()) {
            return Report(child, "expected 'fieldName: template' with exactly one element below");
        }
        std::vector<Name> inside;
        const size_t clicksAround = openClicks.size();
        std::unique_ptr<Object> tree = BuildElement(child.children[0], true, inside);
        ReportOpenClicks(clicksAround);
        if (!tree) return;
        ReportUnused(inside, *tree);
        subTemplates.push_back({&child, std::move(tree)});
    } else {
        std::unique_ptr<Object> built = BuildElement(child, object.layout != nullptr, names);
        Object* placed = built ? object.AddChild(std::move(built)) : nullptr;
        if (!child.name.empty()) names.push_back({child.name, placed, &child, false, false});
    }
}

bool TemplateBuilder::AddKinds(Object& object, const Node& node) {
    std::string_view kinds = node.kind;
    while (true) {
        const size_t plus = kinds.find('+');
        if (!AddKind(object, std::string(kinds.substr(0, plus)), node)) return false;
        if (plus == kinds.npos) return true;
        kinds.remove_prefix(plus + 1);
    }
}

bool TemplateBuilder::AddKind(Object& object, const std::string& kind, const Node& node) {
    if (kind == "box") {
    } else if (kind == "image") {
        object.Add<Image>();
    } else if (kind == "text") {
        object.Add<Text>();
    } else if (kind == "button") {
        object.Add<Image>();
        object.Add<CustomButton>();
    } else if (kind == "row") {
        AddLayout(object, LayoutGroup::Row);
    } else if (kind == "column") {
        AddLayout(object, LayoutGroup::Column);
    } else if (kind == "grid") {
        AddLayout(object, LayoutGroup::Grid);
    } else if (kind == "scroll") {
        object.Add<Mask>();
        object.Add<ScrollView>();
    } else if (kind == "mask") {
        object.Add<Mask>();
    } else if (kind == "group") {
        object.Add<Group>();
    } else if (kind == "particles") {
        object.Add<Particles>();
    } else if (const ComponentClass* type = ComponentClass::Find(kind); type && type->create) {
        object.AddComponent(type->create());
    } else {
        std::vector<std::string> known = kElements;
        for (const auto& names : {ComponentClass::Names(), parts.Names()}) {
            known.insert(known.end(), names.begin(), names.end());
        }
        Report(node, "no element, part or component class " + Quoted(kind) + Nearest(kind, known));
        return false;
    }
    return true;
}

void TemplateBuilder::SetText(Object& object, const Node& node) {
    if (node.text[0] == '@') usedKeys.push_back({node.text.substr(1), node.place});
    Text* text = object.Get<Text>();
    for (const auto& child : object.Children()) {
        if (!text && child->name == "label") text = child->Get<Text>();
    }
    if (!text) return Report(node, Quoted(node.kind) + " shows no text: it is none and has no child 'label'");
    text->text = node.text;
}

// Inside a layout an element without content or size would collapse to nothing.
void TemplateBuilder::CheckSize(const Object& object, const Node& node) {
    const bool asksContent = object.Width().mode == Length::Content || object.Height().mode == Length::Content;
    if (!asksContent || object.IgnoresLayout() || object.layout || object.Get<Text>()) return;
    const Image* image = object.Get<Image>();
    if (image && image->GetSprite()) return;
    Report(node, Quoted(node.kind) + " has no content of its own: inside a row, column or grid it needs a size");
}
