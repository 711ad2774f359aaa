// The page of the merge board: the board, what waits beside it, the selected item below it, and help for a player whose
// board is full.
#pragma once

#include "engine/template/Fields.h"
#include "shop/OccasionalAdvert.h"
#include "ui/MainDialogPage.h"
#include "ui/RootUI.h"

class BackpackDialogOpener;
class CharacterMessageBubble;
class CrateHolderDisplay;
class MergeGrid;
class MergeGridItemViewBase;
class MergeSuggestionAnimationController;
class QuestManager;
class SelectedItemBar;
class SolutionDirectionIndicator;
class TutorialPointer;

class MergePage final : public MainDialogPage, public ICurrencyChangeListener {
    UI_COMPONENT(MergePage, MainDialogPage)
public:
    void InitPage() override;
    std::string SelectedItem() const override;
    bool CanChangePage() const override;
    bool IsWatched() const override;
    void PlayerCurrencyChanged(CurrencyType currencyType) override;
    MergeGrid& GetMergeGrid() const { return *mergeGrid; }
    QuestManager& GetQuestManager() const { return *questManager; }
    SelectedItemBar& GetSelectedItemBar() const { return *selectedItemBar; }
    CrateHolderDisplay& GetCrateHolderDisplay() const { return *crateHolderDisplay; }
    BackpackDialogOpener& GetBackpack() const { return *backpack; }

    void MakeRoomBesideQuests(float left, float right);  // widths that event icons take at the sides
    void RefreshCrateHolderVisibility();
    void SelectMergeItemForInventory();

protected:
    void OnPageActive() override;
    void OnPageInactive() override;

private:
    Ref<MergeGrid> mergeGrid;
    Ref<QuestManager> questManager;
    Ref<SelectedItemBar> selectedItemBar;
    Ref<CrateHolderDisplay> crateHolderDisplay;
    Ref<BackpackDialogOpener> backpack;
    Ref<MergeSuggestionAnimationController> suggestionAnimationController;
    Ref<TutorialPointer> sellItemPointer;
    Ref<SolutionDirectionIndicator> swipeIndicator;
    Ref<Object> normalBackgroundObj, backgroundParent;

    void ReloadPage();
    void CheckSpecialBackgroundAvailable();
    Routine WatchSeason();
    bool SetSpecialMergeGridSkin(const std::string& prefabName);

    // ---- The board is full, and nothing can be merged
    void RefreshSellPointer();
    void OnSelectedMergeItemChanged(const MergeGridItemViewBase* selected);
    void HideGuides();
    void SelectSellableMergeItem();
    bool ShowGridFullMessage();  // the first time: what to do is said before it is pointed at
    Routine GuideAfterAMoment();

    void OnQuestCompleted();

    std::string shownGround;  // empty: the normal one
    RoutineHandle guiding;
    OccasionalAdvert advertAfterQuest;
    Ref<CharacterMessageBubble> gridFullMessage;
};
