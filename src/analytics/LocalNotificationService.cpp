#include "analytics/LocalNotificationService.h"

#include "engine/template/Fields.h"

UI_TEMPLATE(LocalNotificationService)
