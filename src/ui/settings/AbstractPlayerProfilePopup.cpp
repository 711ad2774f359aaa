#include "ui/settings/AbstractPlayerProfilePopup.h"

#include "config/GameConfig.h"
#include "engine/device/System.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "net/AuthTicketService.h"
#include "schema/chests.h"
#include "schema/currency_types.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"

UI_TEMPLATE(AbstractPlayerProfilePopup, idRow, uidText, starText, collectionText, attackText, cardText, defenceText,
            chestText, raidText, genderImage, maxPlayerIDCharacters)
UI_CALLS(AbstractPlayerProfilePopup, CopyUidToClipboard)

namespace {
int64_t CountCompletedCardSets(const PlayerCoreTO& core, const GameConfig& config) {
    const auto owns = [&](const auto& card) { return AmountOf(core.lessUsedCurrencies, card) > 0; };
    return std::count_if(config.cardSets.begin(), config.cardSets.end(), [&](const CardSetTemplate& set) {
        const auto& cards = set.currencyTemplateIds;
        return !cards.empty() && std::all_of(cards.begin(), cards.end(), owns);
    });
}
}  // namespace

void AbstractPlayerProfilePopup::Init(Shared<PlayerTO> player) {
    playerToDisplay = std::move(player);
    playerToDisplay->stats.Ensure();
    InitStats();
    RefreshPlayerGender();
    std::string id = playerToDisplay->playerId.str();
    const auto longest = static_cast<size_t>(maxPlayerIDCharacters);
    if (id.size() > longest) id = id.substr(0, longest) + "…";
    uidText->SetText(Translate("PlayerProfile_UID") + " " + id);
    idRow->SetActive(globalContext->ticketService->Authorised());  // the id means something only to a server
}

void AbstractPlayerProfilePopup::InitStats() {
    PlayerCoreTO& core = *playerToDisplay->coreInfo;
    const auto show = [](Text& text, int64_t amount) { text.SetText(CurrencyHelper::FormatCurrencyAmount(amount)); };
    const auto count = [&](StatType type) { return PlayerService::GetStatAmount(type, *playerToDisplay); };
    show(*starText, globalContext->playerCurrencyService->GetTotalAvailableCurrencyAmount(core, CurrencyType::Stars));
    show(*collectionText, CountCompletedCardSets(core, globalContext->Config()));
    show(*attackText, count(StatType::Attack) + count(StatType::DoubleAttack));
    show(*cardText, count(StatType::CollectCard));
    show(*defenceText, count(StatType::Defend));
    show(*chestText, count(StatType::OpenChest));
    show(*raidText, count(StatType::Steal));
}

void AbstractPlayerProfilePopup::RefreshPlayerGender() {
    const std::string gender = playerToDisplay->stats->gender.str();
    genderImage->object->SetActive(!gender.empty() &&
                                   globalContext->uiService->SetSpriteImage("PlayerProfile", gender, *genderImage));
}

void AbstractPlayerProfilePopup::CopyUidToClipboard() {
    System::SetClipboard(playerToDisplay->playerId.str());
    globalContext->rootUI->ShowTopSuccess(Translate("PlayerProfile_IdCopied"));
}
