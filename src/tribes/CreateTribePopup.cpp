#include "tribes/CreateTribePopup.h"

#include "app/LocalisationRepository.h"
#include "config/Products.h"
#include "engine/device/Random.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Widgets.h"
#include "game/board/PriceText.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "net/AuditChange.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/request_types.h"
#include "schema/tribe_audits.h"
#include "schema/tribe_requests.h"
#include "schema/tribes.h"
#include "shop/NoGemsPopup.h"
#include "tribes/base/TribeActions.h"
#include "ui/MainDialog.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/settings/IconSelectionPopup.h"
#include "ui/widgets/controls/Spinners.h"

UI_TEMPLATE(CreateTribePopup, nameInput, sloganInput, createTribeButton, editTribeButton, tribeIconImage,
            visibilitySpinner, requiredPointsSpinner, createCostCurrencyDisplay, playerCurrency, playerCurrencyDisplay)
UI_CALLS(CreateTribePopup, OpenTribeIconSelectionPopup)
UI_TEMPLATE(TribeNameSuggestionPopup, suggestedNameText, confirmButton)

namespace {

constexpr TribeVisibilityType kVisibilities[] = {TribeVisibilityType::Open, TribeVisibilityType::Approve};

}  // namespace

// ---- The form

void CreateTribePopup::Init(Action whenTribeCreated) {
    onTribeCreated = std::move(whenTribeCreated);
    chosen = protobuf::Make<TribeBasicInfo>();
    const GameConfig& config = globalContext->Config();
    const TribeConfig& rules = *config.root->tribeConfig;
    nameInput->SetCharacterLimit(rules.maxNameLength);
    sloganInput->SetCharacterLimit(rules.maxSloganLength);
    nameInput->onChanged.Add<&CreateTribePopup::OnNameChanged>(this);
    std::vector<std::string> visibilities, requirements;
    for (const TribeVisibilityType type : kVisibilities) {
        visibilities.push_back(Translate(LocalisationRepository::GetEnum(type)));
    }
    for (const int32_t stars : rules.minStarToJoinOptions) {
        requirements.push_back(CurrencyHelper::FormatCurrencyAmountLongForm(stars));
    }
    visibilitySpinner->SetStringValues(visibilities);
    requiredPointsSpinner->SetStringValues(requirements);
    int place = Random::Below(std::max(1, static_cast<int>(config.tribeIcons.size()) - 1));  // the last is only chosen
    for (const IconTemplate& icon : config.tribeIcons) {
        if (place-- == 0) SetTribeIcon(icon.name.str());
    }
    createCostCurrencyDisplay->InitDependencies(*globalContext);
    createCostCurrencyDisplay->ShowCurrency(*rules.createCost, {.showSingleAmount = true});
    playerCurrencyDisplay->InitDependencies(*globalContext);
    ShowPlayerCurrency();
    createTribeButton->SetLabelText(
        Translate("Tribe_CreateCost", CurrencyHelper::FormatCurrencyAmount(rules.createCost->amount)));
    createTribeButton->SetAction<&CreateTribePopup::SendCreateTribeRequest>(this);
    editTribeButton->object->SetActive(false);
}

void CreateTribePopup::Init(Shared<TribeTO> tribe, Action whenTribeModified) {
    Init({});
    editingTribeTO = std::move(tribe);
    onTribeModified = std::move(whenTribeModified);
    const TribeBasicInfo& info = *std::as_const(editingTribeTO)->tribeBasicInfo;
    nameInput->SetText(info.tribeName.str());
    nameInput->SetInteractable(false);
    sloganInput->SetText(info.tribeSlogan.str());
    SetTribeIcon(info.tribeIcon.str());
    const auto* visibility = std::ranges::find(kVisibilities, info.tribeVisibilityType);
    if (visibility != std::end(kVisibilities)) {
        visibilitySpinner->SetValue(static_cast<int>(visibility - kVisibilities), false);
    }
    const auto& requirements = globalContext->Config().root->tribeConfig->minStarToJoinOptions;
    const auto requirement = std::ranges::find(requirements, info.minStarToJoin);
    if (requirement != requirements.end()) {
        requiredPointsSpinner->SetValue(static_cast<int>(requirement - requirements.begin()), false);
    }
    createTribeButton->object->SetActive(false);
    playerCurrency->SetActive(false);
    editTribeButton->object->SetActive(true);
    editTribeButton->SetAction<&CreateTribePopup::SendEditTribeAudit>(this);
}

void CreateTribePopup::SetTribeIcon(const std::string& iconId) {
    const IconTemplate* icon = globalContext->Config().GetTribeIconById(iconId);
    if (!icon) return;
    chosen->tribeIcon = iconId;
    globalContext->uiService->SetSpriteImage("TribeIcons", icon->spriteName, *tribeIconImage);
}
void CreateTribePopup::OpenTribeIconSelectionPopup() {
    globalContext->rootUI->OpenAbove<IconSelectionPopup>(
        globalContext->Config().tribeIcons, Callback<const std::string&>::To<&CreateTribePopup::SetTribeIcon>(this));
}

void CreateTribePopup::OnNameChanged() {
    chosenTribeName = nameInput->GetTrimmedText();
}
bool CreateTribePopup::ReadForm() {
    const std::string slogan = sloganInput->GetTrimmedText();
    const char* missing = chosenTribeName.empty() ? "CreateTribe_NamePlaceholder"
                          : slogan.empty()        ? "CreateTribe_SloganPlaceholder"
                                                  : nullptr;
    if (missing) {
        globalContext->rootUI->ShowTopNotification(Translate(missing));
        return false;
    }
    chosen->tribeName = chosenTribeName;
    chosen->tribeSlogan = slogan;
    chosen->tribeVisibilityType = kVisibilities[std::clamp<size_t>(static_cast<size_t>(visibilitySpinner->Value()), 0,
                                                                   std::size(kVisibilities) - 1)];
    const auto& requirements = globalContext->Config().root->tribeConfig->minStarToJoinOptions;
    const size_t requirement = static_cast<size_t>(std::max(0, requiredPointsSpinner->Value()));
    chosen->minStarToJoin = requirements.empty() ? 0 : requirements[std::min(requirement, requirements.size() - 1)];
    return true;
}

// ---- A new one

void CreateTribePopup::ShowPlayerCurrency() {
    const protobuf::Str& id = globalContext->Config().root->tribeConfig->createCost->currencyTemplateId;
    const int64_t shown = globalContext->playerCurrencyService->GetShownAmount(*globalContext->player->coreInfo, id);
    playerCurrencyDisplay->ShowCurrency(CurrencyAmount(id, shown), {.showSingleAmount = true});
}

// Offers the usual pack of gems, or a larger one when a tribe would still cost more than the player has then.
void CreateTribePopup::OfferGems() {
    const GameConfig& config = globalContext->Config();
    const TribeConfig& rules = *config.root->tribeConfig;
    PlayerCoreTO& core = *globalContext->player->coreInfo;
    const IAPProduct* product = config.GetIAPProductById(config.root->noPremiumPopupProductId);
    const int64_t owned = globalContext->playerCurrencyService->GetTotalAvailableCurrencyAmount(
        core, rules.createCost->currencyTemplateId);
    const int64_t gain = product ? product->GetRewardAmount(std::as_const(core).landProgress->landNumber, config) : 0;
    const IAPProduct* larger = config.GetIAPProductById(rules.noPremiumPopupProductId);
    if (larger && owned + gain < rules.createCost->amount) product = larger;
    if (product) globalContext->rootUI->OpenAbove<NoGemsPopup>(*product, Callback<bool>());
}

void CreateTribePopup::SendCreateTribeRequest() {
    if (!ReadForm()) return;
    const auto responded = Callback<const RespCreateTribe&>::To<&CreateTribePopup::OnCreateTribeResponded>(this);
    const Action failed = Action::To<&CreateTribePopup::OnCreateTribeFailed>(this);
    if (!TribeActions::CreateTribe(*globalContext, *chosen, onTribeCreated, responded, failed)) OfferGems();
}

void CreateTribePopup::OnCreateTribeResponded(const RespCreateTribe& response) {
    if (response.status == CreateTribeStatus::NoError) {
        Close();
    } else if (response.status == CreateTribeStatus::TribeNameExist) {
        const std::string suggestion = response.tribeNameSuggestion.str();
        const auto take = [this, suggestion] {
            nameInput->SetText(suggestion);
            chosenTribeName = suggestion;  // whole, though the field has a limit
            SendCreateTribeRequest();
        };
        globalContext->rootUI->OpenAbove<TribeNameSuggestionPopup>(suggestion, Action(this, take));
    } else {
        OnCreateTribeFailed();
    }
}
void CreateTribePopup::OnCreateTribeFailed() {
    globalContext->rootUI->Say(Translate("CreateTribe_FailureMessage"));
}

void TribeNameSuggestionPopup::Init(const std::string& suggestion, Action whenChosen) {
    suggestedNameText->SetText(suggestion);
    const CurrencyAmount& cost = *globalContext->Config().root->tribeConfig->createCost;
    confirmButton->SetLabelText(Translate("CreateTribe_CreateButton") + " " +
                                PriceText::OnButton(*globalContext, cost));
    confirmButton->SetAction({this, [this, whenChosen] {
                                  Close();
                                  whenChosen();
                              }});
}

// ---- Changes

void CreateTribePopup::SendEditTribeAudit() {
    if (!ReadForm()) return;
    const TribeBasicInfo& info = *std::as_const(editingTribeTO)->tribeBasicInfo;
    const bool isChanged = chosen->tribeIcon != info.tribeIcon || chosen->tribeSlogan != info.tribeSlogan ||
                           chosen->tribeVisibilityType != info.tribeVisibilityType ||
                           chosen->minStarToJoin != info.minStarToJoin;
    if (isChanged) {
        const auto change = std::make_shared<TribeInfoUpdateAuditChange>();
        change->audit.tribeId = editingTribeTO->tribeId;
        change->audit.tribeSlogan = chosen->tribeSlogan;
        change->audit.tribeIcon = chosen->tribeIcon;
        change->audit.tribeVisibilityType = chosen->tribeVisibilityType;
        change->audit.minStarToJoin = chosen->minStarToJoin;
        Enact(*globalContext, change);
        onTribeModified();
    }
    Close();
}
