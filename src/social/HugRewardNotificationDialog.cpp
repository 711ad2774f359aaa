#include "social/HugRewardNotificationDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfigConstants.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/GenericMetaGameRewardDialog.h"
#include "ui/RootUI.h"

UI_TEMPLATE(HugRewardNotificationDialog, rewardText)

void HugRewardNotificationDialog::Init(const protobuf::MessageList<CurrencyAmount>& rewards, Players players,
                                       Action onNotificationDisplayed, int32_t rewardIndex) {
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

void HugRewardNotificationDialog::ShowRewards() {
    if (!rewardCurrencies.empty()) {
        auto* present = globalContext->rootUI->ShowDialogByDefault<GenericMetaGameRewardDialog>(
            GameConfigConstants::GenericMetaGameRewardDialogPath);
        if (present) present->Init(prizeIndex + 1, rewardCurrencies, {});
    }
    CloseImmediate();
}
