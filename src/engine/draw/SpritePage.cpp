#include "engine/draw/SpritePage.h"

#include <png.h>

#include "engine/device/Device.h"
#include "engine/draw/Gl.h"

namespace {

constexpr int kHighestMipLevel = 2;  // sprites lie too close to each other for more

// What a broken page shows: nobody overlooks it, and nothing fails.
PixelBytes Placeholder(int side) {
    PixelBytes rgba;
    for (int i = 0; i < side * side; ++i) {
        const bool dark = ((i / side ^ i % side) & 1) != 0;
        for (const int part : {dark ? 60 : 255, 0, dark ? 60 : 255, 255}) rgba.push_back(static_cast<uint8_t>(part));
    }
    return rgba;
}

void Premultiply(PixelBytes& rgba) {
    for (size_t i = 0; i < rgba.size(); i += 4) {
        for (size_t part = i; part < i + 3; ++part) {
            rgba[part] = static_cast<uint8_t>((rgba[part] * rgba[i + 3] + 127) / 255);
        }
    }
}

}  // namespace

void SpritePage::StartLoading() {
    if (texture || pixels.valid() || file.empty()) return;
    Read bytes = read ? read : [read = Resources::Read(file)] { return read; };
    pixels = std::async(std::launch::async, [=, width = width, height = height, isPremultiplied = isPremultiplied] {
        const auto png = bytes();
        Pixels decoded = png ? Decode(*png, width, height) : Pixels{{}, "cannot be read"};
        if (!isPremultiplied) Premultiply(decoded.rgba);
        return decoded;
    });
}

SpritePage::Pixels SpritePage::Decode(const std::string& png, int width, int height) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, png.data(), png.size())) return {{}, image.message};
    if (static_cast<int>(image.width) != width || static_cast<int>(image.height) != height) {
        png_image_free(&image);
        return {{}, "has another size than the list of sprites says"};
    }
    image.format = PNG_FORMAT_RGBA;
    PixelBytes rgba(PNG_IMAGE_SIZE(image));
    if (!png_image_finish_read(&image, nullptr, rgba.data(), 0, nullptr)) return {{}, image.message};
    return {std::move(rgba), {}};
}

std::vector<uint8_t> SpritePage::ReadPart(Rect uv) const {
    const auto png = read ? read() : Resources::Read(file);
    const Pixels all = png ? Decode(*png, width, height) : Pixels();
    std::vector<uint8_t> part;
    if (all.rgba.empty()) return part;
    const auto across = static_cast<float>(width), down = static_cast<float>(height);
    const long left = std::lround(uv.min.x * across) * 4, right = std::lround(uv.max.x * across) * 4;
    for (long row = std::lround(uv.min.y * down); row < std::lround(uv.max.y * down); ++row) {
        const auto start = all.rgba.begin() + row * width * 4;
        part.insert(part.end(), start + left, start + right);
    }
    return part;
}

bool SpritePage::CanUpload() const {
    return pixels.valid() && pixels.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

void SpritePage::Upload() {
    if (texture) return;
    StartLoading();
    released = false;
    Pixels decoded = pixels.valid() ? pixels.get() : Pixels();
    if (!decoded.mistake.empty()) Log::Write(Log::Error, "picture " + file + ": " + decoded.mistake);
    int across = width, down = height;
    if (decoded.rgba.empty()) {
        across = down = 8;
        decoded.rgba = Placeholder(across);
    }
    gl::GenTextures(1, &texture);
    gl::BindTexture(GL_TEXTURE_2D, texture);
    gl::PixelStorei(GL_UNPACK_ALIGNMENT, 4);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, kHighestMipLevel);  // first, or it is all allocated twice
    gl::TexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, across, down, 0, GL_RGBA, GL_UNSIGNED_BYTE, decoded.rgba.data());
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    gl::GenerateMipmap(GL_TEXTURE_2D);
}

void SpritePage::Free() {
    gl::DeleteTextures(1, &texture);
    texture = 0;
    pixels = {};
}
