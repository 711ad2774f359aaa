#include "ui/effects/UIMesh.h"

#include "engine/draw/Canvas.h"
#include "engine/template/Lists.h"
#include "engine/template/Values.h"

UI_TEMPLATE(UIMeshAbstract, color, fitToRect, unitsPerPixel, flipHorizontal, flipVertical, overrideTexture)
UI_TEMPLATE(UIMesh, assignedMesh)
UI_TEMPLATE(PosedMesh)
UI_TEMPLATE(UIMeshAnimated, meshRenderer, updateGeometry)

// ---- Meshes

Rect Mesh::Bounds() const {
    if (vertices.empty()) return {};
    Rect box{vertices[0], vertices[0]};
    for (const Vec2 vertex : vertices) {
        box.min = {std::min(box.min.x, vertex.x), std::min(box.min.y, vertex.y)};
        box.max = {std::max(box.max.x, vertex.x), std::max(box.max.y, vertex.y)};
    }
    return box;
}

Mesh Mesh::Grid(int columns, int rows, Vec2 size) {
    Mesh mesh;
    for (int row = 0; row <= rows; ++row) {
        for (int column = 0; column <= columns; ++column) {
            const Vec2 part{static_cast<float>(column) / static_cast<float>(columns),
                            static_cast<float>(row) / static_cast<float>(rows)};
            mesh.uv.push_back(part);
            mesh.vertices.push_back((part - Vec2{0.5f, 0.5f}) * size);
            if (row == rows || column == columns) continue;
            const int corner = row * (columns + 1) + column, above = corner + columns + 1;
            mesh.faces.push_back({corner, corner + 1, above + 1, above});
        }
    }
    return mesh;
}

bool ParseValue(Mesh& value, std::string_view text) {
    value = {};
    std::vector<float> numbers;
    if (!ParseList(numbers, text) || numbers.size() < 6 || numbers.size() % 2 != 0) return false;
    value.vertices.push_back({0, 0});
    for (size_t i = 0; i < numbers.size(); i += 2) value.vertices.push_back({numbers[i], numbers[i + 1]});
    const int corners = static_cast<int>(numbers.size() / 2);
    for (int i = 1; i <= corners; ++i) value.faces.push_back({0, i, i % corners + 1, 0});
    return true;
}

// ---- On the screen

Vec2 UIMeshAbstract::ScaleVertex(Vec2 vertex) const {
    const Vec2 scaled = vertex * unitsPerPixel;
    return {flipHorizontal ? -scaled.x : scaled.x, flipVertical ? -scaled.y : scaled.y};
}

void UIMeshAbstract::Show(Canvas& canvas, const Mesh& mesh) {
    const Vec2 extent = mesh.Bounds().Size();
    if (fitToRect && extent.x > 0 && extent.y > 0) {
        unitsPerPixel = std::min(canvas.size.x / extent.x, canvas.size.y / extent.y);
    }
    const Sprite plain = overrideTexture ? overrideTexture : Sprites::Find("white");
    for (const auto& face : mesh.faces) {
        Vec2 corners[4], uv[4];
        for (size_t i = 0; i < 4; ++i) {
            const auto vertex = static_cast<size_t>(face[i]);
            corners[i] = canvas.size * 0.5f + ScaleVertex(mesh.vertices[vertex]);
            uv[i] = vertex < mesh.uv.size() ? mesh.uv[vertex] : Vec2{0.5f, 0.5f};
        }
        canvas.Quad(plain, corners, uv, color);
    }
}

void UIMeshAnimated::OnLateFrame(float) {
    Mesh& pose = running.currentMeshState;
    if (meshRenderer && (updateGeometry || pose.vertices.empty())) meshRenderer.get()->BakeMesh(pose);
}
void UIMeshAnimated::OnDraw(Canvas& canvas) {
    if (meshRenderer) Show(canvas, running.currentMeshState);
}
