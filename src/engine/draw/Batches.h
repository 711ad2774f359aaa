// The quads of a frame and how they are handed to OpenGL.
#pragma once

#include <memory>
#include <vector>

#include "engine/draw/Renderer.h"

struct Vertex {
    float x, y, u, v;
    uint8_t color[4];  // premultiplied; alpha 0: light that is added
    uint8_t grey, solid, shape;
    uint8_t smaller;  // which of the smaller copies of the picture it takes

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
    Rect area;         // the sprite in its texture
    Vec2 width;        // of the line, in the texture
    float color[4]{};  // premultiplied
    friend bool operator==(const Outline&, const Outline&) = default;
};

class Batches {
public:
    Batches();
    ~Batches();

    void Begin(Vec2 screen);
    void SetPlace(int order, const ClipArea& clip);
    bool IsOpen(const Vec2 (&corners)[4]) const;  // whether any of it may lie on the screen and within the clip
    void Add(const Vertex (&corners)[4], unsigned texture, const Outline* outline = nullptr);  // 0: one colour
    bool End();     // false: it is the same frame as the last one
    void Submit();  // draws the frame that was ended last
    Vec2 Screen() const { return screen; }
    Renderer::Statistics Count() const;

private:
    enum Shader : uint8_t { Plain, Coloured, Rounded, Outlined, kShaders };  // each can do what those before it can
    struct Batch {
        unsigned texture;
        int clip;
        int outline;  // number in outlines; -1: none
        Shader shader;
        int first, count;  // quads
        Rect area;         // around them
        friend bool operator==(const Batch&, const Batch&) = default;
    };
    struct Stretch {  // of batches with the same sorting order
        int order;
        size_t first, end;
        friend bool operator==(const Stretch&, const Stretch&) = default;
    };
    struct Frame {
        std::vector<Vertex> vertices;  // in the order of the batches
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
    Batch* FindBatch(unsigned texture, const Rect& area);
    void Arrange();
    static Program MakeProgram(Shader shader);
    void DrawBatch(const Batch& batch);
    void GrowIndices(size_t quads);

    Vec2 screen;
    Frame current, last;
    int clip = 0;              // number of the current one in clips
    std::vector<int> batchOf;  // of each quad, in the order in which they came
    bool isArranged = true;    // the quads already lie in the order of their batches
    std::vector<Vertex> arranged;
    Program programs[kShaders];
    unsigned nothing = 0;  // a texture that shows as nothing
    unsigned vertexArray = 0, vertexBuffer = 0, indexBuffer = 0;
    size_t indexedQuads = 0;
};
