// Keys and typed text. The window reports them; tests and the robot call the same operations. While a text field has
// the focus it gets all but Tab, so that typing a B does not also do what the game has on that key.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

class Object;
class TextInput;

// Letters, digits and signs are their character: Key('B'), Key('7'). A phone's back button is Escape.
enum class Key : uint8_t {
    Backspace = 8,
    Tab = 9,
    Enter = 13,
    Escape = 27,
    Space = 32,
    Delete = 127,
    Left,
    Right,
    Up,
    Down,
    Home,
    End
};

namespace Keyboard {
bool WentDown(Key key);  // in this frame
bool WentUp(Key key);
bool IsDown(Key key);

std::optional<Key> Find(std::string_view name);  // "Escape", "b"

void Press(Key key);  // again and again while it is held
void Release(Key key);
void Type(std::string_view text);     // typed, chosen in an input method, or pasted
void Compose(std::string_view text);  // what an input method shows until it is settled; empty: no longer
void Take(Key key);                   // what it did in this frame has been dealt with
void EndFrame();
void Reset();

void SetFocus(TextInput* field);  // null: nobody types
TextInput* Focus();
void PressedOn(const Object* object);  // by a pointer: a press beside the field takes its focus away
}  // namespace Keyboard
