#include "tests/model/RulesTest.h"

UI_TEMPLATE(AuditRecorder)
