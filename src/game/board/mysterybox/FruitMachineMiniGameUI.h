// A ring of prizes round which a light runs until it stops at what the server has drawn. The player takes that prize,
// or lets the light run again: once a day for a video, otherwise for gems.
#pragma once

#include "app/RichTextFormatter.h"
#include "engine/core/Callback.h"
#include "engine/core/Routine.h"
#include "engine/template/Fields.h"
#include "engine/ui/Curve.h"
#include "net/BackEndServiceCommand.h"
#include "schema/forward/mini_game_requests.h"
#include "schema/mini_games.h"

class ChestDisplay;
class CurrencyDisplay;
class GlobalContext;
class MergeItemDisplay;

class MiniGamePrizeDisplay final : public Component {
    UI_COMPONENT(MiniGamePrizeDisplay, Component)
public:
    void Init(GlobalContext& context, const MiniGamePrize& prize);
    void SetBorderVisibility(bool visible) const;  // the light is here
    void SetPulseAnimationPlaying(bool playing) const;

private:
    Ref<Object> border, attackIcon, doubleAttackIcon, raidIcon;
    Ref<CurrencyDisplay> currencyDisplay;
    Ref<MergeItemDisplay> mergeItemDisplay;
    Ref<ChestDisplay> chestDisplay;
    Ref<Animator> animator;
};

class FruitMachineMiniGameUI final : public Component {
    UI_COMPONENT(FruitMachineMiniGameUI, Component)
public:
    Event<> onComplete, onFail;  // the prize is to be claimed; there was no answer

    void Init(GlobalContext& context, const MiniGameTemplate& newMachine);

private:
    const MiniGameTicketInfo& Ticket() const;
    bool IsAdAvailable() const;
    void Play();
    void ReplayByPaying();
    void ReplayByWatchingAd();
    void OfferReplayAgain();
    void SendCommandAndAnimate(const std::shared_ptr<PlayMiniGameCommand>& command);
    Routine RunLight();
    void MoveLight(size_t place);
    void AllowPrizeClaim();
    void ShowButtons(bool hasPrize) const;

    std::vector<Ref<MiniGamePrizeDisplay>> prizeDisplays;  // in the order of the ring
    Ref<CustomButton> payForReplayButton, watchAdForReplayButton, claimRewardButton;
    Ref<CurrencyDisplay> replayChargeDisplay;
    Ref<Text> titleText, playInstructionText;
    RichTextFormatter playTextFormatter;
    Curve speed{{{0, 4}, {0.3f, 16}, {1, 5}}};  // places in a second, over that duration

    Ref<GlobalContext> globalContext;
    Shared<MiniGameTemplate> machine;
    std::optional<size_t> drawn;  // the place where the light is to stop
    size_t lit = 0;
    bool isPlaying = false;
};
