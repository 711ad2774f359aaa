// Breaks a shaped text into lines, fits it into its box and places every glyph.
#include <fribidi.h>

#include "engine/draw/Shaping.h"

namespace {

struct Line {
    size_t first = 0, end = 0;  // glyphs
    float width = 0;            // without the spaces at its end
    bool endsParagraph = false;
};
struct Lines {
    std::vector<Line> all;
    Vec2 size;
    bool splitsWord = false;  // one was longer than a whole line
};

float HeightOf(const ShapedText& text, const Line& line) {
    float largest = 0;
    for (size_t i = line.first; i < line.end; ++i) largest = std::max(largest, text.looks[text.glyphs[i].look].size);
    return (largest > 0 ? largest : text.fontSize) * kLineHeight;
}

// All lengths are at the size that the text was shaped for; `width` below 0: lines end only where the text says so.
Lines BreakLines(const ShapedText& text, float width) {
    constexpr float kTolerance = 0.5f;  // a box made from the measured size must hold the text
    Lines lines;
    float x = 0, lineStart = 0, inkEnd = 0;  // along the unbroken text
    size_t first = 0, breakAt = 0;
    float xAtBreak = 0, inkAtBreak = 0;
    const auto finish = [&](size_t end, float ink) {
        lines.all.push_back({first, end, std::max(0.f, ink - lineStart)});
        first = breakAt = end;
    };
    for (size_t i = 0; i < text.glyphs.size(); ++i) {
        const ShapedText::Glyph& glyph = text.glyphs[i];
        if (glyph.isNewLine) {
            finish(i, inkEnd);
            lines.all.back().endsParagraph = true;
            first = breakAt = i + 1;
            lineStart = inkEnd = x;
            continue;
        }
        if (glyph.canBreakBefore && i > first) {
            breakAt = i;
            xAtBreak = x;
            inkAtBreak = inkEnd;
        }
        const auto isTooLong = [&] { return x + glyph.advance - lineStart > width + kTolerance; };
        while (width >= 0 && !glyph.isSpace && i > first && isTooLong()) {
            if (breakAt > first) {
                finish(breakAt, inkAtBreak);
                lineStart = xAtBreak;
            } else if (glyph.character != text.glyphs[i - 1].character) {
                lines.splitsWord = true;
                finish(i, inkEnd);
                lineStart = x;
            } else {
                break;
            }
        }
        x += glyph.advance;
        if (!glyph.isSpace) inkEnd = x;
    }
    finish(text.glyphs.size(), inkEnd);
    lines.all.back().endsParagraph = true;
    for (const Line& line : lines.all) {
        lines.size = {std::max(lines.size.x, line.width), lines.size.y + HeightOf(text, line)};
    }
    return lines;
}

// Finds the largest size at which the text fits; as a part of the size that it was shaped for.
float Fit(const ShapedText& text, const TextRequest& request, Lines& lines) {
    constexpr float kTolerance = 2;
    const Vec2 box = request.box;
    const auto fits = [&](float scale) {
        if (request.wrap && box.x >= 0) lines = BreakLines(text, box.x / scale);
        return !lines.splitsWord && (box.x < 0 || lines.size.x * scale <= box.x + kTolerance) &&
               (box.y < 0 || lines.size.y * scale <= box.y + kTolerance);
    };
    if (request.smallest <= 0 || request.smallest >= text.fontSize || fits(1)) return 1;
    const float smallest = request.smallest / text.fontSize;
    if (!request.wrap) {
        const float across = box.x < 0 ? 1 : box.x / std::max(1.f, lines.size.x);
        const float down = box.y < 0 ? 1 : box.y / lines.size.y;
        return std::clamp(std::min(across, down), smallest, 1.f);
    }
    int low = static_cast<int>(request.smallest), high = static_cast<int>(text.fontSize);  // whole units are enough
    while (low < high) {
        const int middle = (low + high + 1) / 2;
        if (fits(static_cast<float>(middle) / text.fontSize)) {
            low = middle;
        } else {
            high = middle - 1;
        }
    }
    const float scale = std::max(static_cast<float>(low) / text.fontSize, smallest);
    fits(scale);
    return scale;
}

// The narrowest lines that take no more height: a centred text does not end with a single word.
void Balance(const ShapedText& text, Lines& lines) {
    constexpr float kStep = 4;
    float low = lines.size.x / 2, high = lines.size.x;
    while (high - low > kStep) {
        const float middle = (low + high) / 2;
        Lines narrower = BreakLines(text, middle);
        const bool isWorse = narrower.splitsWord || narrower.size.y > lines.size.y;
        (isWorse ? low : high) = middle;
        if (!isWorse) lines = std::move(narrower);
    }
}

TextAlign AlignmentOf(const ShapedText& text, const Line& line, TextAlign align) {
    for (const auto& [character, changed] : text.alignments) {
        if (line.first < text.glyphs.size() && text.glyphs[line.first].character >= character) align = changed;
    }
    return align;
}

// How much wider each space of a line becomes, so that it fills the box. Those at its end are not seen.
float Stretch(const ShapedText& text, const Line& line, TextAlign align, float free) {
    if (align != TextAlign::Flush && (align != TextAlign::Justified || line.endsParagraph)) return 0;
    size_t end = line.end;
    while (end > line.first && text.glyphs[end - 1].isSpace) --end;
    const auto from = text.glyphs.begin() + static_cast<ptrdiff_t>(line.first);
    const auto spaces = std::count_if(from, text.glyphs.begin() + static_cast<ptrdiff_t>(end),
                                      [](const ShapedText::Glyph& glyph) { return glyph.isSpace; });
    return spaces ? std::max(0.f, free) / static_cast<float>(spaces) : 0;
}

// Moves the glyphs of a line from the order of reading to where they are seen. The spaces at its end stay at the right,
// outside of its width; only those that end a paragraph, as while somebody types, go where the next letter will.
void Reorder(const ShapedText& text, const Line& line, float x, float scale, std::vector<TextItem>& items) {
    std::vector<FriBidiCharType> types;
    std::vector<FriBidiLevel> levels;
    std::vector<FriBidiStrIndex> order;
    for (size_t i = line.first; i < line.end; ++i) {
        const ShapedText::Glyph& glyph = text.glyphs[i];
        types.push_back(glyph.isSpace && !line.endsParagraph ? FRIBIDI_TYPE_WS : FRIBIDI_TYPE_ON);
        levels.push_back(text.levels[glyph.character]);
        order.push_back(static_cast<FriBidiStrIndex>(order.size()));
    }
    const auto count = static_cast<FriBidiStrIndex>(order.size());
    if (!fribidi_reorder_line(0, types.data(), count, 0, FRIBIDI_PAR_LTR, levels.data(), nullptr, order.data())) return;
    const size_t first = items.size() - order.size();
    for (const FriBidiStrIndex i : order) {
        TextItem& item = items[first + static_cast<size_t>(i)];
        item.origin.x = x + text.glyphs[line.first + static_cast<size_t>(i)].offset.x * scale;
        x += item.advance;
    }
}

}  // namespace

std::array<Vec2, 4> TextItem::Corners() const {
    const Vec2 low = origin + up * (size * (kAscent - kLineHeight)), high = low + up * (size * kLineHeight);
    return {low, high, high + across * advance, low + across * advance};
}

void TextItem::Turn(float degrees) {
    const float angle = degrees * 3.14159265f / 180, cosine = std::cos(angle), sine = std::sin(angle);
    const auto turned = [&](Vec2 side) {
        return Vec2{cosine * side.x - sine * side.y, sine * side.x + cosine * side.y};
    };
    const Vec2 middle = origin + across * (advance / 2);
    across = turned(across);
    up = turned(up);
    origin = middle - across * (advance / 2);
}

std::vector<std::pair<size_t, size_t>> TextLayout::Words() const {
    std::vector<std::pair<size_t, size_t>> words;
    for (size_t i = 0; i < items.size(); ++i) {
        if (!items[i].visible) continue;
        if (i == 0 || !items[i - 1].visible || items[i - 1].word != items[i].word) words.push_back({i, i});
        words.back().second = i + 1;
    }
    return words;
}

TextLayout Fonts::LayOut(const ShapedText& text, const TextRequest& request) {
    Lines lines = BreakLines(text, request.wrap ? request.box.x : -1);
    const float scale = Fit(text, request, lines);
    if (request.wrap && request.align == TextAlign::Center && lines.all.size() > 1) Balance(text, lines);
    TextLayout layout;
    layout.size = lines.size * scale;
    layout.splitsWord = lines.splitsWord;
    layout.lines = static_cast<int>(lines.all.size());
    layout.fontSize = text.fontSize * scale;
    layout.items.reserve(text.glyphs.size());

    const Vec2 box{request.box.x < 0 ? layout.size.x : request.box.x,
                   request.box.y < 0 ? layout.size.y : request.box.y};
    float top = request.place == TextPlace::Top      ? box.y
                : request.place == TextPlace::Bottom ? layout.size.y
                                                     : (box.y + layout.size.y) / 2;
    for (size_t number = 0; number < lines.all.size(); ++number) {
        const Line& line = lines.all[number];
        const float height = HeightOf(text, line) * scale, free = box.x - line.width * scale;
        const TextAlign align = AlignmentOf(text, line, request.align);
        const float left = align == TextAlign::Center ? free / 2 : align == TextAlign::Right ? free : 0;
        float x = left;
        const float stretch = Stretch(text, line, align, free);
        const float baseline = top - height * kAscent / kLineHeight;
        for (size_t i = line.first; i < line.end; ++i) {
            const ShapedText::Glyph& glyph = text.glyphs[i];
            const TextLook& look = text.looks[glyph.look];
            TextItem& item = layout.items.emplace_back();
            item.letter = text.characters[glyph.character];
            item.character = glyph.character;
            item.line = static_cast<uint16_t>(number);
            item.word = glyph.word;
            item.font = glyph.font;
            item.glyph = glyph.id;
            if (glyph.sprite) item.sprite = text.sprites[glyph.sprite - 1u];
            item.origin = Vec2{x, baseline} + glyph.offset * scale;
            item.size = look.size * scale;
            item.advance = glyph.advance * scale + (glyph.isSpace ? stretch : 0);
            item.color = look.color;
            item.style = look.style;
            item.visible = !glyph.isSpace;
            item.fromRight = text.IsFromRight(glyph.character);
            x += item.advance;
        }
        if (!text.levels.empty()) Reorder(text, line, left, scale, layout.items);
        top -= height;
    }
    return layout;
}
