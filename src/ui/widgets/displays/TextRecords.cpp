#include "ui/widgets/displays/TextRecords.h"

#include "engine/template/Values.h"

template <>
inline constexpr const char* kWantsOf<TextComponentInterface::TextComponentType> = "None, Text or RichText";
bool ParseValue(TextComponentInterface::TextComponentType& value, std::string_view text) {
    return ParseWord(value, text, {"None", "Text", "RichText"});
}

UI_TEMPLATE(TextComponentInterface, plainText, richText, type)
UI_TEMPLATE(RichTextCopier, text, m_SourceText)
UI_TEMPLATE(NumberedTextInList, number, tipText)
UI_TEMPLATE(TipListItemWithTitle, titleText, contentText)

Text* TextComponentInterface::GetCurrentTextComponent() const {
    return type == TextComponentType::Text       ? plainText.get()
           : type == TextComponentType::RichText ? richText.get()
                                                 : nullptr;
}
void TextComponentInterface::SetTextType(TextComponentType textType) {
    type = textType;
    if (!GetCurrentTextComponent()) type = TextComponentType::None;
}
std::string TextComponentInterface::GetText() const {
    const Text* label = GetCurrentTextComponent();
    return label ? label->GetText() : "";
}
void TextComponentInterface::SetText(const std::string& text) {
    if (Text* label = GetCurrentTextComponent()) label->SetText(text);
}
Color TextComponentInterface::GetColor() const {
    const Text* label = GetCurrentTextComponent();
    return label ? label->ShownColor() : Color();
}
void TextComponentInterface::SetColor(Color color) {
    if (Text* label = GetCurrentTextComponent()) label->SetColor(color);
}

void RichTextCopier::SetSourceText(Text* source) {
    m_SourceText = source;
    CopyText();
}
void RichTextCopier::CopyText() {
    if (text && m_SourceText) text.get()->SetText(m_SourceText.get()->GetText());
}
