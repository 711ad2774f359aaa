// Characters talk with each other: each tap brings what is said next, in a row of its own below the others. After the
// last one a button leads on.
//
//     rootUI->Open<CharacterConversationDialog>(conversation.messages, whenOver);
#pragma once

#include "engine/core/Assured.h"
#include "engine/template/Fields.h"
#include "schema/characters.h"
#include "ui/UIDialog.h"

class AutoScroller;

struct CharacterMessage {
    std::string assetName;  // of the speaker: "quest_builder"
    std::string message;
};

// A message of one of the characters.
class CharacterTutorialMessageElement final : public Component {
    UI_COMPONENT(CharacterTutorialMessageElement, Component)
public:
    void ShowMessage(GlobalContext& context, const CharacterMessage& said);
    void HideMessage();

private:
    Ref<Animator> animator;
    Ref<Object> animatedCharacterParent;
    Ref<Text> speakerNameText, messageTextDisplay;
};

class CharacterConversationDialog : public GameUIDialog {
    UI_COMPONENT(CharacterConversationDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/CharacterConversationDialog/CharacterConversationDialog";

    std::string GetDialogID() const override { return "TutorialMessageDialog"; }
    void Close() override;
    void OnClosed() override;

    using Conversation = protobuf::MessageList<CharacterMessageConfig>;
    // Each {0} of the texts becomes the argument, when there is one.
    void Init(const Conversation& conversation, Action whenClosed, const std::string& formatArg = {});
    void Init(std::vector<CharacterMessage> conversation, Action whenClosed);

protected:
    void OnCreated() override;

private:
    void OnClick();
    void ShowNextMessage();
    Routine CloseWithAnimation();

    Ref<CustomButton> closeButton;
    Ref<AutoScroller> scroller;
    Ref<Object> messageParent, nextMessageIndicator;
    Template<CharacterTutorialMessageElement> firstSpeakerRowTemplate, otherSpeakerRowTemplate;
    float minTimeBeforeClose = 0.2f, timeBetweenRemovingMessages = 0.1f;  // seconds

    std::vector<CharacterMessage> messages;  // still to come
    std::vector<Ref<CharacterTutorialMessageElement>> messageElements;
    std::string firstSpeakerName;
    Promise onClose;
    double timeMessageShown = 0;
};
