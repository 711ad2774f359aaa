// The clips of an animator.
#include "engine/core/Contains.h"
#include "engine/motion/Particles.h"
#include "engine/template/Builder.h"
#include "engine/template/Lists.h"
#include "engine/template/Values.h"
#include "engine/ui/Clips.h"

namespace {

// In the order of ClipProperty.
const std::vector<std::string> kProperties = {"x",     "y",      "scale", "scaleX", "scaleY", "rotate", "alpha",
                                              "width", "height", "fill",  "grey",   "active", "color",  "sprite"};

// False: the text does not say such a value; `wants` tells what would.
bool ParseTrack(ClipTrack& track, std::string_view text, const char*& wants) {
    if (track.property == ClipProperty::Color) {
        wants = ColorCurve::kWants;
        return ParseValue(track.colors, text);
    }
    if (track.property == ClipProperty::Sprite) {
        wants = FlipBook::kWants;
        return ParseValue(track.pictures, text);
    }
    wants = Curve::kWants;
    return ParseValue(track.curve, text);
}

// When the last particle that the track sets off has gone; 0: it switches none on, or off again by itself.
float EndOfFlight(const ClipTrack& track, const Object& target) {
    const auto* flying = target.Get<Particles>();
    const bool staysOn = track.property == ClipProperty::Active && track.curve.At(track.curve.Length()) >= 0.5f;
    if (!flying || flying->loop || !staysOn) return 0;
    return track.curve.Length() + (flying->rate > 0 ? flying->duration : 0) + flying->life.most;
}

void CollectNamed(Object& object, std::string_view name, std::vector<Object*>& found) {
    for (const auto& child : object.Children()) {
        if (child->name == name) found.push_back(child.get());
        CollectNamed(*child, name, found);
    }
}
void CollectNames(const Object& object, std::vector<std::string>& names) {
    for (const auto& child : object.Children()) {
        if (!child->name.empty()) names.push_back(child->name);
        CollectNames(*child, names);
    }
}

}  // namespace

void TemplateBuilder::BuildClips(Object& object, Animator& animator, const Node& node) {
    animators.push_back(&animator);
    for (const auto& [key, value, column] : node.attributes) {
        if (key == "start") {
            animator.start = value;
        } else {
            Report(node, column, "an animator has only start= and disabled");
        }
    }
    for (const auto& [word, column] : node.words) {
        if (word != "disabled") Report(node, column, Quoted(word) + ": an animator has only start= and disabled");
        animator.SetEnabled(false);  // until code enables it
    }

    auto clips = std::make_shared<Animator::Clips>();
    std::vector<std::string> names;
    for (const Node& child : node.children) {
        if (child.kind == "clip" && !child.words.empty()) {
            const size_t known = openCalls.size();
            clips->all.push_back(BuildClip(object, animator, child));
            for (size_t i = known; i < openCalls.size(); ++i) {
                openCalls[i].clips = clips.get();
                openCalls[i].clip = clips->all.size() - 1;
            }
            names.push_back(clips->all.back().name);
        } else {
            Report(child, "expected 'clip Name'");
        }
    }
    const auto check = [&](const std::string& name, const Place& place) {
        if (name.empty() || Contains(names, name)) return;
        mistakes.Add(place, "no clip " + Quoted(name) + Nearest(name, names));
    };
    check(animator.start, node.place);
    for (const Clip& clip : clips->all) {
        check(clip.then, clip.place);
        for (const std::string& from : clip.from) check(from, clip.place);
    }
    animator.clips = std::move(clips);
}

Clip TemplateBuilder::BuildClip(Object& object, Animator& animator, const Node& node) {
    Clip clip;
    clip.name = clip.on = node.words[0].text;
    clip.place = node.place;
    for (size_t i = 1; i < node.words.size(); ++i) {
        const std::string& word = node.words[i].text;
        clip.loop |= word == "loop";
        clip.always |= word == "always";
        if (word != "loop" && word != "always") {
            Report(node, node.words[i].column, "after a clip's name only 'loop' and 'always' may stand");
        }
    }
    for (const auto& [key, value, column] : node.attributes) {
        if (key == "on") {
            clip.on = value;
        } else if (key == "then") {
            clip.then = value;
        } else if (key == "from") {
            ParseList(clip.from, value);
        } else if (key == "speed") {
            if (!ParseValue(clip.speed, value)) Report(node, column, "speed: expected a number");
        } else if (key != "length") {
            Report(node, column,
                   "a clip has no " + Quoted(key) + Nearest(key, {"on", "from", "then", "length", "speed"}));
        } else if (!ParseValue(clip.length, value)) {
            Report(node, column, "length: expected seconds");
        }
    }
    for (const Node& line : node.children) {
        if (line.kind == "call" || line.kind == "play") {
            AddCall(object, animator, clip, line);
        } else {
            AddTracks(object, animator, clip, line);
        }
    }
    for (const ClipCall& call : clip.calls) clip.length = std::max(clip.length, call.at);
    if (clip.then.empty()) return clip;           // it stays as it ends
    for (const ClipTrack& track : clip.tracks) {  // the next one switches off what this one has switched on
        for (const int target : track.targets) {
            clip.length = std::max(clip.length, EndOfFlight(track, *animator.targets[static_cast<size_t>(target)]));
        }
    }
    return clip;
}

void TemplateBuilder::AddCall(Object& object, Animator& animator, Clip& clip, const Node& node) {
    ClipCall call;
    if (node.words.size() != 1) return Report(node, "expected '" + node.kind + " Name at=seconds'");
    for (const auto& [key, value, column] : node.attributes) {
        if (key != "at" || !ParseValue(call.at, value)) {
            return Report(node, column, "expected at=seconds (left out: the end of the clip)");
        }
    }
    const std::string& name = node.words[0].text;
    if (node.kind == "play") {
        call.sound = Sounds::Find(name);
        if (!call.sound) return Report(node, "no sound " + Quoted(name) + Nearest(name, Sounds::Names()));
        clip.calls.push_back(std::move(call));
        return;
    }
    const size_t open = name.ends_with(')') ? name.find('(') : name.npos;
    if (open != name.npos) call.argument = name.substr(open + 1, name.size() - open - 2);
    clip.calls.push_back(call);
    openCalls.push_back({&animator, nullptr, 0, clip.calls.size() - 1, name.substr(0, open), &node, {}});
    for (const auto& component : object.components) {
        if (FindReceiver(openCalls.back(), clip.calls.back(), *component)) return openCalls.pop_back();
    }
}

// False: this component does not have the operation.
bool TemplateBuilder::FindReceiver(OpenCall& open, ClipCall& call, Component& component) {
    const Operation operation = Operations::Find(component, open.operation);
    if (!operation) {
        const auto names = Operations::Names(component);
        open.known.insert(open.known.end(), names.begin(), names.end());
        return false;
    }
    if (!operation.accepts(call.argument)) {
        Report(*open.node, Quoted(open.operation) + " does not take " +
                               (call.argument.empty() ? "nothing" : Quoted(call.argument)) + " as its argument");
    }
    call.run = operation;
    call.receiver = static_cast<int>(open.animator->receivers.size());
    open.animator->receivers.push_back(&component);
    return true;
}

// Looks for operations that no component beside the animator has on `owner`, the component whose field drives it.
void TemplateBuilder::FindReceivers(const Animator& animator, Component& owner) {
    std::erase_if(openCalls, [&](OpenCall& open) {
        return open.animator == &animator && FindReceiver(open, open.clips->all[open.clip].calls[open.call], owner);
    });
}

void TemplateBuilder::ReportOpenCalls() {
    for (const OpenCall& open : openCalls) {
        Report(*open.node,
               "no component here has the operation " + Quoted(open.operation) + Nearest(open.operation, open.known));
    }
}

void TemplateBuilder::AddTracks(Object& object, Animator& animator, Clip& clip, const Node& node) {
    std::vector<Object*> targets;
    if (node.kind == "self") {
        targets.push_back(&object);
    } else {
        CollectNamed(object, node.kind, targets);
        animatedNames.push_back(node.kind);
    }
    if (targets.empty()) {
        std::vector<std::string> names;
        CollectNames(object, names);
        return Report(node, "no element is named " + Quoted(node.kind) + Nearest(node.kind, names));
    }
    if (!node.words.empty() || !node.text.empty() || !node.name.empty()) {
        return Report(node, "expected 'element property=time:value,time:value'");
    }

    ClipTrack shared;
    for (Object* target : targets) {
        const auto known = std::find_if(animator.targets.begin(), animator.targets.end(),
                                        [target](const Ref<Object>& other) { return other.get() == target; });
        shared.targets.push_back(static_cast<int>(known - animator.targets.begin()));
        if (known == animator.targets.end()) animator.targets.push_back(target);
    }
    Ease ease = Ease::Smooth;
    const Node::Attribute* easing = node.Find("ease");
    if (easing && !ParseValue(ease, easing->value)) {
        return Report(node, easing->column, "ease: expected " + std::string(kEaseNames));
    }
    for (const auto& [key, seconds] : {std::pair{"delay", &shared.delay}, std::pair{"stagger", &shared.stagger}}) {
        const Node::Attribute* given = node.Find(key);
        if (given && !ParseValue(*seconds, given->value))
            Report(node, given->column, std::string(key) + ": expected seconds");
    }
    for (const auto& [key, value, column] : node.attributes) {
        if (key == "ease" || key == "delay" || key == "stagger") continue;
        const auto property = std::find(kProperties.begin(), kProperties.end(), key);
        if (property == kProperties.end()) {
            Report(node, column, "no clip property " + Quoted(key) + Nearest(key, kProperties));
            continue;
        }
        ClipTrack track = shared;
        track.property = static_cast<ClipProperty>(property - kProperties.begin());
        const char* wants = nullptr;
        if (!ParseTrack(track, value, wants)) {
            Report(node, column,
                   key + "=" + value + ": expected " + wants +
                       (track.property == ClipProperty::Sprite ? SpriteHint(value) : ""));
            continue;
        }
        if (easing) track.curve = track.curve.Shaped(ease);
        clip.tracks.push_back(std::move(track));
    }
}
