#include "engine/draw/PictureAtlas.h"

#include <chrono>
#include <system_error>

#include "engine/device/Log.h"
#include "engine/draw/Gl.h"
#include "engine/draw/SpritePage.h"

namespace {

constexpr int kSide = 1024;                  // of shared textures
constexpr int kLargest = 512;                // what is wider or higher has its own
constexpr size_t kMostPixels = 20'000'000;   // 110 MB with the smaller copies; what is shown stays in any case
constexpr size_t kPixelsAFrame = 1'000'000;  // read and copied in a few milliseconds
constexpr size_t kThreads = 4;               // that read ahead
constexpr size_t kMostReading = 8;           // more would only wait in memory for their turn
constexpr int kSmallerCopies = 2;

// Shown in place of a broken picture: nobody overlooks it, and nothing fails.
PixelBytes Gaudy(int width, int height) {
    PixelBytes rgba(Pixels::Bytes(width, height), 0);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const bool dark = ((x * 8 / width ^ y * 8 / height) & 1) != 0;
            uint8_t* pixel =
                &rgba[static_cast<size_t>((y + Pixels::kFrame) * Pixels::Framed(width) + x + Pixels::kFrame) * 4];
            pixel[0] = pixel[2] = dark ? 60 : 255;
            pixel[3] = 255;
        }
    }
    return rgba;
}

// Halves the width and height in place. Two channels of a pixel are added at a time, with room between them.
void Halve(uint8_t* rgba, int width, int height) {
    constexpr uint32_t kParts = 0x00ff00ff, kHalf = 0x00020002;
    const auto at = [rgba](int pixel) {
        uint32_t value;
        std::memcpy(&value, rgba + static_cast<size_t>(pixel) * 4, 4);
        return value;
    };
    int to = 0;
    for (int y = 0; y < height; y += 2) {
        for (int from = y * width; from < (y + 1) * width; from += 2) {
            const uint32_t a = at(from), b = at(from + 1), c = at(from + width), d = at(from + width + 1);
            const uint32_t even = ((a & kParts) + (b & kParts) + (c & kParts) + (d & kParts) + kHalf) >> 2 & kParts;
            const uint32_t odd =
                ((a >> 8 & kParts) + (b >> 8 & kParts) + (c >> 8 & kParts) + (d >> 8 & kParts) + kHalf) >> 2 & kParts;
            const uint32_t mean = even | odd << 8;
            std::memcpy(rgba + static_cast<size_t>(to++) * 4, &mean, 4);
        }
    }
}

}  // namespace

PictureAtlas::~PictureAtlas() {
    for (const Texture& texture : textures) gl::DeleteTextures(1, &texture.id);
}

void PictureAtlas::BeginFrame() {
    ++frame;
    isComplete = true;
    added = 0;
}

PictureAtlas::Place PictureAtlas::Show(const Sprite& sprite, int smallerCopy) {
    Picture& picture = pictures[&*sprite];
    picture.shownInFrame = frame;
    if (picture.texture < 0) {
        picture.sprite = sprite;
        sprite->page->released = false;  // it is wanted again
        // The first frame of a run comes whole. Later ones wait for little things only, and not for many at once.
        const bool isLittle = sprite->pixels.x * sprite->pixels.y <= kLargest * kLargest && sprite->page->IsQuick();
        const bool waits = !live || !hasDrawn || (isLittle && added < kPixelsAFrame);
        if (!waits) {
            isComplete = false;
            if (reading.size() < kMostReading) {
                StartReading(picture);
            } else if (!picture.coming.valid()) {
                pictures.erase(&*sprite);
            }
            return {};
        }
        Add(picture, picture.coming.valid() ? picture.coming.get() : sprite->page->ReadSprite(*sprite));
    }
    Texture& texture = textures[static_cast<size_t>(picture.texture)];
    if (smallerCopy > texture.smallerCopies) {
        texture.smallerCopies = kSmallerCopies;
        gl::BindTexture(GL_TEXTURE_2D, texture.id);
        gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, kSmallerCopies);
        gl::GenerateMipmap(GL_TEXTURE_2D);
    }
    return {texture.id, picture.uv};
}

void PictureAtlas::StartReading(Picture& picture) {
    if (picture.coming.valid()) return;
    const auto read = [sprite = picture.sprite] { return sprite->page->ReadSprite(*sprite); };
    try {
        picture.coming = std::async(std::launch::async, read);
    } catch (const std::system_error&) {  // the system has no thread left: this frame takes longer
        std::packaged_task<Pixels()> now(read);
        picture.coming = now.get_future();
        now();
    }
    reading.push_back(&*picture.sprite);
}

void PictureAtlas::EndFrame() {
    hasDrawn = hasDrawn || !pictures.empty();
    if (live) ReadAhead();
    constexpr int kEvery = 32;  // frames, while there is room
    if (!live || size > kMostPixels || frame % kEvery == 0) FreeUnused(frame, kMostPixels);
}

void PictureAtlas::KeepShown() {
    FreeUnused(frame, 0);
    for (Texture& texture : textures) {
        if (texture.id && texture.pictures == 0) Delete(texture);
    }
}

// So that no frame takes long, few are read at a time, and few become part of a texture in a frame.
void PictureAtlas::ReadAhead() {
    std::erase_if(reading, [this](const SpriteInfo* sprite) {
        Picture& picture = pictures.at(sprite);
        if (!picture.coming.valid()) return true;
        const bool isThere = picture.coming.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
        if (!isThere || added >= kPixelsAFrame) return false;
        Add(picture, picture.coming.get());
        return true;
    });
    auto& ahead = SpritesAhead();  // what was asked for first comes first
    auto rest = ahead.begin();
    while (rest != ahead.end() && added < kPixelsAFrame && reading.size() < kThreads) {
        const Sprite next = *rest++;
        if (pictures.contains(&*next) || size > kMostPixels) continue;
        Picture& picture = pictures[&*next];
        picture.sprite = next;
        picture.shownInFrame = frame;
        StartReading(picture);
    }
    ahead.erase(ahead.begin(), rest);
    SpritesAreComing() = !reading.empty() || !ahead.empty();
}

// ---- Textures

void PictureAtlas::Add(Picture& picture, Pixels pixels) {
    const int across = static_cast<int>(picture.sprite->pixels.x), down = static_cast<int>(picture.sprite->pixels.y);
    if (!pixels.mistake.empty()) Log::Write(Log::Error, "picture " + pixels.mistake);
    if (pixels.rgba.size() != Pixels::Bytes(across, down)) pixels.rgba = Gaudy(across, down);
    int width = Pixels::Framed(across), height = Pixels::Framed(down);
    Reserve(picture, width, height);
    const Texture& texture = textures[static_cast<size_t>(picture.texture)];
    int x = picture.left, y = texture.shelves[static_cast<size_t>(picture.shelf)].top;
    const Vec2 corner{static_cast<float>(x + Pixels::kFrame), static_cast<float>(y + Pixels::kFrame)};
    const Vec2 extent = picture.sprite->pixels;
    const Vec2 whole{static_cast<float>(texture.width), static_cast<float>(texture.height)};
    picture.uv = {{corner.x / whole.x, corner.y / whole.y},
                  {(corner.x + extent.x) / whole.x, (corner.y + extent.y) / whole.y}};
    added += static_cast<size_t>(width * height);

    gl::BindTexture(GL_TEXTURE_2D, texture.id);
    gl::PixelStorei(GL_UNPACK_ALIGNMENT, 4);
    for (int level = 0;; ++level) {
        gl::TexSubImage2D(GL_TEXTURE_2D, level, x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.rgba.data());
        if (level == texture.smallerCopies) break;
        Halve(pixels.rgba.data(), width, height);
        x /= 2, y /= 2, width /= 2, height /= 2;
    }
}

void PictureAtlas::Reserve(Picture& picture, int width, int height) {
    const bool isLarge = width > kLargest || height > kLargest;
    for (size_t i = 0; i < textures.size() && !isLarge; ++i) {
        const bool isShared = textures[i].id && textures[i].width == kSide && textures[i].height == kSide;
        picture.texture = static_cast<int>(i);
        if (isShared && ReserveOn(textures[i], picture, width, height)) return;
    }
    picture.texture = -1;
    picture.texture = isLarge ? NewTexture(width, height) : NewTexture(kSide, kSide);
    ReserveOn(textures[static_cast<size_t>(picture.texture)], picture, width, height);
}

// Pictures stand on shelves; one goes where it is hardly lower than the others, else on a shelf of its own.
bool PictureAtlas::ReserveOn(Texture& texture, Picture& picture, int width, int height) {
    int best = -1, gap = 0, end = 0;
    for (int i = 0; i < static_cast<int>(texture.shelves.size()); ++i) {
        const Shelf& shelf = texture.shelves[static_cast<size_t>(i)];
        end = shelf.top + shelf.height;
        const bool isEmpty = shelf.gaps.size() == 1 && shelf.gaps[0].width == texture.width;
        if (shelf.height < height || (shelf.height > height * 5 / 4 + 8 && !isEmpty)) continue;
        if (best >= 0 && texture.shelves[static_cast<size_t>(best)].height <= shelf.height) continue;
        const auto fits = std::find_if(shelf.gaps.begin(), shelf.gaps.end(),
                                       [width](const Shelf::Gap& free) { return free.width >= width; });
        if (fits == shelf.gaps.end()) continue;
        best = i;
        gap = static_cast<int>(fits - shelf.gaps.begin());
    }
    if (best < 0) {
        if (end + height > texture.height) return false;
        best = static_cast<int>(texture.shelves.size());
        texture.shelves.push_back({end, height, {{0, texture.width}}});
    }
    auto& gaps = texture.shelves[static_cast<size_t>(best)].gaps;
    Shelf::Gap& taken = gaps[static_cast<size_t>(gap)];
    picture.shelf = best;
    picture.left = taken.left;
    taken.left += width;
    taken.width -= width;
    if (taken.width == 0) gaps.erase(gaps.begin() + gap);
    ++texture.pictures;
    return true;
}

// Finds a texture to take over: one whose pictures this frame has not shown yet. Should it still need them, they are
// read once more. That takes less time than fresh memory, but a window would have to wait for it.
int PictureAtlas::TakeUnseen(int width, int height) {
    for (size_t i = 0; i < textures.size(); ++i) {
        if (!textures[i].id || textures[i].width != width || textures[i].height != height) continue;
        const auto isOnIt = [i](const auto& entry) { return entry.second.texture == static_cast<int>(i); };
        const bool isSeen = std::any_of(pictures.begin(), pictures.end(), [&](const auto& entry) {
            return isOnIt(entry) && entry.second.shownInFrame == frame;
        });
        if (isSeen) continue;
        std::erase_if(pictures, isOnIt);
        textures[i].pictures = 0;
        textures[i].shelves.clear();
        return static_cast<int>(i);
    }
    return -1;
}

int PictureAtlas::NewTexture(int width, int height) {
    if (size > kMostPixels) FreeUnused(frame - 1, kMostPixels);
    // An empty texture of this size is used again. One of another size is deleted, so that they do not pile up.
    const auto isEmpty = [](const Texture& texture) { return texture.id && texture.pictures == 0; };
    auto free = std::find_if(textures.begin(), textures.end(), [&](const Texture& texture) {
        return isEmpty(texture) && texture.width == width && texture.height == height;
    });
    if (free != textures.end()) return static_cast<int>(free - textures.begin());
    if (const int unseen = live ? -1 : TakeUnseen(width, height); unseen >= 0) return unseen;
    free = std::find_if(textures.begin(), textures.end(), isEmpty);
    if (free != textures.end()) Delete(*free);
    free = std::find_if(textures.begin(), textures.end(), [](const Texture& texture) { return !texture.id; });
    if (free == textures.end()) free = textures.emplace(free);
    // Large pictures get their smaller copies when first shown much smaller than they are: few ever are.
    const bool isShared = width == kSide && height == kSide;
    *free = {.width = width, .height = height, .smallerCopies = isShared ? kSmallerCopies : 0};
    size += static_cast<size_t>(width * height);
    gl::GenTextures(1, &free->id);
    gl::BindTexture(GL_TEXTURE_2D, free->id);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, free->smallerCopies);  // first, or it is all allocated twice
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    for (int level = 0; level <= free->smallerCopies; ++level) {
        gl::TexImage2D(GL_TEXTURE_2D, level, GL_RGBA8, width >> level, height >> level, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                       nullptr);
    }
    return static_cast<int>(free - textures.begin());
}

void PictureAtlas::Delete(Texture& texture) {
    size -= static_cast<size_t>(texture.width * texture.height);
    gl::DeleteTextures(1, &texture.id);
    texture = {};
}

void PictureAtlas::Remove(const Picture& picture) {
    Texture& texture = textures[static_cast<size_t>(picture.texture)];
    if (--texture.pictures == 0) {
        texture.shelves.clear();
        if (size > kMostPixels / 2) Delete(texture);  // else it waits, empty, for the next pictures
        return;
    }
    Shelf& shelf = texture.shelves[static_cast<size_t>(picture.shelf)];
    const auto next = std::find_if(shelf.gaps.begin(), shelf.gaps.end(),
                                   [&picture](const Shelf::Gap& gap) { return gap.left > picture.left; });
    auto gap = shelf.gaps.insert(next, {picture.left, Pixels::Framed(static_cast<int>(picture.sprite->pixels.x))});
    if (gap + 1 != shelf.gaps.end() && gap->left + gap->width == gap[1].left) {
        gap->width += gap[1].width;
        shelf.gaps.erase(gap + 1);
    }
    if (gap != shelf.gaps.begin() && gap[-1].left + gap[-1].width == gap->left) {
        gap[-1].width += gap->width;
        shelf.gaps.erase(gap);
    }
    const auto isEmpty = [&texture](const Shelf& one) {
        return one.gaps.size() == 1 && one.gaps[0].width == texture.width;
    };
    while (isEmpty(texture.shelves.back())) texture.shelves.pop_back();
}

void PictureAtlas::FreeUnused(int shownSince, size_t most) {
    std::vector<std::pair<int, const SpriteInfo*>> unused;  // by the frame that showed them last
    for (const auto& [sprite, picture] : pictures) {
        if (picture.texture >= 0 && picture.shownInFrame < shownSince)
            unused.emplace_back(picture.shownInFrame, sprite);
    }
    std::sort(unused.begin(), unused.end());
    for (const auto& [shownInFrame, sprite] : unused) {
        const auto picture = pictures.find(sprite);
        const bool isWanted = !sprite->page->released && (sprite->page.use_count() > 1 || sprite->page->IsHeld());
        if (isWanted && size <= most) continue;
        Remove(picture->second);
        pictures.erase(picture);
    }
}
