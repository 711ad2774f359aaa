#include "ui/widgets/looks/ColorChangers.h"

#include "engine/template/Values.h"
#include "engine/ui/Widgets.h"
#include "ui/effects/UIMesh.h"

UI_TEMPLATE(ObjectColorChanger, alternateColor)
UI_TEMPLATE(GraphicColorChanger, graphics)
UI_TEMPLATE(SpriteColorChanger, spriteRenderers)
UI_TEMPLATE(MeshColorChanger, meshRenderers)

void ObjectColorChanger::OnCreated() {
    if (!original.stored) StoreOriginalColor();
}
void ObjectColorChanger::StoreOriginalColor() {
    original.color = GetCurrentColor();
    original.stored = true;
}
void ObjectColorChanger::UseAlternateColor() {
    if (!original.stored) StoreOriginalColor();
    ApplyColor(alternateColor);
}
void ObjectColorChanger::ResetColor() {
    if (original.stored) ApplyColor(original.color);
}

// ---- Images and texts

namespace {

Color ColorOf(const Object& graphic) {
    if (const Text* text = graphic.Get<Text>()) return text->ShownColor();
    const Image* image = graphic.Get<Image>();
    return image ? image->GetColor() : Color();
}
void Paint(Object& graphic, Color color) {
    if (Text* text = graphic.Get<Text>()) text->SetColor(color);
    if (Image* image = graphic.Get<Image>()) image->SetColor(color);
}
Color WithAlpha(Color color, float alpha) {
    color.a = alpha;
    return color;
}

}  // namespace

std::vector<Object*> GraphicColorChanger::Targets() const {
    std::vector<Object*> targets;
    for (const auto& graphic : graphics) {
        if (graphic) targets.push_back(graphic.get());
    }
    if (graphics.empty()) targets.push_back(object);
    return targets;
}
Color GraphicColorChanger::GetCurrentColor() const {
    const auto targets = Targets();
    return targets.empty() ? Color() : ColorOf(*targets[0]);
}
void GraphicColorChanger::ApplyColor(Color color) {
    for (Object* graphic : Targets()) Paint(*graphic, color);
}
void GraphicColorChanger::SetAlpha(float alpha) {
    for (Object* graphic : Targets()) Paint(*graphic, WithAlpha(ColorOf(*graphic), alpha));
}

// ---- In the scene

Color SpriteColorChanger::GetCurrentColor() const {
    return !spriteRenderers.empty() && spriteRenderers[0] ? spriteRenderers[0]->GetColor() : Color();
}
void SpriteColorChanger::ApplyColor(Color color) {
    for (const auto& renderer : spriteRenderers) {
        if (renderer) renderer->SetColor(color);
    }
}
void SpriteColorChanger::SetAlpha(float alpha) {
    for (const auto& renderer : spriteRenderers) {
        if (renderer) renderer->SetColor(WithAlpha(renderer->GetColor(), alpha));
    }
}

// ---- Meshes

void MeshColorChanger::Add(UIMeshAbstract& newRenderer) {
    meshRenderers.push_back(&newRenderer);
    if (meshRenderers.size() == 1) StoreOriginalColor();
}
Color MeshColorChanger::GetCurrentColor() const {
    return !meshRenderers.empty() && meshRenderers[0] ? meshRenderers[0].get()->color : Color();
}
void MeshColorChanger::ApplyColor(Color color) {
    for (const auto& renderer : meshRenderers) {
        if (renderer) renderer.get()->color = color;
    }
}
void MeshColorChanger::SetAlpha(float alpha) {
    for (const auto& renderer : meshRenderers) {
        if (renderer) renderer.get()->color.a = alpha;
    }
}
