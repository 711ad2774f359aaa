#include "social/HugRewardNotificationDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/GenericMetaGameRewardDialog.h"
#include "events/base/MetaGameProgressDisplayManager.h"
#include "game/board/MetaGameManager.h"
#include "model/MetaGameService.h"
#include "schema/currency_types.h"
#include "ui/RootUI.h"
#include "ui/rewards/ShowRewards.h"

UI_TEMPLATE(HugRewardNotificationDialog, rewardText)

void HugRewardNotificationDialog::Init(const CurrencyList& rewards, Players players, Action onNotificationDisplayed,
                                       int32_t rewardIndex) {
    prizeIndex = rewardIndex;
    FacebookNotificationRewardDialog::Init(rewards, std::move(players), std::move(onNotificationDisplayed));
}

void HugRewardNotificationDialog::SetLocalisationText() {
    titleText->SetText(Translate("Hugs_NotificationTitle"));
    collectButton->SetLabelText(Translate("Standard_Collect"));
}

void HugRewardNotificationDialog::SetPlayerNameText(const std::string& names) {
    const LocalisationRepository& texts = *globalContext->localisation;
    const size_t count = playerInfos.size();
    playerNameText->SetText(count > MaxPlayersToShow
                                ? texts.GetFormattedTranslation("HugsNotificationDialog_NameMainTextMultiple", names,
                                                                count - MaxPlayersToShow)
                                : texts.GetFormattedTranslation("HugsNotificationDialog_NameMainTextSingle", names));
    rewardText->SetText(count < 2 ? Translate("HugsNotificationDialog_HugSingle")
                                  : texts.GetFormattedTranslation("HugsNotificationDialog_HugMultiple", count));
}

void HugRewardNotificationDialog::FlyHearts(const Action& whenSeen) const {
    constexpr int kHearts = 10;
    const MetaGameManager* events = MetaGameManager::Of(*globalContext);
    const auto* event = MetaGameService::GetCurrentMetaGameOfType<FriendMessageMetaGameTemplate>(
        *globalContext->player, globalContext->Config(), globalContext->serverTime->NowMs());
    if (!events || !event) return whenSeen();
    events->displayManager().ShowCounted(*event, CurrencyType::HugEvent, kHearts, *rewardText->object, whenSeen);
}

void HugRewardNotificationDialog::ShowRewards() {
    const bool hasPrize = !rewardCurrencies.empty();
    FlyHearts(hasPrize ? Action::To<&HugRewardNotificationDialog::OpenPresent>(this) : Action());
    if (!hasPrize) CloseImmediate();
}
void HugRewardNotificationDialog::OpenPresent() {
    globalContext->rootUI->Open<GenericMetaGameRewardDialog>(prizeIndex + 1,
                                                             Action::To<&HugRewardNotificationDialog::FlyPrize>(this));
}
void HugRewardNotificationDialog::FlyPrize() {
    ::ShowRewards(*globalContext, {.currencies = rewardCurrencies, .heldBack = heldBack, .showRewardCard = false},
                  Action::To<&HugRewardNotificationDialog::CloseImmediate>(this));
}
