// A sound as content/sounds describes it. docs/art.md explains the notation.
#pragma once

#include <string>

#include "Take.h"

Take PlayScore(const std::string& text);  // throws with the line that is wrong
