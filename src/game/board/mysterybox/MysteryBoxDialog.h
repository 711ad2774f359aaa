// The mystery box, a ticket item of the merge board: out of it comes a mini game, whose prize the player claims here.
//
//     MysteryBoxDialog::Redeem(*globalContext, *item->position, {this, [this] { RemoveItem(); }});
#pragma once

#include "schema/mini_game_requests.h"
#include "schema/model_types.h"
#include "ui/UIDialog.h"

class FruitMachineMiniGameUI;

void GoOnWithGame(GlobalContext& context);  // if one was left, as soon as the merge board is free

class MysteryBoxDialog final : public AnimatedDialog {
    UI_COMPONENT(MysteryBoxDialog, AnimatedDialog)
public:
    static constexpr const char* kTemplate = "UI/MysteryBox/MysteryBoxDialog";

    static void Redeem(GlobalContext& context, const Position& ticketItem, Action whenRedeemed);
    static void Resume(GlobalContext& context, Action whenClosed);  // the game that was left; none: it closes at once

    void InitAndPlayMinigame(const MiniGameTicketInfo& ticket);
    void OnClosed() override;

private:
    void ClaimReward();
    void HandOut(const RespClaimMiniGameReward& prize);
    void OnFail();

    Ref<FruitMachineMiniGameUI> fruitMachine;

    std::string miniGameId;
    Action afterwards, onClosed;
};
