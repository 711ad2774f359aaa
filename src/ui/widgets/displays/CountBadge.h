// How many new things wait behind a button; nothing is seen when there are none. The theme has it as `newCount`:
//
//     mailButton: blueButton "Mail"
//       mailBadge: newCount
//
//     mailBadge->SetCount(unreadMails);
#pragma once

#include "engine/template/Fields.h"

class CountBadge : public Component {
    UI_COMPONENT(CountBadge, Component)
public:
    void SetCount(int newCount);
    int Count() const { return count; }

private:
    Optional<Text> label;  // without it only the mark is seen

    int count = 0;
};
