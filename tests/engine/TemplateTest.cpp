#include <gtest/gtest.h>

#include "engine/draw/Font.h"
#include "engine/scene/Scene.h"
#include "engine/template/Builder.h"
#include "engine/template/Fields.h"
#include "engine/template/Templates.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "tests/engine/MotionRun.h"

namespace {

class Card : public Component {
    UI_COMPONENT(Card, Component)
public:
    Ref<CustomButton> useButton;
    Optional<Text> note;
    std::vector<Ref<Text>> lines;
    Ref<Animator> animator;
    float delaySeconds = 1;
    int used = 0;
    void OnUsed() { ++used; }
};
UI_TEMPLATE(Card, useButton, note, lines, animator, delaySeconds)
UI_CALLS(Card, OnUsed)
UI_TRIGGERS(Card, animator, {"Use", {"OnUsed"}}, {"Shake", {}})

constexpr const char* kCard = R"(Card+column delaySeconds=2.5 gap=4
  animator: animator
    clip Use
      useButton scale=0:1,.2:0
      call OnUsed
  lines: text "one"
  row
    lines: text "two"
  useButton: button 100x50
    label: text
)";

class TemplateTest : public testing::Test {
protected:
    TemplateTest() { Theme::SetStyle({.name = "body"}); }
    std::shared_ptr<Object> Build(const std::string& text) { return Templates::Build("Card.ui", text, mistakes); }
    std::vector<std::string> mistakes;
    Scene scene;
};

TEST_F(TemplateTest, BindsNamesToTheFieldsOfTheNearestComponent) {
    const auto prototype = Build(kCard);
    ASSERT_EQ(mistakes, std::vector<std::string>{});
    const Card* card = Instantiate<Card>(*prototype, &scene.Root());
    EXPECT_EQ(card->delaySeconds, 2.5f);
    EXPECT_FALSE(card->note);
    ASSERT_EQ(card->lines.size(), 2u);
    EXPECT_EQ(card->lines[1]->GetText(), "two");
    EXPECT_TRUE(card->useButton->object->IsBelow(*card->object));
    EXPECT_EQ(card->animator->TriggersWithoutClip(), std::vector<std::string>{"Shake"});
}

TEST_F(TemplateTest, AButtonCallsTheOperationOfTheNearestComponentInItsOwnCopy) {
    const auto prototype = Build(R"(Card
  lines: text "outer"
  useButton: button 9x9 click=OnUsed
  Card
    lines: text "inner"
    useButton: button 9x9
    another: button 9x9 click=OnUsed
)");
    ASSERT_EQ(mistakes, std::vector<std::string>{});
    Instantiate<Card>(*prototype, &scene.Root());
    const Card* outer = Instantiate<Card>(*prototype, &scene.Root());
    const Card* inner = outer->object->Children()[2]->Get<Card>();
    outer->useButton->onClick();
    EXPECT_EQ(std::pair(outer->used, inner->used), std::pair(1, 0));
    inner->object->Children()[2]->Get<CustomButton>()->onClick();
    EXPECT_EQ(std::pair(outer->used, inner->used), std::pair(1, 1));
}

TEST_F(TemplateTest, OwedCallsComeWithAndWithoutAClip) {
    struct Case {
        const char* text;
        int framesUntilUsed;
    };
    std::string withoutClip = kCard;
    withoutClip.erase(withoutClip.find("  animator:"), withoutClip.find("  lines:") - withoutClip.find("  animator:"));
    for (const auto& [text, frames] : {Case{kCard, 2}, Case{withoutClip.c_str(), 1}}) {
        Card* card = Instantiate<Card>(*Build(text), &scene.Root());
        card->animator->SetTrigger("Use");
        EXPECT_EQ(card->used, 0) << "never inside SetTrigger";
        for (int frame = 1; frame <= 5; ++frame) {
            scene.BeginFrame(0.1);
            scene.Step(0.1);
            EXPECT_EQ(card->used, frame >= frames) << text << frame;
        }
    }
    EXPECT_EQ(mistakes, std::vector<std::string>{});
}

TEST_F(TemplateTest, NamesEveryMistakeWithItsPlaceAndTheNearestName) {
    struct Case {
        const char *replace, *by, *mistake;
    };
    const Case cases[] = {
        {"useButton: button", "useButon: button", "Card.ui:9:3: 'useButon' should be 'useButton'?"},
        {"useButton: button 100x50", "useButton: box 100x50",
         "useButton of Card wants a CustomButton, but this is a box"},
        {"gap=4", "gab=4", "Card.ui:1:30: 'Card+column' has no attribute 'gab'; did you mean 'gap'?"},
        {"delaySeconds=2.5", "delaySeconds=fast", "delaySeconds=fast: expected a number"},
        {"Card+column", "Card+colum", "no element, part or component class 'colum'; did you mean 'column'?"},
        {"call OnUsed", "call OnUse", "no component here has the operation 'OnUse'; did you mean 'OnUsed'?"},
        {"      call OnUsed\n", "", "Card.ui:3:5: clip 'Use' of animator never calls OnUsed: Card would wait for ever"},
        {"button 100x50", "button 100x50 click=OnUse",
         "Card.ui:9:3: no component above has the operation 'OnUse'; did you mean 'OnUsed'?"},
        {"clip Use", "clip Usee", "clip 'Usee' is never played"},
        {"useButton scale", "useButon scale", "no element is named 'useButon'; did you mean 'useButton'?"},
        {"scale=0:1,.2:0", "scale=0:1,0:0", "expected time:value,time:value with rising times"},
        {"  row\n", "   row\n", "indented by 3 spaces"},
        {"  row\n", "  row tall\n", "'row' has no attribute 'tall'"},
        {"\"one\"", "\"one", "this text has no closing \""},
        {"useButton: button 100x50", "useButton: button", "has no content of its own"},
        {"lines: text \"one\"", "lines: text \"one\"\n  useButton: button 9x9", "is one element, but line"},
        {"text \"one\"", "text \"one\" style=bdy", "style=bdy: expected a text style; did you mean 'body'?"},
        {"text \"one\"", "text \"one\" color=golf", "color=golf: expected a colour (#rrggbb, #rrggbbaa or one of the"},
        {"text \"one\"", "text \"one\" align=middle", "align=middle: expected left, center, right, justified"},
        {"100x50", "100x50 sprite=nothing", "sprite=nothing: expected a sprite"},
        {"100x50", "100x5O", "'100x5O' is no size"},
        {"100x50", "100x50 scale=big", "scale=big: expected a number or x,y"},
        {"100x50", "100x50 pos=nan,0", "Card.ui:9:28: pos=nan,0: expected x,y"},
        {"  row\n", "  grid columns=0\n", "Card.ui:7:8: columns=0: expected a number above 0"},
        {"call OnUsed", "play bang\n      call OnUsed", "no sound 'bang'"},
        {"  row\n", "  UI/Nowhere 9x9\n  row\n", "template 'UI/Nowhere' is missing or has mistakes"},
        {"  row\n", "  other: box 9x9\n  row\n", "Card.ui:7:3: nothing uses the name 'other'"},
        {"    label: text\n",
         "    label: text\n    animator start=Beat\n      clip Beat loop\n        self scale=0:1,1:2\n",
         "moves 'useButton' as another animator does"},
    };
    for (const auto& [replace, by, expected] : cases) {
        std::string text = kCard;
        const size_t at = text.find(replace);
        ASSERT_NE(at, text.npos) << replace;
        text.replace(at, std::string(replace).size(), by);
        mistakes.clear();
        EXPECT_EQ(Build(text), nullptr) << by;
        const bool named = std::any_of(mistakes.begin(), mistakes.end(),
                                       [&](const std::string& m) { return m.find(expected) != m.npos; });
        EXPECT_TRUE(named) << by << "\n  expected: " << expected << "\n  got: " << testing::PrintToString(mistakes);
    }
}

// The theme is checked as closely; a mistake in the use of a part is reported there, not in the theme.
TEST_F(TemplateTest, NamesMistakesInTheThemeAndInUsesOfParts) {
    const struct {
        const char *theme, *use, *mistake;
    } cases[] = {
        {"part a x=1\n  text \"$y\"\n", "a", "theme.ui:2:3: the part has no parameter '$y'; did you mean '$x'?"},
        {"part a\n  box\npart a\n  box\n", "a", "theme.ui:3:1: a second part 'a'"},
        {"part a\n  a\n", "a", "theme.ui:1:1: the part 'a' contains itself"},
        {"part a\n  box\n    b\npart b\n  button+a\n", "a", "theme.ui:4:1: the part 'b' contains itself"},
        {"textstyle big size=huge\n", "box", "theme.ui:1:15: a text style has font, size"},
        {"effect dim grey=yes\n", "box", "theme.ui:1:12: an effect has grey"},
        {"slices none=3\n", "box", "theme.ui:1:8: no sprite 'none'"},
        {"parts a\n  box\n", "box", "theme.ui:1:1: expected colors, slices"},
        {"part a size=9\n  box 9x9\n", "a syze=8", "Card.ui:1:3: 'box' has no attribute 'syze'; did you mean 'size'?"},
        {"part a size=9\n  text \"a\" fontSize=$size\n", "a size=b",
         "Card.ui:1:1: fontSize=b: expected a number (in part 'a')"},
    };
    for (const auto& [theme, use, mistake] : cases) {
        Mistakes found;
        ThemeParts parts;
        parts.Read("theme.ui", theme, found);
        TemplateBuilder(parts, found).Build(ParseTemplate("Card.ui", use, found).at(0));
        ASSERT_FALSE(found.All().empty()) << theme;
        EXPECT_TRUE(found.All()[0].starts_with(mistake)) << "expected: " << mistake << "\n  got: " << found.All()[0];
    }
}

TEST_F(TemplateTest, MissingTranslationsAreNamedWhereTheyAreUsed) {
    Build("text @Shop_Buyy\n");
    Templates::SetTranslations({.find =
                                    [](const std::string& key) {
                                        return key == "Shop_Buy" ? std::optional<std::string>("Buy") : std::nullopt;
                                    },
                                .keys = [] { return std::vector<std::string>{"Shop_Buy"}; }});
    ASSERT_EQ(Templates::Mistakes().size(), 1u);
    EXPECT_EQ(Templates::Mistakes()[0], "Card.ui:1:1: no translation 'Shop_Buyy'; did you mean 'Shop_Buy'?");
    Templates::Clear();
}

// If the name alone were enough, a new sheet could change the pictures of other screens.
TEST_F(MotionRun, ASpriteOfSeveralSheetsIsNamedWithItsSheet) {
    ASSERT_GT(Sprites::SheetsWith("background").size(), 1u);
    for (const std::string use : {"image sprite=background", "particles sprites=coin,background",
                                  "image\n  flipbook\n    clip Fly sprites=backgr*",
                                  "image\n  animator start=Fly\n    clip Fly\n      self sprite=0:coin,1:background"}) {
        std::vector<std::string> mistakes;
        Templates::Build("Card.ui", use, mistakes);
        ASSERT_EQ(mistakes.size(), 1u) << use;
        EXPECT_NE(mistakes[0].find("have a sprite backgr"), std::string::npos) << mistakes[0];
    }
    Sprites::Need("background");  // pictures within texts are found this way
    ASSERT_EQ(errors.size(), 1u);
    errors.clear();
    Show("image sprite=LandReef/background\n  flipbook start=Fly\n    clip Fly sprites=LandReef/backgr*");
    ASSERT_TRUE(Sprites::Find("LandReef", "bubble"));
    Show("image sprite=bubble");  // a sprite of the common sheet needs no sheet's name
    EXPECT_EQ(Sprites::SheetsWith("bubble"), std::vector<std::string>{Sprites::kCommonSheet});
}

}  // namespace
