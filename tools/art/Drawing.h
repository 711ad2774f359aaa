// One sprite: from its line in a sheet.txt to SVG text, and from there to pixels.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

class Sources;

struct SpriteLine {
    std::string name, source;                    // "panel.svg", "icon:castle" or "icon:coin.svg"
    std::map<std::string, std::string> options;  // what $NAME means in the file; how an icon is drawn
    float Scale() const;                         // pixels for one unit on the screen
};

struct Picture {
    int width = 0, height = 0;
    std::vector<uint8_t> rgba;  // premultiplied
    int edge = 0;               // pixels on each side that repeat what lies opposite
};

// Both are thread-safe and throw std::runtime_error that says what is wrong.
std::string ComposeSvg(const SpriteLine& line, Sources& sources);
Picture Render(const std::string& svg, float scale);
