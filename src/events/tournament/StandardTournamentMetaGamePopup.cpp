#include "events/tournament/StandardTournamentMetaGamePopup.h"

#include "app/LocalisationRepository.h"
#include "config/MergeItems.h"
#include "engine/ui/Widgets.h"
#include "events/base/MetaGameItemCurrencyList.h"
#include "events/base/MetaGamePopupUI.h"
#include "events/base/MetaGameRewardMarkerProgressBar.h"
#include "model/MetaGameService.h"
#include "schema/config.h"
#include "social/boards/StandardLeaderBoard.h"
#include "ui/UIService.h"
#include "ui/widgets/displays/TextBubble.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(StandardTournamentMetaGamePopup, progressBar, metaGamePopupUI, progressBarArea, eventImage,
            collectTokenTextWithLeaderboard, mergeInstructionText, itemListCreator, infoTextBubble)

void StandardTournamentMetaGamePopup::InitDependencies(GlobalContext& context) {
    GenericTournamentMetaGamePopup::InitDependencies(context);
    metaGamePopupUI->InitDependencies(context);
    progressBar->InitDependencies(context);
    if (itemListCreator) itemListCreator.get()->InitDependencies(context);
}

void StandardTournamentMetaGamePopup::Init(const MetaGameTemplate& event, const TournamentPopupOptions& options) {
    PreSetup(event);
    if (!Tournament()) return Close();
    metaGamePopupUI->Init(event, false);
    if (eventImage) globalContext->uiService->SetMetaGamePicture(event, *eventImage.get());
    if (options.openingOnLaunch && infoTextBubble) infoTextBubble.get()->ToggleTextBubble();

    const LocalisationRepository& texts = *globalContext->localisation;
    const CurrencyTemplate* collected = AssociatedCurrency();
    const CurrencyTemplate* points = globalContext->Config().GetCurrencyById(Tournament()->GetTournamentCurrencyID());
    const std::string iconName = points ? points->iconName.str() : "";
    mergeInstructionText->SetText(
        FormatText(GetCollectInstructionText(), {collected ? collected->iconName.str() : iconName}));
    ShowRewardsLine({});
    const bool isOnBoard = MetaGameService::IsPlayerInLeaderboard(*globalContext->player->coreInfo, *Tournament());
    const bool showsBoard = options.showLeaderboard && isOnBoard;
    if (leaderboardJoinedGraphicChanger) leaderboardJoinedGraphicChanger.get()->SetActive(showsBoard);
    joinInstructionText->object->SetActive(!isOnBoard);
    if (showsBoard) {
        ShowBoard(options, iconName);
    } else {
        joinInstructionText->SetText(
            texts.GetFormattedTranslation("GenericTournament_HowToJoinFormat",
                                          std::max(Tournament()->GetMinCurrencyToJoinLeaderboard(), 1), iconName));
        InitNonTournamentProgressBar();
    }
    if (MetaGameItemCurrencyListCreator* items = itemListCreator.get()) {
        items->Init(MergeItemHelper::GetID(event.associatedMergeGroupId),
                    texts.GetTranslation("MetaGame_CurrencyPointFormat"));
    }
}

void StandardTournamentMetaGamePopup::ShowBoard(const TournamentPopupOptions& options, const std::string& iconName) {
    const LocalisationRepository& texts = *globalContext->localisation;
    collectTokenTextWithLeaderboard->object->SetActive(!options.ended);
    if (options.ended) {
        ShowRewardsLine(texts.GetTranslation("Tournament_EndedText"));
        if (progressBarArea) progressBarArea.get()->SetActive(false);
    } else {
        leaderBoard->onPlayersInLeaderboardUpdated.Add<&StandardTournamentMetaGamePopup::OnPlayersUpdated>(this);
        collectTokenTextWithLeaderboard->SetText(
            texts.GetFormattedTranslation("GenericTournament_HowToCollectPointsFormat", iconName));
        InitTournamentProgressBar();
    }
    leaderBoard->maxScore = options.maxScore;
    leaderBoard->SetTournament(Event(), Tournament()->GetMinPlayersToPayRewards());
    leaderBoard->ShowLeaderBoard(LeaderboardType::Tournament, options.onPlayerPositionUpdated);
}

void StandardTournamentMetaGamePopup::OnPlayersUpdated(const LeaderBoardTO& board) {
    const int32_t needed = Tournament()->GetMinPlayersToPayRewards();
    if (needed <= 0) return;
    const bool canGetRewards = static_cast<int64_t>(board.players.size()) >= needed;
    ShowRewardsLine(FormatRewardsLine(GetLeaderboardRewardInfoText(canGetRewards),
                                      canGetRewards ? Tournament()->GetMinPositionForRewards() : needed));
}
std::string StandardTournamentMetaGamePopup::GetLeaderboardRewardInfoText(bool canGetRewards) const {
    return Translate(canGetRewards ? "TournamentMetaGamePopup_RewardsForTopPlayersFormat"
                                   : "TournamentMetaGamePopup_MinPlayersToGetRewardsFormat");
}

void StandardTournamentMetaGamePopup::InitTournamentProgressBar() {
    const auto behaviour = MetaGame::Of(Event());
    const MetaGame::Levels rewards = behaviour->GetAllRewards();
    const bool hasBar = behaviour->HasProgressiveRewards();
    if (progressBarArea) progressBarArea.get()->SetActive(hasBar);
    if (!hasBar) return;
    progressBar->object->SetActive(true);
    progressBar->Init(Event(), behaviour->GetAssociatedCurrencyID(), rewards, RewardMarkerProgressBarMode::Cumulative);
}
void StandardTournamentMetaGamePopup::InitNonTournamentProgressBar() {
    const auto behaviour = MetaGame::Of(Event());
    if (!behaviour->HasProgressiveRewards()) return;
    metaGamePopupUI->ShowProgressBar(behaviour->GetAssociatedCurrencyID(), behaviour->GetAllRewards());
}
std::string StandardTournamentMetaGamePopup::GetCollectInstructionText() const {
    return Translate(Event().nameTextId.str() + "_CollectInstruction");
}
