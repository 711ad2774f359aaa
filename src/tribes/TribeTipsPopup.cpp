#include "tribes/TribeTipsPopup.h"

#include "app/LocalisationRepository.h"
#include "codec/Codec.h"
#include "config/GameConfig.h"
#include "engine/ui/Widgets.h"
#include "events/base/MetaGameInfoElements.h"
#include "schema/chests.h"
#include "schema/config.h"
#include "schema/currency.h"
#include "schema/lands.h"
#include "schema/slot.h"
#include "schema/tribes.h"
#include "social/ChatElement.h"
#include "ui/widgets/controls/ToggleButton.h"
#include "ui/widgets/displays/TextRecords.h"

UI_TEMPLATE(TribeTipsPopup, tabs, cardRequestDisplay, tribeTipElements, wishTreeTipElements, attackPointDisplay,
            attackDoublePointDisplay, raidPointDisplay)

void TribeTipsPopup::Init() {
    ShowTips(tribeTipElements, "TribeTips_Title", "TribeTips_Tip");
    ShowTips(wishTreeTipElements, "TribeTips_WishTreeTitle", "TribeTips_WishTree");
    ShowSampleRequest();
    ShowPoints(*attackPointDisplay, "Attack", GameState::Attack);
    ShowPoints(*attackDoublePointDisplay, "DoubleAttack", GameState::DoubleAttackTwo);
    ShowPoints(*raidPointDisplay, "Raid", GameState::Steal);
}

void TribeTipsPopup::ShowWishTreeTab() {
    tabs->SetToggleOn(1);
}

void TribeTipsPopup::ShowTips(const Tips& tips, const std::string& titles, const std::string& contents) const {
    for (size_t i = 0; i < tips.size(); ++i) {
        const std::string number = std::to_string(i + 1);
        tips[i]->titleText->number->SetText(number + ".");
        tips[i]->titleText->tipText->SetText(Translate(titles + number));
        tips[i]->contentText->SetText(Translate(contents + number));
    }
}

void TribeTipsPopup::ShowSampleRequest() {
    const auto sets = globalContext->Config().GetSortedCardSets();
    const bool hasCard = !sets.empty() && !sets[0]->currencyTemplateIds.empty();
    cardRequestDisplay->object->SetActive(hasCard);
    if (!hasCard) return;
    SocialChatTO request;
    request.direction = SocialChatDirection::OUT;
    const GameConfig& config = globalContext->Config();
    const CurrencyRarity rarest = config.root->tribeConfig->tribeChatConfig->maxRarityCanRequest;
    for (const protobuf::Str& id : sets[0]->currencyTemplateIds) {  // finds the last card that can be asked for
        const CurrencyTemplate* card = config.GetCurrencyById(id);
        if (request.cardId.empty() || (card && card->rarity <= rarest)) request.cardId = id;
    }
    cardRequestDisplay->InitDependencies(*globalContext);
    cardRequestDisplay->Refresh(request);
}

// Hidden when the wheels have no such symbol, or it brings nothing.
void TribeTipsPopup::ShowPoints(MetaGameCollectInfoElement& row, const char* symbolId, GameState state) {
    const GameConfig& config = globalContext->Config();
    const auto& rewards = config.root->tribeConfig->tribeWishTreeConfig->progressivePointsRewardForNewGameState;
    const SlotSymbolTemplate* symbol = config.slotSymbols.Find(symbolId);
    const GameStateProgressivePointsRewardInfo* reward = rewards.Find(protobuf::NameOf(state));
    if (!reward && state == GameState::DoubleAttackTwo) {
        reward = rewards.Find(protobuf::NameOf(GameState::DoubleAttackOne));
    }
    row.object->SetActive(symbol && reward);
    if (!symbol || !reward) return;
    row.Init(globalContext->localisation->GetGameStateName(state), reward->progressivePointsReward,
             *globalContext->uiService, symbol->spriteName.str(), "SlotMachine");
}
