// The quads of a frame and how they are handed to OpenGL.
#pragma once

#include <memory>
#include <vector>

#include "engine/draw/Renderer.h"

class SpritePage;

struct Vertex {
    float x, y, u, v;
    uint8_t color[4];  // premultiplied; alpha 0: light that is added
    uint8_t grey, solid, shape, unused;

    Vertex At(Vec2 world, Vec2 uv) const {
        Vertex placed = *this;
        placed.x = world.x;
        placed.y = world.y;
        placed.u = uv.x;
        placed.v = uv.y;
        return placed;
    }
};

// A line around the shape of a picture.
struct Outline {
    Rect area;         // the sprite on its page
    Vec2 width;        // there
    float color[4]{};  // premultiplied
    friend bool operator==(const Outline&, const Outline&) = default;
};

// A quad before it is placed: what it takes its picture from.
struct PictureSource {
    const std::shared_ptr<SpritePage>* page = nullptr;
    unsigned texture = 0;  // when there is no page; neither: one colour
    const Outline* outline = nullptr;
};

class Batches {
public:
    // Live: a picture that is still being read is left out and comes later. Else every frame waits for all it shows.
    explicit Batches(bool live);
    ~Batches();

    void Begin(Vec2 screen);
    void SetPlace(int order, const ClipArea& clip);
    void Add(const Vertex (&corners)[4], PictureSource source);
    bool End();     // false: it is the same frame as the last one
    void Submit();  // draws the frame that was ended last
    Vec2 Screen() const { return screen; }
    Renderer::Statistics Count() const;

private:
    enum Shader : uint8_t { Plain, Coloured, Rounded, Outlined, kShaders };  // each can do what those before it can
    struct Batch {
        SpritePage* page;
        unsigned texture;
        int clip;
        int outline;  // number in outlines; -1: none
        Shader shader;
        int first, count;  // quads
        friend bool operator==(const Batch&, const Batch&) = default;
    };
    struct Stretch {  // of batches with the same sorting order
        int order;
        size_t first, end;
        friend bool operator==(const Stretch&, const Stretch&) = default;
    };
    struct Frame {
        std::vector<Vertex> vertices;
        std::vector<Batch> batches;
        std::vector<Stretch> stretches;
        std::vector<ClipArea> clips;
        std::vector<Outline> outlines;
        bool SameAs(const Frame& other) const;
    };
    struct Program {
        unsigned id = 0;
        int screen = 0, clip = 0, radius = 0, area = 0, reach = 0, edge = 0;
    };
    static Program MakeProgram(Shader shader);
    void DrawBatch(const Batch& batch);
    void GrowIndices(size_t quads);
    void Keep(const std::shared_ptr<SpritePage>& page);
    void LoadAhead();
    void UploadPages();
    void FreeUnusedPages();

    const bool live;
    bool hasDrawn = false, isComplete = false;  // the frame that was drawn last lacks no picture
    Vec2 screen;
    Frame current, last;
    std::vector<std::shared_ptr<SpritePage>> pages;  // that have a texture, or get one for this frame
    Program programs[kShaders];
    unsigned nothing = 0;  // a texture that shows as nothing
    unsigned vertexArray = 0, vertexBuffer = 0, indexBuffer = 0;
    size_t indexedQuads = 0;
};
