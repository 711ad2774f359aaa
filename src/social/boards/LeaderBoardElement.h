// A row of a leaderboard: place, player, score. The theme's parts `boardRow` and `rewardedBoardRow` are two in the
// game's look. A row may be set up again and again, for others.
#pragma once

#include <string>
#include <vector>

#include "config/CurrencyList.h"
#include "engine/core/Callback.h"
#include "engine/motion/SpriteList.h"
#include "engine/template/Fields.h"
#include "schema/currency.h"
#include "schema/profiles.h"

class CurrencyDisplay;
class FacebookPlayerDisplay;
class GlobalContext;
class GraphicChanger;
class Slider;
class SpriteOverrider;

struct LeaderBoardScore {  // by which the players are ranked
    std::string currencyId;
    std::string spritesheet = "CommonUI";
};

class LeaderBoardElement : public Component {
    UI_COMPONENT(LeaderBoardElement, Component)
public:
    virtual void InitDependencies(GlobalContext& context);
    void Setup(int rank, const Shared<PlayerInfoTO>& player, const LeaderBoardScore& score,
               Callback<const std::string&> whenClicked);
    void RefreshPlayerView();  // who it shows has another name or picture

    const std::string& id() const { return playerId; }

protected:
    void SetRank(int rank, bool isLocal);
    void ShowPlayer();
    void SetScore(const CurrencyAmount& amount, const std::string& spritesheet);
    void SetPoints(int64_t points);  // that are no currency
    void SetClick(Action whenClicked);
    bool IsLocalPlayer() const;

    Ref<GlobalContext> globalContext;
    std::string playerId;

private:
    Ref<Text> rankText;
    Ref<Image> trophyImage;
    Optional<FacebookPlayerDisplay> facebookPlayerDisplay;
    Optional<CurrencyDisplay> rankCurrencyDisplay;
    Optional<Text> pointsText;
    Optional<CustomButton> viewProfileButton;
    Ref<SpriteOverrider> localPlayerSpriteOverrider;
    SpriteList rankLooks;  // of the first places, and at the end that of all others
    Optional<Image> tribeImage;
    Optional<Text> tribeNameText;
};

// With what the place brings, and how far the player is on the way to a full score.
class LeaderboardElementWithRewards final : public LeaderBoardElement {
    UI_COMPONENT(LeaderboardElementWithRewards, LeaderBoardElement)
public:
    void InitDependencies(GlobalContext& context) override;
    void ShowRewards(const CurrencyList& rewards);
    void SetCurrencySliderValue(int64_t score, int maxScore);  // no full score: no bar

private:
    std::vector<Ref<CurrencyDisplay>> currencyDisplays;
    Optional<GraphicChanger> scoreCompleteGraphicChanger;
    Optional<Slider> scoreSlider;
};
