// What a play's "expect" wants a field to show: the text itself, its beginning ("Ends in 11m *"), or that of a key with
// what follows as its {0} ("@Shop_Refill Gems"); of a picture its name.
#pragma once

#include <string>

#include "devtools/GameRun.h"

std::string CheckExpectation(GameRun& run, const std::string& field, const std::string& expected);  // or what is wrong

// The expectation that holds now, when nothing but numbers has changed; else empty.
std::string WithNewNumbers(GameRun& run, const std::string& field, const std::string& expected);
