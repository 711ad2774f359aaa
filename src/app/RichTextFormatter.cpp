#include "app/RichTextFormatter.h"

#include "app/TextArgument.h"
#include "engine/core/ColorX.h"
#include "engine/template/Lists.h"
#include "engine/template/Templates.h"
#include "engine/template/Values.h"

UI_TEMPLATE(RichTextFormatAsset, richTextFormatter)

namespace {

constexpr std::string_view kAlignmentTags[] = {"", "left", "right", "center", "flush", "justified"};

// Finds the separator before the next part. One that came with an argument is a letter like others.
size_t FindSeparator(std::string_view text, size_t from, char splitter) {
    size_t at = text.find(splitter, from);
    while (at != text.npos && text.substr(at + 1).starts_with(TextArgument::kLiteralMark)) {
        at = text.find(splitter, at + 1);
    }
    return at;
}

bool ParseAttribute(RichTextFormatAttribute& attribute, std::string_view text) {
    while (!text.empty()) {
        std::string_view value = TakePart(text, ' ');
        if (value.empty()) continue;
        const std::string_view name = TakePart(value, '=');
        if (name == "font") {
            if (!ParseValue(attribute.fontAsset, value)) return false;
        } else if (name == "material") {
            if (!ParseValue(attribute.material, value)) return false;
        } else if (name == "color") {
            if (!ParseValue(attribute.color, value)) return false;
            attribute.useColor = true;
        } else if (name == "size") {
            if (!value.starts_with('+') && !value.starts_with('-')) return false;
            if (!ParseValue(attribute.sizeOffset, value.substr(value.starts_with('+')))) return false;
        } else {
            const auto* tag = std::find(std::begin(kAlignmentTags), std::end(kAlignmentTags), value);
            if (name != "align" || value.empty() || tag == std::end(kAlignmentTags)) return false;
            attribute.alignment = static_cast<RichTextFormatAttribute::AlignmentOption>(tag - kAlignmentTags);
        }
    }
    return true;
}

}  // namespace

bool ParseValue(RichTextFormatter& value, std::string_view text) {
    value.formatAttributes.clear();
    const auto parts = std::count(text.begin(), text.end(), '|') + 1;
    for (auto i = 0; i < parts; ++i) {
        if (!ParseAttribute(value.formatAttributes.emplace_back(), TakePart(text, '|'))) return false;
    }
    return true;
}

void RichTextFormatAttribute::AddFormatTags(std::string& text, std::string_view rawString, int formatOptions) const {
    const bool hasSize = sizeOffset != 0 && !(formatOptions & RichTextFormatter::IgnoreSize);
    const bool hasAlignment =
        alignment != AlignmentOption::None && !(formatOptions & RichTextFormatter::IgnoreAlignment);
    if (fontAsset) text += "<font=" + fontAsset->name + ">";
    if (material) text += "<material=" + material->name + ">";
    if (useColor) text += "<color=" + ColorX::ToHex(color, true) + ">";
    if (hasSize) text += (sizeOffset > 0 ? "<size=+" : "<size=") + std::to_string(sizeOffset) + ">";
    if (hasAlignment) (text += "<align=\"").append(kAlignmentTags[static_cast<size_t>(alignment)]) += "\">";
    text += rawString;
    if (fontAsset) text += "</font>";
    if (material) text += "</material>";
    if (useColor) text += "</color>";
    if (hasSize) text += "</size>";
}

std::string RichTextFormatter::GetFormattedString(std::string_view rawString, int formatOptions, char splitter) const {
    std::string oneLine;
    if (formatOptions & SingleLine) {
        oneLine = rawString;
        std::replace(oneLine.begin(), oneLine.end(), '\n', ' ');
        rawString = oneLine;
    }
    std::string text;
    size_t from = 0;
    for (size_t part = 0; from != rawString.npos; ++part) {
        const size_t end = FindSeparator(rawString, from, splitter);
        const std::string_view segment = rawString.substr(from, end == rawString.npos ? end : end - from);
        if (part < formatAttributes.size()) {
            formatAttributes[part].AddFormatTags(text, segment, formatOptions);
        } else {
            text += segment;
        }
        from = end == rawString.npos ? end : end + 1;
    }
    return text;
}

std::string RichTextFormatter::StripSeparatorChars(std::string_view formatString, char splitter) {
    std::string text(formatString);
    for (size_t at = 0; (at = FindSeparator(text, at, splitter)) != text.npos;) text[at] = ' ';
    return text;
}

const RichTextFormatter* RichTextFormatAsset::Find(const std::string& path) {
    const Object* asset = Templates::Find(path);
    const RichTextFormatAsset* holder = asset ? asset->Get<RichTextFormatAsset>() : nullptr;
    return holder ? &holder->richTextFormatter : nullptr;
}

void RichTextFormatAsset::OnCreated() {
    if (Text* sample = object->Get<Text>()) sample->SetText(richTextFormatter.GetFormattedString(sample->GetText()));
}
