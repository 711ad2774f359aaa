#include "tests/model/ActionsTest.h"

UI_TEMPLATE(AuditRecorder)
