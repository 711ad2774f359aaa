#include "app/CoroutineRepository.h"

#include "engine/template/Fields.h"

UI_TEMPLATE(CoroutineRepository)
