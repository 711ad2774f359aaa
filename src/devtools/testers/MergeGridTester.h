// Compares the board's view with the player's record after each move, and whenever an item has risen. An error in the
// log names what differs. In plays, and wherever the robot or a monkey plays, it comes by itself:
//
//     MergeGridTester::Follow(context);
#pragma once

#include "app/GlobalContext.h"

class MergeGrid;

class MergeGridTester final : public Component {
    UI_COMPONENT(MergeGridTester, Component)
public:
    static void Follow(GlobalContext& context);  // the board of each login, until the game ends

    void Init(MergeGrid& grid);
    void VerifyMergeItems() const;

protected:
    void OnFrame(float) override {
        if (std::exchange(isDue, false)) VerifyMergeItems();
    }

private:
    void VerifySoon() { isDue = true; }                           // once the move is whole
    bool IsMergeItemInPlayerData(const MergeItemTO& item) const;  // itself, not a copy

    Ref<MergeGrid> mergeGrid;
    bool isDue = true;
};
