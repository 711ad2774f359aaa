#include "ui/widgets/displays/FacebookPlayerDisplay.h"

#include "app/GlobalContext.h"
#include "app/Names.h"
#include "app/PlayerCache.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "schema/combat.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "services/OutsideServices.h"
#include "ui/ProfilePicture.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/currency/CurrencyDisplayDictionary.h"

UI_TEMPLATE(FacebookPlayerDisplay, profileImage, playerNameText, playerCurrencyAmountText, peaceShieldObject, button,
            currencyDisplays)

void FacebookPlayerDisplay::Init(const PlayerLandInfoTO& player, PlayerDisplayOptions options) {
    const PlayerInfoTO& info = *player.playerInfo;
    const GameConfig& config = globalContext->Config();
    playerId = info.playerId;
    const std::string icon = PlayerService::GetPlayerProfileIconName(info.playerIcon, config, playerId);
    profileImage->object->SetActive(globalContext->uiService->SetSpriteImage("PlayerProfile", icon, *profileImage));
    showing.Stop();
    const auto known = globalContext->playerCache->GetPlayerData(player.playerInfo, false)->facebookPlayer;
    if (known) showing = StartLastingRoutine(ShowProfilePicture(globalContext, known, profileImage));
    if (Text* name = playerNameText.get())
        name->SetText(
            globalContext->outsideServices->profanityFilter->Clean(GetPlayerName(*globalContext->localisation, info)));
    for (const auto& shown : currencyDisplays) {
        const std::string id = CurrencyHelper::CurrencyTemplateId(shown.get()->Type());
        shown.get()->Display().InitDependencies(*globalContext);
        shown.get()->Display().ShowCurrency(CurrencyAmount(id, AmountOf(info.currencies, id)),
                                            {.showSingleAmount = true, .showAnimation = true});
    }
    if (Text* amount = playerCurrencyAmountText.get()) {
        amount->SetText(CurrencyHelper::FormatCurrencyAmount(CoinsOf(player, options.clampAtMaxRaidCurrencyAmount)));
    }
    if (Object* shield = peaceShieldObject.get()) {
        shield->SetActive(options.showPeaceShieldStatus &&
                          PlayerService::PlayerHasPeaceShield(info, globalContext->serverTime->NowMs()));
    }
    if (CustomButton* pressed = button.get()) {
        pressed->SetAction({this, [this, onClicked = std::move(options.onClicked)] { onClicked(playerId); }});
    }
}

int64_t FacebookPlayerDisplay::CoinsOf(const PlayerLandInfoTO& player, bool clampAtMaxRaidCurrencyAmount) const {
    const int64_t amount = AmountOf(player.playerInfo->currencies, CurrencyType::Standard);
    if (!clampAtMaxRaidCurrencyAmount || !player.landProgress) return amount;
    const GameConfig& config = globalContext->Config();
    const auto* caps = config.stealAttackRewardMatrix.Find(player.landProgress->landNumber);
    if (!caps) return amount;
    return std::max<int64_t>(amount, int64_t{config.root->raidConfig->capMaxUpperValue} * (caps->stealPlayerCap / 100));
}
