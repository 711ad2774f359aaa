#include "app/TextArgument.h"

#include <charconv>

#include "engine/device/Log.h"

namespace {

size_t SkipSpaces(std::string_view text, size_t at) {
    return std::min(text.find_first_not_of(' ', at), text.size());
}
// Reads a number and moves `at` behind it; nothing when there is none, or one that no text needs.
std::optional<int> TakeNumber(std::string_view text, size_t& at) {
    int number = 0;
    const auto [end, error] = std::from_chars(text.data() + at, text.data() + text.size(), number);
    if (error != std::errc() || number > 1000 || number < -1000) return std::nullopt;
    at = SkipSpaces(text, static_cast<size_t>(end - text.data()));
    return number;
}

size_t CountCharacters(std::string_view utf8) {
    return static_cast<size_t>(std::count_if(utf8.begin(), utf8.end(), [](char c) { return (c & 0xC0) != 0x80; }));
}

// "0", "0,-8", "0:N0"
std::optional<std::string> FormatPlaceholder(std::string_view inside, const std::vector<TextArgument>& args,
                                             const CultureInfo& culture) {
    size_t at = 0;
    const auto index = TakeNumber(inside, at);
    if (!index || *index < 0 || static_cast<size_t>(*index) >= args.size()) return std::nullopt;
    int width = 0;
    if (at < inside.size() && inside[at] == ',') {
        at = SkipSpaces(inside, at + 1);
        const auto wanted = TakeNumber(inside, at);
        if (!wanted) return std::nullopt;
        width = *wanted;
    }
    if (at < inside.size() && inside[at] != ':') return std::nullopt;
    std::string text;
    try {
        text = args[static_cast<size_t>(*index)].Text(culture, at < inside.size() ? inside.substr(at + 1) : "");
    } catch (const NumberFormatError&) {
        return std::nullopt;
    }
    const size_t length = CountCharacters(text), wanted = static_cast<size_t>(std::abs(width));
    if (length < wanted) text.insert(width < 0 ? text.size() : 0, wanted - length, ' ');
    return text;
}

bool IsInTag(std::string_view text, size_t at) {
    const size_t before = text.find_last_of("<>", at), after = text.find('>', at);
    return before != text.npos && text[before] == '<' && after != text.npos;
}

std::string WithoutTags(const std::string& text) {
    std::string rest;
    for (size_t at = 0; at < text.size(); ++at) {
        const bool isLiteral = text.compare(at + 1, TextArgument::kLiteralMark.size(), TextArgument::kLiteralMark) == 0;
        const size_t end = text[at] == '<' && !isLiteral ? text.find('>', at) : text.npos;
        if (end == text.npos) {
            rest += text[at];
        } else {
            at = end;
        }
    }
    return rest;
}

// U+202A to U+202E and U+2066 to U+2069: they turn the letters behind them.
bool IsDirectionMark(std::string_view character) {
    return (character >= "\u202A" && character <= "\u202E") || (character >= "\u2066" && character <= "\u2069");
}

}  // namespace

std::string TextArgument::Literal(std::string_view text) {
    std::string literal;
    literal.reserve(text.size());
    for (size_t at = 0; at < text.size(); ++at) {
        const std::string_view character = text.substr(at, kLiteralMark.size());
        // A player's own marks would disable a separator before them, or turn the whole sentence.
        if (character == kLiteralMark || IsDirectionMark(character)) {
            at += character.size() - 1;
            continue;
        }
        literal += text[at];
        if (text[at] == '<' || text[at] == '~') literal += kLiteralMark;
    }
    // Letters of Hebrew, Arabic and their like begin with these bytes. Isolated, they do not turn what is around them.
    const bool isFromRight = std::ranges::any_of(text, [](char c) { return c >= '\xD6' && c <= '\xDF'; });
    return isFromRight ? "\u2068" + literal + "\u2069" : literal;
}

// Whole numbers in a text are amounts, which are read in groups of three digits.
std::string TextArgument::Text(const CultureInfo& culture, std::string_view format) const {
    if (const auto* text = std::get_if<std::string>(&value)) return *text;
    if (const auto* number = std::get_if<int64_t>(&value))
        return culture.Format(*number, format.empty() ? "N0" : format);
    return culture.Format(std::get<double>(value), format);
}

std::string FormatText(const std::string& format, const std::vector<TextArgument>& args, const CultureInfo& culture) {
    std::string text;
    bool hasMistake = false, hasBrokenTag = false;
    for (size_t at = 0; at < format.size(); ++at) {
        const char c = format[at];
        text += c;
        if (c != '{' && c != '}') continue;
        if (at + 1 < format.size() && format[at + 1] == c) {
            ++at;
            continue;
        }
        const size_t end = c == '{' ? format.find('}', at) : format.npos;
        const std::string inside = end == format.npos ? "" : format.substr(at + 1, end - at - 1);
        const auto argument = FormatPlaceholder(inside, args, culture);
        hasMistake |= !argument;
        const bool isNumber = end != format.npos && inside.find_first_not_of("0123456789") == inside.npos;
        if (!argument && !isNumber) continue;
        hasBrokenTag |= !argument && IsInTag(format, at);
        text.pop_back();
        text += argument.value_or("");
        at = end;
    }
    if (!hasMistake) return text;
    std::string report =
        "Incorrectly formatted string: \"" + format + "\". Received " + std::to_string(args.size()) + ": ";
    for (const TextArgument& argument : args) report += argument.Text(culture) + ", ";
    Log::Write(Log::Error, report);
    return hasBrokenTag ? WithoutTags(text) : text;  // a tag that lacks something would be shown as text
}
