// How the jigsaw opens, and shows new pieces and the stages that they have reached.
#include <algorithm>

#include "engine/ui/Widgets.h"
#include "events/base/MetaGameProgressDisplayManager.h"
#include "events/lotto/JigsawGameDialog.h"
#include "events/lotto/JigsawMetaGameButtonUpdater.h"
#include "events/lotto/LottoClaims.h"
#include "events/lotto/LottoOpening.h"
#include "game/board/MetaGameManager.h"
#include "model/events/JigsawLottoRules.h"

namespace {

constexpr const char* kJigsawBoard = "JigsawGameDialog";

// The event's button: tokens fly there, and it knows which pieces the player has seen.
JigsawMetaGameButtonUpdater* FindButton(const GlobalContext& context, std::string_view eventId) {
    const MetaGameManager* events = MetaGameManager::Of(context);
    return events ? dynamic_cast<JigsawMetaGameButtonUpdater*>(events->displayManager().GetMetaGameButton(eventId))
                  : nullptr;
}

Routine ShowNewPieces(Ref<GlobalContext> context, Shared<JigsawLottoTournamentMetaGameTemplate> event,
                      std::vector<std::pair<int32_t, Rewards>> claimed) {
    constexpr double kLookSeconds = 2;
    co_await MetaGameManager::UntilBoardMayOpen(context, kJigsawBoard);
    JigsawMetaGameButtonUpdater* button = FindButton(*context, event->id);
    const bool hasNewPieces = button && button->NumNewPieces() > 0;  // else the player has opened the board
    if (claimed.empty() && !hasNewPieces) co_return;
    if (!context->rootUI->GetDialog(kJigsawBoard)) OpenLottoBoard<JigsawGameDialog>(*context, *event, {});
    if (hasNewPieces) button->OnDialogOpened();
    const std::vector<int32_t> stages = JigsawLottoRules(*event).StageLevels();
    for (auto& [stage, rewards] : claimed) {
        const auto present = std::ranges::find(stages, stage) - stages.begin() + 1;
        co_await Wait{kLookSeconds};
        co_await LottoClaims::ShowReward(context, kJigsawBoard, static_cast<int32_t>(present), std::move(rewards));
        if (auto* board = dynamic_cast<JigsawGameDialog*>(context->rootUI->GetDialog(kJigsawBoard))) {
            board->UpdateProgress();
        }
    }
}

class JigsawMetaGamePopup final : public BaseMetaGamePopup {
    UI_COMPONENT(JigsawMetaGamePopup, BaseMetaGamePopup)
protected:
    void OnInit() override {
        collectInstructionText->SetText(Translate("MetaGame_AttackRaidGenerateSpriteFormat", WhatToCollect()));
    }

private:
    Ref<Text> collectInstructionText;
};

class JigsawLotto final : public MetaGameUIOf<JigsawLottoTournamentMetaGameTemplate> {
public:
    using MetaGameUIOf::MetaGameUIOf;

    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
        OpenLotto<JigsawGameDialog>(context, event, opening);
    }
    void UpdateProgress(GlobalContext& context) const override {
        std::vector<std::pair<int32_t, Rewards>> claimed;
        for (const int32_t level : JigsawLottoRules(event).StageLevels()) {
            if (auto rewards = LottoClaims::Claim(context, event, *event.stageRewards.Find(level))) {
                claimed.emplace_back(level, std::move(*rewards));
            }
        }
        const JigsawMetaGameButtonUpdater* button = FindButton(context, event.id);
        if (claimed.empty() && !(button && button->NumNewPieces() > 0)) return;
        context.rootUI->StartRoutine(ShowNewPieces(&context, event.Clone(), std::move(claimed)));
    }
};

}  // namespace
UI_TEMPLATE(JigsawMetaGamePopup, collectInstructionText)
META_GAME_UI(JigsawLotto)
