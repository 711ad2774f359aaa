#include "social/boards/LeaderBoardElement.h"

#include "app/GlobalContext.h"
#include "app/PlayerCache.h"
#include "engine/ui/Slider.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"
#include "schema/tribes.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/widgets/displays/FacebookPlayerDisplay.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(LeaderBoardElement, rankText, trophyImage, facebookPlayerDisplay, rankCurrencyDisplay, pointsText,
            viewProfileButton, localPlayerSpriteOverrider, rankLooks, tribeImage, tribeNameText)
UI_TEMPLATE(LeaderboardElementWithRewards, currencyDisplays, scoreCompleteGraphicChanger, scoreSlider)

void LeaderBoardElement::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    if (FacebookPlayerDisplay* display = facebookPlayerDisplay.get()) display->InitDependencies(context);
    if (CurrencyDisplay* score = rankCurrencyDisplay.get()) score->InitDependencies(context);
}

bool LeaderBoardElement::IsLocalPlayer() const {
    return globalContext->player->playerId == playerId;
}

void LeaderBoardElement::Setup(int rank, const Shared<PlayerInfoTO>& player, const LeaderBoardScore& score,
                               Callback<const std::string&> whenClicked) {
    playerId = player->playerId;
    if (!IsLocalPlayer()) globalContext->playerCache->GetPlayerData(player, true);
    ShowPlayer();
    SetRank(rank, IsLocalPlayer());
    SetScore(CurrencyAmount(score.currencyId, AmountOf(player->currencies, score.currencyId)), score.spritesheet);
    SetClick({this, [this, whenClicked] { whenClicked(playerId); }});
}

void LeaderBoardElement::RefreshPlayerView() {
    if (!playerId.empty()) ShowPlayer();
}

void LeaderBoardElement::ShowPlayer() {
    PlayerCache& cache = *globalContext->playerCache;
    const auto entry =
        IsLocalPlayer() ? cache.GetOwnData(*globalContext->player) : cache.GetPlayerDataByPlayerId(playerId);
    const PlayerLandInfoTO& player = *entry->playerLandInfo;
    if (FacebookPlayerDisplay* display = facebookPlayerDisplay.get()) display->Init(player);
    const IconTemplate* crest = globalContext->Config().GetTribeIconById(player.playerInfo->tribeIcon);
    if (Image* image = tribeImage.get()) {
        image->object->SetActive(crest != nullptr);
        if (crest) globalContext->uiService->SetSpriteImage("TribeIcons", crest->spriteName, *image);
    }
    if (Text* name = tribeNameText.get()) {
        name->SetText(player.playerInfo->tribeName);
        name->object->SetActive(!player.playerInfo->tribeName.empty());
    }
}

void LeaderBoardElement::SetRank(int rank, bool isLocal) {
    globalContext->uiService->SetRankTextAndTrophy(rank, *rankText, *trophyImage);
    const size_t looks = rankLooks.all.size();
    const size_t look = rank < 1 ? looks : static_cast<size_t>(rank);
    if (looks > 0)
        localPlayerSpriteOverrider->object->Get<Image>()->SetSprite(rankLooks.all[std::min(look, looks) - 1]);
    localPlayerSpriteOverrider->SetUseOverrideSprite(isLocal);
}

void LeaderBoardElement::SetScore(const CurrencyAmount& amount, const std::string& spritesheet) {
    CurrencyDisplay* score = rankCurrencyDisplay.get();
    if (score) score->ShowCurrency(amount, {.showSingleAmount = true, .spritesheetName = spritesheet});
}
void LeaderBoardElement::SetPoints(int64_t points) {
    if (Text* text = pointsText.get()) text->SetText(CurrencyHelper::FormatCurrencyAmount(points));
}

void LeaderBoardElement::SetClick(Action whenClicked) {
    CustomButton* button = viewProfileButton.get();
    if (!button) return;
    if (!whenClicked) button->pressedScale = 1, button->clickSound = {};  // the row leads nowhere
    button->SetAction(std::move(whenClicked));
}

// ---- With rewards

void LeaderboardElementWithRewards::InitDependencies(GlobalContext& context) {
    LeaderBoardElement::InitDependencies(context);
    for (const auto& display : currencyDisplays) display->InitDependencies(context);
}

void LeaderboardElementWithRewards::ShowRewards(const CurrencyList& rewards) {
    for (size_t i = 0; i < currencyDisplays.size(); ++i) {
        const bool exists = i < rewards.size();
        currencyDisplays[i]->object->SetActive(exists);
        if (exists) {
            currencyDisplays[i]->ShowCurrency(rewards[i], {.iconPrefix = "bonus_", .showSingleAmount = true});
        }
    }
}

void LeaderboardElementWithRewards::SetCurrencySliderValue(int64_t score, int maxScore) {
    const bool isComplete = maxScore > 0 && score >= maxScore;
    if (GraphicChanger* mark = scoreCompleteGraphicChanger.get()) mark->SetActive(isComplete);
    Slider* bar = scoreSlider.get();
    if (!bar) return;
    bar->object->SetActive(maxScore > 0);
    if (maxScore > 0) bar->SetValueSilently(std::min(1.f, static_cast<float>(score) / static_cast<float>(maxScore)));
}
