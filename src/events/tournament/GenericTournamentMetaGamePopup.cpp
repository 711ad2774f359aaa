#include "events/tournament/GenericTournamentMetaGamePopup.h"

#include "app/LocalisationRepository.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"
#include "social/boards/StandardLeaderBoard.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(GenericTournamentMetaGamePopup, leaderBoard, joinInstructionText, leaderboardJoinedGraphicChanger,
            playerCurrencyAmountText, rewardsForTopPlayersText, rewardsForTopPlayersParentObj,
            rewardsForTopPlayersTextFormatter)

void GenericTournamentMetaGamePopup::InitDependencies(GlobalContext& context) {
    UIPopup::InitDependencies(context);
    leaderBoard->InitDependencies(context);
}

void GenericTournamentMetaGamePopup::PreSetup(const MetaGameTemplate& event) {
    metaGameTemplate = Shared<MetaGameTemplate>(event.CloneMessage());
    behaviour = MetaGame::Of(*metaGameTemplate);
    if (Text* score = playerCurrencyAmountText.get()) {
        const CurrencyTemplate* points =
            Tournament() ? globalContext->Config().GetCurrencyById(Tournament()->GetTournamentCurrencyID()) : nullptr;
        const int64_t owned = points ? globalContext->playerCurrencyService->GetTotalAvailableCurrencyAmount(
                                           *globalContext->player->coreInfo, points->id)
                                     : 0;
        score->SetText(points ? globalContext->localisation->GetFormattedTranslation(
                                    "GenericTournament_YourScoreFormat", CurrencyHelper::FormatCurrencyAmount(owned),
                                    points->iconName)
                              : "");
    }
}

std::string GenericTournamentMetaGamePopup::GetTitleText() const {
    return Tournament() ? Tournament()->GetTournamentTitle(*globalContext->localisation) : "";
}
const CurrencyTemplate* GenericTournamentMetaGamePopup::AssociatedCurrency() const {
    return globalContext->Config().GetCurrencyById(behaviour->GetAssociatedCurrencyID());
}

void GenericTournamentMetaGamePopup::ShowRewardsLine(const std::string& text) {
    rewardsForTopPlayersText->SetText(text);
    rewardsForTopPlayersParentObj->SetActive(!text.empty());
}
std::string GenericTournamentMetaGamePopup::FormatRewardsLine(const std::string& format, int32_t number) const {
    return FormatText(rewardsForTopPlayersTextFormatter.GetFormattedString(format), {number});
}
