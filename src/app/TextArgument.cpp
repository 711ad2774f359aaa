#include "app/TextArgument.h"

#include <charconv>
#include <optional>

#include "engine/device/Log.h"

namespace {

size_t SkipSpaces(std::string_view text, size_t at) {
    return std::min(text.find_first_not_of(' ', at), text.size());
}
// Reads on behind it; nothing when there is no number, or one that no text needs.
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

std::optional<std::string> FormatWhole(std::string_view format, const std::vector<TextArgument>& args,
                                       const CultureInfo& culture) {
    std::string text;
    for (size_t at = 0; at < format.size(); ++at) {
        const char c = format[at];
        if (c != '{' && c != '}') {
            text += c;
        } else if (at + 1 < format.size() && format[at + 1] == c) {
            text += c;
            ++at;
        } else {
            const size_t end = c == '{' ? format.find('}', at) : format.npos;
            if (end == format.npos) return std::nullopt;
            const auto argument = FormatPlaceholder(format.substr(at + 1, end - at - 1), args, culture);
            if (!argument) return std::nullopt;
            text += *argument;
            at = end;
        }
    }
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

// Fills in what there is and leaves out the other placeholders. Tags go when one of them was within a tag: it would be
// shown as text.
std::string FormatWhatCanBe(std::string_view format, const std::vector<TextArgument>& args,
                            const CultureInfo& culture) {
    std::string text;
    bool hasBrokenTag = false;
    for (size_t at = 0; at < format.size(); ++at) {
        const size_t end = format[at] == '{' ? format.find_first_not_of("0123456789", at + 1) : format.npos;
        if (end == format.npos || format[end] != '}') {
            text += format[at];
            continue;
        }
        if (const auto argument = FormatPlaceholder(format.substr(at + 1, end - at - 1), args, culture)) {
            text += *argument;
        } else {
            hasBrokenTag |= IsInTag(format, at);
        }
        at = end;
    }
    return hasBrokenTag ? WithoutTags(text) : text;
}

}  // namespace

std::string TextArgument::Literal(std::string_view text) {
    std::string literal;
    literal.reserve(text.size());
    for (size_t at = 0; at < text.size(); ++at) {
        if (text.substr(at).starts_with(kLiteralMark)) {  // nobody's own may take a separator of the text away
            at += kLiteralMark.size() - 1;
            continue;
        }
        literal += text[at];
        if (text[at] == '<' || text[at] == '~') literal += kLiteralMark;
    }
    return literal;
}

std::string TextArgument::Text(const CultureInfo& culture, std::string_view format) const {
    if (const auto* text = std::get_if<std::string>(&value)) return *text;
    if (const auto* number = std::get_if<int64_t>(&value)) return culture.Format(*number, format);
    return culture.Format(std::get<double>(value), format);
}

std::string FormatText(const std::string& format, const std::vector<TextArgument>& args, const CultureInfo& culture) {
    if (auto text = FormatWhole(format, args, culture)) return *std::move(text);
    std::string report =
        "Incorrectly formatted string: \"" + format + "\". Received " + std::to_string(args.size()) + ": ";
    for (const TextArgument& argument : args) report += argument.Text(culture) + ", ";
    Log::Write(Log::Error, report);
    return FormatWhatCanBe(format, args, culture);
}
