#include "ui/widgets/layout/SizeMatchers.h"

#include "engine/template/Values.h"

template <>
inline constexpr const char* kWantsOf<RectTransformScaleFitterMode> = "FitInParent or EnvelopParent";
template <>
inline constexpr const char* kWantsOf<UISizeMatcherMode> = "MaxSize, MinSize or MatchSize";
template <>
inline constexpr const char* kWantsOf<UIElementSizeRestrictorMode> = "Width or Height";
static bool ParseValue(RectTransformScaleFitterMode& value, std::string_view text) {
    return ParseWord(value, text, {"FitInParent", "EnvelopParent"});
}
static bool ParseValue(UISizeMatcherMode& value, std::string_view text) {
    if (text == "MatchSize") return value = UISizeMatcherMode::MatchSize, true;
    return ParseWord(value, text, {"MaxSize", "MinSize"});
}
static bool ParseValue(UIElementSizeRestrictorMode& value, std::string_view text) {
    return ParseWord(value, text, {"Width", "Height"});
}

UI_TEMPLATE(RectTransformScaleFitter, m_Mode)
UI_TEMPLATE(UISizeMatcher, applyX, applyY, mode)
UI_TEMPLATE(UIElementSizeRestrictor, baseSize, mode)

void RectTransformScaleFitter::OnRectChanged() {
    const Vec2 size = object->Size(), room = object->Parent()->Size();
    if (size.x <= 0 || size.y <= 0) return;
    const float across = room.x / size.x, upwards = room.y / size.y;
    const bool fits = m_Mode == RectTransformScaleFitterMode::FitInParent;
    object->SetScale(fits ? std::min(across, upwards) : std::max(across, upwards));
}

void UISizeMatcher::Refresh() {
    if (!referenceObject) return;
    Vec2 more = referenceObject->Size() - object->Parent()->Size();
    if (mode == UISizeMatcherMode::MaxSize) more = {std::max(more.x, 0.f), std::max(more.y, 0.f)};
    if (mode == UISizeMatcherMode::MinSize) more = {std::min(more.x, 0.f), std::min(more.y, 0.f)};
    if (!applyX) more.x = 0;
    if (!applyY) more.y = 0;
    Placement place = object->GetPlacement();
    place.beyond = more;
    object->SetPlacement(place);
}

void UIElementSizeRestrictor::RefreshSize() {
    const Vec2 a = transform1->Size(), b = transform2->Size();
    if (mode == UIElementSizeRestrictorMode::Height) {
        object->SetHeight(std::min(a.y, b.y) + baseSize);
    } else {
        object->SetWidth(std::min(a.x, b.x) + baseSize);
    }
}
