// A line of text that the player types. A tap gives it the focus; Enter, Escape or a press elsewhere takes it away.
// Longer text moves within the parent of `text`, which is therefore a mask.
//
//     nameInput->onEndEdit.Add<&ProfilePopup::OnNameEntered>(this);  // void OnNameEntered(const std::string& name)
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/ui/Control.h"
#include "engine/ui/Keyboard.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Widgets.h"

class TextInput : public Control, public PointerHandler {
    UI_COMPONENT(TextInput, Control)
public:
    Event<const std::string&> onChanged;  // by the player or by SetText
    Event<const std::string&> onEndEdit;
    Event<const std::string&> onEntered;  // by Enter, after onEndEdit

    const std::string& GetText() const { return value; }
    std::string GetTrimmedText() const;  // without blanks around it: empty when nothing is to be seen
    void SetText(const std::string& text);
    void SetTextSilently(const std::string& text);
    void SetCharacterLimit(int characters);  // 0: none. What is too long is cut between two characters
    void Focus();
    void EndEdit();
    bool IsFocused() const { return Keyboard::Focus() == this; }
    Rect CaretRect();  // world units: an input method puts its window there

    void OnPointerClick(PointerEvent& event) override;

    // From the keyboard, while it has the focus.
    void OnKey(Key key);
    void OnTyped(std::string_view utf8);
    void OnComposing(std::string_view utf8);
    void OnFocusChanged(bool focused);

protected:
    void OnCreated() override;
    void OnLateFrame(float seconds) override;
    void OnDisabled() override;
    void OnInteractableChanged() override;

private:
    friend class TextCaret;
    void Change(std::u32string characters, size_t newCaret);
    void Show();
    Vec2 PlaceOf(size_t character);  // on the baseline, in the coordinates of `text`
    void KeepCaretInView();

    Ref<Text> text;
    Optional<Text> placeholder;
    std::string value;
    int characterLimit = 0;

    struct Editing {
        std::u32string characters;  // the same as `value`
        std::u32string composing;   // stands at the caret until the input method settles it
        size_t caret = 0;
        double since = 0;  // the caret blinks from its last movement on
        Vec2 rest;         // where `text` lies when it is not scrolled
    };
    Fresh<Editing> edit;
};
