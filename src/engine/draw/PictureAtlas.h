// The textures with the sprites that are shown. Small ones share textures, large ones have their own; each comes when
// something first draws it, and goes when the room is needed and nothing shows it.
#pragma once

#include <future>
#include <unordered_map>
#include <vector>

#include "engine/draw/Pixels.h"
#include "engine/draw/Sprite.h"

class PictureAtlas {
public:
    // Live: a frame leaves out what is still being read. Else each waits for all it shows.
    explicit PictureAtlas(bool live) : live(live) {}
    ~PictureAtlas();

    struct Place {
        unsigned texture = 0;  // 0: it is still being read
        Rect uv;               // in the texture, top left first
    };
    void BeginFrame();
    Place Show(const Sprite& sprite, int smallerCopy);  // which one is drawn; 0: the whole picture
    void EndFrame();                                    // goes on reading, and frees what is in the way
    void KeepShown();                                   // frees all that the last frame did without
    bool IsComplete() const { return isComplete; }      // this frame lacks no picture

private:
    struct Picture {
        Sprite sprite;
        std::future<Pixels> coming;  // while it is being read
        int texture = -1, shelf = 0, left = 0;
        Rect uv;
        int shownInFrame = 0;
    };
    struct Shelf {
        struct Gap {
            int left, width;
        };
        int top, height;
        std::vector<Gap> gaps;  // from left to right
    };
    struct Texture {
        unsigned id = 0;  // 0: free for the next one
        int width = 0, height = 0, pictures = 0;
        int smallerCopies = 0;
        std::vector<Shelf> shelves;
    };
    void StartReading(Picture& picture);
    void Add(Picture& picture, Pixels pixels);
    void Reserve(Picture& picture, int width, int height);
    static bool ReserveOn(Texture& texture, Picture& picture, int width, int height);
    int NewTexture(int width, int height);
    int TakeUnseen(int width, int height);
    void Delete(Texture& texture);
    void Remove(const Picture& picture);
    void ReadAhead();
    void FreeUnused(int shownSince, size_t most);

    const bool live;
    bool hasDrawn = false, isComplete = false;
    int frame = 0;
    size_t added = 0;  // pixels, in this frame
    size_t size = 0;   // pixels of all textures
    std::vector<Texture> textures;
    std::unordered_map<const SpriteInfo*, Picture> pictures;
    std::vector<const SpriteInfo*> reading;  // on other threads
};
