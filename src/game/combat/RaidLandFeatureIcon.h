// A place to dig on another player's land, and the spades that are left for that.
//
// A place that was chosen is dug until the raid says what was found there; its hole stays on the ground.
#pragma once

#include "game/lands/LandFeatureIcon.h"

class RaidLandFeatureIcon final : public LandFeatureIcon {
    UI_COMPONENT(RaidLandFeatureIcon, LandFeatureIcon)
public:
    void OnClicked() override;
    void Hide() override;  // one that was chosen has gone already
    void SetListener(Action action) override;
    void SetSizeAndPosition(Vec2 iconSize, float sizeMultiplier, Vec2 land, Vec2 place) override;
    void SetLandBackground(Object& ground) override { landBackground = &ground; }

    void PlaySelectionAnimation(bool showSpade);  // a pet digs without one
    void StopSpadeDig();
    void ShowGold() { gold->SetActive(true); }  // in the hole
    Vec2 Middle() const { return object->WorldRect().Center(); }

protected:
    void OnDestroyed() override;

private:
    Ref<Object> backgroundObjects, spadeRoot, gold;
    Ref<Animator> spadeAnimator, backgroundObjectAnimator;

    Ref<Object> landBackground;
    bool disableTarget = false;  // it was chosen
};

class RaidCounterController final : public Component {
    UI_COMPONENT(RaidCounterController, Component)
public:
    void Init(int maxRaidCount);
    void DecreaseRaidCount();  // the last one first

private:
    Ref<Object> raidCounterParent;
    Template<SimpleAnimation> counterTemplate;

    std::vector<Ref<SimpleAnimation>> raidCounters;  // those that are left
};
