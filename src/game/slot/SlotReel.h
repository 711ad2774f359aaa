// A reel: a strip of symbols that turns behind a window. While a spin waits for the server it runs at full speed; told
// its target it runs on to where that symbol is centred next, overshoots a little and eases back.
#pragma once

#include <vector>

#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "engine/ui/Widgets.h"
#include "schema/forward/items.h"
#include "schema/forward/slot.h"
#include "ui/ContextUser.h"

struct SlotSymbolViewInfo {  // an entry of the strip
    const SlotSymbolTemplate* slotSymbolTemplate = nullptr;
    std::string spritesheet;  // empty: "SlotMachine"
    friend bool operator==(const SlotSymbolViewInfo&, const SlotSymbolViewInfo&) = default;
};

class SlotSymbolView : public Component {
    UI_COMPONENT(SlotSymbolView, Component)
public:
    Image& slotSymbolImage() const { return *m_slotSymbolImage; }
    void PlayPulseAnimation();  // for the 4 seconds until its fight begins

private:
    Ref<Image> m_slotSymbolImage;
    Ref<SimpleAnimation> simpleAnimation;
};

class SlotReel : public Component, public ContextUser {
    UI_COMPONENT(SlotReel, Component)
public:
    using SymbolViews = std::vector<Ref<SlotSymbolView>>;

    void Init(const std::vector<SlotSymbolViewInfo>& strip);
    void SpinReel(Callback<const SymbolViews&> onSpinningFinished);
    void StopSpinning(int targetSymbol);            // an index of the strip
    void SetReelPosition(float newSymbolPosition);  // p centres symbol p modulo the strip's length
    float Position() const { return currentReelPosition; }

private:
    // Positions of the two strips are fractions of the window's height. Both show the same symbols; one stays directly
    // above or below the other, so that no gap shows where the strip begins again.
    static constexpr float DistanceBetweenSymbols = 0.5f, ReelStartPoint = 0.25f;

    Template<SlotSymbolView> symbolViewTemplate;
    Ref<Object> visibleSpriteSheet, hiddenSpriteSheet;
    Sound reelStoppedSound;
    float secondsBehind = 0;  // the first reel, from the start to the stop

    void SetUpSymbolImages();
    SlotSymbolView* AddSymbolView(const SlotSymbolViewInfo& symbol, Object& strip);
    float GetTargetReelPosition(int symbol) const;
    Routine Spin(Callback<const SymbolViews&> onSpinningFinished);

    std::vector<SlotSymbolViewInfo> symbols;
    SymbolViews symbolViews, hiddenSymbolViews;  // by strip index
    float currentReelPosition = 0, currentReelSpeed = 0;
    int targetSymbol = -1;  // below 0: no stop order yet
    RoutineHandle spinning;
};
