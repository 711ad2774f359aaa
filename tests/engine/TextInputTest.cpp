#include "engine/ui/TextInput.h"

#include <gtest/gtest.h>

#include "engine/device/Time.h"
#include "engine/scene/Scene.h"
#include "engine/template/Fields.h"
#include "engine/template/Templates.h"
#include "engine/ui/Aim.h"
#include "engine/ui/Button.h"

namespace {

class TextInputTest : public testing::Test {
protected:
    TextInputTest() {
        Keyboard::Reset();
        Theme::SetStyle({.name = "body", .size = 40});  // without fonts each character is 20 wide
        std::vector<std::string> mistakes;
        const auto built = Templates::Build("test",
                                            "TextInput 220x60 at=bottomleft\n"
                                            "  mask inset=10,0\n"
                                            "    placeholder: text \"Your name\" align=left at=left\n"
                                            "    text: text align=left at=left\n",
                                            mistakes);
        EXPECT_EQ(mistakes, std::vector<std::string>());
        input = Instantiate<TextInput>(*built, &scene.Root());
        input->onChanged.Add(Unowned([this](const std::string& text) { changes.push_back(text); }));
        input->onEndEdit.Add(Unowned([this](const std::string& text) { ended.push_back(text); }));
    }
    ~TextInputTest() override { Keyboard::Reset(); }

    void Tap(Vec2 point) {
        pointer.Down(1, point);
        pointer.Up(1, point);
    }
    std::string Shown() const { return input->object->GetInChildren<Text>()->GetText(); }
    void Frame() {
        scene.BeginFrame(1.0 / 60);
        scene.Step(1.0 / 60);
        scene.EndFrame();
    }

    Scene scene;
    PointerInput pointer{scene};
    TextInput* input = nullptr;
    std::vector<std::string> changes, ended;
};
using Texts = std::vector<std::string>;

TEST_F(TextInputTest, KeysEditWholeCharacters) {
    const std::map<char, Key> kKeys = {{'<', Key::Left}, {'>', Key::Right},     {'[', Key::Home},
                                       {']', Key::End},  {'b', Key::Backspace}, {'d', Key::Delete}};
    struct Case {
        const char *start, *keys, *expected;  // keys: see kKeys
    };
    const Case cases[] = {
        {"Anna", "b", "Ann"},
        {"Anna", "<b", "Ana"},
        {"Anna", "[db", "nna"},
        {"Anna", "[>>d]b", "An"},
        {"", "bd<>", ""},
        {"你好", "<b", "好"},
        {"กำลัง", "b", "กำลั"},                  // the last letter
        {"ที่", "b", "ที"},                       // Thai marks go one by one
        {"ที่กา", "[d", "กา"},                   // but the caret does not stop between them
        {"a👨‍👩‍👧b", "<b", "ab"},  // a family is one character
        {"🇩🇪🇫🇷", "b", "🇩🇪"},                   // and so is a flag
        {"שלום", ">b", "שלם"},                 // the caret follows the keys also where the text begins at the right
    };
    input->Focus();
    for (const auto& [start, keys, expected] : cases) {
        input->SetText(start);
        for (const char key : std::string(keys)) {
            input->OnKey(kKeys.at(key));
        }
        EXPECT_EQ(input->GetText(), expected) << start << " " << keys;
    }
}

TEST_F(TextInputTest, TheLimitCountsCharactersAndCutsNone) {
    struct Case {
        const char* typed;
        int limit;
        const char* expected;
    };
    const Case cases[] = {
        {"Annabel", 4, "Anna"}, {"你好嗎朋友", 3, "你好嗎"},        {"abที่", 4, "ab"},
        {"a🇩🇪🇫🇷", 4, "a🇩🇪"},    {"two\nlines\x01", 0, "two lines"}, {"<b>@Key</b>", 0, "<b>@Key</b>"},
    };
    input->Focus();
    for (const auto& [typed, limit, expected] : cases) {
        input->SetText("");
        input->SetCharacterLimit(limit);
        Keyboard::Type(typed);
        EXPECT_EQ(input->GetText(), expected);
        EXPECT_EQ(Shown(), input->GetText().empty() ? "Your name" : expected);
        if (limit == 0) continue;
        input->SetText(typed);  // the limit also holds for what code sets
        EXPECT_EQ(input->GetText(), expected);
    }
    input->SetCharacterLimit(5);
    input->SetText("Zoë");
    Keyboard::Type("ëë");
    EXPECT_EQ(input->GetText(), "Zoëëë") << "what stands there already counts by characters, too";
}

TEST_F(TextInputTest, BlanksAroundATextAreNoPartOfIt) {
    const std::pair<const char*, const char*> cases[] = {
        {" Anna  Lee ", "Anna  Lee"},
        {"   ", ""},
        {"\u00A0\u3000\u200B", ""},
        {"\u3164\u2800", ""},  // letters that show nothing
        {"", ""},
        {"🏴󠁧󠁢󠁥󠁮󠁧󠁿", "🏴󠁧󠁢󠁥󠁮󠁧󠁿"},
    };
    for (const auto& [typed, expected] : cases) {
        input->SetText(typed);
        EXPECT_EQ(input->GetTrimmedText(), expected) << typed;
    }
}

TEST_F(TextInputTest, AnInputMethodShowsItsTextBeforeItCounts) {
    input->SetTextSilently("ab");
    input->Focus();
    Keyboard::Press(Key::Left);
    Keyboard::Compose("ni");
    EXPECT_EQ(Shown(), "anib");
    Keyboard::Press(Key::Backspace);  // both keys are for the input method
    Keyboard::Press(Key::Enter);
    EXPECT_TRUE(input->IsFocused());
    EXPECT_EQ(changes, Texts());
    Keyboard::Type("你");
    EXPECT_EQ(Shown(), "a你b");
    EXPECT_EQ(changes, Texts{"a你b"});
    Keyboard::Compose("hao");
    Tap({900, 900});  // elsewhere: what is still being composed is given up
    EXPECT_EQ(Shown(), "a你b");
    EXPECT_EQ(ended, Texts{"a你b"});
}

TEST_F(TextInputTest, OnlyTheFieldHearsWhatIsTyped) {
    Tap({50, 30});
    ASSERT_TRUE(input->IsFocused());
    Keyboard::Press(Key('B'));
    EXPECT_FALSE(Keyboard::WentDown(Key('B')));
    Keyboard::Press(Key::Escape);
    Keyboard::Release(Key::Escape);
    EXPECT_FALSE(input->IsFocused());
    EXPECT_FALSE(Keyboard::WentUp(Key::Escape)) << "it would close the dialog as well";
    EXPECT_EQ(ended, Texts{""});

    Keyboard::Press(Key::Escape);
    Keyboard::Press(Key::Escape);  // held
    EXPECT_TRUE(Keyboard::WentDown(Key::Escape));
    Keyboard::EndFrame();
    EXPECT_FALSE(Keyboard::WentDown(Key::Escape));
    EXPECT_TRUE(Keyboard::IsDown(Key::Escape));
    Keyboard::Release(Key::Escape);
    EXPECT_TRUE(Keyboard::WentUp(Key::Escape));
}

TEST_F(TextInputTest, TheFocusGoesWithTheField) {
    input->Focus();
    input->SetInteractable(false);
    EXPECT_FALSE(input->IsFocused());
    Tap({50, 30});
    EXPECT_FALSE(input->IsFocused());
    input->SetInteractable(true);
    Time::Advance(1);
    Tap({50, 30});
    EXPECT_TRUE(input->IsFocused());
    input->object->Destroy();
    scene.EndFrame();
    EXPECT_EQ(Keyboard::Focus(), nullptr);
    Keyboard::Type("x");
}

TEST_F(TextInputTest, LongTextMovesWithItsCaretAndATapPlacesIt) {
    input->Focus();
    Keyboard::Type("abcdefghijklmnopqrst");  // 400 wide, there is room for 200
    Frame();
    const auto caretIsSeen = [&] {
        const Rect caret = input->CaretRect();
        return caret.min.x >= 10 && caret.max.x <= 212;
    };
    EXPECT_TRUE(caretIsSeen());
    Keyboard::Press(Key::Home);
    EXPECT_FALSE(caretIsSeen());
    Frame();
    EXPECT_TRUE(caretIsSeen());
    Tap({71, 30});  // the text begins at 10, so this is behind its third letter
    Keyboard::Type("-");
    EXPECT_EQ(input->GetText(), "abc-defghijklmnopqrst");
    input->SetText("שלום");
    Frame();
    Time::Advance(1);
    Tap({71, 30});  // its first letter ends there
    Keyboard::Type("-");
    EXPECT_EQ(input->GetText(), "ש-לום");
}

TEST_F(TextInputTest, WhatIsTypedCanBeSentAtOnce) {
    Object* const row = scene.Root().AddChild(std::make_unique<Object>("row"));
    row->SetSize(400, 60);
    input->object->SetParent(*row);
    Object* const button = row->AddChild(std::make_unique<Object>("send"));
    button->SetSize(100, 60);
    int sent = 0;
    button->Add<CustomButton>()->SetAction(Unowned([&] { ++sent; }));
    input->Focus();
    Aim::Look(scene.Root());
    Time::Advance(1);
    Keyboard::Type("Ahoy");
    Tap(button->WorldRect().Center());
    EXPECT_EQ(sent, 1);
}

}  // namespace
