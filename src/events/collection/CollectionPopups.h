// Popups of events that pay more for what players do anyway. Events without a class here need none: BaseMetaGamePopup.
#pragma once

#include "events/base/BaseMetaGamePopup.h"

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
protected:
    void OnInit() override;

private:
    std::vector<Ref<Text>> collectInstructions;  // first, second ...
};
