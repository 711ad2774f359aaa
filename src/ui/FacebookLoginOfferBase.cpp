#include "ui/FacebookLoginOfferBase.h"

UI_TEMPLATE(FacebookLoginOfferBase)
