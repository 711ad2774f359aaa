#include "devtools/gallery/CardSheet.h"

#include "app/GlobalContext.h"
#include "config/CardSetTemplate.h"
#include "config/GameConfig.h"
#include "ui/RootUI.h"

UI_TEMPLATE(CardSheet, cells, cardTemplate)

void CardSheet::OnCreated() {
    GlobalContext& context = *object->GetInParents<RootUI>()->Context();
    for (const CardSetTemplate* set : context.Config().GetSortedCardSets()) {
        for (const auto& id : set->currencyTemplateIds) {
            CardElement* card = cardTemplate.Instantiate(cells.get());
            card->InitDependencies(context);
            card->SetCard(*context.Config().GetCurrencyById(id));
        }
    }
}
