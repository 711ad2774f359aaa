#include "game/cards/CardInfoPopup.h"

#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "schema/config.h"
#include "schema/social.h"

UI_TEMPLATE(CardInfoPopup, pages, pageIndicators, infoTexts, leftButton, rightButton)

void CardInfoPopup::Init() {
    const RootConfig& root = *globalContext->Config().root;
    const int most = root.socialGiftConfig->giftCard->maxSendPerDay;
    for (size_t i = 0; i < infoTexts.size(); ++i) {
        const std::string key = "CardInfo_Text_" + std::to_string(i);
        infoTexts[i]->SetText(i == dailyMaxCardSendTextIndex
                                  ? Translate(key, most, root.newPlayerConfig->levelThatFriendsUnlocks)
                                  : Translate(key));
    }
    leftButton->SetAction<&CardInfoPopup::OnLeftClicked>(this);
    rightButton->SetAction<&CardInfoPopup::OnRightClicked>(this);
    ShowPage(currentPage);
}

void CardInfoPopup::ChangePage(int change) {
    ShowPage(std::clamp(currentPage + change, 0, static_cast<int>(pages.size()) - 1));
}

void CardInfoPopup::ShowPage(int page) {
    currentPage = page;
    for (size_t i = 0; i < pages.size(); ++i) {
        pages[i]->SetActive(static_cast<int>(i) == page);
        pageIndicators[i]->SetActive(static_cast<int>(i) == page);
    }
    leftButton->SetInteractable(page > 0);
    rightButton->SetInteractable(page + 1 < static_cast<int>(pages.size()));
}
