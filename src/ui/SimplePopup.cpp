#include "ui/SimplePopup.h"

#include "engine/ui/Widgets.h"

UI_TEMPLATE(SimplePopup, titleText, descriptionText, bottomText)
