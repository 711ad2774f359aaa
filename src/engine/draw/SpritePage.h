// One page of a sprite sheet. Its picture is decoded on another thread; the renderer makes it a texture when something
// draws it, or when it was loaded ahead.
#pragma once

#include <functional>
#include <future>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Geometry.h"

// Whoever makes them fills them, so they are not filled with zeros before: a page has 16 MB.
template <class T>
struct UnfilledAllocator : std::allocator<T> {
    template <class U>
    struct rebind {
        using other = UnfilledAllocator<U>;
    };
    template <class U, class... Values>
    void construct(U* place, Values&&... values) {
        ::new (static_cast<void*>(place)) U(std::forward<Values>(values)...);
    }
    template <class U>
    void construct(U* place) {
        ::new (static_cast<void*>(place)) U;
    }
};
using PixelBytes = std::vector<uint8_t, UnfilledAllocator<uint8_t>>;

class SpritePage {
public:
    SpritePage() = default;  // the placeholder for what is missing
    SpritePage(std::string file, int width, int height) : file(std::move(file)), width(width), height(height) {}
    // A picture from elsewhere; its PNG file is read on another thread, as often as it is needed.
    using Read = std::function<std::optional<std::string>()>;
    SpritePage(std::string name, Read read, int width, int height, bool isPremultiplied = true)
        : file(std::move(name)),
          read(std::move(read)),
          width(width),
          height(height),
          isPremultiplied(isPremultiplied) {}

    void StartLoading();  // harmless when it is on its way, or there already
    bool CanUpload() const;
    bool IsLoading() const { return pixels.valid() && !CanUpload(); }
    void Upload();  // waits for the picture if need be; this and the next need the GL context
    void Free();    // not while it is loading: that would wait
    unsigned Texture() const { return texture; }
    std::vector<uint8_t> ReadPart(Rect uv) const;  // without a texture; at once, so only from small pages

    int shownInFrame = 0;   // the renderer's last frame that drew it
    bool released = false;  // goes as soon as a frame does without it

private:
    struct Pixels {
        PixelBytes rgba;
        std::string mistake;  // set: the file could not be used
    };
    static Pixels Decode(const std::string& png, int width, int height);

    std::string file;
    Read read;  // in place of the file
    int width = 0, height = 0;
    bool isPremultiplied = true;  // as sheets are
    std::future<Pixels> pixels;
    unsigned texture = 0;
};

// Pages that LoadSheet has asked for and that are not textures yet.
std::vector<std::shared_ptr<SpritePage>>& SpritePagesAhead();
