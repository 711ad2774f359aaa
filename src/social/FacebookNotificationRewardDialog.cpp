#include "social/FacebookNotificationRewardDialog.h"

#include "app/AudioService.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/TextArgument.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/PlayerCache.h"
#include "model/PlayerService.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/displays/FacebookPlayerDisplay.h"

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
    currencyDisplayManager = ScrollItemManager<CurrencyDisplay>(currencyDisplays);
    facebookPlayerDisplayManager = ScrollItemManager<FacebookPlayerDisplay>(facebookPlayerDisplays);
    SetLocalisationText();
    StartRoutine(OpenAfterDelay(std::move(onNotificationDisplayed)));
}

void FacebookNotificationRewardDialog::SetLocalisationText() {
    titleText->SetText(Translate("FacebookNotificationDialog_FriendJoinedTitle"));
    collectButton->SetLabelText(Translate("Standard_Collect"));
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
    const size_t count = std::min(rewardCurrencies.size(), currencyDisplays.size());
    currencyDisplayManager.GetScrollItems(static_cast<int>(count));
    for (size_t i = 0; i < count; ++i) {
        currencyDisplays[i]->InitDependencies(*globalContext);
        currencyDisplays[i]->ShowCurrency(rewardCurrencies[i], {.showSingleAmount = true, .showAnimation = true});
    }
}

void FacebookNotificationRewardDialog::ShowPlayers() {
    const size_t count = std::min({playerInfos.size(), MaxPlayersToShow, facebookPlayerDisplays.size()});
    facebookPlayerDisplayManager.GetScrollItems(static_cast<int>(count));
    std::string names;
    for (size_t i = 0; i < count; ++i) {
        const PlayerCache::Entry player = globalContext->playerCache->GetPlayerData(playerInfos[i], true);
        facebookPlayerDisplays[i]->InitDependencies(*globalContext);
        facebookPlayerDisplays[i]->Init(*player->playerLandInfo);
        names +=
            (names.empty() ? "" : ", ") + PlayerService::GetPlayerName(*globalContext->localisation, *playerInfos[i]);
    }
    SetPlayerNameText(names + " ");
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
    collectButton->SetInteractable(false);
    animator->SetTrigger("Disappear");
}

void FacebookNotificationRewardDialog::ShowRewards() {
    heldBack.LetGo();
    if (rewardCurrencies.empty()) return CloseImmediate();
    ::ShowRewards(*globalContext, {.currencies = rewardCurrencies},
                  Action::To<&FacebookNotificationRewardDialog::Reward_RoutineEnd>(this));
}
