#include "DrawRun.h"
#include "engine/device/Threads.h"
#include "engine/draw/Shaping.h"

namespace {

std::u32string Decode(std::string_view text) {
    std::u32string characters;
    for (const char byte : text) {
        const auto bits = static_cast<uint8_t>(byte);
        if ((bits & 0xC0) == 0x80) {
            characters.back() = characters.back() << 6 | (bits & 0x3F);
        } else {
            characters.push_back(bits < 0x80 ? bits : bits & (bits < 0xE0 ? 0x1F : bits < 0xF0 ? 0x0F : 0x07));
        }
    }
    return characters;
}

class TextTest : public DrawRun {
protected:
    TextTest() {
        Start(false);
        request.style = Theme::FindStyle("body");
    }
    TextLayout LayOut(std::string_view text) {
        request.text = text;
        return Fonts::LayOut(*Fonts::Shape(request), request);
    }
    TextRequest request;
};

// Each case is a text with | where its lines end in a box of that many times the font size.
TEST_F(TextTest, LinesBreakWhereTheLanguageAllows) {
    const struct {
        float width;
        const char* text;
        TextAlign align = TextAlign::Left;
    } cases[] = {
        {6, "Spin the |wheel, then |spin again"},
        {8, "Merge them for |points"},
        {8, "Merge them |for points", TextAlign::Center},  // no word is left alone
        {4, "一二三四|五六七八|九"},
        {4, "一二三|四！五六|（七八）"},  // no line begins with ！ or ends with （
        {4, "รางวัล|ประจำวัน"},             // between words, not inside them
        {3, "Unbre|akabl|e"},
    };
    request.wrap = true;
    for (const auto& [width, marked, align] : cases) {
        std::string text = marked;
        std::erase(text, '|');
        request.align = align;
        request.box = {width * request.style->size, -1};
        const TextLayout layout = LayOut(text);
        std::u32string found = Decode(text);
        for (size_t i = layout.items.size(); i-- > 1;) {
            const TextItem &item = layout.items[i], &before = layout.items[i - 1];
            if (item.line != before.line) found.insert(item.character, 1, U'|');
        }
        EXPECT_TRUE(found == Decode(marked)) << marked << " has " << layout.lines << " lines";
        EXPECT_LE(layout.size.x, request.box.x + 1) << marked;
    }
    EXPECT_EQ(LayOut("a\nb\n").lines, 3);
    EXPECT_FALSE(FindLineBreaks(U"ten \uFFFC")[4]) << "a picture stays with its word";
}

TEST_F(TextTest, TagsEndByKindWhateverTheirOrder) {
    const TextLayout layout =
        LayOut("a<material=loud><color=gold><size=+10>b</material>c</color>d</size>e<b>f</b></color>");
    ASSERT_EQ(layout.items.size(), 6u);
    const Color white{1, 1, 1, 1}, gold = *Theme::FindColor("gold");
    const struct {
        Color color;
        float size, outline;
    } wanted[] = {{white, 40, 0}, {gold, 50, .1f}, {gold, 50, 0}, {white, 50, 0}, {white, 40, 0}, {white, 40, 0}};
    for (size_t i = 0; i < 6; ++i) {
        EXPECT_EQ(layout.items[i].color, wanted[i].color) << i;
        EXPECT_EQ(layout.items[i].size, wanted[i].size) << i;
        EXPECT_EQ(layout.items[i].style->outline, wanted[i].outline) << i;
    }
}

TEST_F(TextTest, WhatIsNoTagIsShown) {
    for (const auto& [text, shown] : {std::pair{"1 < 2 > 1", 9},
                                      {"<3 <wow>", 8},
                                      {"<color=puce>x", 13},
                                      {"<", 1},
                                      {"<size=-30>/10</size>", 3},
                                      {"<align=\"left\">x", 1}}) {
        EXPECT_EQ(LayOut(text).items.size(), static_cast<size_t>(shown)) << text;
    }
    request.tags = false;
    EXPECT_EQ(LayOut("<b>x</b>").items.size(), 8u);
}

TEST_F(TextTest, TextsShrinkIntoTheirBoxButNotBelowTheSmallestSize) {
    request.box = {200, 60};
    request.smallest = 10;
    const TextLayout fitted = LayOut("Twelve thousand coins");
    EXPECT_LT(fitted.fontSize, 40);
    EXPECT_GT(fitted.size.x, 190);
    EXPECT_LE(fitted.size.x, 202);
    EXPECT_EQ(LayOut("ten").fontSize, 40);

    request.smallest = 30;
    EXPECT_EQ(LayOut("Twelve thousand coins").fontSize, 30);

    request.smallest = 10;
    request.wrap = true;
    const TextLayout wrapped = LayOut("Twelve thousand coins and unbreakable");
    EXPECT_GT(wrapped.lines, 1);
    EXPECT_LE(wrapped.size.y, 62);
    EXPECT_GT(wrapped.fontSize, 10);
}

TEST_F(TextTest, AlignmentMovesLinesAndATagChangesItFromThereOn) {
    request.box = {1000, 200};
    request.align = TextAlign::Right;
    const TextLayout layout = LayOut("right\n<align=\"left\">left\nleft too");
    std::map<int, float> starts;
    for (const TextItem& item : layout.items) starts.try_emplace(item.line, item.origin.x);
    EXPECT_GT(starts[0], 800);
    EXPECT_EQ(starts[1], 0);
    EXPECT_EQ(starts[2], 0);
    EXPECT_GT(layout.items.front().origin.y, layout.items.back().origin.y);
}

TEST_F(TextTest, JustifiedLinesFillTheBox) {
    request.wrap = true;
    request.box = {300, -1};
    const auto ends = [&](TextAlign align) {
        request.align = align;
        std::map<int, float> ends;
        for (const TextItem& item : LayOut("one two three four five six").items) {
            if (item.visible) ends[item.line] = item.origin.x + item.advance;
        }
        return ends;
    };
    const auto justified = ends(TextAlign::Justified), flush = ends(TextAlign::Flush);
    ASSERT_EQ(justified.size(), 2u);
    EXPECT_NEAR(justified.at(0), 300, 1);
    EXPECT_LT(justified.at(1), 290);
    EXPECT_NEAR(flush.at(1), 300, 1);
}

TEST_F(TextTest, LettersTurnAroundTheirMiddle) {
    request.box = {600, 100};
    TextLayout layout = LayOut("ab cd#");
    const auto words = layout.Words();
    ASSERT_EQ(words, (std::vector<std::pair<size_t, size_t>>{{0, 2}, {3, 6}}));

    TextItem& letter = layout.items[0];
    const auto before = letter.Corners();
    EXPECT_NEAR(before[3].x - before[0].x, letter.advance, 0.01f);
    const Vec2 middle = letter.origin + letter.across * (letter.advance / 2);
    letter.Turn(90);
    const auto after = letter.Corners();
    for (size_t i = 0; i < 4; ++i) {
        const Vec2 from = before[i] - middle, to = after[i] - middle;
        EXPECT_NEAR(to.x, -from.y, 0.01f) << i;
        EXPECT_NEAR(to.y, from.x, 0.01f) << i;
    }
}

TEST_F(TextTest, LabelsTellWhetherTheyFit) {
    Object* shown = Show("text \"one two three # four\" at=bottomleft 200x400 wrap valign=top\n");
    app->Step(0.1);
    auto* text = shown->Get<Text>();
    EXPECT_TRUE(text->Fits());

    text->FreshLayout().items[0].origin = {-50, 0};
    EXPECT_EQ(text->Layout().items[0].origin.x, -50) << "stays until the text changes";
    const float size = text->Layout().fontSize;
    text->SetMaterial({Theme::FindStyle("loud")});
    EXPECT_EQ(text->Layout().items[0].style->outline, .1f);
    EXPECT_EQ(text->Layout().fontSize, size);
    EXPECT_NE(text->Layout().items[0].origin.x, -50);
    text->SetText("incomprehensibilities are long");
    EXPECT_FALSE(text->Fits());
}

TEST_F(TextTest, InlineSpritesTakeTheirWidthAndMissingOnesAreReported) {
    const TextLayout layout = LayOut("<sprite name=red>5<sprite name=nothing>");
    ASSERT_EQ(layout.items.size(), 3u);
    EXPECT_TRUE(layout.items[0].sprite == Sprites::Find("red"));
    EXPECT_GT(layout.items[1].origin.x, 40);
    EXPECT_TRUE(layout.items[2].sprite);
    ASSERT_EQ(errors.size(), 1u);
    EXPECT_NE(errors[0].find("nothing"), std::string::npos);
}

TEST_F(TextTest, PlayersNamesHaveTheirLettersAndEmoji) {
    request.tags = false;
    for (const char* name : {"Nguyễn Ánh", "Ольга", "Γιώργος", "अनन्या", "さくら", "지우", "สมชาย", "陳小明", "محمد علي",
                             "נועה", "🌸🦀", "👍🏽❤️"}) {
        for (const TextItem& item : LayOut(name).items) {
            EXPECT_TRUE(item.glyph != 0 || !item.visible)
                << name << " has an empty box for U+" << std::hex << int(item.letter);
        }
    }
    request.style = Theme::FindStyle("loud");
    EXPECT_EQ(LayOut("👍🏽").Words().size(), 1u);
}

// Capitals stand for Hebrew letters. What is seen is written down from left to right, with | between lines.
TEST_F(TextTest, HebrewIsReadFromTheRight) {
    const struct {
        const char *text, *seen;
        bool tags = false;
    } cases[] = {
        {"AB CD", "DC BA"},
        {"A (de 12) B!", "!B (de 12) A"},
        {"de (A B)!", "de (B A)!"},
        {"AB C won!", "C BA won!", true},  // the game's sentence, though it begins with a name
        {"ABCD EFG HIJKLM", "GFE DCBA |MLKJIH"},
    };
    const auto layOut = [&](std::string_view text) {
        std::string hebrew;
        for (const char c : text)
            hebrew += c >= 'A' && c <= 'Z' ? std::string{'\xD7', char(0x90 + c - 'A')} : std::string{c};
        return LayOut(hebrew).items;
    };
    request.wrap = true;
    request.box = {220, -1};
    std::map<std::pair<int, uint32_t>, char> letters;
    for (const char c : std::string("ABCDEFGHIJKLM dewon12()!")) {
        const TextItem alone = layOut({&c, 1})[0];
        letters[{alone.font, alone.glyph}] = c;
    }
    for (const auto& [text, seen, tags] : cases) {
        request.tags = tags;
        std::vector<TextItem> items = layOut(text);
        std::ranges::sort(items, {}, [](const TextItem& item) { return std::pair(item.line, item.origin.x); });
        std::string found;
        for (const TextItem& item : items) {
            if (item.line > std::ranges::count(found, '|')) found += '|';
            found += letters[{item.font, item.glyph}];
        }
        EXPECT_EQ(found, seen) << text;
    }
}

// Another thread opens them, one a frame, and a text may need one that is still on its way.
TEST_F(TextTest, FontsThatAreOpenedAheadAllArrive) {
    int frames = 0;
    for (; Fonts::OpenNext() && frames < 100; ++frames) {
        if (frames == 3) LayOut("नमस्ते");
        Background::Finish();
        app->Step(1.0 / 60);
    }
    EXPECT_LT(frames, 100);
    EXPECT_TRUE(errors.empty());
    for (const TextItem& item : LayOut("Ahoy नमस्ते さくら🌸").items) {
        EXPECT_TRUE(item.glyph != 0 || !item.visible) << "U+" << std::hex << int(item.letter);
    }
}

// Players write anything; damaged text must still end.
TEST_F(TextTest, DamagedTextIsShownAsFarAsItGoes) {
    request.tags = false;
    EXPECT_EQ(LayOut("a\xF0\x9F").items.size(), 3u);
    EXPECT_EQ(LayOut("\xE4\xB8z").items.size(), 3u);
    EXPECT_EQ(LayOut("").items.size(), 0u);
}

}  // namespace
