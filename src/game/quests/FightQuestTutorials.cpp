// The first quest that leads to an attack, to a raid or to a shield is explained: what it asks for comes out of the sea
// chest. From there on the player merges alone; once everything is there, the lesson goes on with the delivery.
#include "config/GameConfig.h"
#include "game/board/MergePage.h"
#include "game/board/items/MergeItemService.h"
#include "game/quests/QuestActions.h"
#include "game/quests/QuestManager.h"
#include "game/quests/QuestView.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "schema/board.h"
#include "schema/currency_types.h"
#include "schema/model_types.h"
#include "schema/quests.h"
#include "tutorial/TriggeredTutorialStage.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

class TriggeredQuestTutorialStage : public TriggeredTutorialStage {
public:
    using TriggeredTutorialStage::TriggeredTutorialStage;
    int32_t ShouldLaunchSources() const override {
        const int32_t whenItGoesOn = TutorialTriggerSources::NewMergeItem | TutorialTriggerSources::MergeItemLevelUp;
        return TutorialTriggerSources::GameOpened | TutorialTriggerSources::QuestRecieved |
               TutorialTriggerSources::QuestCompleted | (isUnderWay ? whenItGoesOn : 0);
    }
    MainDialogPageType Page() const override { return MainDialogPageType::Merge; }
    bool ShouldLaunch() const override {
        const QuestTemplate* quest = FindQuest();
        return quest && (!isUnderWay || HasWhatItAsksFor(*quest));
    }
    Routine RunTutorial() override;
    void CompleteTutorialStage() override {
        if (!isUnderWay) TriggeredTutorialStage::CompleteTutorialStage();
    }

protected:
    virtual bool IsMeant(const QuestTemplate& quest) const = 0;
    virtual bool HasDoneIt() const = 0;  // then there is nothing to explain
    virtual const char* StartMessageKey() const = 0;
    virtual const char* CompleteMessageKey() const = 0;
    virtual const char* FightDialogId() const { return nullptr; }  // to which the delivery leads
    bool HasStat(StatType type) const { return PlayerService::GetStatAmount(type, *globalContext.player) > 0; }

private:
    static constexpr const char* kGenerator = "actionSpawn-1";

    const QuestTemplate* FindQuest() const;
    bool HasWhatItAsksFor(const QuestTemplate& quest) const {
        return PlayerService::DoesPlayerHaveOpenMergeItems(
            *globalContext.player->gameData, {quest.itemLevelsRequired.begin(), quest.itemLevelsRequired.end()});
    }
    Routine Begin(Ref<Object> card);
    Routine Deliver(std::string itemId);

    bool isUnderWay = false;  // the player collects what the quest asks for
};

const QuestTemplate* TriggeredQuestTutorialStage::FindQuest() const {
    for (const protobuf::Str& id : globalContext.Player().gameData->activeQuests) {
        const QuestTemplate* quest = globalContext.Config().GetQuestById(id);
        if (quest && IsMeant(*quest)) return quest;
    }
    return nullptr;
}

Routine TriggeredQuestTutorialStage::RunTutorial() {
    isUnderWay = false;
    const QuestTemplate* quest = FindQuest();
    if (!quest || HasDoneIt()) co_return;
    const std::string questId = quest->questId.str(), itemId = quest->itemLevelsRequired[0].str();
    const bool isReady = HasWhatItAsksFor(*quest);
    speaker = quest->questGiverSpriteName;
    QuestManager& quests = BoardPage().GetQuestManager();
    co_await TurnTo(MainDialogPageType::Merge);  // from here on nobody leaves it before the quest is explained
    quests.PlaceQuestInFirstByID(questId);
    co_await UntilBoardRests();
    const QuestView* card = quests.GetQuestViewByID(questId);
    if (card && isReady) co_await Deliver(itemId);
    if (card && !isReady) co_await Begin(card->object);
    if (!isUnderWay) quests.PlaceQuestInFirstByID({});
}

Routine TriggeredQuestTutorialStage::Begin(Ref<Object> card) {
    const Item generator = FindItem(kGenerator);
    if (!generator) co_return;
    co_await SayAbout(card, StartMessageKey());
    const bool canGenerate =
        globalContext.mergeItemService->DoesGridHaveEmptySpaces() &&
        globalContext.playerCurrencyService->DoesPlayerHaveAnyEnergy(*globalContext.player->coreInfo);
    if (canGenerate) isUnderWay = co_await Generate(generator);
}

Routine TriggeredQuestTutorialStage::Deliver(std::string itemId) {
    constexpr double kSeconds = 10;
    const bool isDelivered = co_await DoubleTap(FindItem(itemId), CompleteMessageKey());
    if (!isDelivered) co_return;
    if (!FightDialogId()) {
        co_await UntilBoardRests();
        co_return;
    }
    LetPlay();
    const auto isFighting = [this] { return globalContext.rootUI->IsDialogOpen(FightDialogId()); };
    co_await Until(std::ref(isFighting), 0, kSeconds);
    while (isFighting()) co_await NextFrame{};
}

class ShieldQuestTutorialStage final : public TriggeredQuestTutorialStage {
public:
    using TriggeredQuestTutorialStage::TriggeredQuestTutorialStage;
    std::string tutorialFlag() const override { return "ShieldQuestFlag"; }

protected:
    bool IsMeant(const QuestTemplate& quest) const override {
        const int32_t land = globalContext.LandNumber();
        const auto rewards = globalContext.Config().GetRewardKeyCurrencyAmounts(quest.rewardKeys, land);
        return !rewards.empty() && HasRoomForShield(globalContext) &&
               rewards[0].currencyTemplateId == CurrencyHelper::CurrencyTemplateId(CurrencyType::Shields);
    }
    bool HasDoneIt() const override { return HasStat(StatType::Defend); }
    const char* StartMessageKey() const override { return "Tutorial_ShieldQuest_Start1"; }
    const char* CompleteMessageKey() const override { return "Tutorial_ShieldQuest_Complete"; }
};

class RaidQuestTutorialStage final : public TriggeredQuestTutorialStage {
public:
    using TriggeredQuestTutorialStage::TriggeredQuestTutorialStage;
    std::string tutorialFlag() const override { return "RaidQuestFlag"; }

protected:
    bool IsMeant(const QuestTemplate& quest) const override { return quest.gameStateAfterClaiming == GameState::Steal; }
    bool HasDoneIt() const override { return HasStat(StatType::Steal); }
    const char* StartMessageKey() const override { return "Tutorial_RaidQuest_Start1"; }
    const char* CompleteMessageKey() const override { return "Tutorial_RaidQuest_Complete"; }
    const char* FightDialogId() const override { return "RaidDialog"; }
};

class AttackQuestTutorialStage final : public TriggeredQuestTutorialStage {
public:
    using TriggeredQuestTutorialStage::TriggeredQuestTutorialStage;
    std::string tutorialFlag() const override { return "AttackQuestFlag"; }

protected:
    bool IsMeant(const QuestTemplate& quest) const override {
        return quest.gameStateAfterClaiming == GameState::Attack;
    }
    bool HasDoneIt() const override { return HasStat(StatType::Attack) || HasStat(StatType::DoubleAttack); }
    const char* StartMessageKey() const override { return "Tutorial_AttackQuest_StartGeneratorPresent"; }
    const char* CompleteMessageKey() const override { return "Tutorial_AttackQuest_Complete"; }
    const char* FightDialogId() const override { return "AttackDialog"; }
};

}  // namespace
TRIGGERED_TUTORIAL(12, ShieldQuestTutorialStage)
TRIGGERED_TUTORIAL(13, RaidQuestTutorialStage)
TRIGGERED_TUTORIAL(14, AttackQuestTutorialStage)
