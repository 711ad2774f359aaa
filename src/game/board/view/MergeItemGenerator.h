// A generator or a crate: a tap while it is selected, a double tap or a finger that stays brings out what the server
// has drawn for it.
#pragma once

#include "engine/sound/Sounds.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "schema/forward/board.h"

enum class DispenseResult;

class MergeItemGenerator final : public MergeGridItemViewBase {
    UI_COMPONENT(MergeItemGenerator, MergeGridItemViewBase)
public:
    void RefreshView() override;
    void TryDispenseItem();
    void NotifyGeneratorCacheRequestComplete();  // whether or not the answer has brought more
    void StopAutoGeneration();
    void PlayCrateUnlockSound();  // when it is a crate

    bool enableAutoGeneration = true;  // lessons switch it off

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void DoubleClick() override;

protected:
    void OnLifted() override;
    const char* IdleClip() const override { return NeedsEnergy() ? "Hop" : ""; }
    void OnDisabled() override;

private:
    Ref<Object> energyIcon, generatorParticles, padlockImage, remainingItems, autoGenerateBgImage;
    Ref<Text> remainingItemsText;
    Ref<Image> autoGenerateIndicatorImage;
    Sound itemGeneratedAudio, chestUnlockSound;

    const GeneratorTemplate* Kind() const;  // null: it generates nothing
    bool NeedsEnergy() const;
    DispenseResult DispenseItem();
    void RefreshState();
    void ShowRemaining(const GeneratorTemplate& kind);
    void RequestOutputsIfFew(const GeneratorTemplate& kind);
    void StartRest(const GeneratorTemplate& kind);
    void OnRested();
    Routine GenerateWhileHeld();

    double lastDispenseTime = -1, deferredSince = -1;  // below 0: never, nothing is deferred
    bool isResting = false, isAutoGenerating = false;
    RoutineHandle holding, earlyRequest;
};
