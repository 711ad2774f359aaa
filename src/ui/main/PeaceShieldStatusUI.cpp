#include "ui/main/PeaceShieldStatusUI.h"

#include "app/AudioService.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/GameConfigConstants.h"
#include "engine/core/Assured.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "schema/currency_types.h"
#include "ui/RootUI.h"
#include "ui/UIDialog.h"
#include "ui/main/GameLogicHandler.h"
#include "ui/widgets/displays/TextBubble.h"
#include "ui/widgets/displays/TimeDisplays.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(PeaceShieldStatusUI, animator, activeGraphicChanger, multipleShieldsGraphicChanger, availableAmountText,
            purchaseActivateButtonSpriteOverrider, endTimeDisplay, newShieldTextBubble, m_ActivateShieldButton,
            peaceShieldActivatedAudio)
UI_CALLS(PeaceShieldStatusUI, OnActivationAnimationStarted)
UI_TRIGGERS(PeaceShieldStatusUI, animator, {"ActivateShield", {"OnActivationAnimationStarted"}}, {"AddShield", {}})

static PeaceShieldStatusUI::Offer offerOfShop = nullptr;
void PeaceShieldStatusUI::OfferBy(Offer offer) {
    offerOfShop = offer;
}

void PeaceShieldStatusUI::Init(GlobalContext& context) {
    globalContext = &context;
    m_ActivateShieldButton->SetAction<&PeaceShieldStatusUI::OnActivateShieldPressed>(this);
    newShieldTextBubble->SetText(context.localisation->GetTranslation("PeaceShieldStatusUI_Instruction"));
    endTimeDisplay->onTimeEnded.Set(Action::To<&PeaceShieldStatusUI::Refresh>(this));
    Refresh();
}

Object& PeaceShieldStatusUI::ActivateShieldButton() const {
    return *m_ActivateShieldButton->object;
}

void PeaceShieldStatusUI::Refresh() {
    PlayerCoreTO& core = *globalContext->player->coreInfo;
    const bool isUnlocked = PlayerHelper::IsPeaceShieldUnlocked(core, globalContext->Config());
    const bool wasActive = std::exchange(
        peaceShieldActive, isUnlocked && PlayerService::PlayerHasPeaceShield(core, globalContext->serverTime->NowMs()));
    object->SetActive(isUnlocked);
    if (!isUnlocked) return activeGraphicChanger->SetActive(false);
    ShowAmount();
    if (peaceShieldActive && !wasActive) {
        animator->SetTrigger("ActivateShield");
    } else if (peaceShieldActive && previousEndTime < core.peaceShieldEndTime) {
        animator->SetTrigger("AddShield");
    } else {
        activeGraphicChanger->SetActive(peaceShieldActive);
    }
    if (std::exchange(previousEndTime, core.peaceShieldEndTime) != core.peaceShieldEndTime) {
        endTimeDisplay->Init(core.peaceShieldEndTime, *globalContext);
    }
}

void PeaceShieldStatusUI::ShowAmount() {
    const int64_t amount = globalContext->playerCurrencyService->GetShownAmount(*globalContext->player->coreInfo,
                                                                                CurrencyType::PeaceShield);
    availableAmountText->SetText(std::to_string(amount));
    multipleShieldsGraphicChanger->SetActive(amount > 1);
    purchaseActivateButtonSpriteOverrider->SetUseOverrideSprite(amount > 0);
    const bool canBeRead = amount > 0 && object->IsActiveInTree();
    if (canBeRead && std::exchange(showTooltip, false)) newShieldTextBubble->SetTextBubbleActive(true);
}

void PeaceShieldStatusUI::OnActivationAnimationStarted() {
    activeGraphicChanger->SetActive(true);
}

void PeaceShieldStatusUI::OnActivateShieldPressed() {
    const std::string id = GameConfigConstants::PeaceShieldGoldCurrencyID;
    if (!globalContext->playerCurrencyService->HasEnoughCurrency(*globalContext->player->coreInfo, id, 1)) {
        // The hint comes as soon as the shield has left its reward card, which would hide the hint.
        offerOfShop(*globalContext, {this, [this] { showTooltip = true; }});
        return;
    }
    if (Activate(*globalContext, id, Action::To<&PeaceShieldStatusUI::Refresh>(this))) {
        AudioService::Instance().PlaySoundEffect(peaceShieldActivatedAudio);
    }
}

bool PeaceShieldStatusUI::Activate(GlobalContext& context, std::string_view shieldCurrencyTemplateId, Action whenSeen) {
    if (!context.gameLogicHandler->ActivatePeaceShield(shieldCurrencyTemplateId)) return false;
    const Action seen = Assured(std::move(whenSeen));
    auto* dialog = context.rootUI->OpenFrom<UIDialog>(GameConfigConstants::PeaceShieldActivationDialog);
    if (dialog) dialog->Closed.Add({&context, [seen](const std::string&) { seen(); }});
    return true;
}
