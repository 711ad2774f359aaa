#include "tutorial/TutorialSteps.h"

#include "app/LocalisationRepository.h"
#include "app/Pools.h"
#include "config/GameConfig.h"
#include "engine/ui/Button.h"
#include "game/board/MergePage.h"
#include "game/combat/AttackRaidService.h"
#include "schema/currency.h"
#include "tutorial/CharacterConversationDialog.h"
#include "tutorial/TutorialUIDialog.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/NavigationBar.h"
#include "ui/widgets/guides/TutorialPointer.h"

bool TutorialSteps::MayLessonBegin(const GlobalContext& context) {
    return !context.attackRaidService->IsFightDue() && context.dialogQueue->MayOthersBegin();
}

MainDialog& TutorialSteps::Main() const {
    return *globalContext.rootUI->GetMainDialog();
}
MergePage& TutorialSteps::BoardPage() const {
    return *Main().GetPage<MergePage>();
}
MergeGrid& TutorialSteps::Board() const {
    return BoardPage().GetMergeGrid();
}
TutorialUIDialog& TutorialSteps::Overlay() const {
    return *globalContext.rootUI->Open<TutorialUIDialog>();
}
std::string TutorialSteps::IconOf(std::string_view currencyId) const {
    const CurrencyTemplate* currency = globalContext.Config().GetCurrencyById(currencyId);
    return currency && !currency->iconName.empty() ? "<sprite name=" + currency->iconName + ">" : "";
}
std::string TutorialSteps::Text(const std::string& words) const {
    std::string text;
    return globalContext.localisation->TryGetTranslation(words, text) ? text : words;
}

// ---- Steps

Routine TutorialSteps::SayAll(std::vector<std::string> words, Ref<Object> about) {
    const Ref<TutorialUIDialog> overlay = &Overlay();
    Guide guide;
    if (about) guide.area = {about};
    overlay->ShowGuide(guide);
    for (std::string& text : words) text = Text(text);
    overlay->Speak(std::move(words), speaker, true);
    const auto isHeard = [&overlay] { return !overlay || !overlay->IsSpeaking(); };
    co_await Until(std::ref(isHeard));
    if (overlay) overlay->HideGuide();
}

Routine TutorialSteps::TalkAll(std::vector<std::string> words) {
    Overlay().HideGuide();
    std::vector<CharacterMessage> said;
    for (const std::string& text : words) said.push_back({speaker, Text(text)});
    const Ref<CharacterConversationDialog> talk =
        globalContext.rootUI->Open<CharacterConversationDialog>(std::move(said), Action());
    while (talk) co_await NextFrame{};
}

Routine TutorialSteps::Ask(Guide guide, std::string words, std::unique_ptr<Witness> done) {
    const Ref<TutorialUIDialog> overlay = &Overlay();
    overlay->ShowGuide(std::move(guide));
    if (!words.empty()) overlay->Speak({Text(words)}, speaker, false);
    do co_await NextFrame{};
    while (!done->hasSeen && overlay && !overlay->IsOutOfReach());
    if (overlay) overlay->HideGuide();
    if (!done->hasSeen) co_await GiveUp();
}

Routine TutorialSteps::Press(Ref<CustomButton> button, std::string words, Ref<Object> area) {
    auto press = std::make_unique<Witness>();
    Guide guide{.gesture = Guide::Tap};
    guide.targets.push_back(button ? button->object : nullptr);
    if (area) guide.area.push_back(area);
    if (button) button->onClick.Add<&Witness::Note>(press.get());
    return Ask(std::move(guide), std::move(words), std::move(press));
}

Routine TutorialSteps::GoTo(MainDialogPageType page) {
    if (Main().CurrentPageType() != page) {
        NavigationBarButton* button = Main().navigationBar().GetButtonByType(page);
        if (!button || !co_await Press(&button->Button())) co_await GiveUp();
    }
    while (Main().isChangingPage()) co_await NextFrame{};
    if (Main().CurrentPageType() != page) co_await GiveUp();
}

Routine TutorialSteps::TurnTo(MainDialogPageType page) {
    Overlay().HideGuide();
    if (!Main().GetPage(page)) co_await GiveUp();
    while (Main().CurrentPageType() != page || Main().isChangingPage()) {
        if (!Main().isChangingPage()) Main().SetPage(page);  // refused while the one that is shown is busy
        co_await NextFrame{};
    }
}

// ---- Between them

Routine TutorialSteps::UntilPopupIsOpen() {
    constexpr double kSeconds = 3;
    const auto isOpen = [this] { return globalContext.rootUI->GetPopup() != nullptr; };
    co_await Until(std::ref(isOpen), 0, kSeconds);
}
Routine TutorialSteps::Pause(double seconds) {
    Overlay().ShowGuide({});
    co_await Wait{seconds};
}
void TutorialSteps::PointAt(Ref<Object> target) {
    const UIDialog* screen = target ? target->GetInParents<UIDialog>() : nullptr;
    if (hint && (!screen || hint->object->Parent() != screen->object)) hint->object->Destroy();
    if (!screen) return;
    if (!hint) {
        const Object* prefab = globalContext.prefabPool->LoadPrefab("Tutorial/TutorialPointer");
        hint = Instantiate<TutorialPointer>(*prefab, screen->object);
    }
    hint->ShowPointer(*target);
    hint->UpdatePointerPosition(*target);
}
void TutorialSteps::LetPlay() {
    TutorialUIDialog::HideAll(globalContext);
}
