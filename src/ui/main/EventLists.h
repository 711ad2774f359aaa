// The running events on the main screen, as it knows them: what they are and do is src/game/board/MetaGameManager.h.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/config_types.h"

class GlobalContext;

class EventLists : public Component {
    UI_COMPONENT(EventLists, Component)
public:
    virtual void Init(GlobalContext& context) = 0;
    virtual void SetMainDialogPage(MainDialogPageType page) = 0;
    virtual void ClaimReachedLevels() const = 0;
    virtual void ShowGains(bool hasBalanceChanged) const = 0;
    // Lets the tokens that come with the currency credited in this frame fly out of `source`.
    virtual void TokensComeFrom(const Object& source) const = 0;
    virtual bool AreTokensFlying() const = 0;  // or rewards shown
};
