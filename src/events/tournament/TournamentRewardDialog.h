// The end of a tournament: the player's place, and what it has brought. The rewards are credited when the dialog
// closes, however that comes, and the server then hears that they have been taken. Those of a bingo call, whose answer
// has credited them, are only shown.
#pragma once

#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "ui/UIDialog.h"
#include "ui/currency/HeldBack.h"
#include "ui/widgets/lists/ScrollItemManager.h"

class CurrencyDisplay;
class GraphicChanger;

class TournamentRewardDialog final : public AnimatedDialog {
    UI_COMPONENT(TournamentRewardDialog, AnimatedDialog)
public:
    struct Result {
        std::string metaGameId;
        std::string notificationId = {};  // empty: the server knows already
        int32_t position = 0;
        CurrencyList rewards = {};
        int32_t minPositionForRewards = 0;  // the last place that is rewarded
        bool areCredited = false;
        HeldBack heldBack = {};  // if they are credited already
    };
    void Init(const Result& result, Action whenClosed);
    static void Credit(GlobalContext& context, Result& result);  // once, and tells the server that it is settled

    std::string GetDialogID() const override { return "TournamentRewardsDialog"; }
    void InitDependencies(GlobalContext& context) override;
    void Close() override;
    void OnClosed() override;

private:
    std::string Title() const;

    std::vector<Ref<CurrencyDisplay>> currencyDisplays;
    Ref<GraphicChanger> rewardGraphicChanger;  // active: there are rewards
    Ref<CustomButton> confirmButton;
    Ref<Text> titleText, positionText, alternativeText;
    Color positionTextColor;
    Sound openAudioClip;

    ScrollItemManager<CurrencyDisplay> rewardItems;
    Result shown;
    Action onClosed;
};
