// What a look at a screen would find wrong, found without looking: texts that do not fit, elements that leave the row,
// column or grid they stand in, places of a list that lie over each other, pictures that stand out of their popup's
// frame, buttons that are too small for a finger or lie beyond the screen.
#pragma once

#include <string>
#include <vector>

class Object;

std::vector<std::string> FindFlaws(Object& screen);  // each names its element
