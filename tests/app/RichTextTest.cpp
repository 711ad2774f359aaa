#include <gtest/gtest.h>

#include "app/RichTextFormatter.h"
#include "app/TextArgument.h"
#include "app/TextFormatSettings.h"
#include "engine/App.h"
#include "schema/currency.h"
#include "schema/currency_types.h"

namespace {

class RichTextTest : public testing::Test {
protected:
    RichTextTest() : app({.assetsFolder = ASSETS_FOLDER, .dataFolder = testing::TempDir()}) {}

    static RichTextFormatter Formatter(std::string_view text) {
        RichTextFormatter formatter;
        EXPECT_TRUE(ParseValue(formatter, text)) << text;
        return formatter;
    }

    App app;  // brings the theme and the templates
};

TEST_F(RichTextTest, EachPartHasItsLook) {
    const struct {
        const char *formatter, *raw, *text;
    } cases[] = {
        {"font=title | color=#ffd95e", "A~B~C", "<font=title>A</font><color=#FFD95E>B</color>C"},
        {"color=#ffffff | material=amount", "~B", "<color=#FFFFFF></color><material=amount>B</material>"},
        {"| size=+4 | size=-2", "A~B~C~", "A<size=+4>B</size><size=-2>C</size>"},
        {"size=+3 align=center color=#000000 material=amount font=title", "A\nB",
         "<font=title><material=amount><color=#000000><size=+3><align=\"center\">A\nB</font></material></color></"
         "size>"},
        {"", "A~B", "AB"},
        {"size=+1", "", "<size=+1></size>"},
    };
    for (const auto& one : cases) EXPECT_EQ(Formatter(one.formatter).GetFormattedString(one.raw), one.text);

    const RichTextFormatter all = Formatter("size=+3 align=left");
    EXPECT_EQ(all.GetFormattedString("A\nB", RichTextFormatter::IgnoreSize | RichTextFormatter::SingleLine, '~'),
              "<align=\"left\">A B");
    EXPECT_EQ(all.GetFormattedString("A", RichTextFormatter::IgnoreAlignment, '~'), "<size=+3>A</size>");
    for (const char* wrong : {"colour=gold", "color=golden", "size=4", "align=", "align=middle", "gold"}) {
        RichTextFormatter formatter;
        EXPECT_FALSE(ParseValue(formatter, wrong)) << wrong;
    }
}

TEST_F(RichTextTest, APlayersNameDividesNothing) {
    const std::string text = FormatText("~{0}~ won", {"~Ann~"});
    const std::string name = TextArgument::Literal("~Ann~");
    EXPECT_EQ(Formatter("| color=#ffd95e").GetFormattedString(text), "<color=#FFD95E>" + name + "</color> won");
    EXPECT_EQ(RichTextFormatter::StripSeparatorChars(text), " " + name + "  won");
}

TEST_F(RichTextTest, AmountsInTheLookOfTheirCurrency) {
    EXPECT_EQ(TextFormatSettings::ApplyMaterialToTextForCurrency("5", CurrencyType::Standard),
              "<material=coins><color=white>5</color></material>");
    EXPECT_EQ(TextFormatSettings::ApplyColorToTextForCurrency("5", CurrencyType::Standard), "<color=#A85F00>5</color>");
    EXPECT_EQ(TextFormatSettings::ApplyMaterialToTextForCurrency("5", CurrencyType::Cards), "5");
    EXPECT_EQ(TextFormatSettings::ApplyColorToTextForCurrency("5", CurrencyType::Cards), "<color=#FFFFFF>5</color>");
}

TEST_F(RichTextTest, ScreensShareAFormatter) {
    const RichTextFormatter* title = RichTextFormatAsset::Find("UI/TextFormats/TournamentMetaGameTitle");
    ASSERT_TRUE(title);
    EXPECT_EQ(title->formatAttributes.size(), 2u);
    EXPECT_FALSE(RichTextFormatAsset::Find("UI/TextFormats/Nothing"));
}

}  // namespace
