// Frames one or two elements, wherever they are, so that the player looks there. What it looks like, and whether it
// keeps touches away from the rest while it is seen, is up to its template; it stands in an element that fills the
// screen.
//
//     highlight: HighlightWindow
//       animator: clips
//         clip FadeIn stay alpha=0:0,.2:1
//         clip FadeOut stay alpha=0:1,.2:0
//         clip Invisible stay alpha=0:0
#pragma once

#include "engine/template/Fields.h"

class HighlightWindow : public Component {
    UI_COMPONENT(HighlightWindow, Component)
public:
    bool IsVisible() const { return m_Visible; }
    bool HasFaded() const { return !m_Visible && object->pose.alpha <= 0; }
    void SetVisible(bool visible);
    void HighlightObject(const Object& highlightedObj, bool preserveAspect = false);  // true: with a square
    void HighlightArea(Rect world, bool preserveAspect = false);                      // may be called each frame
    void HighlightObjects(const Object& highlightedObj1, const Object& highlightedObj2);
    void SetAnchors(Vec2 min, Vec2 max);

protected:
    void OnCreated() override;
    void OnEnabled() override;

private:
    Ref<SimpleAnimation> animator;
    bool m_Visible = false;
};
