#include "app/GlobalContext.h"
#include "events/MetaGame.h"
#include "ui/RootUI.h"
#include "ui/UIPopup.h"

namespace {
class PiggyBank final : public MetaGameOf<PiggyBankMetaGameTemplate> {
    void Show(const PiggyBankMetaGameTemplate& event, GlobalContext& context) const override {
        context.rootUI->ShowPopupImmediate<UIPopup>("UI/MetaGame/" + event.dialogPrefabName.str());
    }
};
}  // namespace
META_GAME(PiggyBankMetaGameTemplate, PiggyBank)
