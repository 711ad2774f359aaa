#include "ui/widgets/guides/CharacterMessageBubble.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/Pools.h"
#include "engine/device/Time.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "ui/effects/AnimatedQuestCharacter.h"

UI_TEMPLATE(CharacterMessageBubble, animator, background, closeButton, bubble, animatedCharacterParent, speakerImage,
            nextMessageIndicator, tapHint, places, transformsToFlip, nameSign, speakerNameText, messageText,
            minTimeBeforeClose)
UI_CALLS(CharacterMessageBubble, OnHidden)
UI_TRIGGERS(CharacterMessageBubble, animator, {"Appear", {}}, {"Next", {}}, {"Disappear", {"OnHidden"}},
            {"DisappearTop", {"OnHidden"}})

CharacterMessageBubble* CharacterMessageBubble::Create(GlobalContext& context, Object& parent, const char* path) {
    auto* bubble = Instantiate<CharacterMessageBubble>(*context.prefabPool->LoadPrefab(path), &parent);
    bubble->InitDependencies(context);
    return bubble;
}

void CharacterMessageBubble::OnCreated() {
    background->SetAction<&CharacterMessageBubble::OnClick>(this);
    closeButton->SetAction<&CharacterMessageBubble::OnClick>(this);
    bubble->SetActive(false);
    background->object->SetActive(false);
}

void CharacterMessageBubble::ShowMessage(const std::string& message, const std::string& speakerName, MessageLook look,
                                         Action whenHidden) {
    ShowMessages({message}, speakerName, look, std::move(whenHidden));
}

void CharacterMessageBubble::ShowMessages(std::vector<std::string> texts, const std::string& speakerName,
                                          MessageLook look, Action whenHidden) {
    if (texts.empty()) return;
    const bool isOther = speaker != speakerName;
    if (isOther) SetSpeaker(speakerName);
    Speak(std::move(texts), look, std::move(whenHidden), isOther);
}
void CharacterMessageBubble::ShowMessages(std::vector<std::string> texts, const Sprite& picture, MessageLook look,
                                          Action whenHidden) {
    if (texts.empty()) return;
    SetSpeaker({});
    speakerImage->SetSprite(picture);
    Speak(std::move(texts), look, std::move(whenHidden), true);
}

void CharacterMessageBubble::Speak(std::vector<std::string> texts, const MessageLook& look, Action whenHidden,
                                   bool isOther) {
    onMessageHidden.CallOff();
    onMessageHidden = Promise(std::move(whenHidden));
    messages = std::move(texts);
    const bool appears = !bubble->IsActive() || isOther;
    Arrange(look);
    bubble->SetActive(true);
    background->object->SetActive(look.showBackground);
    showingMessage = true;
    ShowNextMessage();
    if (appears) animator->SetTrigger("Appear");
}

void CharacterMessageBubble::SetSpeaker(const std::string& speakerName) {
    speaker = speakerName;
    const bool hasName = !speakerName.empty();
    nameSign->SetActive(hasName);
    speakerImage->object->SetActive(!hasName);
    animatedCharacterParent->DestroyChildren();
    if (!hasName) return;
    speakerNameText->SetText(globalContext->localisation->GetCharacterName(speakerName));
    const Object* figure = globalContext->prefabPool->LoadPrefab("QuestGivers/" + speakerName);
    auto* character = figure ? Instantiate<AnimatedQuestCharacter>(*figure, animatedCharacterParent.get()) : nullptr;
    if (character) character->Init();
}

void CharacterMessageBubble::Arrange(const MessageLook& look) {
    position = look.bubblePosition;
    bubble->SetParent(*places[static_cast<size_t>(position)]);
    const bool mirrored = look.speakerPosition == SpeakerPosition::Right;
    for (const auto& part : transformsToFlip) part->SetScale({mirrored ? -1.f : 1.f, 1.f});
}

void CharacterMessageBubble::ShowNextMessage() {
    messageText->SetText(messages.front());
    messages.erase(messages.begin());
    nextMessageIndicator->SetActive(!messages.empty());
    timeMessageShown = Time::Seconds();
    SetManualCloseEnabled(true);
    animator->SetTrigger("Next");
}

void CharacterMessageBubble::SetManualCloseEnabled(bool on) {
    manualCloseEnabled = on;
    bubble->Get<Group>()->catchesTouches = on;  // what cannot be tapped away is in nobody's way
    tapHint->SetActive(false);                  // it comes when the player hesitates
    tapHint->SetActive(on);
}

void CharacterMessageBubble::OnClick() {
    if (!manualCloseEnabled || !showingMessage || Time::Seconds() - timeMessageShown < minTimeBeforeClose) return;
    if (messages.empty()) {
        HideMessage();
    } else {
        ShowNextMessage();
    }
}

void CharacterMessageBubble::HideMessage() {
    if (!std::exchange(showingMessage, false)) return;
    animator->SetTrigger(position == BubblePosition::Bottom ? "Disappear" : "DisappearTop");
}
void CharacterMessageBubble::OnHidden() {
    if (showingMessage) return;  // the next message came while it was going
    bubble->SetActive(false);
    background->object->SetActive(false);
    std::exchange(onMessageHidden, {}).Keep();
}
