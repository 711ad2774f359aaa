// Keep an element's scale or size in step with another one.
#pragma once

#include "engine/scene/Object.h"

enum class RectTransformScaleFitterMode : int32_t { FitInParent, EnvelopParent };
enum class UISizeMatcherMode : int32_t { MaxSize = 0, MinSize = 1, MatchSize = 3 };
enum class UIElementSizeRestrictorMode : int32_t { Width, Height };

// Scales an element, with all that is in it, until it fits into its parent or fills it.
class RectTransformScaleFitter : public Component {
    UI_COMPONENT(RectTransformScaleFitter, Component)
protected:
    void OnRectChanged() override;

private:
    RectTransformScaleFitterMode m_Mode = RectTransformScaleFitterMode::FitInParent;
};

// Makes an element that fills its parent as large as another one: at most, at least or exactly.
class UISizeMatcher : public Component {
    UI_COMPONENT(UISizeMatcher, Component)
public:
    Ref<Object> referenceObject;

protected:
    void OnStart() override { Refresh(); }
    void OnRectChanged() override { Refresh(); }

private:
    void Refresh();

    bool applyX = true, applyY = true;
    UISizeMatcherMode mode = UISizeMatcherMode::MaxSize;
};

// As wide or high as the smaller one of two others, and baseSize more.
class UIElementSizeRestrictor : public Component {
    UI_COMPONENT(UIElementSizeRestrictor, Component)
public:
    void RefreshSize();

    Ref<Object> transform1, transform2;
    float baseSize = 0;

private:
    UIElementSizeRestrictorMode mode = UIElementSizeRestrictorMode::Width;
};
