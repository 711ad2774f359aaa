// What a list shows while its rows are on their way, when there are none, and when they did not come. The theme's part
// `filledList` is one in the game's look:
//
//     filledList none=@Standard_NoFriends *x600
//       friendRows: column gap=12
//
//     void FriendsPopup::Load() {
//         states->ShowWaiting();
//         ... then one of
//         states->ShowRows(friendCount);
//         states->ShowFailed(Action::To<&FriendsPopup::Load>(this));  // its button asks again
//     }
#pragma once

#include "engine/core/Callback.h"
#include "engine/scene/Object.h"

class CustomButton;

class ListStates : public Component {
    UI_COMPONENT(ListStates, Component)
public:
    void ShowWaiting();
    void ShowRows(int count);  // 0: the text that there are none
    void ShowFailed(Action tryAgain);

protected:
    void OnCreated() override;  // a new list waits

private:
    void Show(const Object* shown);
    void OnTryAgainClicked();

    Ref<Object> rows;
    Optional<Object> waiting, none, failed;
    Optional<CustomButton> tryAgainButton;

    Action onTryAgain;
};
