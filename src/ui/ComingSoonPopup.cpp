#include "ui/ComingSoonPopup.h"

UI_TEMPLATE(ComingSoonPopup)
