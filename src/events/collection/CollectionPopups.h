// What the events say of themselves in which players do what they do anyway, and get more for it. Events without a
// class here need none: BaseMetaGamePopup.
#pragma once

#include "events/base/BaseMetaGamePopup.h"

class MetaGameMergeItemInfoUI;

class LandFlurryMetaGamePopup final : public BaseMetaGamePopup {  // finished lands pay more
    UI_COMPONENT(LandFlurryMetaGamePopup, BaseMetaGamePopup)
protected:
    void OnInit() override;

private:
    void GoBuilding();

    Ref<Text> descriptionText, prizeBannerText;
    Ref<CustomButton> goButton;
};

class CardFlurryMetaGamePopup final : public BaseMetaGamePopup {  // chests hold more
    UI_COMPONENT(CardFlurryMetaGamePopup, BaseMetaGamePopup)
protected:
    void OnInit() override;

private:
    void GoToChests();

    Ref<Text> chestRewardsDescription;
    Optional<Text> prizeBannerText;
    Ref<CustomButton> goButton;
};

class CardSetRewardMetaGamePopup final : public BaseMetaGamePopup {  // full sets pay more
    UI_COMPONENT(CardSetRewardMetaGamePopup, BaseMetaGamePopup)
protected:
    void OnInit() override;

private:
    void GoToCards();

    Ref<Text> chestRewardsDescription;
    Ref<CustomButton> goButton;
};

class ChestMetaGamePopup final : public BaseMetaGamePopup {  // chests bring items to merge
    UI_COMPONENT(ChestMetaGamePopup, BaseMetaGamePopup)
public:
    void InitDependencies(GlobalContext& context) override;

protected:
    void OnInit() override;

private:
    Ref<Text> collectInstruction, collectInstruction2, collectInstruction3;
    Ref<Image> mergeItemImage;  // the best that there is
    Ref<MetaGameMergeItemInfoUI> mergeItemInfo;
};

class LuckyDrawMetaGamePopup final : public BaseMetaGamePopup {  // fights and generators bring items to merge
    UI_COMPONENT(LuckyDrawMetaGamePopup, BaseMetaGamePopup)
public:
    void InitDependencies(GlobalContext& context) override;

protected:
    void OnInit() override;

private:
    Ref<Text> collectInstruction;
    Ref<MetaGameMergeItemInfoUI> mergeItemInfo;
    Ref<Image> mergeItemImage;
};
