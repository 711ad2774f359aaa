#include "devtools/Pupil.h"

#include <array>
#include <set>

#include "app/GlobalContext.h"
#include "config/GameConfig.h"
#include "devtools/GameRun.h"
#include "devtools/Monkey.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Aim.h"
#include "engine/ui/Button.h"
#include "engine/ui/Pointer.h"
#include "game/board/MergePage.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "game/lands/BuildingActions.h"
#include "game/lands/LandViewPage.h"
#include "game/maps/WorldMapDialog.h"
#include "model/LandHelper.h"
#include "model/PlayerService.h"
#include "schema/board.h"
#include "schema/quests.h"
#include "tutorial/TutorialUIDialog.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/MainMenu.h"
#include "ui/main/NavigationBar.h"

MainDialog& Pupil::Main() const {
    return *run.Context().rootUI->GetMainDialog();
}

bool Pupil::LogIn() {
    constexpr int kSteps = 100;
    for (int i = 0; i < kSteps; ++i) {
        run.Advance(1);
        if (run.Context().rootUI->GetMainDialog() && !run.Find("LoginDialog")) return true;
        if (run.Find("IntroDialog")) {
            hasReadStory = true;
            DoNext();
        }
        for (const char* button : {"guestButton", "btnGuestLogin", "btnMockLogin"}) {
            if (run.Find(button) && run.Tap(button).empty()) break;
        }
    }
    return false;
}

std::string Pupil::PlayFirstSession(const std::function<std::string()>& interrupt) {
    constexpr int kSteps = 900;
    const auto player = [this]() -> const PlayerTO& { return *run.Context().player; };
    if (!LogIn()) return "the login does not end";
    std::set<std::string> done;
    std::string what;
    for (int i = 0; i < kSteps && player().coreInfo->landProgress->landNumber == 1; ++i) {
        const bool isTaught = PlayerService::HasCompletedInitialTutorial(player(), run.Context().Config());
        what = "in lesson " + std::to_string(player().gameData->completedTutorialStage) + " it " + DoNext();
        run.Advance(1);
        if (isTaught || !done.insert(what).second) continue;
        if (const std::string wrong = interrupt(); !wrong.empty()) return what + ": " + wrong;
    }
    return player().coreInfo->landProgress->landNumber == 2 ? "" : "the first land has no end: " + what;
}

std::string Pupil::KillGame() {
    run.Restart();
    hasReadStory = false;
    if (!LogIn()) return "the login does not end";
    return hasReadStory ? "the story is told again" : "";
}

void Pupil::Tap(const Object& element) {
    const Vec2 place = element.WorldRect().Center();
    Aim::Forget();  // who learns looks first, so the tap counts as meant
    run.GetApp().Pointer().Down(0, place);
    run.Advance(0.05);
    run.GetApp().Pointer().Up(0, place);
    run.Advance(0.1);
}

void Pupil::Drag(const Object& from, const Object& to) {
    constexpr int kSteps = 12;
    const Vec2 start = from.WorldRect().Center(), way = to.WorldRect().Center() - start;
    run.GetApp().Pointer().Down(0, start);
    for (int i = 1; i <= kSteps; ++i) {
        run.Advance(1.0 / 60);
        run.GetApp().Pointer().Move(0, start + way * (static_cast<float>(i) / kSteps));
    }
    run.Advance(0.2);  // the item lags behind the finger
    run.GetApp().Pointer().Up(0, start + way);
    run.Advance(0.1);
}

// Whether a lesson shows something that can be touched, also above the main screen.
bool Pupil::IsLedOn() const {
    const auto* overlay = run.Context().rootUI->GetDialog<TutorialUIDialog>();
    const Ref<Object> target = overlay && !overlay->IsHidden() && !overlay->ShownGuide().targets.empty()
                                   ? overlay->ShownGuide().targets.front()
                                   : nullptr;
    const Object* touched =
        target ? PointerInput::ObjectAt(run.GetApp().GetScene(), target->WorldRect().Center()) : nullptr;
    return touched && touched->IsBelow(*target);
}

std::string Pupil::FollowLesson() {
    const auto* overlay = run.Context().rootUI->GetDialog<TutorialUIDialog>();
    if (!overlay || overlay->IsHidden()) return {};
    const Guide& guide = overlay->ShownGuide();
    if (guide.gesture == Guide::Look) {
        if (!overlay->IsSpeaking()) return {};
        Tap(*overlay->object);
        return "reads";
    }
    const Ref<Object> target = guide.targets.front();
    if (!target) return {};
    const std::string name = PathOf(*target);
    if (guide.gesture == Guide::Drag) {
        Drag(*target, *guide.targets.back());
        return "drags " + name;
    }
    Tap(*target);
    if (guide.gesture == Guide::DoubleTap && target) Tap(*target);
    return "taps " + name;
}

// Presses the button that looks like the way out, or else the first; when that does not help, the others, too.
std::string Pupil::CloseWhatCame() {
    constexpr size_t kPatience = 3;
    std::vector<Object*> buttons = ReachableButtons(run.GetApp().GetScene());
    std::erase_if(buttons, [](const Object* button) { return !button->Get<Control>()->IsInteractable(); });
    if (buttons.empty()) {
        Tap(run.Context().rootUI->DialogLayer());
        return "taps anywhere";
    }
    const auto leadsOut = [](const Object* button) {
        return std::ranges::any_of(std::array{"close", "confirm", "collectAll", "collectButton", "claim", "finish"},
                                   [&](const char* start) { return button->name.starts_with(start); });
    };
    std::ranges::stable_partition(buttons, leadsOut);
    const size_t attempt = attempts++;
    const Object& button = *buttons[attempt % kPatience + 1 < kPatience ? 0 : attempt / kPatience % buttons.size()];
    const std::string name = PathOf(button);
    Tap(button);
    return "taps " + name;
}

std::string Pupil::Go(MainDialogPageType page) {
    const NavigationBarButton* button = Main().navigationBar().GetButtonByType(page);
    if (Main().CurrentPageType() == page || Main().isChangingPage()) return {};
    Tap(*button->object);
    return "goes to another page";
}

std::string Pupil::Build() {
    const GlobalContext& context = run.Context();
    const LandProgressTO& land = *context.Player().coreInfo->landProgress;
    const bool isComplete = PlayerService::IsLandCompleted(land.landNumber, land, context.Config());
    if (!isComplete && BuildingActions::NumLandUpgradesPlayerCanAfford(run.Context()) == 0) return {};
    if (std::string went = Go(MainDialogPageType::Land); !went.empty()) return went;
    LandViewPage* page = Main().GetPage<LandViewPage>();
    if (const auto* map = page->object->GetInChildren<WorldMapDialog>()) {  // the game began on it
        Tap(*map->GetCloseButton().object);
        return "leaves the map";
    }
    if (isComplete && run.Find("nextButton")) return run.Tap("nextButton").empty() ? "sails on" : "waits to sail on";
    if (isComplete || page->View()->IsUpgrading()) return "watches";
    const std::string cheapest = LandHelper::GetCheapestAvailableUpgradeID(land, context.Config());
    const LandBuildButton* button = page->GetBuildButtonForLandFeature(cheapest);
    if (button) Tap(*button->GetBuildButton().object);
    return "builds";
}

std::string Pupil::PlayBoard() {
    if (std::string went = Go(MainDialogPageType::Merge); !went.empty()) return went;
    if (run.Find("m_CompleteQuestButton") && run.Tap("m_CompleteQuestButton#1").empty()) return "delivers";
    const MergeGrid& board = Main().GetPage<MergePage>()->GetMergeGrid();
    const auto& views = board.allMergeItemViews();
    const bool isFull = !board.Items().DoesGridHaveEmptySpaces();
    const auto isOpen = [](const auto& view) { return view->mergeItemTO()->mergeItemStatus == MergeItemStatus::Open; };
    for (const auto& item : views) {
        constexpr auto kSpared = 2;  // kept of what somebody wants
        const std::string itemId = item->mergeItemTO()->groupIdAndLevel();
        const auto isSuch = [&](const auto& view) {
            return isOpen(view) && view->mergeItemTO()->groupIdAndLevel() == itemId;
        };
        const bool isSpare = std::ranges::count_if(views, isSuch) > kSpared;
        if (!isFull && !isSpare && board.IsWantedByQuest(*item->mergeItemTO())) continue;
        for (const auto& twin : views) {
            if (!isOpen(item) || !item->mergeItemTO()->CanMerge(*twin->mergeItemTO(), run.Context().Config())) continue;
            Drag(*item->object, *twin->object);
            return "merges";
        }
    }
    const Ref<Object> generator = HelpfulGenerator();
    if (!generator) return {};
    Tap(*generator);
    if (generator) Tap(*generator);
    return "generates";
}

// A generator that brings what a quest still lacks.
Object* Pupil::HelpfulGenerator() const {
    const GameConfig& config = run.Context().Config();
    const MergeGrid& board = Main().GetPage<MergePage>()->GetMergeGrid();
    for (const protobuf::Str& questId : run.Context().Player().gameData->activeQuests) {
        for (const protobuf::Str& itemId : config.GetQuestById(questId)->itemLevelsRequired) {
            const ItemLevelTemplate* wanted = config.GetMergeItemLevelById(itemId);
            const ItemLevelTemplate* generator = board.Items().FindGeneratorForGroup(wanted->GetID());
            Object* found = nullptr;
            bool isThere = false;
            for (const auto& view : board.allMergeItemViews()) {
                const MergeItemTO& item = *view->mergeItemTO();
                if (item.mergeItemStatus != MergeItemStatus::Open) continue;
                isThere = isThere || item.groupIdAndLevel() == itemId;
                if (generator && item.groupId == generator->GetID()) found = view->object;
            }
            if (!isThere && found) return found;
        }
    }
    return nullptr;
}

std::string Pupil::DoNext() {
    RootUI& rootUI = *run.Context().rootUI;
    if (!rootUI.GetMainDialog()) {  // the story is being told
        Tap(rootUI.DialogLayer());
        return "reads";
    }
    const bool isPrompted = rootUI.IsDialogOpen("NewsPromptDialog");  // it is in nobody's way
    if (!isPrompted && !rootUI.IsMainDialogTop() && !IsLedOn()) return CloseWhatCame();
    attempts = 0;
    if (std::string followed = FollowLesson(); !followed.empty()) return followed;
    if (Main().mainMenu().isOpen()) return run.Tap("closeMenuButton"), "closes the menu";
    const Object* hand = run.Find("TutorialPointer/pointerImageTransform");
    const auto* page = hand ? hand->GetInParents<MainDialogPage>() : nullptr;
    if (hand && (!page || page == Main().GetCurrentPage())) {
        Tap(*hand->Parent());
        return "taps what is pointed at";
    }
    const std::string built = Build();
    return built.empty() ? PlayBoard() : built;
}
