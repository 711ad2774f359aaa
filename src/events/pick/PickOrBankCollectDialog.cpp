#include "events/pick/PickOrBankCollectDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/PlayButton.h"
#include "events/offers/PrizeRow.h"
#include "events/pick/PickOrBank.h"
#include "shop/NoGemsPopup.h"
#include "social/boards/LeaderboardService.h"

UI_TEMPLATE(PickOrBankCollectDialog, currentRankText, roundProgressText, rewards, newGameButton, newGameImage)

void PickOrBankCollectDialog::Init(const PickOrBankMetaGameTemplate& event, const CurrencyList& banked, int32_t rounds,
                                   Action whenNewGame, Action whenClosed) {
    onNewGame = std::move(whenNewGame);
    onClosed = std::move(whenClosed);
    priceOfNewGame = PickOrBank(event).PriceOfGame(*globalContext->player->coreInfo);
    const LocalisationRepository& texts = *globalContext->localisation;
    const int place = globalContext->leaderboardService->GetTournamentPlayerPosition(event.id.str());
    currentRankText->object->SetActive(place > 0);  // not known yet
    currentRankText->SetText(texts.GetFormattedTranslation("PickOrBankCollectDialog_CurrentRankFormat", place));
    roundProgressText->SetText(FormatText(
        texts.GetQuantityDependentTranslation("PickOrBankMetaGame_RoundProgressTextFormat", rounds), {rounds}));
    rewards->Show(*globalContext, {banked});
    InitPlayNewGameButton(*globalContext, *newGameButton, *newGameImage, priceOfNewGame);
    newGameButton->SetAction<&PickOrBankCollectDialog::OnPlayNewGameSelected>(this);
}

void PickOrBankCollectDialog::OnPlayNewGameSelected() {
    const PlayerCoreTO& core = *globalContext->player->coreInfo;
    if (!globalContext->playerCurrencyService->HasEnoughCurrency(core, *priceOfNewGame.amount)) {
        return NoGemsPopup::Show(*globalContext);
    }
    isNewGameWanted = true;
    Close();
}
void PickOrBankCollectDialog::OnClosed() {
    std::exchange(onClosed, {})();
    if (std::exchange(isNewGameWanted, false)) onNewGame();
}
