// How an attack or a raid has ended: what it brought, by the bet and with a bonus, and how the other player takes it.
// The part `fightResult` of the theme has all that it needs:
//
//     resultUI: RaidDialogResultUI+fightResult
//       closeButton: greenButton 520x160             # the screen's own
//
//     resultUI->Init(*target, EmojiReaction::Sad, {.betMultiplier = 3, .totalAmountWon = 3000});
#pragma once

#include "app/GlobalContext.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "schema/profiles.h"

class FacebookPlayerDisplay;

enum class EmojiReaction { Angry, Happy, Cry, Sad };

class EmojiController final : public Component {
    UI_COMPONENT(EmojiController, Component)
public:
    void SetState(GlobalContext& context, EmojiReaction state);

private:
    Ref<Image> face;
    Ref<SimpleAnimation> reactions;  // a clip for each, by its name
};

struct ActionResult {
    int betMultiplier = 1;
    int64_t totalAmountWon = 0;  // by the bet, without the bonus
    int64_t bonusAmountWon = 0;
};

class ActionResultUI : public Component {
    UI_COMPONENT(ActionResultUI, Component)
public:
    void InitDependencies(GlobalContext& context) { globalContext = &context; }
    void Init(const PlayerLandInfoTO& targettedPlayer, EmojiReaction reaction, ActionResult shown);
    void AnimateClosing();

protected:
    virtual std::string GetResultFormatText() const = 0;  // {0} is the amount
    virtual std::string GetPlayerNameText() const;

    Ref<GlobalContext> globalContext;
    Shared<PlayerInfoTO> targetPlayerInfo;

private:
    Routine CountUp(EmojiReaction reaction);
    void ShowAmount(int64_t amount);

    Ref<Animator> animator;
    Ref<Text> resultText, playerNameText, betMultiplierText, perfectText, bonusText;
    Ref<Object> betMultiplierObject, bonusObject;
    Ref<SimpleAnimation> resultMoves, betMoves, bonusMoves;
    Ref<Particles> bonusFX;
    Sound bonusAudioClip;
    Ref<EmojiController> emojiController;
    Ref<FacebookPlayerDisplay> targetPlayerDisplay;

    ActionResult result;
};
