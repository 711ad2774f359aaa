#include "game/slot/SlotTutorialStage.h"

#include "analytics/AnalyticsHelper.h"
#include "engine/device/Random.h"
#include "game/combat/AttackDialog.h"
#include "game/combat/RaidDialog.h"
#include "game/combat/TargetPlayerDisplay.h"
#include "game/lands/LandFeatureIcon.h"
#include "game/lands/LandView.h"
#include "game/lands/LandViewController.h"
#include "game/slot/SlotMachineMiniGameDialog.h"
#include "schema/config.h"
#include "schema/slot.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

SlotMachineMiniGameDialog& SlotTutorialStage::SlotPage() const {
    return *Main().GetPage<SlotMachineMiniGameDialog>();
}

Routine SlotTutorialStage::ExplainResult() {
    co_await ShowSpinCompleteMessage();
    LetPlay();
}

// A fight that never opens holds nobody up.
Routine SlotTutorialStage::UntilOpen(std::string dialogId) {
    constexpr double kSeconds = 10;
    const auto isOpen = [this, &dialogId] { return globalContext.rootUI->IsDialogOpen(dialogId); };
    co_await Until(std::ref(isOpen), 0, kSeconds);
}

Routine SlotTutorialStage::PointAtPlace(Ref<Object> fight) {
    const Ref<LandViewController> land = fight->GetInChildren<LandViewController>(true);
    const auto canChoose = [&land] { return !land || (land->View() && land->View()->IsShowingLandFeatureIcons()); };
    co_await Until(std::ref(canChoose));
    if (!land) co_return;
    const auto places = land->View()->GetAllLandFeatureIcons();
    if (places.empty()) co_return;
    const auto chosen = std::make_unique<Witness>();
    for (const auto& place : places) place->AddListener(Action::To<&Witness::Note>(chosen.get()));
    const Ref<Object> suggested = places[Random::Below(static_cast<int>(places.size()))]->object;
    while (suggested && !chosen->hasSeen) {
        if (suggested->IsActive()) PointAt(suggested);  // they appear one after the other
        co_await NextFrame{};
    }
    PointAt({});
}

namespace {

class SlotAttackTutorialStage : public SlotTutorialStage {
public:
    using SlotTutorialStage::SlotTutorialStage;
    Routine ShowSpinCompleteMessage() override { return SayAbout(&SlotPage().Reels(), "Tutorial_Attack_Message"); }
    Routine RunTutorial() override { return Attack(true, "Complete Attack Via Slot"); }

protected:
    Routine Attack(bool showsWhere, const char* step);
};

Routine SlotAttackTutorialStage::Attack(bool showsWhere, const char* step) {
    co_await UntilOpen("AttackDialog");
    const Ref<AttackDialog> fight = globalContext.rootUI->GetDialog<AttackDialog>();
    if (!fight) co_return;
    fight->SetCanChoosePlayer(false);
    if (showsWhere) co_await PointAtPlace(fight->object);
    while (fight) co_await NextFrame{};
    globalContext.analyticsHelper->LogPassiveTutorialStep(step);
}

class SlotAttackTutorialStage2 final : public SlotAttackTutorialStage {
public:
    using SlotAttackTutorialStage::SlotAttackTutorialStage;
    Routine ShowSpinCompleteMessage() override { co_return; }
    Routine RunTutorial() override { return Attack(false, "Complete Attack Via Slot 2"); }
};

class SlotRaidTutorialStage final : public SlotTutorialStage {
public:
    using SlotTutorialStage::SlotTutorialStage;
    Routine ShowSpinCompleteMessage() override;
    Routine RunTutorial() override;
};

Routine SlotRaidTutorialStage::ShowSpinCompleteMessage() {
    globalContext.analyticsHelper->LogPassiveTutorialStep("Spin With Raid Result");
    co_await SayAbout(&SlotPage().Reels(), "Tutorial_Raid_Message");
    co_await SayAbout(SlotPage().TargetPlayer().object, "Tutorial_Raid_Message2");
}

Routine SlotRaidTutorialStage::RunTutorial() {
    co_await UntilOpen("RaidDialog");
    const Ref<RaidDialog> fight = globalContext.rootUI->GetDialog<RaidDialog>();
    if (!fight) co_return;
    co_await PointAtPlace(fight->object);
    while (fight) co_await NextFrame{};
    globalContext.analyticsHelper->LogPassiveTutorialStep("Complete Raid");
}

class SlotShieldTutorialStage final : public SlotTutorialStage {
public:
    using SlotTutorialStage::SlotTutorialStage;
    Routine ShowSpinCompleteMessage() override {
        globalContext.analyticsHelper->LogPassiveTutorialStep("Spin With Shield Result");
        co_await SayAbout(&SlotPage().Reels(), "Tutorial_Shield_Message");
    }
};

}  // namespace

// But not after the last written turn: who has had that one is a beginner no longer.
Routine SlotTutorialStage::ExplainAnew(GlobalContext* context) {
    const auto& written = context->Config().root->newPlayerConfig->tutorialSlotResults;
    const int32_t used = context->Player().gameData->usedTutorialSlotResults;
    if (used <= 0 || used >= static_cast<int32_t>(written.size())) co_return;
    const std::unique_ptr<SlotTutorialStage> lesson = Make(*context, written[used - 1].tutorialStageId);
    if (lesson) co_await lesson->RunTutorial();
}

std::unique_ptr<SlotTutorialStage> SlotTutorialStage::Make(GlobalContext& context, std::string_view stageId) {
    if (stageId == "SpinAttack1") return std::make_unique<SlotAttackTutorialStage>(context);
    if (stageId == "SpinAttack2") return std::make_unique<SlotAttackTutorialStage2>(context);
    if (stageId == "SpinRaid1") return std::make_unique<SlotRaidTutorialStage>(context);
    if (stageId == "SpinShield") return std::make_unique<SlotShieldTutorialStage>(context);
    return nullptr;
}
