// The day's video treats: those that can be taken, and how far the next one is.
#pragma once

#include "schema/ads.h"
#include "ui/UIPopup.h"
#include "ui/widgets/lists/UIListElement.h"

class EndTimeDisplay;
class GraphicChanger;
class SliderController;

class AdPoolItem final : public UIListElement<Shared<CurrencyAdReward>> {
    UI_COMPONENT(AdPoolItem, UIListElementBase)
public:
    std::string id() const override { return (*item())->id.str(); }
    Shared<CurrencyAmount> Gain() const;
    bool readyForCollection() const { return m_ReadyForCollection; }
    void SetReadyForCollection(bool isReady);

protected:
    void OnInit() override;
    std::string GetLabelText() const override;

private:
    Ref<Image> image;
    Ref<GraphicChanger> completeGraphicChanger;
    Ref<SliderController> progressSlider;

    const CurrencyAdRewardMatrix* Payment() const;
    void ShowProgress();

    bool m_ReadyForCollection = false;
};

class AdPoolPopup final : public UIPopup {
    UI_COMPONENT(AdPoolPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/AdPool/AdPoolPopup";
    void Init();

private:
    Ref<EndTimeDisplay> endTimeDisplay;
    std::vector<Ref<AdPoolItem>> adPoolItems;

    void ShowPool();
    void ShowItem(AdPoolItem& item, const protobuf::Str& adRewardId, bool isReady);
    void ShowTips();
    void OnAdPoolItemClicked(const std::string& adRewardId, UIListElement<Shared<CurrencyAdReward>>& element);
    void OnWatched(bool isRewardDue, Ref<AdPoolItem> item, const CurrencyAmount& gain);
};

class AdPoolTipsPopup final : public UIPopup {
    UI_COMPONENT(AdPoolTipsPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/AdPool/AdPoolInfoPopup";
};
