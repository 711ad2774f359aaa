#include "events/pick/PickOrBankCollectDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventRun.h"
#include "events/screens/PrizeRow.h"
#include "model/PlayerCurrencyService.h"
#include "model/RoundGame.h"
#include "shop/NoGemsPopup.h"
#include "social/base/LeaderboardService.h"
#include "ui/RootUI.h"
#include "ui/rewards/UnseenRewards.h"

UI_TEMPLATE(PickOrBankCollectDialog, currentRankText, roundProgressText, rewards, newGameButton, newGameImage)

Routine PickOrBankCollectDialog::Show(Ref<GlobalContext> context, std::string templatePath, BankedGame banked) {
    constexpr double kPatience = .3, kInterval = .1;  // a later answer adds the rank
    const Promise unseen = ShowUnlessSeen(*context, banked.rewards);
    const auto isKnown = std::make_shared<bool>(false);
    const Action known(context.get(), [isKnown] { *isKnown = true; });
    context->leaderboardService->RefreshTournamentLeaderboard(*banked.event, true, known);
    for (double waited = 0; !*isKnown && waited < kPatience; waited += kInterval) co_await Wait{kInterval};
    if (RoundGame::IsPlaying(ProgressOf(*context, *banked.event))) co_return;  // who plays on needs no invitation
    banked.isRankKnown = *isKnown;
    unseen.CallOff();
    context->rootUI->OpenFrom<PickOrBankCollectDialog>(templatePath, std::move(banked));
}

void PickOrBankCollectDialog::Init(BankedGame banked) {
    game = std::move(banked);
    const LocalisationRepository& texts = *globalContext->localisation;
    const std::string id = game.event->id.str();
    LeaderboardService& boards = *globalContext->leaderboardService;
    boards.AddTournamentListener(id, LeaderboardUpdateEvent::To<&PickOrBankCollectDialog::ShowRank>(this));
    ShowRank({}, game.isRankKnown ? boards.GetTournamentPlayerPosition(id) : 0, 0);
    roundProgressText->SetText(
        FormatText(texts.GetQuantityDependentTranslation("PickOrBankMetaGame_RoundProgressTextFormat", game.rounds),
                   {game.rounds}));
    const auto& chests = game.rewards.gachaIds;
    rewards->Show(*globalContext, {game.rewards.currencies, {chests.begin(), chests.end()}});
    InitPlayNewGameButton(*globalContext, *newGameButton, *newGameImage, game.priceOfNewGame);
    newGameButton->SetAction<&PickOrBankCollectDialog::OnPlayNewGameSelected>(this);
}

void PickOrBankCollectDialog::ShowRank(const Shared<LeaderBoardTO>&, int place, int) {
    currentRankText->object->SetActive(place > 0);
    currentRankText->SetText(Translate("PickOrBankCollectDialog_CurrentRankFormat", place));
}

void PickOrBankCollectDialog::OnFrame(float) {
    newGameButton->object->SetActive(!IsOver(*globalContext, *game.event));
}
void PickOrBankCollectDialog::OnPlayNewGameSelected() {
    const PlayerCoreTO& core = *globalContext->player->coreInfo;
    if (!globalContext->playerCurrencyService->HasEnoughCurrency(core, *game.priceOfNewGame.amount)) {
        return NoGemsPopup::Show(*globalContext);
    }
    isNewGameWanted = true;
    Close();
}
// The prizes fly, whichever button was taken.
void PickOrBankCollectDialog::OnClosed() {
    game.rewards.showRewardCard = false;
    ShowRewards(*globalContext, std::exchange(game.rewards, {}));
    if (std::exchange(isNewGameWanted, false)) {
        game.onNewGame();
    } else {
        game.onExit();
    }
}
