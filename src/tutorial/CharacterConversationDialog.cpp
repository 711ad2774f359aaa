#include "tutorial/CharacterConversationDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/Pools.h"
#include "engine/device/Time.h"
#include "engine/motion/Tweens.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "ui/effects/AnimatedQuestCharacter.h"
#include "ui/widgets/lists/AutoScroller.h"

UI_TEMPLATE(CharacterTutorialMessageElement, animator, animatedCharacterParent, speakerNameText, messageTextDisplay)
UI_TRIGGERS(CharacterTutorialMessageElement, animator, {"Disappear", {}})
UI_TEMPLATE(CharacterConversationDialog, closeButton, nextMessageIndicator, scroller, messageParent,
            firstSpeakerRowTemplate, otherSpeakerRowTemplate, minTimeBeforeClose, timeBetweenRemovingMessages)
UI_CALLS(CharacterConversationDialog, OnClick)

// ---- A row

void CharacterTutorialMessageElement::ShowMessage(GlobalContext& context, const CharacterMessage& said) {
    speakerNameText->SetText(context.localisation->GetCharacterName(said.assetName));
    messageTextDisplay->SetText(said.message);
    const Object* figure = context.prefabPool->LoadPrefab("QuestGivers/" + said.assetName);
    if (figure) Instantiate<AnimatedQuestCharacter>(*figure, animatedCharacterParent.get())->Init();
}
void CharacterTutorialMessageElement::HideMessage() {
    animator->SetTrigger("Disappear");
}

// ---- The dialog

void CharacterConversationDialog::OnCreated() {
    closeButton->SetAction<&CharacterConversationDialog::Close>(this);
    closeButton->object->SetActive(false);
}
void CharacterConversationDialog::Init(const Conversation& conversation, Action whenClosed,
                                       const std::string& formatArg) {
    std::vector<CharacterMessage> said;
    for (const CharacterMessageConfig& line : conversation) {
        const LocalisationRepository& texts = *globalContext->localisation;
        const std::string id = line.messageId.str();
        said.push_back({line.assetName.str(),
                        formatArg.empty() ? texts.GetTranslation(id) : texts.GetFormattedTranslation(id, formatArg)});
    }
    Init(std::move(said), std::move(whenClosed));
}
void CharacterConversationDialog::Init(std::vector<CharacterMessage> conversation, Action whenClosed) {
    onClose = Promise(std::move(whenClosed));
    messages = std::move(conversation);
    if (messages.empty()) {
        CloseImmediate();
    } else {
        ShowNextMessage();
    }
}

void CharacterConversationDialog::ShowNextMessage() {
    const CharacterMessage said = std::move(messages.front());
    messages.erase(messages.begin());
    if (firstSpeakerName.empty()) firstSpeakerName = said.assetName;
    const auto& row = said.assetName == firstSpeakerName ? firstSpeakerRowTemplate : otherSpeakerRowTemplate;
    messageElements.push_back(row.Instantiate(messageParent.get()));
    messageElements.back()->ShowMessage(*globalContext, said);
    nextMessageIndicator->MoveToFront();  // below the latest one
    scroller->ScrollToBottom();
    timeMessageShown = Time::Seconds();
}

void CharacterConversationDialog::OnClick() {
    if (closing || Time::Seconds() - timeMessageShown < minTimeBeforeClose) return;
    if (!messages.empty()) return ShowNextMessage();
    if (closeButton->object->IsActive()) return Close();
    closeButton->object->SetActive(true);
    nextMessageIndicator->SetActive(false);
    timeMessageShown = Time::Seconds();  // a second quick tap does not close it unseen
}

void CharacterConversationDialog::Close() {
    if (std::exchange(closing, true)) return;
    messages.clear();
    closeButton->SetInteractable(false);
    StartRoutine(CloseWithAnimation());
}
// The latest message goes first. Those that have left the screen at the top take no time.
Routine CharacterConversationDialog::CloseWithAnimation() {
    const float top = object->WorldRect().max.y;
    for (size_t i = messageElements.size(); i-- > 0;) {
        messageElements[i]->HideMessage();
        if (messageElements[i]->object->WorldPosition().y < top) co_await Wait{timeBetweenRemovingMessages};
    }
    Tweens::Alpha(*object, 0, 0.2f, {.whenDone = {this, [this] { CloseImmediate(); }}});
}
void CharacterConversationDialog::OnClosed() {
    std::exchange(onClose, {}).Keep();
}
