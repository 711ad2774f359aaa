#include "ui/widgets/controls/ToggleButton.h"

#include "engine/core/Contains.h"
#include "engine/template/Values.h"
#include "engine/ui/Button.h"

template <>
inline constexpr const char* kWantsOf<ToggleButtonMode> = "View or Sprite";
bool ParseValue(ToggleButtonMode& value, std::string_view text) {
    return ParseWord(value, text, {"View", "Sprite"});
}

UI_TEMPLATE(ToggleButton, selectedView, deselectedView, toggleButtonMode, selectedSprite, spriteModeImage,
            selectedLabelText, deselectedLabelText, m_IsOn)
UI_TEMPLATE(LockableToggleButton, lockedObject, m_Locked)
UI_TEMPLATE(UITab)
UI_TEMPLATE(ToggleButtonGroup, toggleButtons, tabs, m_AllowSwitchOff)

// ---- One

void ToggleButton::OnCreated() {
    const auto find = [this](const Optional<Object>& view, Ref<CustomButton>& button, Ref<Text>& label) {
        if (!view) return;
        button = view.get()->Get<CustomButton>();
        label = view.get()->GetInChildren<Text>(true);
        if (button) button->onClick.Add<&ToggleButton::Flip>(this);
    };
    find(selectedView, parts.selectedButton, parts.selectedLabel);
    find(deselectedView, parts.deselectedButton, parts.deselectedLabel);
}

void ToggleButton::OnEnabled() {
    if (m_Group) m_Group->RegisterToggle(*this);
    ShowState();
}
void ToggleButton::OnDisabled() {
    if (m_Group) m_Group->UnregisterToggle(*this);
}

void ToggleButton::SetGroup(ToggleButtonGroup* group) {
    if (m_Group) m_Group->UnregisterToggle(*this);
    m_Group = group;
    if (group && IsActiveAndEnabled()) group->RegisterToggle(*this);
}

void ToggleButton::Set(bool value, bool sendEvents) {
    if (value != m_IsOn) {
        m_IsOn = value;
        if (m_Group && value) {
            m_Group->NotifyToggleOn(*this);
        } else if (m_Group && !m_Group->AllowSwitchOff() && !m_Group->AnyTogglesOn()) {
            m_IsOn = true;  // one of them always is
            m_Group->NotifyToggleOn(*this);
        } else if (m_Group) {
            m_Group->NotifyToggleOff(*this);
        }
        if (sendEvents) onValueChanged(m_IsOn);
    }
    ShowState();
}
void ToggleButton::Flip() {
    Set(!m_IsOn);
}
void ToggleButton::SetQuietly(bool value) {
    m_IsOn = value;
    ShowState();
}

void ToggleButton::ShowState() {
    if (toggleButtonMode == ToggleButtonMode::View) {
        Object *shown = selectedView.get(), *hidden = deselectedView.get();
        if (!m_IsOn) std::swap(shown, hidden);
        if (shown) shown->SetActive(true);
        if (hidden) hidden->SetActive(false);
        return;
    }
    if (Image* image = spriteModeImage.get()) image->SetOverrideSprite(m_IsOn ? selectedSprite : Sprite());
    const std::string& text = m_IsOn ? selectedLabelText : deselectedLabelText;
    if (parts.selectedLabel && !text.empty()) parts.selectedLabel->SetText(text);
}

bool ToggleButton::IsInteractable() const {
    if (parts.selectedButton && !parts.selectedButton->IsInteractable()) return false;
    return !parts.deselectedButton || parts.deselectedButton->IsInteractable();
}
void ToggleButton::SetInteractable(bool on) {
    if (parts.selectedButton) parts.selectedButton->SetInteractable(on);
    if (parts.deselectedButton) parts.deselectedButton->SetInteractable(on);
}

void ToggleButton::SetLabels(const std::string& onLabel, const std::string& offLabel) {
    selectedLabelText = onLabel;
    deselectedLabelText = offLabel;
    if (parts.selectedLabel) parts.selectedLabel->SetText(onLabel);
    if (parts.deselectedLabel) parts.deselectedLabel->SetText(offLabel);
}

// ---- One that can be locked

void LockableToggleButton::OnCreated() {
    ToggleButton::OnCreated();
    SetLocked(m_Locked);
}

void LockableToggleButton::SetLocked(bool value) {
    m_Locked = value;
    if (Object* lock = lockedObject.get()) lock->SetActive(value);
    Set(IsOn() && !value);
}

void LockableToggleButton::ShowState() {
    ToggleButton::ShowState();
    if (!m_Locked) return;
    if (Object* view = selectedView.get()) view->SetActive(false);
    if (Object* view = deselectedView.get()) view->SetActive(false);
}

void LockableToggleButton::SetLabels(const std::string& onLabel, const std::string& offLabel) {
    ToggleButton::SetLabels(onLabel, offLabel);
    Text* label = lockedObject ? lockedObject.get()->GetInChildren<Text>(true) : nullptr;
    if (label) label->SetText(offLabel);
}

// ---- Page

void UITab::Listen(ToggleButton* button) {
    if (run.openTabButton) run.openTabButton->onValueChanged.RemoveAllOf(this);
    run.openTabButton = button;
    if (button) button->onValueChanged.Add<&UITab::OnTabChangedState>(this);
}
void UITab::SetOpenTabButton(ToggleButton* button) {
    Listen(button);
    if (run.initialized || !object->IsActive()) FollowButton();  // a hidden tab does not get its OnStart
}

void UITab::OnStart() {
    run.initialized = true;
    FollowButton();
}
void UITab::OnEnabled() {
    if (run.initialized) FollowButton();
}
void UITab::FollowButton() {
    if (run.openTabButton) run.shouldBeActive = run.openTabButton->IsOn();
    UpdateActiveState();
}

void UITab::OnTabChangedState(bool newState) {
    run.shouldBeActive = newState;
    UpdateActiveState();
}
void UITab::UpdateActiveState() {
    if (object->IsActive() == run.shouldBeActive) return;
    object->SetActive(run.shouldBeActive);
    onActivated();
}

// ---- Group

void ToggleButtonGroup::OnCreated() {
    for (const auto& toggle : toggleButtons) {
        if (toggle) toggle.get()->SetGroup(this);
    }
    for (size_t i = 0; i < std::min(tabs.size(), toggleButtons.size()); ++i) {
        if (tabs[i]) tabs[i].get()->Listen(toggleButtons[i].get());
    }
}
void ToggleButtonGroup::OnStart() {  // only now does the screen listen for the page that opens
    for (const auto& tab : tabs) {
        if (tab) tab.get()->FollowButton();
    }
}

void ToggleButtonGroup::RegisterToggle(ToggleButton& toggle) {
    if (!Contains(run.toggles, &toggle)) {
        const bool gaveWay = toggle.IsOn() && AnyTogglesOn();  // another one came on while it was hidden
        run.toggles.push_back(&toggle);
        if (gaveWay) {
            toggle.SetQuietly(false);
            toggle.onValueChanged(false);
        }
    }
    Sort();
}
void ToggleButtonGroup::UnregisterToggle(ToggleButton& toggle) {
    std::erase(run.toggles, &toggle);
    Sort();
}
void ToggleButtonGroup::Sort() {
    std::erase_if(run.toggles, [](const auto& toggle) { return !toggle; });
    std::stable_sort(run.toggles.begin(), run.toggles.end(), [](const auto& a, const auto& b) {
        return a->object->SiblingIndex() < b->object->SiblingIndex();
    });
}

ToggleButton* ToggleButtonGroup::GetToggleButtonByIndex(int index) const {
    return index >= 0 && index < ToggleCount() ? run.toggles[index].get() : nullptr;
}
bool ToggleButtonGroup::AnyTogglesOn() const {
    return std::any_of(run.toggles.begin(), run.toggles.end(), [](const auto& t) { return t && t->IsOn(); });
}

void ToggleButtonGroup::NotifyToggleOn(ToggleButton& toggle) {
    const auto members = run.toggles;  // listeners may show and hide them
    for (const auto& member : members) {
        if (member && member.get() != &toggle) member->Set(false);
    }
    const auto found = std::find(run.toggles.begin(), run.toggles.end(), &toggle);
    onMemberChanged(found == run.toggles.end() ? -1 : static_cast<int>(found - run.toggles.begin()));
}
void ToggleButtonGroup::NotifyToggleOff(ToggleButton&) {
    if (m_AllowSwitchOff) onMemberChanged(-1);
}

void ToggleButtonGroup::SetAllTogglesOff() {
    const bool allowed = std::exchange(m_AllowSwitchOff, true);
    const auto members = run.toggles;
    for (const auto& member : members) {
        if (member) member->Set(false);
    }
    m_AllowSwitchOff = allowed;
    onMemberChanged(-1);
}

void ToggleButtonGroup::SetToggleOn(int toggleIndex, bool sendEvents) {
    const Ref<ToggleButton> chosen = GetToggleButtonByIndex(toggleIndex);
    if (!chosen) return;
    if (sendEvents) {
        chosen->Set(true);
    } else {
        chosen->SetQuietly(true);
    }
    for (const auto& member : run.toggles) {
        if (member && member != chosen) member->SetQuietly(false);
    }
}

void ToggleButtonGroup::HideAllToggles() {
    const auto members = run.toggles;  // those that are hidden leave the list
    for (const auto& member : members) {
        if (member) member->object->SetActive(false);
    }
}
void ToggleButtonGroup::HideUninteractableToggles() {
    const auto members = run.toggles;
    for (const auto& member : members) {
        if (member && !member->IsInteractable()) member->object->SetActive(false);
    }
}

void ToggleButtonGroup::SetToggleAllLabels(int toggleIndex, const std::string& labelText) {
    if (ToggleButton* toggle = GetToggleButtonByIndex(toggleIndex)) toggle->SetAllLabels(labelText);
}
