#include "game/board/BackpackListElement.h"

#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "engine/ui/Button.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameUI.h"
#include "game/news/NewsPopup.h"
#include "game/slot/Wheel.h"
#include "model/MetaGameService.h"
#include "model/PlayerHelper.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "ui/ConfirmationPopup.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/main/PeaceShieldStatusUI.h"
#include "ui/widgets/displays/TextBubble.h"

UI_TEMPLATE(BackpackListElement, useItemButton, infoButton, textBubble, currencyDisplay, itemNameText, amountText)
UI_TEMPLATE(BackpackPeaceShieldElement)
UI_TEMPLATE(BackpackRevengeWarrantElement)
UI_TEMPLATE(BackpackLuckySpinElement)
UI_TEMPLATE(BackpackMetaGameElement)

void BackpackListElement::Init(GlobalContext& context, const BackpackItem& item, int64_t amount, Action close) {
    InitDependencies(context);
    currencyTemplateId = item.currencyId;
    closeParentAction = std::move(close);
    const LocalisationRepository& texts = *context.localisation;
    useItemButton->object->SetActive(item.isUsable);
    useItemButton->SetInteractable(PlayerHelper::HasPlayerReachedLevel(*context.player->coreInfo, FirstLandToUseIt()));
    useItemButton->SetAction<&BackpackListElement::UseItem>(this);
    useItemButton->onDisabledClick.Set(Action::To<&BackpackListElement::TellFirstLand>(this));
    textBubble->SetText(texts.GetBackpackCurrencyInfo(currencyTemplateId));
    infoButton->SetAction<&TextBubble::ToggleTextBubble>(textBubble.get());
    currencyDisplay->InitDependencies(context);
    ShowCurrencyOptions look;
    if (const std::string sheet = SpriteSheetOf(item); !sheet.empty()) look.spritesheetName = sheet;
    currencyDisplay->ShowCurrency(*protobuf::Make<CurrencyAmount>(std::string_view(currencyTemplateId), amount), look);
    itemNameText->SetText(texts.GetCurrencyName(currencyTemplateId, 1));
    amountText->SetText(texts.GetFormattedTranslation("Shop_CurrentCurrencyFormat", amount));
}

std::string BackpackListElement::SpriteSheetOf(const BackpackItem& item) const {
    return item.spriteSheetName.str();
}

void BackpackListElement::TellFirstLand() {
    globalContext->rootUI->Say(Translate("Backpack_ItemLocked", FirstLandToUseIt()));
}

void BackpackListElement::AskToUse(std::function<void(GlobalContext&)> use, const std::string& where) {
    const std::string name = globalContext->localisation->GetCurrencyName(currencyTemplateId, 1);
    const Action confirmed(&*globalContext, [context = globalContext, close = closeParentAction, use] {
        close();
        use(*context);
    });
    globalContext->rootUI->OpenAbove<ConfirmationPopup>(
        where.empty() ? Translate("Backpack_ItemUseConfirmation", name)
                      : Translate("Backpack_MetaGameUseConfirmation", name, where),
        confirmed, Action());
}

void BackpackPeaceShieldElement::UseItem() {
    AskToUse([id = currencyTemplateId](GlobalContext& context) {
        MainDialog* main = context.rootUI->GetMainDialog();
        const Action show = main ? Action::To<&PeaceShieldStatusUI::Refresh>(&main->peaceShieldDisplay()) : Action();
        PeaceShieldStatusUI::Activate(context, id, show);
    });
}

int32_t BackpackPeaceShieldElement::FirstLandToUseIt() const {
    return globalContext->Config().root->newPlayerConfig->levelThatPeaceShieldUnlocks;
}

void BackpackRevengeWarrantElement::UseItem() {
    AskToUse([](GlobalContext& context) {
        context.rootUI->Open<NewsPopup>(
            NewsPopup::Options{.revengeWarrantOnly = true, .defaultTab = NewsPopupTab::AttackAndRaid});
    });
}

void BackpackLuckySpinElement::UseItem() {
    const bool isGold = currencyTemplateId == std::string_view(CurrencyId(CurrencyType::LuckySpinGoldTicket));
    const auto open = [isGold](GlobalContext& context) {
        auto* wheel = context.rootUI->Open<Wheel>();
        if (wheel && isGold) wheel->SetToGoldSpinner();  // even if the usual wheel has free turns left
    };
    AskToUse(open, Translate("MainMenu_DailySpin"));
}

int32_t BackpackLuckySpinElement::FirstLandToUseIt() const {
    return globalContext->Config().root->newPlayerConfig->levelThatWheelUnlocks;
}

std::string BackpackMetaGameElement::SpriteSheetOf(const BackpackItem& item) const {
    const MetaGameTemplate* event = globalContext->Config().GetMetaGameById(item.assignedMetaGameId);
    return item.spriteSheetName.empty() && event ? event->spritesheet.str() : item.spriteSheetName.str();
}

void BackpackMetaGameElement::UseItem() {
    const GameConfig& config = globalContext->Config();
    const BackpackItem* item = config.backpackItems.Find(currencyTemplateId);
    const MetaGameTemplate* event = item ? config.GetMetaGameById(item->assignedMetaGameId) : nullptr;
    if (!event ||
        !MetaGameService::IsInProgress(*globalContext->player, config, *event, globalContext->serverTime->NowMs())) {
        globalContext->rootUI->Say(Translate("Backpack_MetaGameUnavailable"));
        return;
    }
    const auto open = [id = event->id](GlobalContext& context) {
        const MetaGameTemplate* now = context.Config().GetMetaGameById(id);
        if (now) OpenEvent(context, *now, {});
    };
    AskToUse(open, globalContext->localisation->GetMetaGameName(event->nameTextId));
}
