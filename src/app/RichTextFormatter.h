// Styles a translated text part by part. The text "Prizes for the top ~3~." has three parts, and the template of a
// screen says how each looks:
//
//     rewardsFormatter="| color=gold size=+8 |"     # font= material= color= size= align=, parts divided by "|"
//
//     RichTextFormatter rewardsFormatter;           // a field of the screen's class
//     label->SetText(rewardsFormatter.GetFormattedString(text));
//
// A "~" in an argument, such as a player's name, divides nothing: see TextArgument.h.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/Font.h"
#include "engine/scene/Component.h"

struct RichTextFormatAttribute {
    enum class AlignmentOption : uint8_t { None, Left, Right, Center, Flush, Justified };

    StyleRef fontAsset, material;
    bool useColor = false;
    Color color;
    int sizeOffset = 0;
    AlignmentOption alignment = AlignmentOption::None;

    void AddFormatTags(std::string& text, std::string_view rawString, int formatOptions) const;
};

class RichTextFormatter {
public:
    static constexpr char DefaultSeparatorChar = '~';
    enum FormatOption : int { IgnoreSize = 1, SingleLine = 2, IgnoreAlignment = 4 };

    std::string GetFormattedString(std::string_view rawString, char splitter = DefaultSeparatorChar) const {
        return GetFormattedString(rawString, 0, splitter);
    }
    std::string GetFormattedString(std::string_view rawString, int formatOptions, char splitter) const;
    static std::string StripSeparatorChars(std::string_view formatString, char splitter = DefaultSeparatorChar);

    std::vector<RichTextFormatAttribute> formatAttributes;  // of the first parts; later ones stay as they are

    static constexpr const char* kWants = "parts divided by |, each of font= material= color= size=+4 align=";
};
bool ParseValue(RichTextFormatter& value, std::string_view text);

// A formatter that several screens share: a template with one text, which shows what it does.
class RichTextFormatAsset : public Component {
    UI_COMPONENT(RichTextFormatAsset, Component)
public:
    static const RichTextFormatter* Find(const std::string& path);  // null when there is none

protected:
    void OnCreated() override;

private:
    RichTextFormatter richTextFormatter;
};
