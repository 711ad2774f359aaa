// The first event of a new player is explained on the board, where its candy turns up: first what it is for, later how
// it is used.
#include "analytics/AnalyticsHelper.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "config/GameConfigConstants.h"
#include "events/base/EventPopups.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameUI.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "model/MetaGameService.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/events.h"
#include "schema/rewards.h"
#include "tutorial/TriggeredTutorialStage.h"
#include "tutorial/TutorialUIDialog.h"
#include "ui/DialogQueue.h"

namespace {

class CandyTutorialStage : public TriggeredTutorialStage {
public:
    explicit CandyTutorialStage(GlobalContext& context) : TriggeredTutorialStage(context) { speaker = "quest_king"; }
    int32_t ShouldLaunchSources() const override {
        return TutorialTriggerSources::GameOpened | TutorialTriggerSources::NewMergeItem |
               TutorialTriggerSources::MergeItemLevelUp;
    }
    MainDialogPageType Page() const override { return MainDialogPageType::Merge; }
    bool ShouldLaunch() const override {  // not for candy that is left over: it waits for the next run
        return IsPastFirstEvents() || (HasReachedEvents() && IsCandyGood() && FindCandy());
    }
    Routine RunTutorial() final {  // players who are past the first events know it
        const auto* view = IsPastFirstEvents() ? nullptr : Board().GetView(FindCandy());
        if (view) co_await Explain(view->object);
    }

protected:
    virtual Item FindCandy() const = 0;
    virtual Routine Explain(Ref<Object> candy) = 0;

private:
    int32_t LandsBeyondFirstEvents() const {
        return globalContext.LandNumber() -
               globalContext.Config().root->newPlayerConfig->initialMetaGameEventSchedule->requiredLevelToStart;
    }
    bool HasReachedEvents() const { return LandsBeyondFirstEvents() >= 0; }
    bool IsPastFirstEvents() const { return LandsBeyondFirstEvents() > 0; }
    bool IsCandyGood() const {
        return MetaGameService::IsTutorialMetaGameInProgress(*globalContext.player, globalContext.Config(),
                                                             globalContext.serverTime->NowMs());
    }
};

class CandyMetaGameTutorialStage final : public CandyTutorialStage {
public:
    using CandyTutorialStage::CandyTutorialStage;
    std::string tutorialFlag() const override { return GameConfigConstants::CandyMetaGameTutorialFlag; }

protected:
    Item FindCandy() const override {
        return globalContext.mergeItemService->FindItem([this](const MergeItemTO& item) {
            return item.groupId == "candy" && item.mergeItemStatus == MergeItemStatus::Open &&
                   item.bubbleStartTime == 0 && !item.IsMaxLevel(globalContext.Config());
        });
    }
    Routine Explain(Ref<Object> candy) override;
};

Routine CandyMetaGameTutorialStage::Explain(Ref<Object> candy) {
    constexpr double kSeconds = 0.5;
    globalContext.analyticsHelper->LogPassiveTutorialStep("CandyMetaTutorial");
    co_await Pause(kSeconds);
    co_await SayAbout(candy, "Tutorial_CandyMeta_1");
    const auto open = [context = &globalContext](const Action& whenClosed) {
        const auto& first = context->Config().root->newPlayerConfig->initialMetaGameEventSchedule->durations;
        const MetaGameTemplate* event =
            first.empty() ? nullptr : context->Config().GetMetaGameById(first[0].metaGameId);
        if (!event || EventPopups::HasShownPopupThisWeek(*event, *context)) return;  // the player has opened it
        OpenEvent(*context, *event, {.onClosed = whenClosed, .openingOnLaunch = true});
    };
    globalContext.dialogQueue->AddPopupToQueueForPage({&globalContext, open}, MainDialogPageType::Merge);
    globalContext.analyticsHelper->LogPassiveTutorialStep("CandyMetaTutorialEnd");
}

class Candy2MetaGameTutorialStage final : public CandyTutorialStage {
public:
    using CandyTutorialStage::CandyTutorialStage;
    std::string tutorialFlag() const override { return GameConfigConstants::Candy2MetaGameTutorialFlag; }
    bool ShouldLaunch() const override {
        return PlayerService::HasCompletedTutorialFlag(*globalContext.player->gameData,
                                                       GameConfigConstants::CandyMetaGameTutorialFlag) &&
               CandyTutorialStage::ShouldLaunch();
    }

protected:
    Item FindCandy() const override { return FindItem("candy-5"); }
    Routine Explain(Ref<Object> candy) override;

private:
    Routine UseIt(Ref<Object> candy);
};

Routine Candy2MetaGameTutorialStage::Explain(Ref<Object> candy) {
    globalContext.analyticsHelper->LogPassiveTutorialStep("CandyMeta2Tutorial");
    co_await SayAbout(candy, "Tutorial_CandyMeta_2");
    if (candy) co_await UseIt(candy);
    globalContext.analyticsHelper->LogPassiveTutorialStep("CandyMeta2TutorialEnd");
}

// Gives up after a while: the player has heard it, and need not do it now.
Routine Candy2MetaGameTutorialStage::UseIt(Ref<Object> candy) {
    constexpr double kSeconds = 5;
    const auto used = std::make_unique<Witness>();
    Board().onItemGainedCurrency.Add({used.get(), [seen = used.get()](auto&&...) { seen->Note(); }});
    Overlay().ShowGuide({.gesture = Guide::DoubleTap, .targets = {candy}});
    const auto isUsed = [&used] { return used->hasSeen; };
    co_await Until(std::ref(isUsed), 0, kSeconds);
}

}  // namespace
TRIGGERED_TUTORIAL(16, CandyMetaGameTutorialStage)
TRIGGERED_TUTORIAL(17, Candy2MetaGameTutorialStage)
