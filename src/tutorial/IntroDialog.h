// The story that a new player sees before the main screen. It is not there yet: the main screen comes at once.
#pragma once

#include "engine/core/Callback.h"

class GlobalContext;

namespace IntroDialog {
inline void Show(GlobalContext&, bool /*isShort*/, const Action& whenClosed) {
    whenClosed();
}
}  // namespace IntroDialog
