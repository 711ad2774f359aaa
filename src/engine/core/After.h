// Calls something once a wait or another routine is over:
//
//     StartRoutine(After(Wait{2}, Action::To<&Shine::Hide>(this)));
//     StartRoutine(After(Wait{180}, userId, std::string()));  // an Answer: empty if none has come by then
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Routine.h"

template <class First, class Then, class... Values>
Routine After(First first, Then then, Values... values) {
    co_await first;
    then(std::move(values)...);
}
