#include "devtools/gallery/Controls.h"

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "codec/Codec.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextInput.h"
#include "model/CurrencyHelper.h"
#include "schema/currency_types.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/currency/ParticleCurrencyAnimator.h"
#include "ui/widgets/controls/CustomDropdown.h"
#include "ui/widgets/controls/PointerEventCustomButton.h"
#include "ui/widgets/controls/Spinners.h"
#include "ui/widgets/controls/ToggleButton.h"
#include "ui/widgets/displays/CountBadge.h"
#include "ui/widgets/displays/ImageFillSlider.h"
#include "ui/widgets/displays/MessageDisplayer.h"
#include "ui/widgets/displays/RewardProgressBarMarker.h"
#include "ui/widgets/displays/SliderController.h"
#include "ui/widgets/displays/TextBubble.h"
#include "ui/widgets/displays/TextRecords.h"
#include "ui/widgets/displays/TimeDisplays.h"
#include "ui/widgets/guides/HighlightWindow.h"
#include "ui/widgets/guides/InteractionBlocker.h"
#include "ui/widgets/guides/TutorialPointer.h"
#include "ui/widgets/looks/ColorChangers.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(GallerySection)
UI_TEMPLATE(ControlsGallery, windowButton, blockButton, guideTarget, noticeCount, messageDisplayer, highlight, blocker,
            guide)
UI_CALLS(ControlsGallery, OnNoticeClicked)
UI_TEMPLATE(TogglesSample, group, changes, lockable, lockButton)
UI_TEMPLATE(ButtonsSample, held, off, hintButton, heldText, hint)
UI_TEMPLATE(BarsSample, markers, progress, rounds, ring, stretch, count, pulsing)
UI_CALLS(BarsSample, OnLessClicked, OnMoreClicked)
UI_TEMPLATE(TimesSample, endTime, timer)
UI_CALLS(TimesSample, Start)
UI_TEMPLATE(ChoicesSample, texts, dropdown, copy)
UI_TEMPLATE(CurrencySample, chest, display, passingDisplay)
UI_TEMPLATE(TipsSample, tip, tipMoves)
UI_CALLS(TipsSample, OnNextClicked)
UI_TEMPLATE(LooksSample, claimed, locked, colors)

void ControlsGallery::OnCreated() {
    windowButton->SetAction<&ControlsGallery::OnWindowClicked>(this);
    blockButton->SetAction<&ControlsGallery::OnBlockClicked>(this);
    guideTarget->SetAction<&ControlsGallery::OnGuideTargetClicked>(this);
    noticeCount->SetCount(0);
    guide->SetTarget(guideTarget->object);
}

void ControlsGallery::InitDependencies(GlobalContext& context) {
    std::vector<GallerySection*> sections;
    object->CollectInChildren(sections, true);
    for (GallerySection* section : sections) section->InitDependencies(context);
}

void ControlsGallery::OnLateFrame(float) {
    guide->RefreshPointer();  // the list may move
}

void ControlsGallery::OnNoticeClicked() {
    noticeCount->SetCount(noticeCount->Count() + 1);
    messageDisplayer->ShowMessage("Notice " + std::to_string(noticeCount->Count()) + ": all hands on deck");
}
void ControlsGallery::OnWindowClicked() {
    StartRoutine(ShowWindow());
}
Routine ControlsGallery::ShowWindow() {
    highlight->HighlightObjects(*windowButton->object, *blockButton->object);
    co_await Wait{1.5};
    highlight->HighlightObject(*guideTarget->object);
    co_await Wait{1.5};
    highlight->SetVisible(false);
}
void ControlsGallery::OnBlockClicked() {
    blocker->DisableInteraction(2);
    messageDisplayer->ShowMessage("No touches for two seconds");
}
void ControlsGallery::OnGuideTargetClicked() {
    guide->HidePointer();
}

// ---- Tabs and switches

void TogglesSample::OnCreated() {
    group->onMemberChanged.Add<&TogglesSample::OnMemberChanged>(this);
    lockButton->SetAction<&TogglesSample::OnLockClicked>(this);
}
void TogglesSample::OnMemberChanged(int member) {
    changes->SetText(member < 0 ? "None" : "Number " + std::to_string(member + 1));
}
void TogglesSample::OnLockClicked() {
    lockable->SetLocked(!lockable->IsLocked());
    lockButton->SetLabelText(lockable->IsLocked() ? "Unlock" : "Lock");
}

// ---- Buttons

void ButtonsSample::OnCreated() {
    held->onPointerDown.Add<&ButtonsSample::OnDown>(this);
    held->onPointerUp.Add<&ButtonsSample::OnUp>(this);
    off->onDisabledClick.Add<&TextBubble::ToggleTextBubble>(hint.get());
    hintButton->SetAction<&TextBubble::ToggleTextBubble>(hint.get());
}
void ButtonsSample::OnFrame(float seconds) {
    if (!isHeld) return;
    heldSeconds += seconds;
    const int tenths = static_cast<int>(heldSeconds * 10);
    heldText->SetText("Held for " + std::to_string(tenths / 10) + "." + std::to_string(tenths % 10) + " s");
}

// ---- Bars

namespace {
constexpr int kRewardsAt[] = {8, 12, 20};
}

void BarsSample::InitDependencies(GlobalContext& context) {
    Shared<CurrencyAmount> reward = protobuf::Make<CurrencyAmount>();
    reward->currencyTemplateId = "Premium";
    int before = 0;
    for (size_t i = 0; i < markers.size(); ++i) {
        reward->amount = static_cast<int64_t>(i + 1) * 5;
        markers[i]->InitDependencies(context);
        markers[i]->Init(reward.get(), std::to_string(kRewardsAt[i]), static_cast<float>(kRewardsAt[i] - before));
        before = kRewardsAt[i];
    }
}
void BarsSample::OnCreated() {
    progress->Init(4, 20);
    progress->DisplayTextWhenFull("Full!");
    rounds->Init(4, 10);
    ring->SetSliderValue(4);
    pulsing->SetSliderValue(4);
    ShowPulse(4);
    stretch->SetValue(4, false);
    count->SetValue(1);
}
void BarsSample::Change(int amount) {
    progress->Add(amount, {.onComplete = Action::To<&BarsSample::ClaimReached>(this)});
    rounds->Add(amount);
    ring->Add(amount);
    pulsing->Add(static_cast<float>(amount), false,
                 {.onValueChanged = Callback<float>::To<&BarsSample::ShowPulse>(this)});
    stretch->SetValue(stretch->Value() + static_cast<float>(amount));
    count->SetValue(count->Value() + (amount > 0 ? 1 : -1));
}

void BarsSample::ShowPulse(float value) {
    pulsing->object->Find("valueText")->Get<Text>()->SetText(std::to_string(std::lround(value)));
}
void BarsSample::ClaimReached() {
    for (size_t i = 0; i < markers.size(); ++i) {
        if (progress->RawValue() >= kRewardsAt[i]) markers[i]->Claim();
    }
}

// ---- Time

void TimesSample::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    timer->InitDependencies(context);
    Start();
}
void TimesSample::Start() {
    const int64_t now = globalContext->serverTime->NowMs();
    endTime->Init(now + 15'000, *globalContext);
    timer->Reset(now, now + 15'000);
}

// ---- Choices

void ChoicesSample::InitDependencies(GlobalContext& context) {
    texts->SetStringValues({"Otter", "Puffin", "Crab"});
    copy->SetSourceText(texts->object->Find("valueDisplay")->Get<Text>());
    dropdown->InitDependencies(context);
    dropdown->Init({.iconSheetName = "CardSet1",
                    .selectedItemName = "CS1_2_1star",
                    .itemsToAdd = {"CS1_1_1star", "CS1_2_1star", "CS1_3_1star", "CS1_4_2star", "CS1_5_2star"}});
}

// ---- Currencies and tips

void CurrencySample::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    display->InitDependencies(context);
    passingDisplay->InitDependencies(context);
    Show(1'000);
    chest->SetAction<&CurrencySample::OnChestClicked>(this);
}
void CurrencySample::OnChestClicked() {
    constexpr int kCoins = 250, kFlying = 12;
    const Action whenThere(this, [this] { Show(display->Value() + kCoins); });
    globalContext->particleCurrencyAnimator->AddCurrency(chest->object, display->Icon(), CurrencyType::Standard,
                                                         kFlying, whenThere);
}
void CurrencySample::Show(int64_t coins) {
    Shared<CurrencyAmount> amount = protobuf::Make<CurrencyAmount>();
    amount->currencyTemplateId = CurrencyHelper::CurrencyTemplateId(CurrencyType::Standard);
    amount->amount = coins;
    for (const auto& one : {display, passingDisplay}) {
        one->ShowCurrency(*amount, {.iconPrefix = "inventory_", .showAnimation = true});
    }
}

namespace {
constexpr const char* kTips[][2] = {{"Three of a kind", "bring the most."},
                                    {"Shields", "keep your buildings whole."},
                                    {"Friends", "send you gifts every day."}};
}

void TipsSample::OnCreated() {
    Show(0);
}
void TipsSample::OnNextClicked() {
    Show((shown + 1) % std::size(kTips));
    tipMoves->Play("Pulse");
}
void TipsSample::Show(size_t number) {
    shown = number;
    tip->titleText->number->SetText(std::to_string(number + 1));
    tip->titleText->tipText->SetText(kTips[number][0]);
    tip->contentText->SetText(kTips[number][1]);
}

// ---- Looks

void LooksSample::OnCreated() {
    const auto makeButton = [](Component& look) {
        auto* button = look.object->Get<CustomButton>();
        return button ? button : look.object->Add<CustomButton>();
    };
    makeButton(*claimed)->SetAction<&LooksSample::OnClaimedClicked>(this);
    makeButton(*locked)->SetAction<&LooksSample::OnLockedClicked>(this);
    makeButton(*colors)->SetAction<&LooksSample::OnColorsClicked>(this);
}
void LooksSample::OnClaimedClicked() {
    claimed->SetActive(!claimed->IsActive());
}
void LooksSample::OnLockedClicked() {
    locked->SetLocked(!locked->IsLocked());
}
void LooksSample::OnColorsClicked() {
    isRed = !isRed;
    if (isRed) {
        colors->UseAlternateColor();
    } else {
        colors->ResetColor();
    }
}
