// What cards are good for, page by page.
#pragma once

#include "ui/UIPopup.h"

class CardInfoPopup final : public UIPopup {
    UI_COMPONENT(CardInfoPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Card/CardInfoPopup";

    void Init();
    void ChangePage(int change);

private:
    void ShowPage(int page);
    void OnLeftClicked() { ChangePage(-1); }
    void OnRightClicked() { ChangePage(1); }

    static constexpr size_t dailyMaxCardSendTextIndex = 5;

    std::vector<Ref<Object>> pages, pageIndicators;
    std::vector<Ref<Text>> infoTexts;
    Ref<CustomButton> leftButton, rightButton;

    int currentPage = 0;
};
