#include "ui/effects/Trails.h"

#include "engine/device/Time.h"
#include "engine/draw/Canvas.h"
#include "engine/motion/Particles.h"
#include "engine/template/Values.h"

UI_TEMPLATE(UITrailRenderer, time, widthMultiplier, minVertexDistance, overrideTexture, color, additive)
UI_TEMPLATE(UIParticleTrail, time, widthMultiplier, overrideTexture, color, additive)

namespace {
Vec2 OnCanvas(const Object& object, Vec2 worldPoint) {
    return object.Root().ToWorld().Inverse()(worldPoint);
}
Transform FromCanvas(const Object& object) {
    return object.ToWorld().Inverse() * object.Root().ToWorld();
}
}  // namespace

// ---- One ribbon

void Ribbon::Follow(Vec2 place, double now, float time, float minVertexDistance) {
    const bool moves = points.size() > 1;
    const Vec2 step = moves ? place - points[points.size() - 2].place : Vec2{};
    if (moves && std::hypot(step.x, step.y) < minVertexDistance) {
        points.back() = {place, now};
    } else {
        points.push_back({place, now});
    }
    const auto isKept = [&](const Point& point) { return now - point.time < time; };
    points.erase(points.begin(), std::find_if(points.begin(), points.end(), isKept));
}

void Ribbon::Draw(Canvas& canvas, const Transform& toElement, const Look& look, double now, float time) const {
    if (IsGone() || !look.picture) return;
    const auto strength = [&](size_t i) { return 1 - static_cast<float>(now - points[i].time) / time; };
    const auto aside = [&](size_t i) {  // half the ribbon's width, at right angles to its direction there
        const Vec2 way = points[std::min(i + 1, points.size() - 1)].place - points[i > 0 ? i - 1 : 0].place;
        const float length = std::hypot(way.x, way.y);
        return length > 0 ? Vec2{-way.y, way.x} * (look.width * strength(i) / (2 * length)) : Vec2{};
    };
    for (size_t i = 1; i < points.size(); ++i) {
        const Vec2 from = points[i - 1].place, to = points[i].place, fromAside = aside(i - 1), toAside = aside(i);
        const Vec2 corners[4] = {toElement(from - fromAside), toElement(to - toAside), toElement(to + toAside),
                                 toElement(from + fromAside)};
        const Vec2 uv[4] = {{0.5f, 0}, {0.5f, 0}, {0.5f, 1}, {0.5f, 1}};  // the same all along
        Color color = look.color;
        color.a *= strength(i);
        canvas.Quad(look.picture, corners, uv, color, {.additive = look.additive});
    }
}

// ---- Behind an element

void UITrailRenderer::OnLateFrame(float) {
    running.ribbon.Follow(OnCanvas(*object, object->WorldPosition()), Time::Seconds(), time, minVertexDistance);
}
void UITrailRenderer::OnDraw(Canvas& canvas) {
    running.ribbon.Draw(canvas, FromCanvas(*object), {overrideTexture, widthMultiplier, color, additive},
                        Time::Seconds(), time);
}

// ---- Behind particles

void UIParticleTrail::OnLateFrame(float) {
    Particles* particles = object->GetInParents<Particles>();
    if (!particles) return;
    const double now = Time::Seconds();
    for (auto& [seed, tail] : running.ribbons) tail.seen = false;
    for (const Particle& particle : particles->Live()) {
        Tail& tail = running.ribbons[particle.seed];
        tail.ribbon.Follow(OnCanvas(*object, particles->ToWorld(particle.position)), now, time, 4);
        tail.width = particle.size * widthMultiplier;
        tail.color = particle.color * color;
        tail.seen = true;
    }
    std::erase_if(running.ribbons, [](const auto& entry) { return !entry.second.seen; });
}
void UIParticleTrail::OnDraw(Canvas& canvas) {
    const Transform toElement = FromCanvas(*object);
    for (const auto& [seed, tail] : running.ribbons) {
        tail.ribbon.Draw(canvas, toElement, {overrideTexture, tail.width, tail.color, additive}, Time::Seconds(), time);
    }
}
