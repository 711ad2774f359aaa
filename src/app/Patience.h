// For those who wait for somebody else's service that may never answer:
//
//     Answer<std::string> userId;
//     apple.LogIn(userId);
//     StartRoutine(AnswerAfter(180, userId, std::string()));  // counts when nothing has come by then
//     const std::string& id = co_await userId;
#pragma once

#include "engine/core/Routine.h"

template <class T>
Routine AnswerAfter(double seconds, Answer<T> answer, T value) {
    co_await Wait{seconds};
    answer(std::move(value));
}
