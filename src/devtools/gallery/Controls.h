// The gallery of the controls: content/ui/Samples/Gallery/Controls.ui. Each section is a small screen of its own and
// shows how its controls are used.
#pragma once

#include "engine/template/Fields.h"
#include "ui/UIDialog.h"

class CountBadge;
class CurrencyDisplay;
class CustomDropdown;
class EndTimeDisplay;
class GraphicChanger;
class GraphicColorChanger;
class HighlightWindow;
class ImageFillSlider;
class InteractionBlocker;
class LockableToggleButton;
class LockedGraphicChanger;
class MessageDisplayer;
class PassiveGuidePointer;
class PointerEventCustomButton;
class RewardProgressBarMarker;
class RichTextCopier;
class SliderAnimator;
class SliderController;
class SpriteItemCounter;
class SpriteSlider;
class TextBubble;
class TextSpinner;
class TimerSlider;
class TipListItemWithTitle;
class ToggleButtonGroup;

class GallerySection : public Component {
    UI_COMPONENT(GallerySection, Component)
public:
    virtual void InitDependencies(GlobalContext&) {}
};

class ControlsGallery final : public GameUIDialog {
    UI_COMPONENT(ControlsGallery, GameUIDialog)
public:
    void InitDependencies(GlobalContext& context) override;

protected:
    void OnCreated() override;
    void OnLateFrame(float seconds) override;

private:
    Ref<CustomButton> windowButton, blockButton, guideTarget;
    Ref<CountBadge> noticeCount;
    Ref<MessageDisplayer> messageDisplayer;
    Ref<HighlightWindow> highlight;
    Ref<InteractionBlocker> blocker;
    Ref<PassiveGuidePointer> guide;

    void OnNoticeClicked();
    void OnWindowClicked();
    void OnBlockClicked();
    void OnGuideTargetClicked();
    Routine ShowWindow();
};

class TogglesSample final : public GallerySection {
    UI_COMPONENT(TogglesSample, GallerySection)
protected:
    void OnCreated() override;

private:
    Ref<ToggleButtonGroup> group;
    Ref<Text> changes;
    Ref<LockableToggleButton> lockable;
    Ref<CustomButton> lockButton;

    void OnMemberChanged(int member);
    void OnLockClicked();
};

class ButtonsSample final : public GallerySection {
    UI_COMPONENT(ButtonsSample, GallerySection)
protected:
    void OnCreated() override;
    void OnFrame(float seconds) override;

private:
    Ref<PointerEventCustomButton> held;
    Ref<CustomButton> off, hintButton;
    Ref<Text> heldText;
    Ref<TextBubble> hint;

    void OnDown() { isHeld = true; }
    void OnUp() { isHeld = false; }

    bool isHeld = false;
    float heldSeconds = 0;
};

class BarsSample final : public GallerySection {
    UI_COMPONENT(BarsSample, GallerySection)
public:
    void InitDependencies(GlobalContext& context) override;

protected:
    void OnCreated() override;

private:
    std::vector<Ref<RewardProgressBarMarker>> markers;
    Ref<SliderController> progress, rounds;
    Ref<ImageFillSlider> ring;
    Ref<SpriteSlider> stretch;
    Ref<SpriteItemCounter> count;
    Ref<SliderAnimator> pulsing;

    void OnLessClicked() { Change(-4); }
    void OnMoreClicked() { Change(4); }
    void Change(int amount);
    void ShowPulse(float value);
    void ClaimReached();
};

class TimesSample final : public GallerySection {
    UI_COMPONENT(TimesSample, GallerySection)
public:
    void InitDependencies(GlobalContext& context) override;

private:
    Ref<EndTimeDisplay> endTime;
    Ref<TimerSlider> timer;

    void Start();

    Ref<GlobalContext> globalContext;
};

class ChoicesSample final : public GallerySection {
    UI_COMPONENT(ChoicesSample, GallerySection)
public:
    void InitDependencies(GlobalContext& context) override;

private:
    Ref<TextSpinner> texts;
    Ref<RichTextCopier> copy;
    Ref<CustomDropdown> dropdown;
};

class CurrencySample final : public GallerySection {
    UI_COMPONENT(CurrencySample, GallerySection)
public:
    void InitDependencies(GlobalContext& context) override;

private:
    Ref<CustomButton> chest;
    Ref<CurrencyDisplay> display, passingDisplay;

    void OnChestClicked();
    void Show(int64_t coins);

    Ref<GlobalContext> globalContext;
};

class TipsSample final : public GallerySection {
    UI_COMPONENT(TipsSample, GallerySection)
protected:
    void OnCreated() override;

private:
    Ref<TipListItemWithTitle> tip;
    Ref<SimpleAnimation> tipMoves;

    void OnNextClicked();
    void Show(size_t number);

    size_t shown = 0;
};

class LooksSample final : public GallerySection {
    UI_COMPONENT(LooksSample, GallerySection)
protected:
    void OnCreated() override;

private:
    Ref<GraphicChanger> claimed;
    Ref<LockedGraphicChanger> locked;
    Ref<GraphicColorChanger> colors;

    void OnClaimedClicked();
    void OnLockedClicked();
    void OnColorsClicked();

    bool isRed = false;
};
