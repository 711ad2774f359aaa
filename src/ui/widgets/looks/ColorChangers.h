// Recolour their targets and give them back the colour they had. Without targets it is the element itself.
//
//     GraphicColorChanger alternateColor=red
//       graphics: image sprite=heart
//       graphics: text "Low"
//
//     manaColorChanger->UseAlternateColor();
#pragma once

#include "engine/core/Fresh.h"
#include "engine/template/Fields.h"

class UIMeshAbstract;

class ObjectColorChanger : public Component {
    UI_COMPONENT(ObjectColorChanger, Component)
public:
    virtual float Alpha() const { return GetCurrentColor().a; }
    virtual void SetAlpha(float alpha) = 0;  // every target keeps its own colour
    virtual void UseAlternateColor();
    virtual void ChangeColor(Color color) { ApplyColor(color); }
    virtual void ResetColor();
    void StoreOriginalColor();  // ResetColor then gives back the present colour, not the first one

protected:
    void OnCreated() override;
    virtual Color GetCurrentColor() const = 0;  // of the first target, or white
    virtual void ApplyColor(Color color) = 0;

private:
    Color alternateColor;

    struct Original {
        Color color;
        bool stored = false;
    };
    Fresh<Original> original;
};

class GraphicColorChanger : public ObjectColorChanger {  // images and texts
    UI_COMPONENT(GraphicColorChanger, ObjectColorChanger)
public:
    void SetAlpha(float alpha) override;

protected:
    Color GetCurrentColor() const override;
    void ApplyColor(Color color) override;

private:
    std::vector<Object*> Targets() const;

    std::vector<Optional<Object>> graphics;
};

class SpriteColorChanger : public ObjectColorChanger {  // what stands in a land or on a board
    UI_COMPONENT(SpriteColorChanger, ObjectColorChanger)
public:
    void SetAlpha(float alpha) override;

protected:
    Color GetCurrentColor() const override;
    void ApplyColor(Color color) override;

private:
    std::vector<Ref<Image>> spriteRenderers;
};

class MeshColorChanger : public ObjectColorChanger {  // shapes and cloth
    UI_COMPONENT(MeshColorChanger, ObjectColorChanger)
public:
    void Add(UIMeshAbstract& newRenderer);  // the first one brings the colour that ResetColor gives back
    void SetTargets(std::vector<Optional<UIMeshAbstract>> targets) { meshRenderers = std::move(targets); }
    void SetAlpha(float alpha) override;

protected:
    Color GetCurrentColor() const override;
    void ApplyColor(Color color) override;

private:
    std::vector<Optional<UIMeshAbstract>> meshRenderers;
};
