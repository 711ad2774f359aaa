// Keeps content clear of notches, rounded corners and system bars. What must reach the edges of the screen all the
// same, such as a background, stretches out again:
//
//     SafeAreaSetter
//       SafeAreaCanceller+image sprite=login_background cover
//       closeButton: button sprite=close at=topright
//
// On a wide screen only the left and the right side count.
#pragma once

#include "engine/scene/Object.h"

class SafeAreaSetter : public Component {
    UI_COMPONENT(SafeAreaSetter, Component)
public:
    static Rect GetScreenArea();            // in screen pixels
    static Rect GetScreenAreaNormalized();  // in parts of the screen

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Refresh();

    Optional<Object> panel;  // fitted in place of its own element
};

class SafeAreaCanceller : public Component {
    UI_COMPONENT(SafeAreaCanceller, Component)
public:
    // How much is covered on each side, in canvas units.
    float GetLeftOffset() const { return Covered().left; }
    float GetRightOffset() const { return Covered().right; }
    float GetTopOffset() const { return Covered().top; }
    float GetBottomOffset() const { return Covered().bottom; }

    static constexpr float minDistanceFromEdge = 1;  // screen pixels: nearer ones touch the edge of the safe area

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnParentChanged() override { Refresh(); }
    void OnRectChanged() override;

private:
    Insets Covered() const;
    void FindEdges(const Rect& area);
    void Refresh();

    bool automatic = true;  // stretches the edges that touch the safe area; otherwise those below
    bool cancelTop = false, cancelBottom = false, cancelLeft = false, cancelRight = false;

    Rect lastSafeArea;
};
