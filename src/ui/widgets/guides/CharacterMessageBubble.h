// A character speaks to the player, one text after the other. A tap brings the next one, and after the last it goes.
//
//     const Ref bubble = CharacterMessageBubble::Create(context, layer);
//     bubble->ShowMessage(Translate("Tutorial_Build1"), "quest_builder", {.showBackground = true}, whenHidden);
#pragma once

#include "engine/core/Assured.h"
#include "engine/draw/Sprite.h"
#include "engine/template/Fields.h"
#include "ui/ContextUser.h"

class GlobalContext;

enum class SpeakerPosition { Left, Right };
enum class BubblePosition { Top, Bottom, SlotMachine };  // SlotMachine: below the balances

struct MessageLook {
    SpeakerPosition speakerPosition = SpeakerPosition::Left;
    BubblePosition bubblePosition = BubblePosition::Top;
    bool showBackground = false;  // the screen is dark, and a tap anywhere counts
};

class CharacterMessageBubble final : public Component, public ContextUser {
    UI_COMPONENT(CharacterMessageBubble, Component)
public:
    static CharacterMessageBubble* Create(GlobalContext& context, Object& parent,
                                          const char* path = "CharacterMessageBubble");

    // Replaces what is being said, whose callback is dropped.
    void ShowMessage(const std::string& message, const std::string& speakerName, MessageLook look = {},
                     Action whenHidden = {});
    void ShowMessages(std::vector<std::string> texts, const std::string& speakerName, MessageLook look = {},
                      Action whenHidden = {});
    // By somebody without a figure: a picture, and no name.
    void ShowMessages(std::vector<std::string> texts, const Sprite& picture, MessageLook look = {},
                      Action whenHidden = {});
    void HideMessage();
    bool IsSpeaking() const { return bubble->IsActive(); }  // also while it goes away
    void OnClick();                                         // a tap on it: the next text, or it goes
    void SetManualCloseEnabled(bool on);                    // off: until the next message taps go to what is behind

    void OnHidden();  // called by the clips

protected:
    void OnCreated() override;

private:
    void Speak(std::vector<std::string> texts, const MessageLook& look, Action whenHidden, bool isOther);
    void ShowNextMessage();
    void SetSpeaker(const std::string& speakerName);
    void Arrange(const MessageLook& look);

    Ref<Animator> animator;
    Ref<CustomButton> background, closeButton;
    Ref<Object> bubble, animatedCharacterParent, nextMessageIndicator, tapHint;
    std::vector<Ref<Object>> places;            // of the bubble, by BubblePosition
    std::vector<Ref<Object>> transformsToFlip;  // mirrored for a speaker on the right; another one turns the texts back
    Ref<Image> speakerImage;                    // in place of the figure
    Ref<Object> nameSign;
    Ref<Text> speakerNameText, messageText;
    float minTimeBeforeClose = 0.2f;  // seconds in which a tap was meant for what was there before

    std::vector<std::string> messages;  // still to come
    std::string speaker;
    BubblePosition position = BubblePosition::Top;
    Promise onMessageHidden;
    double timeMessageShown = 0;
    bool manualCloseEnabled = true, showingMessage = false;
};
