// One sprite of a sheet: what its line in sheet.txt says, and its picture.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

struct Picture {
    int width = 0, height = 0;
    std::vector<uint8_t> rgba;  // premultiplied
};

struct SpriteLine {
    std::string name, source;                    // "panel.svg", or "icon:coin"
    std::map<std::string, std::string> options;  // $name in an SVG file; size, scale, hue, outline of an icon
    float Scale() const;                         // pixels for one unit on the screen
};

class IconSet {
public:
    explicit IconSet(const std::string& iconsJson);
    struct Icon {
        std::string body;
        float size = 128;
    };
    const Icon& Find(const std::string& name) const;  // throws when there is none

private:
    std::map<std::string, Icon> icons;
};

// Thread-safe. Throws std::runtime_error that names what is wrong.
Picture DrawSprite(const SpriteLine& line, const std::string& folder, const IconSet& icons);
