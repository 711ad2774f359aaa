#include "ui/ComingSoonPopup.h"

#include "engine/ui/Button.h"

UI_TEMPLATE(ComingSoonPopup)
