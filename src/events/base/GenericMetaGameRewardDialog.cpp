#include "events/base/GenericMetaGameRewardDialog.h"

#include "app/GlobalContext.h"
#include "engine/core/Assured.h"
#include "engine/ui/Widgets.h"
#include "ui/RootUI.h"
#include "ui/rewards/ShowRewards.h"

UI_TEMPLATE(GenericMetaGameRewardDialog, rewardOpen, rewardClosed, rewardSpritesOpen, rewardSpritesClosed)
UI_CALLS(GenericMetaGameRewardDialog, AssignRewards)

void GenericMetaGameRewardDialog::Init(int rewardSpriteLevel, Action onAnimationEnd) {
    assignRewardAction = Assured(std::move(onAnimationEnd));
    SetRewardSprite(rewardSpriteLevel);
}
void GenericMetaGameRewardDialog::Init(int rewardSpriteLevel, const CurrencyList& currenciesToAssign,
                                       Action onShowRewardsEnd) {
    showRewardsEnd = Assured(std::move(onShowRewardsEnd));
    rewards = currenciesToAssign;
    heldBack = HeldBack(*globalContext->playerCurrencyService, rewards);
    SetRewardSprite(rewardSpriteLevel);
}

void GenericMetaGameRewardDialog::SetRewardSprite(int level) {
    const int last = static_cast<int>(std::min(rewardSpritesClosed.all.size(), rewardSpritesOpen.all.size())) - 1;
    if (last < 0) return;
    const size_t index = static_cast<size_t>(level < 1 ? last : std::min(level - 1, last));
    rewardOpen->SetSprite(rewardSpritesOpen.all[index]);
    rewardClosed->SetSprite(rewardSpritesClosed.all[index]);
}

void GenericMetaGameRewardDialog::AssignRewards() {
    if (const Action assign = std::exchange(assignRewardAction, {})) {
        assign();
        return Close();
    }
    ShowRewards(*globalContext, {.currencies = rewards, .heldBack = heldBack},
                Action::To<&GenericMetaGameRewardDialog::ShowRewardsEnd>(this));
}
void GenericMetaGameRewardDialog::ShowRewardsEnd() {
    std::exchange(showRewardsEnd, {})();
    CloseImmediate();  // its clip has put the present away
}

void GenericMetaGameRewardDialog::OnClosed() {
    std::exchange(assignRewardAction, {})();
    std::exchange(showRewardsEnd, {})();
}
