// How the piggy bank opens.
#include "app/GlobalContext.h"
#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "events/base/MetaGameUI.h"
#include "events/offers/PiggyBankMetaGamePopup.h"
#include "ui/RootUI.h"

namespace {

class PiggyBank final : public MetaGameUIOf<PiggyBankMetaGameTemplate> {
public:
    using MetaGameUIOf::MetaGameUIOf;

    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
        if (!context.rootUI) return opening.onClosed();
        const Action closed = Assured(opening.onClosed);
        auto* popup = context.rootUI->OpenFrom<PiggyBankMetaGamePopup>("UI/MetaGame/" + event.dialogPrefabName, event);
        if (popup) popup->AddCloseAction(closed);
    }
    std::string_view GetDispenseTokenSpriteName(const GameConfig& config) const override {
        const CurrencyTemplate* currency = config.GetCurrencyById(event.associatedCurrency);
        return currency ? std::string_view(currency->iconName) : std::string_view();
    }
    bool IsButtonPlacedOnTheRightSide() const override { return false; }
};

}  // namespace
META_GAME_UI(PiggyBank)
