// How an attack or a raid has ended: what it brought, by the bet and with a bonus, and how the other player takes it.
// The part `fightResult` of the theme has all that it needs:
//
//     resultUI: RaidDialogResultUI+fightResult
//       closeButton: greenButton 520x160             # the screen's own
//
//     resultUI->Init(*target, EmojiReaction::Sad, {.betMultiplier = 3, .totalAmountWon = 3000});
#pragma once

#include "app/GlobalContext.h"
#include "engine/template/Fields.h"
#include "schema/profiles.h"
#include "ui/ContextUser.h"

class FacebookPlayerDisplay;

enum class EmojiReaction { Angry, Happy, Cry, Sad };

class EmojiController final : public Component {
    UI_COMPONENT(EmojiController, Component)
public:
    void SetState(EmojiReaction state);

private:
    Ref<Animator> animator;
};

struct ActionResult {
    int betMultiplier = 1;
    int64_t totalAmountWon = 0;  // multiplied by the bet, without the bonus
    int64_t bonusAmountWon = 0;
    bool isBlocked = false;
};

class ActionResultUI : public Component, public ContextUser {
    UI_COMPONENT(ActionResultUI, Component)
public:
    void Init(const PlayerLandInfoTO& targettedPlayer, EmojiReaction reaction, ActionResult shown);

protected:
    virtual const char* GetResultFormatText() const = 0;  // the key of a text; its {0} is the amount

    ActionResult result;

private:
    Routine CountUp(EmojiReaction reaction);
    void ShowAmount(int64_t amount);

    Ref<Animator> animator;
    Ref<Text> resultText, betMultiplierText, bonusText;
    Ref<Object> betMultiplierObject, bonusObject;
    Ref<SimpleAnimation> resultMoves;
    Ref<EmojiController> emojiController;
    Ref<FacebookPlayerDisplay> targetPlayerDisplay;
};

class AttackDialogResultUI final : public ActionResultUI {
    UI_COMPONENT(AttackDialogResultUI, ActionResultUI)
protected:
    const char* GetResultFormatText() const override {
        return result.isBlocked ? "Attack_BlockedLabel" : "Attack_WinningsLabel";
    }
};

class RaidDialogResultUI final : public ActionResultUI {
    UI_COMPONENT(RaidDialogResultUI, ActionResultUI)
protected:
    const char* GetResultFormatText() const override { return "Raid_ResultFormat"; }
};
