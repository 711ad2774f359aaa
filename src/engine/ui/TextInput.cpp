#include "engine/ui/TextInput.h"

#include "engine/device/Time.h"
#include "engine/template/Fields.h"
#include "engine/ui/Characters.h"

UI_TEMPLATE(TextInput, text, placeholder, value, characterLimit)

// The caret, and the line under what is being composed. It sits on the text itself, so both are clipped and move with
// it.
class TextCaret : public Component {
    UI_COMPONENT(TextCaret, Component)
public:
    Ref<TextInput> input;

protected:
    void OnDraw(Canvas& canvas) override;
};
UI_TEMPLATE(TextCaret)

namespace {
constexpr float kCaretWidth = 4, kCaretHeight = 1.15f, kMiddle = 0.33f;  // units; em; em above the baseline
constexpr float kUnderlineLow = 0.18f;
constexpr double kBlinkSeconds = 1;
}  // namespace

void TextCaret::OnDraw(Canvas& canvas) {
    if (!input || !input->IsFocused()) return;
    const TextInput::Editing& edit = input->edit;
    Text& text = *input->text;
    const float size = text.Layout().fontSize;
    const Color color = text.ShownColor();
    const Vec2 from = input->PlaceOf(edit.caret), at = input->PlaceOf(edit.caret + edit.composing.size());
    if (!edit.composing.empty() && at.y == from.y) {
        const float low = at.y - size * kUnderlineLow;
        canvas.Fill({{from.x, low}, {at.x, low + 3}}, color);
    }
    if (std::fmod(Time::Seconds() - edit.since, kBlinkSeconds) > kBlinkSeconds / 2) return;
    const float middle = at.y + size * kMiddle, half = size * kCaretHeight / 2;
    canvas.Fill({{at.x - kCaretWidth / 2, middle - half}, {at.x + kCaretWidth / 2, middle + half}}, color);
}

// ---- Text

void TextInput::OnCreated() {
    text->SetTags(false);
    edit.rest = text->object->GetPlacement().position;
    auto* caret = text->object->Get<TextCaret>();  // a copied field has one
    if (!caret) caret = text->object->Add<TextCaret>();
    caret->input = this;
    edit.characters = Characters::Of(value);
    Show();
}

void TextInput::SetTextSilently(const std::string& newText) {
    std::u32string characters = Characters::Of(newText);
    if (characterLimit > 0) characters = Characters::FirstOf(characters, static_cast<size_t>(characterLimit));
    edit.composing.clear();
    edit.caret = characters.size();
    edit.characters = std::move(characters);
    value = Characters::ToUtf8(edit.characters);
    Show();
}
void TextInput::SetText(const std::string& newText) {
    const std::string before = value;
    SetTextSilently(newText);
    if (value != before) onChanged(std::string(value));
}
std::string TextInput::GetTrimmedText() const {
    return Characters::ToUtf8(Characters::WithoutBlanksAround(edit.characters));
}
void TextInput::SetCharacterLimit(int characters) {
    characterLimit = characters;
    SetText(value);
}

void TextInput::Change(std::u32string characters, size_t newCaret) {
    const bool changed = characters != edit.characters;
    edit.characters = std::move(characters);
    edit.caret = newCaret;
    value = Characters::ToUtf8(edit.characters);
    Show();
    if (changed) onChanged(std::string(value));  // a copy: a listener may set another text
}

void TextInput::Show() {
    std::u32string shown = edit.characters;
    shown.insert(std::min(edit.caret, shown.size()), edit.composing);
    text->SetText(Characters::ToUtf8(shown));
    if (Text* hint = placeholder.get()) hint->object->SetActive(shown.empty());
    edit.since = Time::Seconds();
}

// ---- Focus

void TextInput::Focus() {
    if (IsInteractable() && IsActiveAndEnabled()) Keyboard::SetFocus(this);
}
void TextInput::EndEdit() {
    if (IsFocused()) Keyboard::SetFocus(nullptr);
}
void TextInput::OnDisabled() {
    EndEdit();
}
void TextInput::OnInteractableChanged() {
    if (!IsInteractable()) EndEdit();
}

void TextInput::OnFocusChanged(bool focused) {
    edit.composing.clear();
    if (focused) edit.caret = edit.characters.size();
    Show();
    if (focused) return;
    text->object->SetPosition(edit.rest);
    onEndEdit(std::string(value));
}

void TextInput::OnPointerClick(PointerEvent& event) {
    if (event.dragging) return;
    Focus();
    if (!IsFocused() || !edit.composing.empty()) return;
    const Vec2 point = text->object->ToWorld().Inverse()(event.position);
    float nearest = std::numeric_limits<float>::max();
    for (size_t at = 0;; at = Characters::Next(edit.characters, at)) {
        const Vec2 place = PlaceOf(at);
        const float away = std::abs(place.x - point.x) + 100 * std::abs(place.y - point.y);  // the nearest line first
        if (away < nearest) {
            nearest = away;
            edit.caret = at;
        }
        if (at == edit.characters.size()) break;
    }
    edit.since = Time::Seconds();
}

// ---- Typing

void TextInput::OnTyped(std::string_view utf8) {
    edit.composing.clear();
    std::u32string typed = Characters::Of(utf8);
    std::replace(typed.begin(), typed.end(), U'\n', U' ');
    std::erase_if(typed, [](char32_t c) { return c < ' ' || c == 127; });
    if (characterLimit > 0) {
        const size_t limit = static_cast<size_t>(characterLimit), used = edit.characters.size();
        typed = Characters::FirstOf(typed, limit > used ? limit - used : 0);
    }
    std::u32string characters = edit.characters;
    characters.insert(edit.caret, typed);
    Change(std::move(characters), edit.caret + typed.size());
}

void TextInput::OnComposing(std::string_view utf8) {
    edit.composing = Characters::Of(utf8);
    Show();
}

void TextInput::OnKey(Key key) {
    if (!edit.composing.empty()) return;  // the key is for the input method
    std::u32string characters = edit.characters;
    size_t caret = edit.caret;
    switch (key) {
        case Key::Enter:
            EndEdit();
            return onEntered(value);
        case Key::Escape:
            return EndEdit();
        case Key::Left:
        case Key::Right: {
            const bool isFromRight = PlaceOf(0).x > PlaceOf(characters.size()).x;
            const bool isBack = (key == Key::Left) != isFromRight;
            caret = isBack ? Characters::Previous(characters, caret) : Characters::Next(characters, caret);
            break;
        }
        case Key::Home:
            caret = 0;
            break;
        case Key::End:
            caret = characters.size();
            break;
        case Key::Backspace: {
            if (caret == 0) return;
            const char32_t last = characters[caret - 1];
            const bool isThai = last >= 0x0E00 && last < 0x0E80;  // typed, and corrected, mark by mark
            const size_t from = isThai ? caret - 1 : Characters::Previous(characters, caret);
            characters.erase(from, caret - from);
            caret = from;
            break;
        }
        case Key::Delete:
            characters.erase(caret, Characters::Next(characters, caret) - caret);
            break;
        default:
            return;
    }
    Change(std::move(characters), caret);
}

// ---- The caret's place

Vec2 TextInput::PlaceOf(size_t character) {
    const TextLayout& layout = text->Layout();
    const Vec2 size = text->object->Size();
    if (layout.items.empty()) return {0, size.y / 2 - layout.fontSize * kMiddle};
    const TextItem* shown = nullptr;
    float width = 0;  // of the glyphs that show the character, or the last one
    size_t next = edit.characters.size() + edit.composing.size();
    for (const TextItem& item : layout.items) {
        if (item.character > character) {
            next = item.character;
            break;
        }
        if (shown && shown->character == item.character) {
            width += item.advance;
        } else {
            shown = &item;
            width = item.advance;
        }
    }
    if (!shown) return layout.items.front().origin;
    float part = static_cast<float>(character - shown->character) / static_cast<float>(next - shown->character);
    part = std::min(part, 1.f);  // above 0 within a ligature, and at the end
    return shown->origin + Vec2{width * (shown->fromRight ? 1 - part : part), 0};
}

Rect TextInput::CaretRect() {
    const Vec2 at = PlaceOf(edit.caret);
    const float size = text->Layout().fontSize;
    const Transform toWorld = text->object->ToWorld();
    return {toWorld(at - Vec2{0, size * 0.2f}), toWorld(at + Vec2{kCaretWidth, size})};
}

void TextInput::OnLateFrame(float) {
    if (IsFocused()) KeepCaretInView();
}

void TextInput::KeepCaretInView() {
    Object& moved = *text->object;
    const Object& field = *moved.Parent();
    const float room = field.Size().x, length = moved.Size().x;
    Placement place = moved.GetPlacement();
    if (length <= room) return moved.SetPosition(edit.rest);
    const Transform toField = field.ToWorld().Inverse() * moved.ToWorld();
    const float caret = toField(PlaceOf(edit.caret + edit.composing.size())).x, left = toField({0, 0}).x;
    float move = 0;
    if (caret < kCaretWidth) move = kCaretWidth - caret;
    if (caret > room - kCaretWidth) move = room - kCaretWidth - caret;
    move = std::clamp(left + move, room - length - kCaretWidth, kCaretWidth / 2) - left;
    moved.SetPosition(place.position + Vec2{move, 0});
}
