// A chest that was found, and that a video opens. Lies hidden over the screen that offers it:
//
//     adChestScreen->Init(context, rules.adWatchProductId, {this, [this](bool adWatched) { ... }});
//     adChestScreen->Open();
//
// The chest is in the player's record when the callback says true.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"

class GlobalContext;

class AdChestScreen final : public Component {
    UI_COMPONENT(AdChestScreen, Component)
public:
    static std::string ChestOf(const GlobalContext& context, const std::string& watchAdProductId);  // empty: none

    void Init(GlobalContext& context, const std::string& watchAdProductId, Callback<bool> onClosed);
    void Open();
    void Close();  // a second call does nothing
    bool isOpen() const { return open; }

private:
    void WatchAdToBuy();
    void OnAdClosed(bool isRewardDue);

    Ref<Animator> animator;
    Ref<Image> chestImage;
    Ref<Text> chestNameText;
    Ref<CustomButton> watchAdButton, cancelButton;

    Ref<GlobalContext> globalContext;
    std::string productId;
    Callback<bool> onClose;
    bool adWatched = false, open = false;
};
