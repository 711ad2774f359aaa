// Shapes made of points, drawn like any other element: a still one, or one that another object poses anew each frame (a
// flag, a rope). Meshes are measured in their own units, from the middle of the element.
//
//     badge: UIMesh assignedMesh=0,1,.95,.31,.59,-.81,-.59,-.81,-.95,.31 fitToRect color=gold     # a pentagon
#pragma once

#include <array>

#include "engine/core/Fresh.h"
#include "engine/draw/Sprite.h"
#include "engine/template/Fields.h"

class Canvas;

struct Mesh {
    std::vector<Vec2> vertices;
    std::vector<Vec2> uv;                   // of the texture, for each of them; or none: one colour
    std::vector<std::array<int, 4>> faces;  // numbers of vertices; a triangle names one twice

    Rect Bounds() const;
    // Columns and rows of faces over a square of that size, with the whole texture on it.
    static Mesh Grid(int columns, int rows, Vec2 size);
    static constexpr const char* kWants = "the corners of a shape as x,y,x,y,x,y";
};
bool ParseValue(Mesh& value, std::string_view text);  // all corners must be in sight of the middle

class UIMeshAbstract : public Component {
    UI_COMPONENT(UIMeshAbstract, Component)
public:
    Color color;
    bool fitToRect = false;     // fills the element, and sets unitsPerPixel for that
    float unitsPerPixel = 100;  // canvas units for one of the mesh
    bool flipHorizontal = false, flipVertical = false;

protected:
    virtual Vec2 ScaleVertex(Vec2 vertex) const;
    void Show(Canvas& canvas, const Mesh& mesh);

private:
    Sprite overrideTexture;
};

class UIMesh final : public UIMeshAbstract {
    UI_COMPONENT(UIMesh, UIMeshAbstract)
public:
    Mesh assignedMesh;

protected:
    void OnDraw(Canvas& canvas) override { Show(canvas, assignedMesh); }
};

// What a UIMeshAnimated shows.
class PosedMesh : public Component {
    UI_COMPONENT(PosedMesh, Component)
public:
    virtual void BakeMesh(Mesh& pose) = 0;  // `pose` still holds that of the last frame
};

class UIMeshAnimated final : public UIMeshAbstract {
    UI_COMPONENT(UIMeshAnimated, UIMeshAbstract)
public:
    bool updateGeometry = true;  // off: it keeps its pose

protected:
    void OnLateFrame(float seconds) override;
    void OnDraw(Canvas& canvas) override;

private:
    Optional<PosedMesh> meshRenderer;

    struct Running {
        Mesh currentMeshState;
    };
    Fresh<Running> running;
};
