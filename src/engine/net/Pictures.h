// Pictures from outside become PNG, which sprites are made of.
#pragma once

#include <string>

// Replaces a JPEG file by a PNG file. The answer says what is wrong with the picture, or is empty. On any thread.
std::string MakePng(std::string& file);
