// What is put into a text in place of {0}, {1} ...
//
//     localisation->GetFormattedTranslation("News_Attacked", player.name)      // shown as it stands, whatever it is
//     localisation->GetFormattedTranslation("Wins", Markup{"<color=gold>" + amount + "</color>"})  // brings tags
//
// Players choose their names: a text is literal unless its tags are meant, and then it says so.
#pragma once

#include <concepts>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/core/CultureInfo.h"

struct Markup {
    std::string text;
};

class TextArgument {
public:
    template <std::convertible_to<std::string_view> T>
    TextArgument(const T& text) : value(Literal(text)) {}
    TextArgument(Markup markup) : value(std::move(markup.text)) {}
    template <std::integral T>
    requires(!std::same_as<T, bool> && !std::same_as<T, char>) TextArgument(T number)
        : value(static_cast<int64_t>(number)) {}
    TextArgument(double number) : value(number) {}

    std::string Text(const CultureInfo& culture, std::string_view format = {}) const;  // a text has no formats

    // Neither a tag nor a separator of RichTextFormatter: what begins them is followed by an invisible character.
    static std::string Literal(std::string_view text);
    static constexpr std::string_view kLiteralMark = "\xE2\x81\xA0";  // U+2060, "word joiner"

private:
    std::variant<std::string, int64_t, double> value;
};

// "{0}", "{0,8}" at least so wide, "{0:N0}" with a format of CultureInfo; "{{" and "}}" are single braces. A text with
// a mistake, or one that wants more than it gets, is reported and shown without what is missing.
std::string FormatText(const std::string& format, const std::vector<TextArgument>& args,
                       const CultureInfo& culture = CultureInfo::Current());
