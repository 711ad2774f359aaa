// What the player meets on the board: the first crate, tickets for the lucky wheel, boxes that grow spins, and the
// backpack beside it.
#include "analytics/AnalyticsHelper.h"
#include "config/GameConfig.h"
#include "engine/ui/Button.h"
#include "game/board/BackpackDialogOpener.h"
#include "game/board/BackpackInventoryPopup.h"
#include "game/board/MergePage.h"
#include "game/board/SelectedItemBar.h"
#include "game/board/items/MergeItemService.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "game/slot/SlotMachineMiniGameDialog.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "tutorial/TriggeredTutorialStage.h"
#include "tutorial/TutorialUIDialog.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

constexpr const char *kFreeSpin = "luckySpin-1", *kFullBox = "mysBox-3";

class BoardTutorialStage : public TriggeredTutorialStage {
public:
    using TriggeredTutorialStage::TriggeredTutorialStage;

protected:
    MergeItemService& Items() const { return *globalContext.mergeItemService; }
    Ref<Object> Shown(const Item& item) const {
        const auto* view = item ? Board().GetView(item) : nullptr;
        return view ? view->object : nullptr;
    }
    bool HasReached(int32_t land) const {
        return PlayerHelper::HasPlayerReachedLevel(*globalContext.Player().coreInfo, land);
    }
    const InitPlayerConfig& Start() const { return *globalContext.Config().root->newPlayerConfig; }
};

// ---- The first crate is opened for nothing

class CrateTutorialStage final : public BoardTutorialStage {
public:
    using BoardTutorialStage::BoardTutorialStage;
    std::string tutorialFlag() const override { return "CrateTutorial"; }
    int32_t ShouldLaunchSources() const override {
        return TutorialTriggerSources::GameOpened | TutorialTriggerSources::NewCrateAdded |
               TutorialTriggerSources::QuestCompleted;
    }
    bool ShouldLaunch() const override { return FindCrate() && Items().DoesGridHaveEmptySpaces(); }
    bool IsCompleted() const override {
        return BoardTutorialStage::IsCompleted() || !Items().CanRemoveMergeItemCooldownForFree();
    }
    Routine RunTutorial() override;

private:
    Item FindCrate() const;
    Routine Select(Item crate);
};

CrateTutorialStage::Item CrateTutorialStage::FindCrate() const {
    return Items().FindItem([this](const MergeItemTO& item) {
        const bool isCrate = item.generatorInfo && item.generatorInfo->generatorId.view().starts_with("crate");
        return isCrate && Items().IsItemCooldownActive(item);
    });
}

Routine CrateTutorialStage::RunTutorial() {
    constexpr double kSeconds = 0.5;
    const Item crate = FindCrate();
    co_await TurnTo(MainDialogPageType::Merge);
    globalContext.analyticsHelper->LogPassiveTutorialStep("CrateTutorialStart");
    Board().DeselectSelectedItem();
    co_await Pause(kSeconds);
    if (!co_await Select(crate)) co_return;
    const bool isUnlocked = co_await Press(&BoardPage().GetSelectedItemBar().GetUnlockButton());
    if (isUnlocked) globalContext.analyticsHelper->LogPassiveTutorialStep("CrateTutorialEnd");
}

// If the player drags the crate instead of tapping it, it is shown again in its new place.
Routine CrateTutorialStage::Select(Item crate) {
    const auto isSelected = [this, &crate] {
        const auto* view = Board().selectedMergeItem();
        return view && view == Board().GetView(crate);
    };
    while (!isSelected()) {
        Guide guide{.gesture = Guide::Tap};
        guide.targets.push_back(Shown(crate));
        auto selected = std::make_unique<Witness>();
        Board().onSelectedMergeItemChanged.Add<&Witness::Note>(selected.get());
        const bool isTouched = co_await Ask(std::move(guide), "Tutorial_FirstCrate_1", std::move(selected));
        if (!isTouched) co_await GiveUp();
    }
}

// ---- A ticket for the wheel, also while it is still in its crate

class FreeSpinTutorialStage final : public BoardTutorialStage {
public:
    FreeSpinTutorialStage(GlobalContext& context) : BoardTutorialStage(context) { speaker = "quest_king"; }
    std::string tutorialFlag() const override { return "FreeSpinTicketTutorial"; }
    int32_t ShouldLaunchSources() const override {
        return TutorialTriggerSources::GameOpened | TutorialTriggerSources::NewCrateAdded;
    }
    MainDialogPageType Page() const override { return MainDialogPageType::Merge; }
    bool ShouldLaunch() const override {
        return HasReached(Start().levelThatWheelUnlocks) && (FindCrate() || FindItem(kFreeSpin));
    }
    Routine RunTutorial() override;

private:
    Item FindCrate() const {  // that can be opened
        const Item crate = Items().GetCrateContainingItemWithID(kFreeSpin);
        return crate && Items().DoesGridHaveEmptySpaces() && Items().CanItemBeUsed(*crate) ? crate : Item();
    }
};

Routine FreeSpinTutorialStage::RunTutorial() {
    constexpr double kBefore = 0.5, kToAppear = 2;  // seconds
    globalContext.analyticsHelper->LogPassiveTutorialStep("FreeSpinTutorial");
    const Item crate = FindCrate();
    if (crate) {
        co_await Pause(kBefore);
        co_await DoubleTap(crate, "Tutorial_FreeSpin_1");
    }
    const auto isThere = [this] { return Shown(FindItem(kFreeSpin)) != nullptr; };
    co_await Until(std::ref(isThere), 0, kToAppear);
    const Item ticket = FindItem(kFreeSpin);
    const bool isUsed = ticket && co_await DoubleTap(ticket, "Tutorial_FreeSpin_2");
    if (isUsed) globalContext.analyticsHelper->LogPassiveTutorialStep("FreeSpinTutorialEnd");
}

// ---- The first mystery box, if boxes bring spins

class SlotItemTutorialStage : public BoardTutorialStage {
public:
    SlotItemTutorialStage(GlobalContext& context) : BoardTutorialStage(context) { speaker = "quest_king"; }
    std::string tutorialFlag() const override { return "SlotItemTutorial"; }
    int32_t ShouldLaunchSources() const override {
        return TutorialTriggerSources::GameOpened | TutorialTriggerSources::NewMergeItem |
               TutorialTriggerSources::MergeItemLevelUp;
    }
    MainDialogPageType Page() const override { return MainDialogPageType::Merge; }
    bool ShouldLaunch() const override { return FindItem("mysBox-1") && DoBoxesBringSpins(); }
    Routine RunTutorial() override {
        constexpr double kSeconds = 0.5;
        globalContext.analyticsHelper->LogPassiveTutorialStep("SlotItemTutorial");
        co_await Pause(kSeconds);
        co_await SayAbout(Shown(FindItem("mysBox-1")), "Tutorial_SlotItem_1");
        globalContext.analyticsHelper->LogPassiveTutorialStep("SlotItemTutorialEnd");
    }

protected:
    bool DoBoxesBringSpins() const {
        const GameConfig& config = globalContext.Config();
        const int32_t land = globalContext.LandNumber();
        const ItemLevelTemplate* level = config.GetMergeItemLevelById(kFullBox);
        const CurrencyAmount* reward =
            level ? config.GetRewardKeyCurrencyAmount(level->rewardKeyForGainCurrency, land) : nullptr;
        return HasReached(Start().levelThatSlotsUnlocks) && reward &&
               reward->currencyTemplateId == CurrencyHelper::CurrencyTemplateId(CurrencyType::Spins);
    }
};

// The first mystery box that is full of spins, and the slot machine that they are for
class SlotItem2TutorialStage final : public SlotItemTutorialStage {
public:
    using SlotItemTutorialStage::SlotItemTutorialStage;
    std::string tutorialFlag() const override { return "SlotItem2Tutorial"; }
    bool ShouldLaunch() const override {
        return PlayerService::HasCompletedTutorialFlag(*globalContext.player->gameData, "SlotItemTutorial") &&
               FindItem(kFullBox) && DoBoxesBringSpins();
    }
    Routine RunTutorial() override;
};

Routine SlotItem2TutorialStage::RunTutorial() {
    const Item box = FindItem(kFullBox);
    if (!box) co_return;
    globalContext.analyticsHelper->LogPassiveTutorialStep("SlotItem2Tutorial");
    const bool isOpened = co_await DoubleTap(box, "Tutorial_SlotItem_2");
    const bool isThere = isOpened && DoBoxesBringSpins() && co_await GoTo(MainDialogPageType::SlotMachine);
    if (!isThere) co_return;
    const auto* page = Main().GetPage<SlotMachineMiniGameDialog>();
    co_await Say("Tutorial_SlotItem_3");
    co_await SayAbout(page->SpinButton().object, "Tutorial_SlotItem_4");
    co_await SayAbout(page->TipsButton().object, "Tutorial_SlotItem_5");
    globalContext.analyticsHelper->LogPassiveTutorialStep("SlotItem2TutorialEnd");
}

// ---- The backpack: something goes in, and comes out again

class InventoryTutorialStage final : public BoardTutorialStage {
public:
    InventoryTutorialStage(GlobalContext& context) : BoardTutorialStage(context) { speaker = "quest_king"; }
    std::string tutorialFlag() const override { return "InventoryTutorialFlag"; }
    int32_t ShouldLaunchSources() const override {
        return TutorialTriggerSources::GameOpened | TutorialTriggerSources::NewMergeItem;
    }
    bool ShouldLaunch() const override {
        const Item item = Items().IsInventoryUnlocked() && !Items().InventoryFull() ? FindStorable() : Item();
        return item && item->groupIdAndLevel() != kFreeSpin;
    }
    Routine RunTutorial() override;

private:
    Item FindStorable() const { return Items().GetMergeItemThatCanGoIntoInventory(); }
    Routine Store(Item item);
};

Routine InventoryTutorialStage::RunTutorial() {
    constexpr double kToBeSeen = 1;  // seconds
    co_await TurnTo(MainDialogPageType::Merge);
    const Item item = FindStorable();
    Board().DeselectSelectedItem();  // this also hides the hand that helps on a full board
    BackpackDialogOpener& backpack = BoardPage().GetBackpack();
    backpack.SetOpeningEnabled(false);
    const bool isStored = item && co_await Store(item);
    backpack.SetOpeningEnabled(true);
    if (!isStored) co_return;
    CompleteTutorialStage();  // who leaves now has learnt what matters
    const bool isOpen = co_await Press(backpack.GetButton());
    if (isOpen) co_await UntilPopupIsOpen();
    const Ref popup = globalContext.rootUI->GetPopup<BackpackInventoryPopup>();
    if (!popup) co_return;
    const bool isOut = co_await Press(popup->GetFirstSlotWithItemButton(), "Tutorial_Inventory_2");
    if (isOut && popup) popup->Close();
    co_await Pause(kToBeSeen);  // back on the board, before popups that have waited come
}

Routine InventoryTutorialStage::Store(Item item) {
    Guide guide{.gesture = Guide::Drag, .targets = {Shown(item), BoardPage().GetBackpack().object}};
    guide.carried = Items().LevelOf(*item)->iconName;
    guide.isPossible = [this] { return !Items().InventoryFull(); };
    auto stored = std::make_unique<Witness>();
    Board().onItemMovedToInventory.Add<&Witness::Note>(stored.get());
    return Ask(std::move(guide), "Tutorial_Inventory_1", std::move(stored));
}

}  // namespace
TRIGGERED_TUTORIAL(15, FreeSpinTutorialStage)
TRIGGERED_TUTORIAL(18, SlotItemTutorialStage)
TRIGGERED_TUTORIAL(TriggeredTutorialStage::kOnlyWhenAskedFor, SlotItem2TutorialStage)
TRIGGERED_TUTORIAL(20, InventoryTutorialStage)
TRIGGERED_TUTORIAL(22, CrateTutorialStage)
