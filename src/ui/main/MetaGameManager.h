// The running events on the main screen: a list of buttons at each side of the pages that have room for them. What is
// in the lists, and how event currency comes to them, is their display manager's (events/base).
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/config_types.h"

class Animator;
class GlobalContext;
class MergePage;
class MetaGameProgressDisplayManager;

class MetaGameManager final : public Component {
    UI_COMPONENT(MetaGameManager, Component)
public:
    void Init(GlobalContext& context);
    void SetMainDialogPage(MainDialogPageType page);
    void NewLandReceived() const;  // which may bring events
    void ClaimReachedLevels() const;
    void ShowGains(bool hasBalanceChanged) const;
    void TokensComeFrom(const Object& source) const;  // those for the currency that is credited in this frame
    void RefreshButtons() const;                      // the offers' button beside them has come or gone
    MetaGameProgressDisplayManager& displayManager() const { return *metaGameDisplayManager; }

protected:
    void OnRectChanged() override { UpdateMetaGameIconsToShow(); }
    void OnFrame(float seconds) override;

private:
    void UpdateMetaGameIconsToShow();
    void MakeRoomOnMergePage();
    void OnBoardTouched();

    Ref<Animator> animator;
    Ref<MetaGameProgressDisplayManager> metaGameDisplayManager;

    Ref<GlobalContext> globalContext;
    Ref<MergePage> mergePage;
    MainDialogPageType currentPageType = {};
};
