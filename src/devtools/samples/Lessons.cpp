#include "app/LocalisationRepository.h"
#include "devtools/LookSamples.h"
#include "engine/template/Templates.h"
#include "game/board/MergePage.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridCell.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "ui/FeatureUnlockedDialog.h"
#include "ui/MainDialog.h"
#include "ui/widgets/guides/HighlightWindow.h"
#include "ui/widgets/guides/SolutionDirectionIndicator.h"
#include "ui/widgets/guides/TutorialPointer.h"

namespace {

void Announce(GlobalContext& context, const std::string& path, const char* message) {
    context.rootUI->ShowDialogByDefault<FeatureUnlockedDialog>(path)->Init(
        context.localisation->GetTranslation("Standard_NewFeatureUnlocked"),
        context.localisation->GetTranslation(message));
}

// A part of the board is framed; one hand drags from cell to cell, another one taps twice.
void ShowLesson(GlobalContext& context, const std::string& path) {
    MainDialog& mainDialog = *context.rootUI->GetMainDialog();
    mainDialog.SetPageImmediate(MainDialogPageType::Merge);
    const MergeGrid& grid = mainDialog.GetPage<MergePage>()->GetMergeGrid();
    const auto cell = [&](int x, int y) -> Object& {
        Position position;
        position.x = x, position.y = y;
        return *grid.GetCell(position)->object;
    };
    Object* lesson = Instantiate(*Templates::Find(path), &context.rootUI->DialogLayer());
    lesson->GetInChildren<HighlightWindow>()->HighlightObjects(cell(1, 3), cell(4, 4));
    lesson->GetInChildren<SolutionDirectionIndicator>()->Animate(cell(2, 3).WorldRect().Center(),
                                                                 cell(3, 3).WorldRect().Center());
    lesson->GetInChildren<TutorialPointer>()->ShowPointer(cell(1, 4));
}

}  // namespace

LOOK_SAMPLE(LessonAlive, "Samples/Lessons/Alive", ShowLesson)
LOOK_SAMPLE(FriendsUnlocked, "UI/FeatureUnlockedDialogs/FriendsUnlockedTutorialDialog",
            [](GlobalContext& context, const std::string& path) {
                Announce(context, path, "Tutorial_InviteFriend_Detail");
            })
LOOK_SAMPLE(AdPoolUnlocked, "UI/FeatureUnlockedDialogs/AdPoolUnlockedTutorialDialog",
            [](GlobalContext& context, const std::string& path) {
                Announce(context, path, "Tutorial_AdPoolUnlocked_Message");
            })
