#include "ui/currency/PassingBalances.h"

#include "engine/core/After.h"
#include "ui/currency/CurrencyDisplay.h"

UI_TEMPLATE(PassingBalance)
UI_TEMPLATE(PassingBalances, visitors)

void PassingBalance::Stay() {
    object->SetActive(true);
    leaving.Stop();
    constexpr double kSeconds = 4;  // to arrive, to be counted and to be read
    leaving = StartRoutine(After(Wait{kSeconds}, Action(this, [this] { object->SetActive(false); })));
}

Object* PassingBalances::Appear(CurrencyType type) {
    const auto visitor = std::ranges::find(visitors, type, [](const auto& balance) { return balance->Type(); });
    if (visitor == visitors.end()) return nullptr;
    (*visitor)->Stay();
    return &(*visitor)->Display().Icon();
}
