// A page of the main screen. Its template stands in content/ui/UI/Pages under the name of its MainDialogPageType.
#pragma once

#include "app/GlobalContext.h"
#include "engine/scene/Component.h"
#include "schema/config_types.h"
#include "schema/currency.h"

class Group;
class MainDialog;

class MainDialogPage : public Component {
    UI_COMPONENT(MainDialogPage, Component)
public:
    void InitDependencies(GlobalContext& context, MainDialog& dialog);
    virtual void InitPage() {}                           // the page builds itself; once
    virtual bool CanChangePage() const { return true; }  // false: it is in the middle of something

    void SetPageActiveState(bool active);
    void SetPageVisibility(bool visible);
    bool IsPageActive() const { return isPageActive; }

protected:
    virtual void OnPageActive() {}
    virtual void OnPageInactive() {}

    Ref<GlobalContext> globalContext;
    Ref<MainDialog> mainDialog;  // shows balances and rewards

private:
    Ref<Group> pageActiveCanvasGroup;

    bool isPageActive = false;
};
