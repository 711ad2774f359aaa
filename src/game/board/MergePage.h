// The page of the merge board.
#pragma once

#include "engine/template/Fields.h"
#include "ui/MainDialogPage.h"

class MergeGrid;

class MergePage final : public MainDialogPage {
    UI_COMPONENT(MergePage, MainDialogPage)
public:
    void InitPage() override;
    MergeGrid& GetMergeGrid() const { return *mergeGrid; }

protected:
    void OnPageActive() override;
    void OnPageInactive() override;

private:
    Ref<MergeGrid> mergeGrid;
};
