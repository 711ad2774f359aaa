#include "events/offers/OfferButtons.h"

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "model/MetaGameService.h"
#include "model/events/LadderRules.h"
#include "model/events/PiggyBankRules.h"
#include "ui/DialogQueue.h"

UI_TEMPLATE(LadderMetaGameButtonUpdater)
UI_TEMPLATE(PiggyBankButtonUpdater, notificationDot)

int64_t LadderMetaGameButtonUpdater::NotificationNumber() const {
    const auto* ladder = dynamic_cast<const LadderMetaGameTemplate*>(EventTemplate());
    return ladder && LadderRules(*ladder).HasFreeStage(*globalContext->player, globalContext->Config()) ? 1 : 0;
}

// ---- The piggy bank

int32_t PiggyBankButtonUpdater::PointsOfReachedGoal() const {
    const auto* bank = dynamic_cast<const PiggyBankMetaGameTemplate*>(EventTemplate());
    if (!bank) return 0;
    const int64_t saved = MetaGameService::GetProgressiveAmount(*globalContext->player, *bank, globalContext->Config(),
                                                                globalContext->serverTime->NowMs());
    const PiggyBankGoal* reached = PiggyBankRules(*bank).GetHighestAchievedGoal(saved);
    return reached ? reached->pointsRequired : 0;
}
bool PiggyBankButtonUpdater::IsFull() const {
    const auto* bank = dynamic_cast<const PiggyBankMetaGameTemplate*>(EventTemplate());
    return bank && previousGoal > 0 && previousGoal == PiggyBankRules(*bank).Capacity();
}

void PiggyBankButtonUpdater::Init(GlobalContext& context, const MetaGameTemplate& event) {
    MetaGameButtonUpdater::Init(context, event);
    previousGoal = PointsOfReachedGoal();
    notificationDot->SetActive(previousGoal > 0);
}
void PiggyBankButtonUpdater::UpdateProgressBar() {
    MetaGameButtonUpdater::UpdateProgressBar();
    const int32_t reached = PointsOfReachedGoal();
    if (reached <= std::exchange(previousGoal, reached)) return;
    notificationDot->SetActive(true);
    if (!IsFull()) return;
    // It opens on the board, where merges have filled it, but over nothing that the player has opened since.
    globalContext->dialogQueue->AddPopupToQueueForPage({this, [this](const Action&) { Open(); }},
                                                       MainDialogPageType::Merge);
}
void PiggyBankButtonUpdater::OnDialogOpened() {
    notificationDot->SetActive(false);
}
