#include "ui/CompensationRewardsPopup.h"

#include "engine/ui/Widgets.h"

UI_TEMPLATE(CompensationRewardsPopup, descText)

void CompensationRewardsPopup::Init(const CurrencyList& rewards, const std::string& titleTextInput,
                                    const std::string& descTextInput) {
    title = titleTextInput;
    descText->SetText(descTextInput.empty() ? Translate("CompensationRewardsPopup_Desc") : descTextInput);
    ShowRewards(rewards);
    UpdateTitle();
}

std::string CompensationRewardsPopup::GetTitleText() const {
    return title.empty() ? Translate("CompensationRewardsPopup_Title") : title;
}
