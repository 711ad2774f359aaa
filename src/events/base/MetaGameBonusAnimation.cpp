#include "events/base/MetaGameBonusAnimation.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Widgets.h"
#include "schema/events.h"

UI_TEMPLATE(MetaGameBonusAnimation, animator, titleText, bonusText)
UI_CALLS(MetaGameBonusAnimation, OnAnimationComplete)
UI_TRIGGERS(MetaGameBonusAnimation, animator, {"Appear", {"OnAnimationComplete"}}, {"Disappear", {}})

void MetaGameBonusAnimation::Init(const MetaGameTemplate& event, Action whenComplete) {
    onComplete = std::move(whenComplete);
    titleText->SetText(globalContext->localisation->GetMetaGameName(event.nameTextId));
    bonusText->SetText(Translate("Standard_Bonus"));
    animator->SetTrigger("Appear");
}
void MetaGameBonusAnimation::Hide() {
    animator->SetTrigger("Disappear");
}
void MetaGameBonusAnimation::OnAnimationComplete() {
    std::exchange(onComplete, {})();
}
