#include "engine/draw/Renderer.h"

#include <png.h>

#include <fstream>

#include "engine/draw/Gl.h"
#include "engine/draw/RendererState.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Control.h"
#include "engine/ui/Widgets.h"

namespace {

constexpr Color kDisabled{0.78f, 0.78f, 0.82f, 1};
constexpr float kDisabledGrey = 0.6f;
constexpr float kInvisible = 1 / 512.f;
// How far outlines, badges and the like may stand out beyond their element's rectangle.
constexpr float kOverhang = 60;

Rect BoxAround(const Transform& toWorld, Vec2 size, float margin = 0) {
    const Vec2 low{-margin, -margin}, high = size + Vec2{margin, margin};
    const Vec2 a = toWorld(low), b = toWorld({high.x, low.y}), c = toWorld(high), d = toWorld({low.x, high.y});
    return {{std::min({a.x, b.x, c.x, d.x}), std::min({a.y, b.y, c.y, d.y})},
            {std::max({a.x, b.x, c.x, d.x}), std::max({a.y, b.y, c.y, d.y})}};
}

Rect Common(const Rect& a, const Rect& b) {
    return {{std::max(a.min.x, b.min.x), std::max(a.min.y, b.min.y)},
            {std::min(a.max.x, b.max.x), std::min(a.max.y, b.max.y)}};
}

bool IsEmpty(const Rect& area) {
    return area.min.x >= area.max.x || area.min.y >= area.max.y;
}

}  // namespace

bool ClipArea::Contains(Vec2 point) const {
    if (!area.Contains(point)) return false;
    if (radius <= 0) return true;
    const Vec2 half = rounded.Size() * 0.5f, fromMiddle = point - rounded.Center();
    const float corner = std::min({radius, half.x, half.y});
    const float x = std::abs(fromMiddle.x) - half.x + corner, y = std::abs(fromMiddle.y) - half.y + corner;
    return x <= 0 || y <= 0 || x * x + y * y <= corner * corner;
}

// ---- Places

Renderer::Place Renderer::Place::OfRoot(Scene& scene) {
    Place place;
    place.toWorld = scene.Root().ToWorld();
    return place;
}

Renderer::Place Renderer::Place::Inside(const Object& object) const {
    if (!object.mask || !object.mask->IsEnabled()) return *this;
    Place inside = *this;
    const Rect box = object.mask->OpenArea(BoxAround(toWorld, object.size));
    inside.clip.area = Common(clip.area, box);
    if (object.mask->radius > 0) {
        inside.clip.rounded = box;
        inside.clip.radius = object.mask->radius * toWorld.ScaleFactor();
    }
    return inside;
}

Renderer::Place Renderer::Place::Of(const Object& child) const {
    Place place{toWorld * child.ToParent(), order, clip};
    if (child.subCanvas && child.subCanvas->overrideSorting) {
        place.order = child.subCanvas->sortingOrder;
        place.clip = {};
    }
    return place;
}

// ---- Drawing

void Renderer::State::DrawTree(Renderer& renderer, const Object& object, const Place& place, Looks looks) {
    looks.alpha *= object.pose.alpha;
    looks.grey = std::max(looks.grey, object.pose.grey);
    looks.tint = looks.tint * object.pose.tint;
    if (const Group* group = object.group; group && group->IsEnabled()) {
        looks.alpha *= group->alpha;
        looks.grey = std::max(looks.grey, group->grey);
        looks.tint = looks.tint * group->tint;
    }
    if (looks.alpha < kInvisible) return;
    if (object.control && !object.control->IsInteractable()) looks.disabled = true;

    if (object.wanted & HookProbe::Draw) {
        const Rect box = BoxAround(place.toWorld, object.size, kOverhang);
        if ((object.wanted & HookProbe::DrawFar) || !IsEmpty(Common(box, place.clip.area)))
            DrawComponents(renderer, object, place, looks);
    }
    if (object.children.empty()) return;
    const Place inside = place.Inside(object);
    for (const auto& child : object.children) {
        if (child->active) DrawTree(renderer, *child, inside.Of(*child), looks);
    }
}

void Renderer::State::DrawComponents(Renderer& renderer, const Object& object, const Place& place, Looks looks) {
    batches.SetPlace(place.order, place.clip);
    Canvas canvas(renderer);
    canvas.size = object.size;
    canvas.toWorld = place.toWorld;
    canvas.alpha = looks.alpha * looks.tint.a;
    canvas.grey = looks.disabled ? std::max(looks.grey, kDisabledGrey) : looks.grey;
    canvas.tint = looks.disabled ? looks.tint * kDisabled : looks.tint;
    for (const auto& component : object.components) {
        if (!(component->wanted & HookProbe::Draw) || !component->enabled) continue;
        RunGuarded("OnDraw", component.get(), [&] { component->OnDraw(canvas); });
    }
}

Renderer::Renderer(bool live) : state(std::make_unique<State>(live)) {}
Renderer::~Renderer() = default;

bool Renderer::State::Record(Renderer& renderer, Scene& scene, const Object& from, const Place& place) {
    restScale = scene.CanvasScale();
    glyphs.BeginFrame();
    pictures.BeginFrame();
    batches.Begin(scene.ScreenSize());
    DrawTree(renderer, from, place, {});
    const bool changed = batches.End() || !pictures.IsComplete();
    pictures.EndFrame();
    return changed;
}

bool Renderer::Draw(Scene& scene, bool always) {
    const bool changed = state->Record(*this, scene, scene.Root(), Place::OfRoot(scene));
    if (changed || always) state->batches.Submit();
    return changed;
}

void Renderer::FreeUnseen() {
    state->pictures.KeepShown();
}

Renderer::Statistics Renderer::LastFrame() const {
    return state->batches.Count();
}

// ---- Pictures

namespace {
// `pixels` begins with the last row.
void WritePng(const std::string& file, Vec2 size, png_uint_32 format, const PixelBytes& pixels, PixelBytes& png) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(size.x);
    image.height = static_cast<png_uint_32>(size.y);
    image.format = format;
    image.flags = PNG_IMAGE_FLAG_FAST;
    png.resize(PNG_IMAGE_PNG_SIZE_MAX(image));
    png_alloc_size_t length = png.size();
    const int row = static_cast<int>(PNG_IMAGE_ROW_STRIDE(image));
    if (!png_image_write_to_memory(&image, png.data(), &length, 0, pixels.data(), -row, nullptr)) {
        throw std::runtime_error("no picture " + file + ": " + image.message);
    }
    std::ofstream stream(file, std::ios::binary);  // not DeviceFiles: other programs must find it at once
    stream.write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(length));
    if (!stream.flush()) throw std::runtime_error("cannot write " + file);
}
}  // namespace

void Renderer::State::ReadFrame(PixelBytes& pixels) {
    batches.Submit();  // what the window shows now may no longer be in the buffer
    const int width = static_cast<int>(batches.Screen().x), height = static_cast<int>(batches.Screen().y);
    pixels.resize(static_cast<size_t>(width * height) * 4);
    gl::PixelStorei(GL_PACK_ALIGNMENT, 4);
    gl::ReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
}

void Renderer::SavePicture(Scene& scene, const std::string& pngFile) {
    state->Record(*this, scene, scene.Root(), Place::OfRoot(scene));
    PixelBytes& pixels = state->read;
    state->ReadFrame(pixels);
    for (size_t i = 0; i < pixels.size() / 4; ++i) std::copy_n(&pixels[i * 4], 3, &pixels[i * 3]);
    WritePng(pngFile, state->batches.Screen(), PNG_FORMAT_RGB, pixels, state->packed);
}

// A window's buffer may keep no alpha, and additive light has none. So the element is drawn on white and on black, and
// its alpha follows from the difference.
void Renderer::SavePictureOf(Scene& scene, const Object& element, const std::string& pngFile) {
    std::vector<const Object*> way;
    for (const Object* at = &element; at->Parent(); at = at->Parent()) way.push_back(at);
    Place place = Place::OfRoot(scene);
    while (!way.empty()) place = place.Of(*way.back()), way.pop_back();
    state->Record(*this, scene, element, place);

    PixelBytes &onWhite = state->packed, &pixels = state->read;
    gl::ClearColor(1, 1, 1, 1);
    state->ReadFrame(onWhite);
    gl::ClearColor(0, 0, 0, 1);
    state->ReadFrame(pixels);
    for (size_t i = 0; i < pixels.size(); i += 4) {
        int alpha = 0;
        for (size_t c = i; c < i + 3; ++c) alpha = std::max(alpha, 255 - onWhite[c] + pixels[c]);
        alpha = std::min(alpha, 255);
        for (size_t c = i; c < i + 3 && alpha > 0; ++c) {
            pixels[c] = static_cast<uint8_t>(std::min(255, pixels[c] * 255 / alpha));
        }
        pixels[i + 3] = static_cast<uint8_t>(alpha);
    }
    WritePng(pngFile, state->batches.Screen(), PNG_FORMAT_RGBA, pixels, state->packed);
}
