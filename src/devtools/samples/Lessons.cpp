#include "app/LocalisationRepository.h"
#include "devtools/LookSamples.h"
#include "engine/template/Templates.h"
#include "game/board/MergePage.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridCell.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "tutorial/TutorialUIDialog.h"
#include "ui/FeatureUnlockedDialog.h"
#include "ui/MainDialog.h"
#include "ui/widgets/guides/TutorialPointer.h"

namespace {

void Announce(GlobalContext& context, const std::string& path, const char* message) {
    context.rootUI->OpenFrom<FeatureUnlockedDialog>(path,
                                                    context.localisation->GetTranslation("Standard_NewFeatureUnlocked"),
                                                    context.localisation->GetTranslation(message));
}

// Two of a kind on the board, and the hand that brings them together.
void ShowLesson(GlobalContext& context, const std::string&) {
    MainDialog& mainDialog = *context.rootUI->GetMainDialog();
    mainDialog.SetPageImmediate(MainDialogPageType::Merge);
    const MergeGrid& grid = mainDialog.GetPage<MergePage>()->GetMergeGrid();
    const auto cell = [&](int x, int y) { return Ref(grid.GetCell(Position(x, y))->object); };
    auto* overlay = context.rootUI->Open<TutorialUIDialog>();
    Guide guide{.gesture = Guide::Drag, .targets = {cell(2, 3), cell(3, 3)}, .area = {cell(1, 3), cell(4, 4)}};
    guide.carried = "bakery-3";
    overlay->ShowGuide(guide);
    overlay->Speak({context.localisation->GetTranslation("Tutorial_Merge_3")}, "quest_builder", false);
}

void ShowHand(GlobalContext& context, const std::string& path) {
    auto* hand = Instantiate<TutorialPointer>(*Templates::Find(path), &context.rootUI->DialogLayer());
    hand->ShowPointer(context.rootUI->DialogLayer());
}

}  // namespace

LOOK_SAMPLE(LessonHand, "Tutorial/TutorialPointer", ShowHand)
LOOK_SAMPLE(LessonOverlay, TutorialUIDialog::kTemplate, ShowLesson)
LOOK_SAMPLE(FriendsUnlocked, "UI/FeatureUnlockedDialogs/FriendsUnlockedTutorialDialog",
            [](GlobalContext& context, const std::string& path) {
                Announce(context, path, "Tutorial_InviteFriend_Detail");
            })
LOOK_SAMPLE(GiftingUnlocked, "UI/FeatureUnlockedDialogs/GiftingUnlockedTutorialDialog",
            [](GlobalContext& context, const std::string& path) {
                Announce(context, path, "Tutorial_GiftingUnlocked_Message");
            })
LOOK_SAMPLE(LeaderboardUnlocked, "UI/FeatureUnlockedDialogs/LeaderboardUnlockedTutorialDialog",
            [](GlobalContext& context, const std::string& path) {
                Announce(context, path, "Tutorial_LeaderboardUnlocked_Message");
            })
LOOK_SAMPLE(AdPoolUnlocked, "UI/FeatureUnlockedDialogs/AdPoolUnlockedTutorialDialog",
            [](GlobalContext& context, const std::string& path) {
                Announce(context, path, "Tutorial_AdPoolUnlocked_Message");
            })
