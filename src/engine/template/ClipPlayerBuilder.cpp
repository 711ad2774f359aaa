// The clips of the players that belong to one element: `pulse: clips` with lines `clip Name scale=0:1,.2:1.1,.4:1`, and
// `wings: flipbook` with lines `clip Name fps=12 sprites=wing_*`.
#include "engine/motion/SimpleAnimation.h"
#include "engine/motion/SpriteAnimation.h"
#include "engine/motion/SpriteList.h"
#include "engine/template/Builder.h"
#include "engine/template/Values.h"
#include "engine/ui/Widgets.h"

namespace {

const std::map<std::string_view, WrapMode> kWrapModes = {{"once", WrapMode::Once},
                                                         {"loop", WrapMode::Loop},
                                                         {"pingpong", WrapMode::PingPong},
                                                         {"stay", WrapMode::ClampForever}};

struct Tracks {
    Curve x, y, scale, scaleX, scaleY, rotate, alpha;
    std::vector<std::pair<const char*, Curve*>> All() {
        return {{"x", &x},           {"y", &y},           {"scale", &scale}, {"scaleX", &scaleX},
                {"scaleY", &scaleY}, {"rotate", &rotate}, {"alpha", &alpha}};
    }
};

// Templates draw in seconds, clips on an axis from 0 to 1.
Curve Normalized(Curve curve, float length) {
    for (Curve::Key& key : curve.keys) key = {key.time / length, key.value, key.in * length, key.out * length};
    return curve;
}

}  // namespace

template <class Make>
std::vector<std::string> TemplateBuilder::BuildClipsOf(const Node& node, Make make) {
    std::vector<std::string> names;
    for (const Node& child : node.children) {
        if (child.kind != "clip" || child.words.empty()) {
            Report(child, "expected 'clip Name property=value'");
            continue;
        }
        names.push_back(child.words[0].text);
        if (std::count(names.begin(), names.end(), names.back()) > 1) {
            Report(child, "a second clip " + Quoted(names.back()));
        }
        make(child);
    }
    return names;
}

// start=Clip, which also plays it whenever the element becomes active; the rest are values of the player.
std::optional<size_t> TemplateBuilder::SetPlayerValues(Object& object, const Node& node,
                                                       const std::vector<std::string>& names) {
    std::optional<size_t> start;
    for (const auto& [key, value, column] : node.attributes) {
        if (key != "start") {
            SetValue(object, node, key, value, column);
            continue;
        }
        const auto found = std::find(names.begin(), names.end(), value);
        if (found == names.end()) Report(node, column, "no clip " + Quoted(value) + Nearest(value, names));
        start = static_cast<size_t>(found - names.begin());
    }
    for (const auto& [word, column] : node.words) SetValue(object, node, word, "yes", column);
    return start;
}

void TemplateBuilder::SetWrapMode(WrapMode& mode, const Node& clip) {
    for (size_t i = 1; i < clip.words.size(); ++i) {
        const auto known = kWrapModes.find(clip.words[i].text);
        if (known == kWrapModes.end()) {
            Report(clip, clip.words[i].column, "after a clip's name may stand once, loop, pingpong or stay");
        } else {
            mode = known->second;
        }
    }
}

// hold=start,end: still periods.
void TemplateBuilder::SetHolds(float& atStart, float& atEnd, const Node& clip) {
    const Node::Attribute* given = clip.Find("hold");
    float hold[2] = {0, 0};
    if (given && !ParseNumbers(given->value, hold, 1) && !ParseNumbers(given->value, hold, 2)) {
        Report(clip, given->column, "hold: expected seconds at the start, or start,end");
    }
    atStart = hold[0];
    atEnd = hold[1];
}

// ---- Keyframes

void TemplateBuilder::BuildClipPlayer(Object& object, const Node& node) {
    auto* player = object.Add<SimpleAnimation>();
    const auto names = BuildClipsOf(node, [&](const Node& clip) { player->clips.push_back(BuildPlayerClip(clip)); });
    if (const auto start = SetPlayerValues(object, node, names)) {
        player->defaultClipIndex = static_cast<int>(*start);
        player->playAutomatically = true;
    }
}

std::shared_ptr<SimpleAnimationClip> TemplateBuilder::BuildPlayerClip(const Node& node) {
    auto clip = std::make_shared<SimpleAnimationClip>();
    clip->name = node.words[0].text;
    SetWrapMode(clip->wrapMode, node);
    SetHolds(clip->holdAtStartTime, clip->holdAtEndTime, node);

    Tracks tracks;
    std::optional<Ease> ease;
    float moving = 0, length = 0;
    for (const auto& [key, value, column] : node.attributes) {
        if (key == "hold") continue;
        if (key == "ease") {
            if (!ParseValue(ease.emplace(), value)) Report(node, column, "ease: expected " + std::string(kEaseNames));
        } else if (key == "length") {
            if (!ParseValue(length, value) || length <= 0) Report(node, column, "length: expected seconds");
        } else {
            std::vector<std::string> known;
            Curve* track = nullptr;
            for (const auto& [name, curve] : tracks.All()) {
                known.push_back(name);
                if (key == name) track = curve;
            }
            if (!track) {
                Report(node, column, "no property " + Quoted(key) + " of a clip player" + Nearest(key, known));
            } else if (!ParseValue(*track, value)) {
                Report(node, column, key + "=" + value + ": expected " + Curve::kWants);
            }
            if (track) moving = std::max(moving, track->Length());
        }
    }
    if (length > 0) moving = std::max(0.001f, length - clip->holdAtStartTime - clip->holdAtEndTime);
    if (moving <= 0) moving = 1;
    clip->length = clip->holdAtStartTime + moving + clip->holdAtEndTime;

    for (const auto& [name, curve] : tracks.All()) *curve = Normalized(ease ? curve->Shaped(*ease) : *curve, moving);
    clip->positionTrack.xCurve = tracks.x;
    clip->positionTrack.yCurve = tracks.y;
    clip->rotationTrack.animationCurve = tracks.rotate;
    clip->opacityTrack.animationCurve = tracks.alpha;
    clip->scaleTrack.lockAxes = !tracks.scale.keys.empty();
    clip->scaleTrack.xCurve = clip->scaleTrack.lockAxes ? tracks.scale : tracks.scaleX;
    clip->scaleTrack.yCurve = tracks.scaleY;
    if (!clip->scaleTrack.lockAxes && clip->scaleTrack.HasKeys()) {  // a side that is left out keeps its size
        for (Curve* side : {&clip->scaleTrack.xCurve, &clip->scaleTrack.yCurve}) {
            if (side->keys.empty()) side->keys.push_back({0, 1});
        }
    }
    return clip;
}

// ---- Pictures

void TemplateBuilder::BuildFlipBook(Object& object, const Node& node) {
    if (!object.Get<Image>()) Report(node, "a flipbook needs an image: it stands below an element that has one");
    auto* player = object.Add<SpriteAnimation>();
    player->playAutomatically = false;
    const auto names = BuildClipsOf(node, [&](const Node& child) {
        SpriteAnimationClip clip;
        clip.name = child.words[0].text;
        SetWrapMode(clip.wrapMode, child);
        SetHolds(clip.holdOnStartTime, clip.holdAtEndTime, child);
        SpriteList sprites;
        for (const auto& [key, value, column] : child.attributes) {
            if (key == "hold") continue;
            float* number = key == "fps" ? &clip.frameRate : key == "speed" ? &clip.speed : nullptr;
            if (key == "sprites" ? !ParseValue(sprites, value) : !number || !ParseValue(*number, value)) {
                Report(child, column,
                       "expected fps=number, speed=number or sprites=one,two or one_*" +
                           (key == "sprites" ? SpriteHint(value) : ""));
            }
        }
        clip.sprites = std::move(sprites.all);
        if (!child.Find("sprites")) Report(child, "this clip has no sprites=");
        player->clips.push_back(std::move(clip));
    });
    if (const auto start = SetPlayerValues(object, node, names); start && *start < names.size()) {
        player->defaultClipName = names[*start];
        player->playAutomatically = true;
    }
}
