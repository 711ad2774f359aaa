// The pixels of one picture, ready to become part of a texture.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// Does not fill new pixels with zeros, as whoever makes them fills them anyway.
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

// The pixels have a frame around them: transparent, so that edges are smooth and neighbours in a texture stay apart, or
// for a picture that repeats, the pixels of its opposite side. Empty pixels then fill it up until its smaller copies
// have whole pixels.
struct Pixels {
    static constexpr int kFrame = 4;
    static constexpr int Framed(int side) { return (side + 2 * kFrame + 3) / 4 * 4; }
    static constexpr size_t Bytes(int width, int height) {
        return static_cast<size_t>(Framed(width)) * static_cast<size_t>(Framed(height)) * 4;
    }

    PixelBytes rgba;      // premultiplied, Bytes(width, height) of them
    std::string mistake;  // set: there is no such picture
};

struct Page {  // with many pictures, as they are drawn
    int width = 0, height = 0;
    PixelBytes rgba;
};
std::string ReadPng(const std::string& png, Page& page);                   // what is wrong, or nothing
PixelBytes CutOut(const Page& page, int x, int y, int width, int height);  // with its frame
