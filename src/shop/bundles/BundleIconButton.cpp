#include "shop/bundles/BundleIconButton.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/Products.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/PlayerService.h"
#include "shop/bundles/AvailableBundles.h"
#include "shop/bundles/BundlePopup.h"
#include "ui/UIService.h"
#include "ui/widgets/displays/TimeDisplays.h"
#include "ui/widgets/lists/ListItemAnimator.h"

UI_TEMPLATE(BundleIconButton, animator, listItemAnimator, icon, button, bundleNameText, endTimeDisplay)
UI_TRIGGERS(BundleIconButton, animator, {"Appear", {}}, {"Disappear", {}})

void BundleIconButton::Init(GlobalContext& context, const BundleProduct& offered) {
    if (offered.iconSprite.empty() || !offered.availableInShop) return object->Destroy();
    globalContext = &context;
    bundle = offered.Clone();
    context.uiService->SetSpriteImage("Shop", bundle->iconSprite, *icon);
    if (bundleNameText) bundleNameText.get()->SetText(context.localisation->GetBundleName(bundle->name));
    ShowRemainingTime();
    button->SetAction<&BundleIconButton::OpenBundlePopup>(this);
}

void BundleIconButton::OnFrame(float) {
    if (!bundle) return;
    const bool canBeHad = PlayerService::HasCompletedInitialTutorial(*globalContext->player, globalContext->Config()) &&
                          ShopHelper::IsBundleAvailable(*globalContext, *bundle);
    if (canBeHad != visible) SetVisible(canBeHad);
}

void BundleIconButton::SetVisible(bool on) {
    constexpr float kDelaySeconds = 1;  // until the icon has gone
    visible = on;
    button->SetInteractable(on);
    animator->SetTrigger(on ? "Appear" : "Disappear");
    if (!on) return listItemAnimator->Disappear(kDelaySeconds, false, {});
    ShowRemainingTime();
    listItemAnimator->Appear();
}

void BundleIconButton::ShowRemainingTime() {
    if (!endTimeDisplay) return;
    endTimeDisplay.get()->object->SetActive(bundle->HasTimeLimit());
    if (!bundle->HasTimeLimit()) return;
    const int64_t left = ShopHelper::GetTimeToBundleEndMS(*globalContext, *bundle);
    endTimeDisplay.get()->Init(globalContext->serverTime->NowMs() + left, *globalContext);
}

void BundleIconButton::OpenBundlePopup() {
    BundlePopup::Show(*globalContext, *bundle, {});
}
