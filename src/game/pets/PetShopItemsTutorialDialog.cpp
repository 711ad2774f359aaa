#include "game/pets/PetShopItemsTutorialDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "game/pets/PetSelectionDialogOpener.h"
#include "model/CurrencyHelper.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/effects/UIPositionAnimator.h"

UI_TEMPLATE(PetShopItemsTutorialElement, amountText, nameText)
UI_TEMPLATE(PetShopItemsTutorialDialog, manaElement, xpElement, itemMoveInterval)

void PetShopItemsTutorialElement::Init(const GlobalContext& context, CurrencyType potion) {
    const auto& given = context.Config().root->newPlayerConfig->initialCurrencies;
    const auto found = std::find_if(given.begin(), given.end(), [potion](const CurrencyAmount& one) {
        return one.currencyTemplateId == CurrencyHelper::CurrencyTemplateId(potion);
    });
    object->SetActive(found != given.end());
    if (found == given.end()) return;
    amountText->SetText(std::to_string(found->amount));
    nameText->SetText(context.localisation->GetCurrencyName(potion, found->amount));
}

void PetShopItemsTutorialDialog::Init() {
    const LocalisationRepository& texts = *globalContext->localisation;
    SetButtonLabel(texts.GetTranslation("Standard_Collect"));
    SimpleDialog::Init(texts.GetTranslation("Pet_FreeItemsTitle"), texts.GetTranslation("Pet_FreeItems"));
    manaElement->Init(*globalContext, CurrencyType::ManaPotion);
    xpElement->Init(*globalContext, CurrencyType::XPPotion);
    if (!manaElement->object->IsActive() && !xpElement->object->IsActive()) CloseImmediate();
}

void PetShopItemsTutorialDialog::Close() {
    if (!std::exchange(isLeaving, true)) StartRoutine(FlyAway());
}

Routine PetShopItemsTutorialDialog::FlyAway() {
    const MainDialog* main = globalContext->rootUI->GetMainDialog();
    const auto* opener = main ? main->GetDialogOpenerByType<PetSelectionDialogOpener>() : nullptr;
    const Vec2 target = (opener ? opener->object : object)->WorldRect().Center();
    const std::vector<Ref<Object>> potions = {xpElement->object, manaElement->object};
    for (const Ref<Object>& potion : potions) {
        if (!potion->IsActive()) continue;
        potion->Get<UIPositionAnimator>()->AnimatePosition(target,
                                                           {potion.get(), [potion] { potion->SetActive(false); }});
        co_await Wait{itemMoveInterval};
    }
    while (potions[0]->IsActive() || potions[1]->IsActive()) co_await NextFrame{};
    SimpleDialog::Close();
}
