#include "social/FacebookNotificationRewardDialog.h"

#include <ranges>

#include "app/AudioService.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/Names.h"
#include "app/PlayerCache.h"
#include "app/TextArgument.h"
#include "engine/core/Join.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/displays/FacebookPlayerDisplay.h"
#include "ui/widgets/lists/ScrollItemManager.h"

UI_TEMPLATE(FacebookNotificationRewardDialog, animator, collectButton, titleText, playerNameText, currencyDisplays,
            facebookPlayerDisplays, waitTimeBeforeOpening, appearAudio, openAudio)
UI_CALLS(FacebookNotificationRewardDialog, AssignRewards)
UI_TRIGGERS(FacebookNotificationRewardDialog, animator, {"ReadyToOpen", {}}, {"Disappear", {"AssignRewards"}})

void FacebookNotificationRewardDialog::Init(const CurrencyList& rewards, Players players,
                                            Action onNotificationDisplayed) {
    rewardCurrencies = rewards;
    heldBack = HeldBack(*globalContext->playerCurrencyService, rewards);
    playerInfos = std::move(players);
    AudioService::Instance().PlaySoundEffect(appearAudio);
    collectButton->SetAction<&FacebookNotificationRewardDialog::Close>(this);
    collectButton->SetInteractable(false);
    SetLocalisationText();
    StartRoutine(OpenAfterDelay(std::move(onNotificationDisplayed)));
}

void FacebookNotificationRewardDialog::SetLocalisationText() {
    titleText->SetText(Translate("FacebookNotificationDialog_FriendJoinedTitle"));
    collectButton->SetLabelText(Translate(rewardCurrencies.empty() ? "Standard_OK" : "Standard_Collect"));
}
Routine FacebookNotificationRewardDialog::OpenAfterDelay(Action onNotificationDisplayed) {
    co_await Wait{waitTimeBeforeOpening};
    animator->SetTrigger("ReadyToOpen");
    globalContext->playerCache->UpdateProfileImages();
    AudioService::Instance().PlaySoundEffect(openAudio);
    ShowCurrencies();
    ShowPlayers();
    collectButton->SetInteractable(true);
    onNotificationDisplayed();
}

void FacebookNotificationRewardDialog::ShowCurrencies() {
    const auto shown = rewardCurrencies | std::views::take(currencyDisplays.size());
    ShowEach(currencyDisplays, shown, [this](CurrencyDisplay& display, const CurrencyAmount& reward) {
        display.InitDependencies(*globalContext);
        display.ShowCurrency(reward, {.addCurrencyName = true, .showSingleAmount = true, .showAnimation = true});
    });
}

void FacebookNotificationRewardDialog::ShowPlayers() {
    const auto shown = playerInfos | std::views::take(std::min(MaxPlayersToShow, facebookPlayerDisplays.size()));
    std::vector<std::string> names;
    ShowEach(facebookPlayerDisplays, shown, [&](FacebookPlayerDisplay& display, const Shared<PlayerInfoTO>& player) {
        display.InitDependencies(*globalContext);
        display.Init(*globalContext->playerCache->GetPlayerData(player, true)->playerLandInfo);
        names.push_back(GetPlayerName(*globalContext->localisation, *player));
    });
    SetPlayerNameText(Join(names) + " ");
}
void FacebookNotificationRewardDialog::SetPlayerNameText(const std::string& names) {
    std::string text = TextArgument::Literal(names);
    if (playerInfos.size() > MaxPlayersToShow) {
        text += Translate("FacebookNotificationDialog_ExtraFriendCount", playerInfos.size() - MaxPlayersToShow);
    }
    playerNameText->SetText(text);
}

void FacebookNotificationRewardDialog::Close() {
    if (isClosing()) return;
    closing = true;
    animator->SetTrigger("Disappear");
}

void FacebookNotificationRewardDialog::ShowRewards() {
    if (rewardCurrencies.empty()) return CloseImmediate();
    ::ShowRewards(*globalContext, {.currencies = rewardCurrencies, .heldBack = heldBack},
                  Action::To<&FacebookNotificationRewardDialog::Reward_RoutineEnd>(this));
}
