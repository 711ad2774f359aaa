#include "game/board/view/MergeItemGenerator.h"

#include "app/AudioService.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "engine/core/After.h"
#include "engine/core/Milliseconds.h"
#include "engine/device/Time.h"
#include "engine/ui/Widgets.h"
#include "game/board/view/MergeGrid.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/config_types.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

UI_TEMPLATE(MergeItemGenerator, energyIcon, generatorParticles, padlockImage, remainingItems, autoGenerateBgImage,
            remainingItemsText, autoGenerateIndicatorImage, itemGeneratedAudio, chestUnlockSound)

const GeneratorTemplate* MergeItemGenerator::Kind() const {
    const MergeItemTO& item = *mergeItemTO();
    return item.generatorInfo ? Board().Context().Config().GetMergeGeneratorTemplate(item.generatorInfo->generatorId)
                              : nullptr;
}

bool MergeItemGenerator::NeedsEnergy() const {
    const GeneratorTemplate* kind = Kind();
    return kind && mergeItemTO()->mergeItemStatus == MergeItemStatus::Open &&
           kind->generatorTemplateType != GeneratorTemplateType::Crate;
}

void MergeItemGenerator::RefreshView() {
    MergeGridItemViewBase::RefreshView();
    const MergeItemTO& item = *mergeItemTO();
    const GeneratorTemplate* kind = Kind();
    const bool isUsable = kind && item.mergeItemStatus == MergeItemStatus::Open;
    energyIcon->SetActive(NeedsEnergy());
    generatorParticles->SetActive(NeedsEnergy());
    padlockImage->SetActive(isUsable && item.useNeedCooldown && item.useCooldownStartTime == 0);
    remainingItems->SetActive(false);
    if (isUsable) RefreshState();
}

void MergeItemGenerator::RefreshState() {
    const GeneratorTemplate& kind = *Kind();
    const Item item = mergeItemTO();
    MergeItemService& items = Board().Items();
    if (items.IsUsedUp(*item)) {
        CreateAndFadeIcon();
        items.DestroyGenerator(item);
        return Board().DestroyItem(*this);
    }
    if (items.HasGeneratorCooldownActive(*item)) {
        if (!std::exchange(isResting, true)) StartRest(kind);
    } else if (std::exchange(isResting, false)) {  // the player has paid to end it
        OnRested();
    }
    RequestOutputsIfFew(kind);
    ShowRemaining(kind);
}

void MergeItemGenerator::ShowRemaining(const GeneratorTemplate& kind) {
    const GeneratorInfo& info = *std::as_const(*mergeItemTO()).generatorInfo;
    const auto outputs = static_cast<int64_t>(info.generatorOutputs.size());
    int64_t remaining = outputs;
    bool isShown = !isResting && outputs < kind.maxCapacity && kind.cooldownLengthMins > 0;
    if (kind.generatorTemplateType == GeneratorTemplateType::Crate) {
        isShown = info.generatedAmount > 0;
    } else if (kind.generatorTemplateType == GeneratorTemplateType::Destroyable) {
        remaining = kind.maxCapacity - info.generatedAmount;
        if (kind.cooldownLengthMins > 0) remaining = std::min(remaining, outputs);
        isShown = remaining > 0 && remaining < kind.maxCapacity;
    }
    remainingItems->SetActive(isShown);
    remainingItemsText->SetText("x" + std::to_string(remaining));
}

// ---- Outputs

void MergeItemGenerator::RequestOutputsIfFew(const GeneratorTemplate& kind) {
    if (kind.generatorTemplateType == GeneratorTemplateType::Crate) return;
    const GeneratorInfo& info = *std::as_const(*mergeItemTO()).generatorInfo;
    const auto outputs = static_cast<int64_t>(info.generatorOutputs.size());
    const bool hasAll = kind.generatorTemplateType == GeneratorTemplateType::Destroyable &&
                        kind.maxCapacity - info.generatedAmount - outputs <= 0;
    const int64_t few = kind.cooldownLengthMins > 0 ? 0 : kind.cacheReqThreshold;
    if (!hasAll && !isResting && outputs <= few) Board().RequestGeneratorCache(*this);
}
void MergeItemGenerator::NotifyGeneratorCacheRequestComplete() {
    constexpr double kItemRequestTimeout = 5;  // seconds: nobody expects an item from a tap that is longer ago
    const bool isDue = deferredSince >= 0 && Time::Seconds() - deferredSince <= kItemRequestTimeout;
    deferredSince = -1;
    if (!isDue) return;
    if (!std::as_const(*mergeItemTO()).generatorInfo->generatorOutputs.empty()) {
        DispenseItem();
    } else {  // the server has none for it now
        PlayMove("Refuse");
        Board().ShowMessage(AnimatedTextType::CooldownActive, *object);
    }
}

// ---- Rest: the outputs for afterwards are asked for a minute before its end

void MergeItemGenerator::StartRest(const GeneratorTemplate& kind) {
    const int64_t start = std::as_const(*mergeItemTO()).generatorInfo->lastTimeCooldownStart;
    const int64_t end = start + kind.cooldownLengthMins * MinuteMS;
    ShowCooldown(start, end, Action::To<&MergeItemGenerator::OnRested>(this));
    const double left = static_cast<double>(end - Board().Context().serverTime->NowMs()) / 1000;
    const double wait = left - 60;
    earlyRequest.Stop();
    earlyRequest = StartLastingRoutine(After(Wait{wait < 1 ? std::min(0.9 * left, 0.5) : wait},
                                             Action(this, [this] { Board().RequestGeneratorCache(*this); })));
    if (Board().selectedMergeItem() == this) Board().DeselectSelectedItem();
}
void MergeItemGenerator::OnRested() {
    isResting = false;
    earlyRequest.Stop();
    HideCooldown();
    PlayMove("Unlock");
    RefreshView();
}

void MergeItemGenerator::PlayCrateUnlockSound() {
    const GeneratorTemplate* kind = Kind();
    if (kind && kind->generatorTemplateType == GeneratorTemplateType::Crate) {
        AudioService::Instance().PlaySoundEffect(chestUnlockSound);
    }
}

// ---- Taps

void MergeItemGenerator::OnPointerClick(PointerEvent& event) {
    if (event.dragging || isAutoGenerating) return;
    if (Board().selectedMergeItem() == this) return TryDispenseItem();
    MergeGridItemViewBase::OnPointerClick(event);
}
void MergeItemGenerator::DoubleClick() {
    MergeGridItemViewBase::DoubleClick();
    if (!IsDestroyed()) TryDispenseItem();
}

void MergeItemGenerator::TryDispenseItem() {
    const Item item = mergeItemTO();
    if (!Kind() || item->mergeItemStatus != MergeItemStatus::Open) return;
    Board().CheckToSetUpCooldown(*this);
    const MergeBoardConfig& config = *Board().Context().Config().root->mergeBoardConfig;
    if (lastDispenseTime < 0 || Time::Seconds() > lastDispenseTime + config.generatorTapDelay) DispenseItem();
}

DispenseResult MergeItemGenerator::DispenseItem() {
    const MergeGrid& board = Board();
    lastDispenseTime = Time::Seconds();
    const DispenseResult result = board.Items().DispenseItem(mergeItemTO()).result;
    switch (result) {
        case DispenseResult::Placed:
            AudioService::Instance().PlaySoundEffect(itemGeneratedAudio);
            PlayMove("Dispense");
            RefreshState();
            return result;
        case DispenseResult::NoOutputs:
            if (board.Items().IsUsedUp(*mergeItemTO())) {  // the configuration knows none of the items that it held
                RefreshState();
                return result;
            }
            deferredSince = Time::Seconds();
            PlayMove("Dispense");  // the tap counts: the item follows with the answer
            Board().RequestGeneratorCache(*this);
            return result;
        case DispenseResult::Waiting:
            board.ShowMessage(AnimatedTextType::CooldownActive, *object);
            break;
        case DispenseResult::GridFull:
            board.ShowMessage(AnimatedTextType::GridFull, *object);
            break;
        case DispenseResult::OutOfEnergy:
            board.ShowMessage(AnimatedTextType::OutOfEnergy, *object);
            board.onOutOfEnergy();
            break;
    }
    PlayMove("Refuse");
    return result;
}

// ---- A finger that stays

void MergeItemGenerator::OnPointerDown(PointerEvent& event) {
    MergeGridItemViewBase::OnPointerDown(event);
    isAutoGenerating = false;
    const Item& item = mergeItemTO();
    const bool canGenerate =
        Kind() && item->mergeItemStatus == MergeItemStatus::Open && Board().Items().CanItemBeUsed(*item) && !isResting;
    if (enableAutoGeneration && canGenerate && !holding.Running()) holding = StartRoutine(GenerateWhileHeld());
}
void MergeItemGenerator::OnPointerUp(PointerEvent& event) {
    MergeGridItemViewBase::OnPointerUp(event);
    StopAutoGeneration();
}
void MergeItemGenerator::OnLifted() {
    StopAutoGeneration();
    MergeGridItemViewBase::OnLifted();
}
void MergeItemGenerator::OnDisabled() {
    StopAutoGeneration();
}
void MergeItemGenerator::StopAutoGeneration() {
    holding.Stop();
    autoGenerateBgImage->SetActive(false);
}

Routine MergeItemGenerator::GenerateWhileHeld() {
    constexpr double kIndicatorDelay = 0.2;  // a tap is shorter
    const Shared<MergeBoardConfig> config = Board().Context().Config().root->mergeBoardConfig;
    co_await Wait{kIndicatorDelay};
    Board().SellPendingItem();
    if (Board().selectedMergeItem() != this) Board().SelectMergeItem(mergeItemTO());
    autoGenerateBgImage->SetActive(true);
    for (double held = kIndicatorDelay; held < config->generatorAutoGeneratePressTime; held += Time::FrameSeconds()) {
        autoGenerateIndicatorImage->SetFill(static_cast<float>(held / config->generatorAutoGeneratePressTime));
        co_await NextFrame{};
    }
    isAutoGenerating = true;  // until the next press, so that the click that ends this one brings nothing more
    autoGenerateBgImage->SetActive(false);
    while (true) {
        const DispenseResult result = DispenseItem();
        const bool isLate = result == DispenseResult::NoOutputs && Board().IsAwaitingOutputs(mergeItemTO());
        if (result != DispenseResult::Placed && !isLate) break;
        co_await Wait{config->generatorAutoGenerateDelay};
    }
}
