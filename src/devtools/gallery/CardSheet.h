// All cards, a set a row: content/ui/Samples/Sheets/Cards. `./dev collection` writes it into the docs.
#pragma once

#include "engine/template/Fields.h"
#include "game/cards/CardElement.h"

class CardSheet final : public Component {
    UI_COMPONENT(CardSheet, Component)
protected:
    void OnCreated() override;

private:
    Ref<Object> cells;
    Template<CardElement> cardTemplate;
};
