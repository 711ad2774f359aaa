#include "game/board/BackpackListElement.h"

#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "engine/ui/Button.h"
#include "game/slot/Wheel.h"
#include "model/MetaGameService.h"
#include "model/PlayerHelper.h"
#include "schema/board.h"
#include "schema/config.h"
#include "social/NewsPopup.h"
#include "ui/ConfirmationPopup.h"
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
    globalContext = &context;
    currencyTemplateId = item.currencyId.str();
    closeParentAction = std::move(close);
    const LocalisationRepository& texts = *context.localisation;
    useItemButton->object->SetActive(item.isUsable);
    useItemButton->SetAction<&BackpackListElement::UseItem>(this);
    textBubble->SetText(texts.GetBackpackCurrencyInfo(currencyTemplateId));
    infoButton->SetAction<&TextBubble::ToggleTextBubble>(textBubble.get());
    currencyDisplay->InitDependencies(context);
    ShowCurrencyOptions look;
    if (!item.spriteSheetName.empty()) look.spritesheetName = item.spriteSheetName.str();
    currencyDisplay->ShowCurrency(*protobuf::Make<CurrencyAmount>(std::string_view(currencyTemplateId), amount), look);
    itemNameText->SetText(Name());
    amountText->SetText(texts.GetFormattedTranslation("Shop_CurrentCurrencyFormat", amount));
}

std::string BackpackListElement::Name() const {
    return globalContext->localisation->GetCurrencyName(currencyTemplateId, 1);
}
void BackpackListElement::AskToUse(const std::string& question, Action use) {
    const Action confirmed(&*globalContext, [close = closeParentAction, use] {
        close();
        use();
    });
    globalContext->rootUI->OpenAbove<ConfirmationPopup>(question, confirmed, Action());
}

void BackpackPeaceShieldElement::UseItem() {
    AskToUse(globalContext->localisation->GetFormattedTranslation("Backpack_ItemUseConfirmation", Name()),
             {&*globalContext,
              [context = globalContext, id = currencyTemplateId] { PeaceShieldStatusUI::Activate(*context, id, {}); }});
}

void BackpackRevengeWarrantElement::UseItem() {
    AskToUse(globalContext->localisation->GetFormattedTranslation("Backpack_ItemUseConfirmation", Name()),
             {&*globalContext, [context = globalContext] {
                  context->rootUI->Open<NewsPopup>(
                      NewsPopup::Options{.revengeWarrantOnly = true, .defaultTab = NewsPopupTab::AttackAndRaid});
              }});
}

void BackpackLuckySpinElement::UseItem() {
    if (!PlayerHelper::IsWheelUnlocked(*globalContext->player->coreInfo, globalContext->Config())) return;
    const LocalisationRepository& texts = *globalContext->localisation;
    AskToUse(texts.GetFormattedTranslation("Backpack_MetaGameUseConfirmation", Name(),
                                           texts.GetTranslation("MainMenu_DailySpin")),
             {&*globalContext, [context = globalContext] { context->rootUI->Open<Wheel>(); }});
}

void BackpackMetaGameElement::UseItem() {
    const LocalisationRepository& texts = *globalContext->localisation;
    const GameConfig& config = globalContext->Config();
    const BackpackItem* item = config.backpackItems.Find(currencyTemplateId);
    const MetaGameTemplate* event = item ? config.GetMetaGameById(item->assignedMetaGameId) : nullptr;
    if (!event ||
        !MetaGameService::IsInProgress(*globalContext->player, config, *event, globalContext->serverTime->NowMs())) {
        globalContext->rootUI->Say(texts.GetTranslation("Backpack_MetaGameUnavailable"));
        return;
    }
    AskToUse(texts.GetFormattedTranslation("Backpack_MetaGameUseConfirmation", Name(),
                                           texts.GetMetaGameName(event->nameTextId.str(), false)),
             {&*globalContext, [context = globalContext, id = event->id.str()] {
                  const MetaGameTemplate* now = context->Config().GetMetaGameById(id);
                  if (now) MetaGame::Of(*now)->ShowMetaGameDialog(*context, {});
              }});
}
