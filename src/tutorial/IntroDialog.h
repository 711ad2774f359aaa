// The story that somebody sees who starts the game for the first time: characters speak, and between their words the
// town is seen, what becomes of it, and who comes to help. It ends under a wave, behind which the main screen opens.
//
// The texts are IntroDialogMessage_1, _2 ..., in the short version IntroDialogMessage_1_Short ... The templates say who
// speaks them and what is seen with them.
#pragma once

#include "app/RichTextFormatter.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "ui/UIDialog.h"
#include "ui/widgets/guides/CharacterMessageBubble.h"

class LocalPlayerDisplay;

// Somebody says something, until the player has read it.
class IntroStage final : public Component {
    UI_COMPONENT(IntroStage, Component)
public:
    std::string speakerSpriteName;
    SpeakerPosition speakerPosition = SpeakerPosition::Left;
    std::string eventAtStart, eventAtEnd;  // clips of the scene: with the words, and after them
    Sound music;                           // from the end on; none: as before
    float timeBeforeNextStage = 0;         // seconds in which nobody speaks; below 0: until a clip calls OpenGame
};

class IntroDialog final : public GameUIDialog {
    UI_COMPONENT(IntroDialog, GameUIDialog)
public:
    // The callback is dropped when another login closes all screens.
    static void Show(GlobalContext& context, bool isShort, Action whenClosed);

    void InitDependencies(GlobalContext& context) override;
    void Init(Action whenClosed, bool isShort);
    void OpenGame();

private:
    Routine Tell();
    Routine Read(Ref<IntroStage> stage, int number);
    void Skip();
    Routine ShowEnding();

    Ref<Animator> scene;
    std::vector<Ref<IntroStage>> stages;
    Ref<CharacterMessageBubble> messageBubble;
    Ref<CustomButton> skipButton;
    Ref<LocalPlayerDisplay> localPlayerDisplay;
    std::vector<Ref<Text>> newspaperNames;
    RichTextFormatter newspaperFormatter;
    Sound introMusicClip, endingMusicClip;
    float introLength = 4;  // seconds that the ending is seen by who has skipped the rest
    int lineNumberIncludingPlayerName = 18;

    Ref<CharacterMessageBubble> defaultTextMessageBubble;
    Action onScreenTransitionedToClose;
    std::string messageSuffix;
    RoutineHandle telling;
};
