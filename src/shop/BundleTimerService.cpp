#include "shop/BundleTimerService.h"

#include "engine/template/Fields.h"

UI_TEMPLATE(BundleTimerService)
