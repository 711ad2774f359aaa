// Small pieces around labels: one that others write to without knowing its kind, a copy that follows another label, and
// what the lines of a tips popup consist of.
#pragma once

#include "engine/template/Fields.h"

// A plain label shows what it is given, tags too; a rich one reads them.
class TextComponentInterface : public Component {
    UI_COMPONENT(TextComponentInterface, Component)
public:
    enum class TextComponentType { None, Text, RichText };

    std::string GetText() const;
    void SetText(const std::string& text);
    Color GetColor() const;  // white without a label
    void SetColor(Color color);
    TextComponentType ComponentType() const { return type; }
    void SetTextType(TextComponentType textType);  // None when there is no such label
    Text* GetCurrentTextComponent() const;

protected:
    void OnCreated() override { SetTextType(type); }

private:
    Optional<Text> plainText, richText;
    TextComponentType type = TextComponentType::Text;
};
bool ParseValue(TextComponentInterface::TextComponentType& value, std::string_view text);

// Shows on its own label what another one shows, such as a shadow of it.
class RichTextCopier : public Component {
    UI_COMPONENT(RichTextCopier, Component)
public:
    void SetSourceText(Text* source);
    void CopyText();

protected:
    void OnLateFrame(float) override { CopyText(); }

private:
    Optional<Text> text, m_SourceText;
};

class NumberedTextInList : public Component {
    UI_COMPONENT(NumberedTextInList, Component)
public:
    Ref<Text> number, tipText;
};

class TipListItemWithTitle : public Component {
    UI_COMPONENT(TipListItemWithTitle, Component)
public:
    Ref<NumberedTextInList> titleText;
    Ref<Text> contentText;
};
