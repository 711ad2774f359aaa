#include "tutorial/IntroDialog.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/MusicPlayer.h"
#include "app/Names.h"
#include "config/GameConfigConstants.h"
#include "engine/core/Assured.h"
#include "engine/template/Values.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "schema/config.h"
#include "social/base/FacebookService.h"
#include "ui/RootUI.h"
#include "ui/ScreenTransitionDialog.h"
#include "ui/settings/LocalPlayerDisplay.h"

template <>
inline constexpr const char* kWantsOf<SpeakerPosition> = "Left or Right";
static bool ParseValue(SpeakerPosition& value, std::string_view text) {
    return ParseWord(value, text, {"Left", "Right"});
}

UI_TEMPLATE(IntroStage, speakerSpriteName, speakerPosition, eventAtStart, eventAtEnd, music, timeBeforeNextStage)
UI_TEMPLATE(IntroDialog, scene, stages, messageBubble, skipButton, localPlayerDisplay, newspaperNames,
            newspaperFormatter, introMusicClip, endingMusicClip, introLength, lineNumberIncludingPlayerName)
UI_CALLS(IntroDialog, OpenGame)
UI_TRIGGERS(IntroDialog, scene, {"Candles", {}}, {"Gulls", {}}, {"Aim", {}}, {"Attack", {}}, {"Again", {}},
            {"Rain", {}}, {"FirstPaper", {}}, {"SecondPaper", {}}, {"Ruins", {}}, {"Boat", {}}, {"ThirdPaper", {}},
            {"Promise", {}}, {"Hammer", {}})

void IntroDialog::Show(GlobalContext& context, bool isShort, Action whenClosed) {
    AnalyticsHelper::LogIntroEventStatic("start", context);
    const char* path = isShort ? GameConfigConstants::IntroDialogShortPath : GameConfigConstants::IntroDialogPath;
    if (!context.rootUI->OpenFrom<IntroDialog>(path, whenClosed, isShort)) whenClosed();
}

void IntroDialog::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    messageBubble->InitDependencies(context);
    localPlayerDisplay->InitDependencies(context);
}

void IntroDialog::Init(Action whenClosed, bool isShort) {
    const LocalisationRepository& texts = *globalContext->localisation;
    onScreenTransitionedToClose = std::move(whenClosed);
    messageSuffix = isShort ? "_Short" : "";
    const std::string name = newspaperFormatter.GetFormattedString(texts.GetTranslation("IntroDialog_Newspaper_Name"));
    for (const auto& text : newspaperNames) text->SetText(name);
    localPlayerDisplay->Init(*globalContext->player);
    globalContext->musicPlayer->PlayAudio(introMusicClip, true);
    skipButton->SetLabelText(texts.GetTranslation("Standard_Skip"));
    skipButton->SetAction<&IntroDialog::Skip>(this);

    const bool onlyShowsScene = globalContext->Config().root->skipIntroBeforeNamePopup;
    skipButton->object->SetActive(!onlyShowsScene);
    telling = StartLastingRoutine(onlyShowsScene ? ShowEnding() : Tell());
}

// ---- The story

Routine IntroDialog::Tell() {
    constexpr double kSecondsBefore = 0.8;  // to see where we are
    co_await Wait{kSecondsBefore};
    for (size_t i = 0; i < stages.size(); ++i) {
        const IntroStage& stage = *stages[i];
        co_await Read(stages[i], static_cast<int>(i) + 1);
        if (!stage.eventAtEnd.empty()) scene->SetTrigger(stage.eventAtEnd);
        if (stage.music) globalContext->musicPlayer->PlayAudio(stage.music, true);
        if (stage.timeBeforeNextStage < 0) co_return;
        co_await Wait{stage.timeBeforeNextStage};
    }
    OpenGame();
}

Routine IntroDialog::Read(Ref<IntroStage> stage, int number) {
    const LocalisationRepository& texts = *globalContext->localisation;
    const std::string key = "IntroDialogMessage_" + std::to_string(number) + messageSuffix;
    Ref<CharacterMessageBubble> bubble = messageBubble;
    std::string words = texts.GetTranslation(key);
    if (number == lineNumberIncludingPlayerName) {
        words = texts.GetFormattedTranslation(key, GetPlayerName(texts, *globalContext->player));
        defaultTextMessageBubble = CharacterMessageBubble::Create(*globalContext, *messageBubble->object->Parent(),
                                                                  "CharacterMessageBubbleWithDefaultText");
        defaultTextMessageBubble->object->SetSiblingIndex(messageBubble->object->SiblingIndex() + 1);
        bubble = defaultTextMessageBubble;
    }
    if (!stage->eventAtStart.empty()) scene->SetTrigger(stage->eventAtStart);
    Answer<bool> isRead;
    const MessageLook look{.speakerPosition = stage->speakerPosition, .showBackground = true};
    bubble->ShowMessage(words, stage->speakerSpriteName, look, AssuredAnswer(isRead));
    co_await isRead;
}

// ---- Its end

void IntroDialog::Skip() {
    skipButton->object->SetActive(false);
    AnalyticsHelper::LogIntroEventStatic("skip", *globalContext);
    telling.Stop();
    messageBubble->HideMessage();
    if (defaultTextMessageBubble) defaultTextMessageBubble->HideMessage();
    telling = StartLastingRoutine(ShowEnding());
}

// What the player must know of the story: help is needed here.
Routine IntroDialog::ShowEnding() {
    scene->SetTrigger("Promise");
    globalContext->musicPlayer->PlayAudio(endingMusicClip, true);
    co_await Wait{introLength};
    while (globalContext->facebookService->IsWaitingForUpdate()) co_await NextFrame{};
    OpenGame();
}

void IntroDialog::OpenGame() {
    skipButton->object->SetActive(false);
    const Action cover(this, [this] {
        const Action whenClosed = std::move(onScreenTransitionedToClose);
        CloseImmediate();
        whenClosed();
    });
    globalContext->rootUI->ShowDialog<ScreenTransitionDialog>("UI/ScreenTransitionDelayDialog")->Init(cover, {});
}
