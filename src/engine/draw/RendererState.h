// What the renderer and the canvas share.
#pragma once

#include <optional>

#include "engine/draw/Batches.h"
#include "engine/draw/GlyphAtlas.h"
#include "engine/draw/PictureAtlas.h"
#include "engine/draw/Renderer.h"

struct Renderer::State {
    explicit State(bool live) : pictures(live) {}

    struct Looks {
        float alpha = 1, grey = 0;
        Color tint;
        bool disabled = false;  // on a button that cannot be used
    };
    // False: it is the same picture as the last one.
    bool Record(Renderer& renderer, Scene& scene, const Object& from, const Place& place);
    void ReadFrame(PixelBytes& pixels);
    void DrawTree(Renderer& renderer, const Object& object, const Place& place, Looks looks);
    void DrawComponents(Renderer& renderer, const Object& object, const Place& place, Looks looks);

    Batches batches;
    GlyphAtlas glyphs;
    PictureAtlas pictures;
    PixelBytes read, packed;              // for saving pictures: kept, as fresh memory costs more than the picture
    float restScale = 1;                  // screen pixels for a canvas unit where nothing is scaled
    std::optional<uint8_t> copyOfSlices;  // of a nine-slice: the smaller copy that all its parts take
};
