// One page of a sprite sheet. Its picture is decoded on another thread; the renderer makes it a texture when something
// draws it, or when it was loaded ahead.
#pragma once

#include <future>
#include <memory>
#include <string>
#include <vector>

class SpritePage {
public:
    SpritePage() = default;  // the placeholder for what is missing
    SpritePage(std::string file, int width, int height) : file(std::move(file)), width(width), height(height) {}
    // A picture from elsewhere, whose bytes are kept.
    SpritePage(std::shared_ptr<const std::string> png, int width, int height)
        : file("from memory"), png(std::move(png)), width(width), height(height) {}

    void StartLoading();  // harmless when it is on its way, or there already
    bool CanUpload() const;
    void Upload();  // waits for the picture if need be; this and the next need the GL context
    void FreeTexture();
    unsigned Texture() const { return texture; }

    int shownInFrame = 0;   // the renderer's last frame that drew it
    bool released = false;  // goes as soon as a frame does without it

private:
    struct Pixels {
        std::vector<uint8_t> rgba;
        std::string mistake;  // set: the file could not be used
    };
    static Pixels Decode(const std::string& png, int width, int height);

    std::string file;
    std::shared_ptr<const std::string> png;  // instead of the file's
    int width = 0, height = 0;
    std::future<Pixels> pixels;
    unsigned texture = 0;
};

// Pages that LoadSheet has asked for and that are not textures yet.
std::vector<std::shared_ptr<SpritePage>>& SpritePagesAhead();
