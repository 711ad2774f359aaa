#include "events/pass/TravelPassTipsPopup.h"

#include "engine/template/Fields.h"

UI_TEMPLATE(TravelPassTipsPopup)
