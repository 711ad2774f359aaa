// The engine's own components for what is shown and how it is laid out. Templates write them in lower case: image,
// text, row, column, grid, mask, group. What the player operates has files of its own: Button.h, ScrollView.h ...
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Callback.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Font.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Object.h"
#include "engine/template/AboveZero.h"

enum class FillFrom : uint8_t { Left, Right, Bottom, Top, Radial };  // radial: clockwise from the top
enum class Side : uint8_t { Start, Center, End };                    // in a layout

class Image : public Component {
    UI_COMPONENT(Image, Component)
public:
    void SetSprite(Sprite sprite);          // none: nothing is drawn
    void SetOverrideSprite(Sprite sprite);  // shown instead; none: back to its own
    const Sprite& GetSprite() const { return overrideSprite ? overrideSprite : sprite; }
    void SetColor(Color color) { this->color = color; }
    Color GetColor() const { return color; }
    void SetFill(float part) { fill = part; }  // 0 to 1

    Effect effect;
    bool additive = false;  // as effect.additive: the effect that is needed most
    bool mirror = false;
    Rect uv{{0, 0}, {1, 1}};  // the part of the picture that is shown; beyond 0 to 1 it repeats, so it can scroll by
    bool catchesTouches = true;

protected:
    void OnDraw(Canvas& canvas) override;
    Vec2 OnMeasure(float availableWidth) override;

private:
    void Show(Canvas& canvas, const Sprite& shown, float shownPart, const Effect& look) const;
    void ShowFilled(Canvas& canvas, const Sprite& shown, Rect box, float shownPart, const Effect& look) const;
    void ShowRadial(Canvas& canvas, const Sprite& shown, Rect box, float shownPart, const Effect& look) const;

    Sprite sprite, overrideSprite;
    Color color;
    bool keepAspect = false, cover = false;  // fits into the element; fills it and may stand out beyond it
    FillFrom fillFrom = FillFrom::Left;
    float fill = 1;
};

class Text : public Component {
    UI_COMPONENT(Text, Component)
public:
    void SetText(std::string_view text);
    const std::string& GetText() const { return text; }
    void SetColor(Color color);
    Color ShownColor() const { return color.r >= 0 || !style ? color : style->color; }
    void SetStyle(StyleRef style);
    void SetMaterial(StyleRef material);  // colours and outline of another style; none: its own again
    const StyleRef& GetMaterial() const { return material; }
    void SetFontSize(float size);  // 0: the style's; with `fit` the largest
    void SetAlign(TextAlign value);
    void SetWrap(bool on);
    void SetTags(bool on);  // off: tags are shown as written, for what players wrote

    const TextLayout& Layout();  // for the current size of the element
    // The same, laid out anew, for code that moves single letters or words. They stay there
    // until the text, its look or its size changes, or this is called again.
    TextLayout& FreshLayout();
    bool Fits();  // into its element, with whole words

protected:
    void OnCreated() override;  // a text "@Key" of a template becomes its translation
    void OnDraw(Canvas& canvas) override;
    Vec2 OnMeasure(float availableWidth) override;

private:
    friend class TemplateBuilder;
    TextRequest Request(Vec2 box) const;
    void DrawStrike(Canvas& canvas) const;
    const ShapedText& Shaped();
    void Changed();  // the shaping no longer holds

    std::string text;
    StyleRef style, material;
    Color color{-1, 0, 0, 1};  // r below 0: the style's
    float fontSize = 0, fit = 0;
    TextAlign align = TextAlign::Center;
    TextPlace valign = TextPlace::Middle;
    bool wrap = false, strike = false, tags = true;

    std::shared_ptr<const ShapedText> shaped;
    TextLayout layout;
    Vec2 layoutFor{-1, -1};
};

// Opacity, colour and input of everything below: alphas and tints multiply down the tree, one that is not interactable
// disables all buttons below it, one that does not catch touches lets them through. While it is disabled it does
// nothing.
class Group : public Component {
    UI_COMPONENT(Group, Component)
public:
    float alpha = 1, grey = 0;
    Color tint;
    bool catchesTouches = true;
    void SetVisible(bool on);       // and it catches touches, or neither
    void SetInteractable(bool on);  // the buttons below show and report it
    bool IsInteractable() const { return interactable || !IsEnabled(); }

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void TellControls();

    bool interactable = true;
};

// Keeps its element as large as fits into the one above it, or with `cover` large enough to fill that. In a layout it
// has the size it is given there, and a side that is left out follows the other one.
class AspectRatio : public Component {
    UI_COMPONENT(AspectRatio, Component)
public:
    AboveZero<float> ratio = 1;  // width for a height of 1
    bool cover = false;
    bool atMost = false;  // in narrower room it fills all of it

    Vec2 SizeIn(Vec2 room) const;

protected:
    Vec2 OnMeasure(float availableWidth) override;
};

class Mask : public Component {  // clips what is below to its rectangle, while it is enabled
    UI_COMPONENT(Mask, Component)
public:
    float radius = 0;
    virtual Rect OpenArea(Rect own) const { return own; }  // in world units
};

// Draws its subtree, and takes its touches, at another place in the order while overrideSorting is on.
class SubCanvas : public Component {
    UI_COMPONENT(SubCanvas, Component)
public:
    bool overrideSorting = false;
    int sortingOrder = 1;
};

class LayoutGroup : public Component {  // row, column and grid
    UI_COMPONENT(LayoutGroup, Component)
public:
    enum Kind : uint8_t { Row, Column, Grid } kind = Column;
    void SetGap(float value);
    void SetPadding(Insets value);
    void SetColumns(int count);      // of a grid
    void SetCellSize(Vec2 newSize);  // of a grid; 0,0: that of its largest member
    float Gap() const { return gap; }
    Insets Padding() const { return pad; }

protected:
    Vec2 OnMeasure(float availableWidth) override;

private:
    friend class Object;
    friend class TemplateBuilder;
    void Changed();
    std::vector<Object*> Members() const;
    Vec2 LargestOf(const std::vector<Object*>& members) const;
    std::vector<Vec2> MeasureRow(const std::vector<Object*>& members, float inner) const;
    void Place();
    template <class Put>
    void PlaceGrid(const std::vector<Object*>& members, Vec2 inner, Put put);
    template <class Put>
    void PlaceLine(const std::vector<Object*>& members, Vec2 inner, Put put);

    float gap = 0;
    Insets pad;
    Side align = Side::Center, cross = Side::Center;  // along and across the layout
    AboveZero<int> columns = 3;
    Vec2 cellSize;
};
