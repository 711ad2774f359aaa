#include "social/FacebookComponent.h"

#include "engine/template/Fields.h"

UI_TEMPLATE(FacebookComponent)
