#include "ui/main/EventLists.h"

UI_TEMPLATE(EventLists)
