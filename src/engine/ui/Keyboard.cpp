#include "engine/ui/Keyboard.h"

#include <bitset>
#include <cctype>

#include "engine/motion/Calm.h"
#include "engine/scene/Scene.h"
#include "engine/ui/TextInput.h"

namespace {
struct State {
    std::bitset<256> down, wentDown, wentUp;
    Ref<TextInput> focus;
};
State state;

size_t Number(Key key) {
    return static_cast<size_t>(key);
}

constexpr std::pair<std::string_view, Key> kNames[] = {
    {"Backspace", Key::Backspace}, {"Tab", Key::Tab},     {"Enter", Key::Enter},
    {"Escape", Key::Escape},       {"Space", Key::Space}, {"Delete", Key::Delete},
    {"Left", Key::Left},           {"Right", Key::Right}, {"Up", Key::Up},
    {"Down", Key::Down},           {"Home", Key::Home},   {"End", Key::End}};
}  // namespace

bool Keyboard::WentDown(Key key) {
    return state.wentDown[Number(key)];
}
bool Keyboard::WentUp(Key key) {
    return state.wentUp[Number(key)];
}
bool Keyboard::IsDown(Key key) {
    return state.down[Number(key)];
}

std::optional<Key> Keyboard::Find(std::string_view name) {
    for (const auto& [known, key] : kNames) {
        if (known == name) return key;
    }
    if (name.size() != 1 || name[0] <= ' ' || name[0] > '~') return std::nullopt;
    return Key(std::toupper(name[0]));
}

void Keyboard::Press(Key key) {
    Calm::Touch();
    if (TextInput* field = Focus(); field && key != Key::Tab)
        return RunGuarded("key", field, [field, key] { field->OnKey(key); });
    if (!IsDown(key)) state.wentDown.set(Number(key));
    state.down.set(Number(key));
}

// Only of a key whose press the game has seen: the Escape that ended typing does not also close the dialog.
void Keyboard::Release(Key key) {
    if (IsDown(key)) state.wentUp.set(Number(key));
    state.down.reset(Number(key));
}

void Keyboard::Type(std::string_view text) {
    Calm::Touch();
    if (TextInput* field = Focus()) RunGuarded("typing", field, [&] { field->OnTyped(text); });
}
void Keyboard::Compose(std::string_view text) {
    Calm::Touch();
    if (TextInput* field = Focus()) RunGuarded("typing", field, [&] { field->OnComposing(text); });
}

void Keyboard::Take(Key key) {
    state.wentDown.reset(Number(key));
    state.wentUp.reset(Number(key));
}
void Keyboard::EndFrame() {
    state.wentDown.reset();
    state.wentUp.reset();
}
void Keyboard::Reset() {
    state = {};
}

void Keyboard::SetFocus(TextInput* field) {
    TextInput* before = Focus();
    if (field == before) return;
    state.focus = field;
    if (before) RunGuarded("end of typing", before, [before] { before->OnFocusChanged(false); });
    if (field && Focus() == field) RunGuarded("focus", field, [field] { field->OnFocusChanged(true); });
}
TextInput* Keyboard::Focus() {
    return state.focus.get();
}
void Keyboard::PressedOn(const Object* object) {
    const TextInput* field = Focus();
    if (field && !(object && object->IsBelow(*field->object))) SetFocus(nullptr);
}
