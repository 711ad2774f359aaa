// What every new owner of pets has for them already: two potions, which fly to the pets' button.
#pragma once

#include "engine/ui/Widgets.h"
#include "schema/currency.h"
#include "ui/SimpleDialog.h"

class PetShopItemsTutorialElement final : public Component {
    UI_COMPONENT(PetShopItemsTutorialElement, Component)
public:
    void Init(const GlobalContext& context, CurrencyType potion);  // hidden when new players get none

private:
    Ref<Text> amountText, nameText;
};

class PetShopItemsTutorialDialog final : public SimpleDialog {
    UI_COMPONENT(PetShopItemsTutorialDialog, SimpleDialog)
public:
    static constexpr const char* kTemplate = "Tutorial/PetShopItemsTutorialDialog";

    std::string GetDialogID() const override { return "PetShopItemsTutorialDialog"; }
    void Close() override;

    void Init();

private:
    Routine FlyAway();

    Ref<PetShopItemsTutorialElement> manaElement, xpElement;
    float itemMoveInterval = 0;  // seconds

    bool isLeaving = false;
};
