#include "ui/LoginDialogBase.h"

#include "engine/template/Fields.h"

UI_TEMPLATE(LoginDialogBase)
