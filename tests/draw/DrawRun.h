// A run with its own small art: a sheet "Test" with the sprites red, green, blue and white (16 x 16 units each), and a
// page that is damaged. The fonts are the game's.
#pragma once

#include <gtest/gtest.h>

#include <memory>

#include "engine/App.h"
#include "engine/template/Templates.h"
#include "engine/ui/Widgets.h"

struct Pixel {
    int r = 0, g = 0, b = 0;
    bool IsNear(Pixel other, int distance = 8) const {
        return std::abs(r - other.r) <= distance && std::abs(g - other.g) <= distance &&
               std::abs(b - other.b) <= distance;
    }
};
std::ostream& operator<<(std::ostream& out, const Pixel& pixel);

class DrawRun : public testing::Test {
protected:
    DrawRun();
    ~DrawRun() override;

    void Start(bool pictures);  // 216 x 384 pixels: five canvas units are one
    Object* Show(const std::string& templateText);
    // Draws the scene; points are canvas units from the lower left corner.
    void TakePicture();
    void ReadPicture();  // from the file where TakePicture leaves it
    Pixel At(float x, float y) const;

    std::string folder;
    std::unique_ptr<App> app;
    std::vector<std::string> errors;  // what the log got

private:
    int listener;
    int width = 0, height = 0;
    std::vector<uint8_t> picture;
};
