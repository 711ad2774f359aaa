// Lands side by side, each unbuilt, half built, complete and damaged, to see whether one would like to finish them:
// content/ui/Samples/Sheets/Lands1 and its neighbours. `./dev lands` writes them into the docs.
#pragma once

#include "engine/template/Fields.h"

class GlobalContext;
class LandViewController;

class LandSheetCell final : public Component {
    UI_COMPONENT(LandSheetCell, Component)
public:
    struct State {
        int level = -1;
        bool destroyed = false;
    };
    void Show(GlobalContext& context, int landNumber, State state);

private:
    Ref<LandViewController> land;
    Ref<Text> nameText;
};

class LandSheet final : public Component {
    UI_COMPONENT(LandSheet, Component)
protected:
    void OnCreated() override;

private:
    int firstLand = 1, lastLand = 1;
    Ref<Object> cells;
    Template<LandSheetCell> cellTemplate;
};
