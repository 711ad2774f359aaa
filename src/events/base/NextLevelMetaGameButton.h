// In the place of a button that the next land brings: what it will be, still locked. A tap tells when it comes.
#pragma once

#include "engine/template/Fields.h"
#include "schema/events.h"

class GlobalContext;

class NextLevelMetaGameButton final : public Component {
    UI_COMPONENT(NextLevelMetaGameButton, Component)
public:
    void Init(GlobalContext& context, const MetaGameTemplate& event);
    void InitForWheel(GlobalContext& context);
    const std::string& What() const { return what; }  // the event's id, or none for the wheel

private:
    void ShowFutureMetaGamePopup();

    Ref<CustomButton> button;
    Ref<Image> metaGameIconImage;

    Ref<GlobalContext> globalContext;
    std::string what;
};
