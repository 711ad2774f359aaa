// Popups of events that pay more for what players do anyway. Events without a class here need none: BaseMetaGamePopup.
#pragma once

#include "events/base/BaseMetaGamePopup.h"
#include "schema/events.h"

class LandFlurryMetaGamePopup final : public BaseMetaGamePopup {  // finished lands pay more
    UI_COMPONENT(LandFlurryMetaGamePopup, BaseMetaGamePopup)
protected:
    void OnInit() override;
    void Go() override;

private:
    Ref<Text> descriptionText;
};

class CardFlurryMetaGamePopup final : public BaseMetaGamePopup {  // chests hold more
    UI_COMPONENT(CardFlurryMetaGamePopup, BaseMetaGamePopup)
public:
    static std::string MoreInChests(const ChestRewardsMetaGameTemplate& event);  // in percent

protected:
    void OnInit() override;
    std::string WhatToCollect() const override;
    void Go() override;

private:
    Ref<Text> prizeBannerText;
};

class CardSetRewardMetaGamePopup final : public BaseMetaGamePopup {  // full sets pay more
    UI_COMPONENT(CardSetRewardMetaGamePopup, BaseMetaGamePopup)
protected:
    void OnInit() override;
    void Go() override;

private:
    Ref<Text> chestRewardsDescription;
};

class ChestMetaGamePopup final : public BaseMetaGamePopup {  // chests bring items to merge
    UI_COMPONENT(ChestMetaGamePopup, BaseMetaGamePopup)
public:
    PopupSize Size() const override { return {1, 0.765f}; }

protected:
    void OnInit() override;

private:
    std::vector<Ref<Text>> collectInstructions;  // first, second ...
};

class LuckyDrawMetaGamePopup final : public BaseMetaGamePopup {  // fights and merges bring its items
    UI_COMPONENT(LuckyDrawMetaGamePopup, BaseMetaGamePopup)
protected:
    void OnInit() override;

private:
    Ref<Text> howToFindText;
};
