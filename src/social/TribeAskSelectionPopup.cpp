#include "social/TribeAskSelectionPopup.h"

#include "app/EnvironmentSpritesheetService.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "app/TimeFormatHelper.h"
#include "config/CardSetTemplate.h"
#include "config/GameConfig.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Widgets.h"
#include "game/cards/CardCache.h"
#include "schema/config.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/social.h"
#include "schema/tribe.h"
#include "schema/tribes.h"
#include "social/SendCardsPopup.h"
#include "ui/ConfirmationPopup.h"
#include "ui/RootUI.h"

UI_TEMPLATE(TribeAskSelectionPopup, cardTemplateDropdown, cards, requestTimeText, requestsTodayText, confirmButton)

// ---- What can be asked for

namespace {
struct Counter {
    int32_t& done;
    int64_t& resetTimeMs;
};
Counter CounterOf(GlobalContext& context, bool inTribe) {
    if (!inTribe) {
        PlayerSocialDataTO& social = *context.player->social;
        return {social.cardAskAmountToday, social.cardAskLastResetTime};
    }
    PlayerTribeInfo& membership = context.player->coreInfo->playerTribeInfo.Ensure();
    return {membership.amountCardRequestToday, membership.lastResetTimeCardRequest};
}
}  // namespace

CardRequests::Day CardRequests::Today(GlobalContext& context, bool inTribe) {
    constexpr int64_t kHoursInDay = 24;
    const Counter counter = CounterOf(context, inTribe);
    if (counter.resetTimeMs < context.serverTime->NowMs()) {
        counter.done = 0;
        counter.resetTimeMs = ServerTimeExtensions::GetEndOfTodayMS(*context.serverTime);
    }
    const RootConfig& root = *context.Config().root;
    const TribeChatConfig& tribe = *root.tribeConfig->tribeChatConfig;
    return {.done = counter.done,
            .most = inTribe ? tribe.maxCardRequestPerDay : root.socialChatConfig->maxCardAskPerDay,
            .resetTimeMs = counter.resetTimeMs,
            .lifetimeHours = inTribe ? int64_t{tribe.cardRequestMessageLifetimeHours}
                                     : root.socialChatConfig->chatLifetimeDays * kHoursInDay};
}
void CardRequests::Count(GlobalContext& context, bool inTribe) {
    ++CounterOf(context, inTribe).done;
}

std::vector<CardRequests::Missing> CardRequests::CardsToAskFor(const GlobalContext& context, bool inTribe) {
    const GameConfig& config = context.Config();
    const CurrencyRarity rarest = inTribe ? config.root->tribeConfig->tribeChatConfig->maxRarityCanRequest
                                          : config.root->socialGiftConfig->giftCard->maxRarityCanSend;
    const int32_t land = context.player->coreInfo->landProgress->landNumber;
    std::vector<Missing> sets;
    for (const CardSetTemplate* set : config.GetSortedCardSets()) {
        if (!set->IsUnlocked(config, land)) continue;
        Missing missing{.set = set};
        for (const protobuf::Str& id : set->currencyTemplateIds) {
            const CurrencyTemplate* card = config.GetCurrencyById(id);
            if (card && card->rarity <= rarest && context.cardCache->Copies(id) < 1) missing.cards.push_back(card);
        }
        if (!missing.cards.empty()) sets.push_back(std::move(missing));
    }
    return sets;
}

// ---- The popup

void TribeAskSelectionPopup::Show(GlobalContext& context, const std::string& parentPopupId,
                                  const CardRequestOptions& options) {
    constexpr int64_t kMsInHour = 3'600'000;
    const CardRequests::Day today = CardRequests::Today(context, options.inTribe);
    std::vector<CardRequests::Missing> sets = CardRequests::CardsToAskFor(context, options.inTribe);
    if (sets.empty()) {
        const int64_t hours = (today.resetTimeMs - context.serverTime->NowMs() + kMsInHour - 1) / kMsInHour;
        const LocalisationRepository& texts = *context.localisation;
        ConfirmationPopup* popup = context.rootUI->ShowConfirmationPopup(parentPopupId);
        if (popup) {
            popup->InitOneButton(texts.GetFormattedTranslation("Tribe_Chat_NothingAvaliableToAskFor", hours),
                                 texts.GetTranslation("Standard_OK"), {});
        }
        return;
    }
    auto* popup = context.rootUI->ShowPopupAsChildImmediate<TribeAskSelectionPopup>(parentPopupId,
                                                                                    "UI/Card/TribeAskSelectionPopup");
    if (popup) popup->Init(options, std::move(sets));
}

void TribeAskSelectionPopup::Init(const CardRequestOptions& newOptions, std::vector<CardRequests::Missing> sets) {
    options = newOptions;
    offered = std::move(sets);
    shown = ScrollItemManager<SendCardElement>(cards);
    std::vector<std::string> names;
    for (const CardRequests::Missing& missing : offered) {
        globalContext->landSpritesheetService->LoadCardSetSpritesheet(missing.set->spriteSheetName.str(),
                                                                      globalContext->Config());
        names.push_back(Translate(missing.set->cardSetId.str()));
    }
    cardTemplateDropdown->SetOptions(std::move(names));
    cardTemplateDropdown->onChanged.Add<&TribeAskSelectionPopup::DropdownChanged>(this);
    const CardRequests::Day today = CardRequests::Today(*globalContext, options.inTribe);
    const std::string left = std::to_string(std::max(0, today.most - today.done)) + "/" + std::to_string(today.most);
    const LocalisationRepository& texts = *globalContext->localisation;
    const std::string wait =
        TimeFormatHelper::FormatRemainingTime(today.resetTimeMs, *globalContext->serverTime, texts);
    requestsTodayText->SetText(texts.GetFormattedTranslation("Tribe_Chat_RequestsLeftFormat",
                                                             today.IsOver() ? wait + " (" + left + ")" : left));
    requestTimeText->SetText(texts.GetFormattedTranslation("Tribe_Chat_RequestCard_Duration", today.lifetimeHours));
    confirmButton->SetAction<&TribeAskSelectionPopup::ConfirmAndClose>(this);
    DropdownChanged(0);
}

void TribeAskSelectionPopup::DropdownChanged(int index) {
    const auto& choice = offered.at(static_cast<size_t>(index)).cards;
    selectedCardId = {};
    confirmButton->SetInteractable(false);
    shown.GetScrollItems(static_cast<int>(choice.size()));
    for (size_t i = 0; i < choice.size(); ++i) {
        cards[i]->Init(*globalContext, *choice[i], false,
                       SendCardElement::CanSelect::To<&TribeAskSelectionPopup::OnCardPressed>(this));
    }
}

void TribeAskSelectionPopup::OnCardPressed(SendCardElement& element) {
    const bool isChosen = !element.IsSelected();
    for (const auto& card : shown.activeItems()) card->SetSelected(false);
    element.SetSelected(isChosen);
    selectedCardId = isChosen ? element.Card().id.str() : "";
    confirmButton->SetInteractable(isChosen && !CardRequests::Today(*globalContext, options.inTribe).IsOver());
}

void TribeAskSelectionPopup::ConfirmAndClose() {
    const std::string chosen = selectedCardId;
    const auto tell = options.onCardChosen;
    Close();
    tell(chosen);
}
