// Things that the player owns and keeps for the right moment. Each kind that can be used is a class with a template of
// its own in UI/InventoryBackpack, named by the item's `prefabName`.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/forward/board.h"
#include "ui/ContextUser.h"

class CurrencyDisplay;
class TextBubble;

class BackpackListElement : public Component, public ContextUser {
    UI_COMPONENT(BackpackListElement, Component)
public:
    // `close` closes the backpack.
    void Init(GlobalContext& context, const BackpackItem& item, int64_t amount, Action close);
    virtual bool IsUnlocked() const { return true; }  // otherwise it is not shown

protected:
    virtual void UseItem() {}
    virtual int32_t FirstLandToUseIt() const { return 0; }  // before it the button is grey, and names that land
    virtual std::string SpriteSheetOf(const BackpackItem& item) const;  // empty: the common one
    // Asks first. A yes closes the backpack and uses the item; `where` names in the question what the item is for.
    void AskToUse(std::function<void(GlobalContext&)> use, const std::string& where = {});

    std::string currencyTemplateId;

private:
    void TellFirstLand();

    Ref<CustomButton> useItemButton, infoButton;
    Ref<TextBubble> textBubble;
    Ref<CurrencyDisplay> currencyDisplay;
    Ref<Text> itemNameText, amountText;

    Action closeParentAction;
};

class BackpackPeaceShieldElement final : public BackpackListElement {
    UI_COMPONENT(BackpackPeaceShieldElement, BackpackListElement)
protected:
    void UseItem() override;
    int32_t FirstLandToUseIt() const override;
};

// Opens the news, where the player picks an attacker to take revenge on.
class BackpackRevengeWarrantElement final : public BackpackListElement {
    UI_COMPONENT(BackpackRevengeWarrantElement, BackpackListElement)
protected:
    void UseItem() override;
};

class BackpackLuckySpinElement final : public BackpackListElement {
    UI_COMPONENT(BackpackLuckySpinElement, BackpackListElement)
protected:
    void UseItem() override;
    int32_t FirstLandToUseIt() const override;
};

// For the event that the item is assigned to.
class BackpackMetaGameElement final : public BackpackListElement {
    UI_COMPONENT(BackpackMetaGameElement, BackpackListElement)
protected:
    void UseItem() override;
    std::string SpriteSheetOf(const BackpackItem& item) const override;
};
