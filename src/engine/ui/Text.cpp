#include "engine/draw/Canvas.h"
#include "engine/template/Templates.h"
#include "engine/template/Values.h"
#include "engine/ui/Characters.h"

UI_TEMPLATE(Text, text, style, material, color, fontSize, fit, align, valign, wrap, strike, tags)

void Text::OnCreated() {
    if (text.size() > 1 && text[0] == '@') SetText(Templates::Translate(text.substr(1)));
}

TextRequest Text::Request(Vec2 box) const {
    return {.text = text,
            .style = material ? Theme::WithMaterial(style.style, material.style) : style.style,
            .fontSize = fontSize,
            .smallest = fit,
            .box = box,
            .align = align,
            .place = valign,
            .wrap = wrap,
            .tags = tags};
}

const ShapedText& Text::Shaped() {
    if (!shaped) shaped = Fonts::Shape(Request({-1, -1}));
    return *shaped;
}

void Text::Changed() {
    shaped.reset();
    layoutFor = {-1, -1};
    object->ContentChanged();
}

void Text::SetText(std::string_view value) {
    if (value == text) return;
    text = value;
    Changed();
}
void Text::SetColor(Color value) {
    if (value == color) return;
    color = value;
    layoutFor = {-1, -1};
}
void Text::SetStyle(StyleRef value) {
    if (value.style == style.style) return;
    style = std::move(value);
    Changed();
}
void Text::SetMaterial(StyleRef value) {
    if (value.style == material.style) return;
    material = std::move(value);
    Changed();
}
void Text::SetFontSize(float size) {
    if (size == fontSize) return;
    fontSize = size;
    Changed();
}
void Text::SetAlign(TextAlign value) {
    if (value == align) return;
    align = value;
    layoutFor = {-1, -1};
}
void Text::SetWrap(bool on) {
    if (on == wrap) return;
    wrap = on;
    Changed();
}
void Text::SetTags(bool on) {
    if (on == tags) return;
    tags = on;
    Changed();
}

// ---- Layout

// A player's text that is too long even in its smallest size ends with "…".
static void CutToRoom(TextLayout& layout, TextRequest request) {
    constexpr float kTolerance = 2.5f;
    const std::u32string characters = Characters::Of(request.text);
    for (size_t end = characters.size(); end > 1 && layout.size.x > request.box.x + kTolerance;) {
        end = Characters::Previous(characters, end);
        const std::string start = Characters::ToUtf8(characters.substr(0, end)) + "…";
        request.text = start;
        layout = Fonts::LayOut(*Fonts::Shape(request), request);
    }
}

const TextLayout& Text::Layout() {
    const Vec2 size = object->Size();
    if (size == layoutFor) return layout;
    const TextRequest request = Request(size);
    layout = Fonts::LayOut(Shaped(), request);
    if (!tags && fit > 0 && !wrap) CutToRoom(layout, request);
    if (color.r >= 0 && request.style) {
        for (TextItem& item : layout.items) {
            if (item.color == request.style->color) item.color = color;  // a tag's colour stays
        }
    }
    layoutFor = size;
    return layout;
}

TextLayout& Text::FreshLayout() {
    layoutFor = {-1, -1};
    Layout();
    return layout;
}

bool Text::Fits() {
    constexpr float kTolerance = 2.5f;
    const Vec2 room = object->Size(), taken = Layout().size;
    return text.empty() || (!layout.splitsWord && taken.x <= room.x + kTolerance && taken.y <= room.y + kTolerance);
}

Vec2 Text::OnMeasure(float availableWidth) {
    if (!style) return {-1, -1};
    Vec2 size = Fonts::LayOut(Shaped(), Request({wrap ? availableWidth : -1, -1})).size;
    if (fit > 0 && availableWidth >= 0) size.x = std::min(size.x, availableWidth);
    return {std::ceil(size.x), std::ceil(size.y)};
}

// ---- Drawing

void Text::OnDraw(Canvas& canvas) {
    if (text.empty() || !style) return;
    canvas.Text(Layout());
    if (strike && !layout.items.empty()) DrawStrike(canvas);
}

// In a colour of its own, or large digits would lose their shape.
void Text::DrawStrike(Canvas& canvas) const {
    constexpr Color kRed{0.89f, 0.15f, 0.11f, 1};
    const float em = layout.fontSize, beyond = em * 0.12f, half = em * 0.05f;
    const auto first = std::ranges::min_element(layout.items, {}, [](const TextItem& item) { return item.origin.x; });
    const Vec2 start = first->origin + Vec2{0, em * 0.36f};
    canvas.Fill({{start.x - beyond, start.y - half}, {start.x + layout.size.x + beyond, start.y + half}}, kRed);
}
