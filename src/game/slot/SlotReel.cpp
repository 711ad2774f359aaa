#include "game/slot/SlotReel.h"

#include "app/GlobalContext.h"
#include "engine/core/After.h"
#include "engine/device/Time.h"
#include "engine/motion/SimpleAnimation.h"
#include "schema/slot.h"
#include "ui/UIService.h"

UI_TEMPLATE(SlotSymbolView, m_slotSymbolImage, simpleAnimation)
UI_TEMPLATE(SlotReel, symbolViewTemplate, visibleSpriteSheet, hiddenSpriteSheet, reelStoppedSound, secondsBehind)

namespace {
void PlaceStrip(Object& strip, float bottom, float height) {
    strip.SetAnchors({0, bottom}, {1, bottom + height});
}
float FrameSeconds() {
    return static_cast<float>(Time::FrameSeconds());
}
}  // namespace

void SlotSymbolView::PlayPulseAnimation() {
    simpleAnimation->Play();
    StartLastingRoutine(After(Wait{4}, Action(this, [this] { simpleAnimation->Stop(); })));
}

void SlotReel::Init(const std::vector<SlotSymbolViewInfo>& strip) {
    symbols = strip;
    SetUpSymbolImages();
    SetReelPosition(0);
}

// Strips are laid out from top to bottom, so the last symbol is added first.
void SlotReel::SetUpSymbolImages() {
    for (const Ref<Object>& strip : {visibleSpriteSheet, hiddenSpriteSheet}) {
        strip->DestroyChildren();
    }
    symbolViews.assign(symbols.size(), {});
    hiddenSymbolViews = symbolViews;
    for (size_t i = symbols.size(); i-- > 0;) {
        symbolViews[i] = AddSymbolView(symbols[i], *visibleSpriteSheet);
        hiddenSymbolViews[i] = AddSymbolView(symbols[i], *hiddenSpriteSheet);
    }
}

SlotSymbolView* SlotReel::AddSymbolView(const SlotSymbolViewInfo& symbol, Object& strip) {
    SlotSymbolView* view = symbolViewTemplate.Instantiate(&strip);
    const std::string sheet = symbol.spritesheet.empty() ? "SlotMachine" : symbol.spritesheet;
    globalContext->uiService->SetSpriteImage(sheet, symbol.slotSymbolTemplate->spriteName, view->slotSymbolImage());
    return view;
}

void SlotReel::SetReelPosition(float newSymbolPosition) {
    currentReelPosition = newSymbolPosition;
    if (symbols.empty()) return;
    const float count = static_cast<float>(symbols.size()), height = count * DistanceBetweenSymbols;
    const float position = newSymbolPosition - std::floor(newSymbolPosition / count) * count;
    const float bottom = ReelStartPoint - position * DistanceBetweenSymbols;
    PlaceStrip(*visibleSpriteSheet, bottom, height);
    // The other strip follows above once the first runs out, and lies below before that.
    const bool runsOut = bottom + height < 1;
    PlaceStrip(*hiddenSpriteSheet, runsOut ? bottom + height : bottom - height, height);
}

float SlotReel::GetTargetReelPosition(int symbol) const {
    const float count = static_cast<float>(symbols.size()), target = static_cast<float>(symbol);
    return target + count * std::ceil((currentReelPosition - target) / count);
}

void SlotReel::SpinReel(Callback<const SymbolViews&> onSpinningFinished) {
    spinning.Stop();
    targetSymbol = -1;
    spinning = StartLastingRoutine(Spin(std::move(onSpinningFinished)));
}

void SlotReel::StopSpinning(int symbol) {
    targetSymbol = symbol;
}

Routine SlotReel::Spin(Callback<const SymbolViews&> onSpinningFinished) {
    constexpr float kFullSpeed = 26;  // symbols per second
    constexpr float kStartSeconds = 0.1f, kOvershootSeconds = 0.1f, kBackSeconds = 0.1f;
    const auto turn = [this] { SetReelPosition(currentReelPosition + FrameSeconds() * currentReelSpeed * 0.5f); };

    if (secondsBehind > 0) co_await Wait{secondsBehind};
    for (float part = 0; part < 1;) {
        part += FrameSeconds() / kStartSeconds;
        currentReelSpeed = std::clamp(part, 0.f, 1.f) * kFullSpeed;
        turn();
        co_await NextFrame{};
    }
    while (targetSymbol < 0) {
        turn();
        co_await NextFrame{};
    }
    for (float left = secondsBehind; left > 0; left -= FrameSeconds()) {
        turn();
        co_await NextFrame{};
    }
    const float target = GetTargetReelPosition(targetSymbol);
    while (currentReelPosition < target) {
        turn();
        co_await NextFrame{};
    }
    for (float part = 0; part < 1;) {
        part += FrameSeconds() / kOvershootSeconds;
        currentReelSpeed = std::max(0.f, 1 - part) * kFullSpeed;
        turn();
        co_await NextFrame{};
    }
    const float bounceStart = currentReelPosition;
    for (float part = 0; part < 1;) {
        part = std::min(1.f, part + FrameSeconds() / kBackSeconds);
        SetReelPosition(bounceStart + (target - bounceStart) * part * part * (3 - 2 * part));
        co_await NextFrame{};
    }
    SetReelPosition(static_cast<float>(targetSymbol));
    Sounds::Play(reelStoppedSound);
    SymbolViews stopped;  // none where the configuration has no symbols
    if (const size_t index = static_cast<size_t>(targetSymbol); index < symbolViews.size()) {
        stopped = {symbolViews[index], hiddenSymbolViews[index]};
    }
    onSpinningFinished(stopped);
}
