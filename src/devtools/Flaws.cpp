#include "devtools/Flaws.h"

#include "engine/scene/Object.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Widgets.h"
#include "ui/PopUpDialog.h"
#include "ui/widgets/layout/SafeArea.h"

namespace {

constexpr float kTolerance = 2;        // canvas units
constexpr float kSmallestButton = 80;  // canvas units, both ways

class FlawSearch {
public:
    explicit FlawSearch(const Object& root) : scale(root.ToWorld().ScaleFactor()) {
        const Rect all = root.WorldRect(), open = SafeAreaSetter::GetScreenAreaNormalized();
        screen = {all.min + all.Size() * open.min, all.min + all.Size() * open.max};
    }

    void Visit(Object& object, const std::string& above, bool inMask) {
        if (const Group* group = object.Get<Group>(); group && group->alpha * object.pose.alpha < 0.01f) return;
        std::string path = above;
        if (!object.name.empty()) path += (above.empty() ? "" : "/") + object.name;
        if (auto* text = object.Get<Text>(); text && !text->Fits()) {
            const Vec2 room = object.Size(), taken = text->Layout().size;
            Add(path, "the text \"" + text->GetText() + "\" takes " + Numbers(taken) + " and has " + Numbers(room));
        }
        if (object.Get<CustomButton>()) CheckButton(object, path, inMask);
        if (object.Get<LayoutGroup>()) CheckMembers(object, path);
        CheckNeighbours(object, path);
        if (const auto* popup = object.Get<UIPopup>()) CheckFrame(*popup, path);
        inMask = inMask || object.Get<Mask>() || object.Get<ScrollView>();
        for (const auto& child : object.Children()) {
            if (child->IsActive()) Visit(*child, path, inMask);
        }
    }

    std::vector<std::string> flaws;

private:
    static std::string Numbers(Vec2 size) {
        return std::to_string(std::lround(size.x)) + "x" + std::to_string(std::lround(size.y));
    }
    void Add(const std::string& path, const std::string& what) { flaws.push_back(path + ": " + what); }

    static bool IsAtRest(const Object& object) {
        const Pose& pose = object.pose;
        return pose.scale == 1 && pose.scaleX == 1 && pose.rotation == 0 && pose.move == Vec2{} &&
               object.GetPlacement().rotation == 0;
    }
    static bool Contains(const Rect& outer, const Rect& inner, float tolerance) {
        return inner.min.x >= outer.min.x - tolerance && inner.min.y >= outer.min.y - tolerance &&
               inner.max.x <= outer.max.x + tolerance && inner.max.y <= outer.max.y + tolerance;
    }

    void CheckButton(const Object& button, const std::string& path, bool inMask) {
        const Rect place = button.WorldRect();
        const Vec2 size = place.Size() / scale;
        if (size.x < kSmallestButton - kTolerance || size.y < kSmallestButton - kTolerance) {
            Add(path, "a button of " + Numbers(size) + " is hard to hit");
        }
        const bool coversScreen = Contains(place, screen, kTolerance * scale);
        if (!inMask && IsAtRest(button) && !coversScreen && !Contains(screen, place, kTolerance * scale)) {
            Add(path, "this button lies beyond the screen, or below its notch or gesture bar");
        }
    }

    void CheckMembers(const Object& layout, const std::string& path) {
        const Rect place = layout.WorldRect();
        for (const auto& member : layout.Children()) {
            const bool moved = !IsAtRest(*member) || member->GetPlacement().position != Vec2{} ||
                               member->GetPlacement().scale != Vec2{1, 1};
            if (!member->IsActive() || member->IgnoresLayout() || moved) continue;
            if (Contains(place, member->WorldRect(), kTolerance * scale)) continue;
            const Vec2 room = place.Size() / scale, taken = member->WorldRect().Size() / scale;
            Add(path, "has " + Numbers(room) + ", which is too little for what stands in it, such as " +
                          (member->name.empty() ? "the element" : member->name) + " of " + Numbers(taken));
            return;
        }
    }

    static bool CanBeTapped(const Object& place) {
        return place.IsActive() && IsAtRest(place) && place.GetInChildren<CustomButton>();
    }
    // Places of one list, such as a ladder's offers. Only their edges may lie over each other.
    void CheckNeighbours(const Object& list, const std::string& path) {
        constexpr float kEdge = 0.125f;  // of a place
        const auto& places = list.Children();
        for (size_t i = 1; i < places.size(); ++i) {
            const Object &one = *places[i - 1], &next = *places[i];
            if (one.name.empty() || one.name != next.name || !CanBeTapped(one) || !CanBeTapped(next)) continue;
            const Rect a = one.WorldRect(), b = next.WorldRect();
            const Vec2 edge = b.Size() * kEdge;
            const Vec2 common{std::min(a.max.x, b.max.x) - std::max(a.min.x, b.min.x),
                              std::min(a.max.y, b.max.y) - std::max(a.min.y, b.min.y)};
            if (common.x <= edge.x || common.y <= edge.y) continue;
            Add(path + "/" + next.name, "lies over the one before it, by " + Numbers(common / scale));
            return;
        }
    }

    void CheckFrame(const UIPopup& popup, const std::string& path) {
        const auto* dialog = popup.object->GetInParents<PopUpDialog>();
        if (!dialog || dialog->currentPopup() != &popup) return;
        const Rect frame = dialog->object->Find("popupBackground")->WorldRect();
        const Object* outside = FindOutside(*popup.object, frame);
        if (!outside) return;
        const std::string& picture = outside->Get<Image>()->GetSprite()->name;
        Add(path, (outside->name.empty() ? picture : outside->name) + " stands out of the popup's frame");
    }
    const Object* FindOutside(const Object& parent, const Rect& frame) const {
        constexpr float kLight = 0.9f;  // what one can see through, as rays, may shine beyond the frame
        for (const auto& child : parent.Children()) {
            const Group* group = child->Get<Group>();
            const float alpha = child->pose.alpha * (group ? group->alpha : 1);
            if (!child->IsActive() || alpha < kLight || child->Get<Mask>() || child->Get<ScrollView>()) continue;
            const auto* image = child->Get<Image>();
            const bool isSolid = image && image->GetSprite() && image->GetColor().a >= kLight;
            if (isSolid && !Contains(frame, child->WorldRect(), kTolerance * scale)) return child.get();
            if (const Object* outside = FindOutside(*child, frame)) return outside;
        }
        return nullptr;
    }

    float scale;
    Rect screen;
};

}  // namespace

std::vector<std::string> FindFlaws(Object& screen) {
    FlawSearch search(screen.Root());
    search.Visit(screen, "", false);
    return search.flaws;
}
