// A short notice that comes and goes by itself; the theme has it as `notice`. Most say why something does not go, and
// sound like it:
//
//     messageDisplayer: notice
//
//     messageDisplayer->ShowMessage(Translate("MergeGrid_GridFull"));
//     messageDisplayer->ShowSuccess(Translate("FriendsDialog_RequestSent"));
#pragma once

#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"

class SimpleAnimation;
struct StyleRef;

class MessageDisplayer : public Component {
    UI_COMPONENT(MessageDisplayer, Component)
public:
    void ShowMessage(const std::string& message) { Show(message, refusedAudio); }
    void ShowSuccess(const std::string& message) { Show(message, doneAudio); }
    void SetTextMaterial(const StyleRef& material);  // of this and all later messages; none: the text's own

protected:
    void OnCreated() override;

private:
    void Show(const std::string& message, const Sound& audio);
    void Hide();

    Sound refusedAudio, doneAudio;
    Ref<Text> messageText;
    Ref<SimpleAnimation> animator;  // its element is seen while a clip plays
};

// How long a text that goes by itself should stay.
float SecondsToRead(std::string_view text);
// The clip in which a short text comes and goes; a longer one stays until it can be read.
void PlayToBeRead(SimpleAnimation& notice, std::string_view text);
