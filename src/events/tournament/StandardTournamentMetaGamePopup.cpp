#include "events/tournament/StandardTournamentMetaGamePopup.h"

#include "app/LocalisationRepository.h"
#include "config/MergeItems.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameItemCurrencyList.h"
#include "events/base/MetaGamePopupUI.h"
#include "events/base/MetaGameRewardMarkerProgressBar.h"
#include "events/base/MetaGameUI.h"
#include "game/board/items/MergeItemService.h"
#include "model/CurrencyHelper.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"
#include "social/boards/StandardLeaderBoard.h"
#include "ui/UIService.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(StandardTournamentMetaGamePopup, metaGamePopupUI, leaderboardJoinedGraphicChanger, leaderBoard,
            progressBarArea, progressBar, collectTokenTextWithLeaderboard, rewardsForTopPlayersText,
            rewardsForTopPlayersParentObj, rewardsForTopPlayersTextFormatter, eventImage, joinInstructionText,
            playerCurrencyAmountText, mergeInstructionText, collectInstruction, howToJoin, howToCollectPoints,
            itemListCreator, playButton)

void StandardTournamentMetaGamePopup::InitDependencies(GlobalContext& context) {
    UIPopup::InitDependencies(context);
    leaderBoard->InitDependencies(context);
    metaGamePopupUI->InitDependencies(context);
    progressBar->InitDependencies(context);
}

void StandardTournamentMetaGamePopup::Init(const MetaGameTemplate& event, const TournamentPopupOptions& options) {
    metaGameTemplate = Shared<MetaGameTemplate>(event.CloneMessage());
    behaviour = MetaGame::Of(*metaGameTemplate);
    tournament = behaviour->AsTournament();
    if (!tournament) return Close();
    title = MetaGameUI::Of(event)->GetTournamentTitle(*globalContext->localisation);
    ShowRewardsLine({});
    const bool showsBoard = options.showLeaderboard &&
                            MetaGameService::IsPlayerInLeaderboard(*globalContext->player->coreInfo, *tournament);
    const Action end = Action::To<&StandardTournamentMetaGamePopup::ShowEnd>(this);  // also when the next run has begun
    const Action leave = Action::To<&StandardTournamentMetaGamePopup::Close>(this);  // no newcomers after the end
    metaGamePopupUI->Init(event, showsBoard ? end : leave);
    leaderboardJoinedGraphicChanger->SetActive(showsBoard);
    if (showsBoard) {
        ShowBoard(options);
    } else {
        ShowHowToJoin();
    }
    if (playButton) {
        playButton.get()->object->SetActive(options.opensByItself);
        playButton.get()->SetAction<&StandardTournamentMetaGamePopup::Play>(this);
    }
    OnInit();
}

// Points may come while this is open: the reels may still turn. The board refreshes by itself.
void StandardTournamentMetaGamePopup::PlayerCurrencyChanged(CurrencyType) {
    if (!tournament || IsOver(*globalContext, *metaGameTemplate)) return;
    ShowScore();
    metaGamePopupUI->FollowBalance();
    progressBar->FollowBalance();
}

std::string StandardTournamentMetaGamePopup::PointsIcon() const {
    const CurrencyTemplate* points = globalContext->Config().GetCurrencyById(tournament->GetTournamentCurrencyID());
    return points ? points->iconName.str() : "";
}

// ---- What the event is about

void StandardTournamentMetaGamePopup::ShowHowToJoin() {
    const LocalisationRepository& texts = *globalContext->localisation;
    const MetaGameTemplate& event = *metaGameTemplate;
    const std::string_view collectedId = behaviour->GetAssociatedCurrencyID();
    const CurrencyTemplate* collected = globalContext->Config().GetCurrencyById(collectedId);
    globalContext->uiService->SetMetaGamePicture(event, *eventImage);
    joinInstructionText->SetText(texts.GetFormattedTranslation(
        howToJoin, std::max(tournament->GetMinCurrencyToJoinLeaderboard(), 1), PointsIcon()));
    ShowScore();
    mergeInstructionText->SetText(texts.GetFormattedTranslation(event.nameTextId + collectInstruction,
                                                                collected ? collected->iconName : PointsIcon()));
    itemListCreator->Init(*globalContext, globalContext->mergeItemService->GetAllItemLevelsInGroup(
                                              MergeItemHelper::GetID(event.associatedMergeGroupId)));
    if (behaviour->HasProgressiveRewards()) {
        metaGamePopupUI->ShowProgressBar(event, collectedId, behaviour->GetAllRewards());
    }
}
void StandardTournamentMetaGamePopup::Play() {
    Close();
    MetaGameUI::Of(*metaGameTemplate)->ShowMetaGameDialog(*globalContext, {});
}

void StandardTournamentMetaGamePopup::ShowScore() {
    PlayerCoreTO& core = *globalContext->player->coreInfo;
    const int64_t owned = globalContext->playerCurrencyService->GetTotalAvailableCurrencyAmount(
        core, tournament->GetTournamentCurrencyID());
    joinInstructionText->object->SetActive(!MetaGameService::IsPlayerInLeaderboard(core, *tournament));
    playerCurrencyAmountText->SetText(globalContext->localisation->GetFormattedTranslation(
        "GenericTournament_YourScoreFormat", CurrencyHelper::FormatCurrencyAmount(owned), PointsIcon()));
}

// ---- The board

void StandardTournamentMetaGamePopup::ShowBoard(const TournamentPopupOptions& options) {
    const LocalisationRepository& texts = *globalContext->localisation;
    canClimb = !options.ended;
    const bool hasBar = canClimb && behaviour->HasProgressiveRewards();
    progressBarArea->SetActive(hasBar);
    if (hasBar) {
        progressBar->Init(*metaGameTemplate, behaviour->GetAssociatedCurrencyID(), behaviour->GetAllRewards(),
                          RewardMarkerProgressBarMode::Cumulative);
    }
    if (options.ended) {
        ShowEnd();
    } else {
        collectTokenTextWithLeaderboard->object->SetActive(!behaviour->IsComplete(*globalContext->player));
        leaderBoard->onPlayersInLeaderboardUpdated.Add<&StandardTournamentMetaGamePopup::OnPlayersUpdated>(this);
        collectTokenTextWithLeaderboard->SetText(texts.GetFormattedTranslation(howToCollectPoints, PointsIcon()));
    }
    leaderBoard->maxScore = options.maxScore;
    leaderBoard->SetTournament(*metaGameTemplate, tournament->GetMinPlayersToPayRewards());
    leaderBoard->ShowLeaderBoard(LeaderboardType::Tournament, options.onPlayerPositionUpdated);
}

void StandardTournamentMetaGamePopup::OnFrame(float) {
    if (canClimb && IsOver(*globalContext, *metaGameTemplate)) ShowEnd();
}
void StandardTournamentMetaGamePopup::ShowEnd() {
    canClimb = false;
    progressBarArea->SetActive(false);
    collectTokenTextWithLeaderboard->object->SetActive(false);
    ShowRewardsLine(Translate("Tournament_EndedText"));
}

// "Prizes for the top ~3~.", or how many players are missing until there are prizes.
void StandardTournamentMetaGamePopup::OnPlayersUpdated(const LeaderBoardTO& board) {
    const int32_t needed = tournament->GetMinPlayersToPayRewards();
    if (needed <= 0 || !canClimb) return;
    const bool canGetRewards = static_cast<int64_t>(board.players.size()) >= needed;
    const std::string format = Translate(canGetRewards ? "TournamentMetaGamePopup_RewardsForTopPlayersFormat"
                                                       : "TournamentMetaGamePopup_MinPlayersToGetRewardsFormat");
    ShowRewardsLine(FormatText(rewardsForTopPlayersTextFormatter.GetFormattedString(format),
                               {canGetRewards ? tournament->GetMinPositionForRewards() : needed}));
}
void StandardTournamentMetaGamePopup::ShowRewardsLine(const std::string& text) {
    rewardsForTopPlayersText->SetText(text);
    rewardsForTopPlayersParentObj->SetActive(!text.empty());
}
