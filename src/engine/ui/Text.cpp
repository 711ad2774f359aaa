#include "engine/draw/Canvas.h"
#include "engine/template/Fields.h"
#include "engine/template/Templates.h"
#include "engine/template/Values.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(Text, text, style, color, fontSize, fit, align, wrap, strike, tags)

namespace {
TextAlign AlignOf(const std::string& name) {
    return name == "left" ? TextAlign::Left : name == "right" ? TextAlign::Right : TextAlign::Center;
}
}  // namespace

void Text::OnCreated() {
    if (text.size() > 1 && text[0] == '@') SetText(Templates::Translate(text.substr(1)));
}

TextRequest Text::Request(Vec2 box) const {
    return {.text = text,
            .style = style.style,
            .fontSize = fontSize,
            .smallest = fit,
            .box = box,
            .align = AlignOf(align),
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

void Text::SetText(std::string value) {
    if (value == text) return;
    text = std::move(value);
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
void Text::SetFontSize(float size) {
    if (size == fontSize) return;
    fontSize = size;
    Changed();
}
void Text::SetShowsTags(bool on) {
    if (on == !tags) return;
    tags = !on;
    Changed();
}

const TextLayout& Text::Layout() {
    const Vec2 size = object->Size();
    if (size == layoutFor) return layout;
    layout = Fonts::LayOut(Shaped(), Request(size));
    if (color.r >= 0) {
        for (TextItem& item : layout.items) {
            if (item.color == style->color) item.color = color;  // a tag's colour stays
        }
    }
    layoutFor = size;
    return layout;
}

Vec2 Text::OnMeasure(float availableWidth) {
    if (!style) return {-1, -1};
    const Vec2 size = Fonts::LayOut(Shaped(), Request({wrap ? availableWidth : -1, -1})).size;
    return {std::ceil(size.x), std::ceil(size.y)};
}

void Text::OnDraw(Canvas& canvas) {
    if (text.empty() || !style) return;
    const TextLayout& shown = Layout();
    canvas.Text(shown);
    if (!strike || shown.items.empty()) return;
    const float middle = canvas.size.y / 2, thick = shown.fontSize * 0.08f, left = shown.items.front().origin.x;
    canvas.Fill({{left - 4, middle - thick / 2}, {left + shown.size.x + 4, middle + thick / 2}},
                color.r >= 0 ? color : style->color);
}
