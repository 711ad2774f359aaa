#include "engine/motion/Particles.h"

#include "engine/device/Random.h"
#include "engine/draw/Canvas.h"
#include "engine/motion/Calm.h"
#include "engine/template/Lists.h"
#include "engine/template/Values.h"

UI_TEMPLATE(Particles, playAutomatically, loop, prewarmed, duration, rate, burst, maxParticles, world, area, outwards,
            angle, speed, life, gravity, drag, sway, sprites, colors, size, tilt, spin, flutter, additive, sizeOverLife,
            alphaOverLife)

namespace {

constexpr float kFullTurn = 6.2831853f, kDegrees = kFullTurn / 360;
constexpr float kWarmUpStep = 0.1f;

// What a particle's seed decides, each with a number of its own, so that no two go together.
enum Choice : uint32_t { Life, Angle, Speed, Size, Rotation, Spin, Colour, Picture, AreaX, AreaY, Phase, Tempo };

float Chosen(uint32_t seed, Choice choice) {  // 0 up to 1
    uint32_t bits = seed + (choice + 1) * 0x9E3779B9u;
    bits = (bits ^ bits >> 16) * 0x21F0AAADu;
    bits = (bits ^ bits >> 15) * 0x735A2D97u;
    return static_cast<float>((bits ^ bits >> 15) >> 8) / (1 << 24);
}

Vec2 Direction(float angle) {
    return {std::cos(angle), std::sin(angle)};
}

template <class T>
const T& OneOf(const std::vector<T>& all, float chosen) {
    return all[static_cast<size_t>(chosen * static_cast<float>(all.size()))];
}

Transform Mix(const Transform& a, const Transform& b, float part) {
    const auto mix = [part](float from, float to) { return from + (to - from) * part; };
    return {mix(a.a, b.a), mix(a.b, b.b), mix(a.c, b.c), mix(a.d, b.d), mix(a.x, b.x), mix(a.y, b.y)};
}

Vec2 Turned(const Transform& by, Vec2 direction) {  // without its shift
    return {by.a * direction.x + by.c * direction.y, by.b * direction.x + by.d * direction.y};
}

// A point of the unit square.
Vec2 PointIn(const std::string& area, uint32_t seed) {
    const float x = Chosen(seed, AreaX), y = Chosen(seed, AreaY);
    if (area == "rectangle") return {x, y};
    if (area == "circle") return Vec2{0.5f, 0.5f} + Direction(x * kFullTurn) * (std::sqrt(y) * 0.5f);
    const float side = x * 4, along = side - std::floor(side);  // the rim
    if (side < 1) return {along, 0};
    if (side < 2) return {1, along};
    return side < 3 ? Vec2{along, 1} : Vec2{0, along};
}

}  // namespace

bool ParseValue(Range& value, std::string_view text) {
    float ends[2];
    if (ParseNumbers(text, ends, 1)) {
        ends[1] = ends[0];
    } else if (!ParseNumbers(text, ends, 2)) {
        return false;
    }
    value = {ends[0], ends[1]};
    return true;
}
bool ParseValue(ColorList& value, std::string_view text) {
    return ParseList(value.all, text);
}

// ---- Playing

void Particles::Play() {
    running.playing = running.starting = true;  // the first ones come in the next step: the element may still be moved
    running.elapsed = running.due = 0;
}
void Particles::Stop() {
    running.playing = running.starting = false;
}
void Particles::Clear() {
    running.live.clear();
}
void Particles::Restart() {
    Clear();
    Play();
}
void Particles::Emit(int count) {
    const Transform fromElement = FromElement();
    for (int i = 0; i < count; ++i) Add(fromElement, 0);
}

void Particles::OnEnabled() {
    if (playAutomatically) Play();
}
void Particles::OnDisabled() {
    Stop();
    Clear();
}

void Particles::OnAnimate(float seconds) {
    if (loop && running.playing) seconds *= Calm::Pace();  // once stopped, the last particles go on at full speed
    if (seconds <= 0) return;
    if (running.starting) {
        running.starting = false;
        running.fromElement = FromElement();
        Emit(burst);
        for (float ahead = prewarmed ? life.most : 0; ahead > 0; ahead -= kWarmUpStep) Advance(kWarmUpStep);
    }
    if (running.playing || !running.live.empty()) Advance(seconds);
}

void Particles::Advance(float seconds) {
    const float kept = std::exp(-drag * seconds);
    for (Particle& particle : running.live) Move(particle, seconds, kept);
    std::erase_if(running.live, [](const Particle& particle) { return particle.remaining <= 0; });
    if (running.playing) EmitFor(seconds);
}

// New particles are spread over the step's time and the element's way, or a moving trail would come in clumps.
void Particles::EmitFor(float seconds) {
    const Transform from = running.fromElement, to = running.fromElement = FromElement();
    const float emitting = loop ? seconds : std::clamp(duration - running.elapsed, 0.f, seconds);
    running.due += rate * emitting;
    const int count = static_cast<int>(running.due + 1e-3f);
    running.due -= static_cast<float>(count);
    for (int i = 0; i < count; ++i) {
        const float part = (static_cast<float>(i) + 0.5f) / static_cast<float>(count);
        Add(Mix(from, to, part), seconds * (1 - part));
    }
    running.elapsed += seconds;
    if (running.elapsed < duration) return;
    running.playing = loop;
    if (!loop) return;
    running.elapsed = duration > 0 ? std::fmod(running.elapsed, duration) : 0;
    for (int i = 0; i < burst; ++i) Add(to, 0);
}

void Particles::Add(const Transform& fromElement, float secondsAgo) {
    if (static_cast<int>(running.live.size()) >= maxParticles) return;
    // All seeds follow from one random number, so that an effect looks the same whatever else moves meanwhile.
    if (running.lastSeed == 0) running.lastSeed = static_cast<uint32_t>(Random::Between(1, 0x7ffffffe, Random::Look));
    const uint32_t seed = running.lastSeed = running.lastSeed * 747796405u + 2891336453u;

    const Vec2 extent = object->Size(), pivot = object->GetPlacement().pivot * extent;
    const Vec2 start = area == "point" ? pivot : PointIn(area, seed) * extent;
    Vec2 direction = Direction(angle.At(Chosen(seed, Angle)) * kDegrees);
    const Vec2 fromMiddle = start - extent * 0.5f;
    const float distance = std::hypot(fromMiddle.x, fromMiddle.y);
    if (outwards && distance > 0) direction = fromMiddle / distance;

    Particle added;
    added.seed = seed;
    added.position = fromElement(start);
    added.velocity = Turned(fromElement, direction) * speed.At(Chosen(seed, Speed));
    added.lifetime = added.remaining = std::max(0.001f, life.At(Chosen(seed, Life)));
    added.size = size.At(Chosen(seed, Size));
    added.rotation = tilt.At(Chosen(seed, Rotation));
    added.spin = spin.At(Chosen(seed, Spin));
    if (!colors.all.empty()) added.color = OneOf(colors.all, Chosen(seed, Colour));
    if (!sprites.all.empty()) {
        added.picture = static_cast<uint16_t>(Chosen(seed, Picture) * static_cast<float>(sprites.all.size()));
    }
    if (secondsAgo > 0) Move(added, secondsAgo, std::exp(-drag * secondsAgo));
    if (added.remaining > 0) running.live.push_back(added);
}

void Particles::Move(Particle& particle, float seconds, float kept) const {
    particle.velocity = (particle.velocity + gravity * seconds) * kept;
    particle.position = particle.position + particle.velocity * seconds;
    particle.rotation += particle.spin * seconds;
    particle.remaining -= seconds;
}

// ---- Spaces

Transform Particles::SpaceToWorld() const {
    if (world) return object->Root().ToWorld();
    const Transform toWorld = object->ToWorld();
    const Vec2 pivot = toWorld(object->GetPlacement().pivot * object->Size());
    return {toWorld.a, toWorld.b, toWorld.c, toWorld.d, pivot.x, pivot.y};
}

Transform Particles::FromElement() const {
    if (world) return SpaceToWorld().Inverse() * object->ToWorld();
    const Vec2 pivot = object->GetPlacement().pivot * object->Size();
    return {1, 0, 0, 1, -pivot.x, -pivot.y};
}

Vec2 Particles::FromWorld(Vec2 point) const {
    return SpaceToWorld().Inverse()(point);
}
Vec2 Particles::ToWorld(Vec2 point) const {
    return SpaceToWorld()(point);
}

// ---- Drawing

void Particles::OnDraw(Canvas& canvas) {
    if (running.live.empty() || sprites.all.empty()) return;
    const Transform fromElement = FromElement();
    if (fromElement.a * fromElement.d == fromElement.b * fromElement.c) return;  // flattened: it has no inside
    const Transform toElement = fromElement.Inverse();
    for (const Particle& particle : running.live) DrawOne(canvas, toElement, particle);
}

void Particles::DrawOne(Canvas& canvas, const Transform& toElement, const Particle& particle) const {
    const Sprite& picture = sprites.all[std::min<size_t>(particle.picture, sprites.all.size() - 1)];
    const float age = particle.Age(), seconds = particle.lifetime - particle.remaining;
    const float phase = Chosen(particle.seed, Phase) * kFullTurn;

    Color color = particle.color;
    if (!alphaOverLife.keys.empty()) color.a *= alphaOverLife.At(age);
    if (color.a <= 0) return;

    const float longer = std::max(picture->size.x, picture->size.y);
    const float scale = sizeOverLife.keys.empty() ? 1 : sizeOverLife.At(age);
    Vec2 half = picture->size * (particle.size * scale * 0.5f / longer);
    const float turn = particle.rotation * kDegrees;
    if (flutter != 0) {
        const float tempo = 0.7f + 0.6f * Chosen(particle.seed, Tempo),
                    side = std::cos(seconds * flutter * tempo * kFullTurn + phase);
        half.y *= side;
        const float light = 0.88f + 0.12f * side;  // the far side lies in the shade
        color = color * Color{light, light, light, 1};
    }
    Vec2 middle = particle.position;
    if (sway != 0) middle.x += sway * (std::sin(seconds * 5 + phase) - std::sin(phase));

    // A pixel more all round: the transparent edge of the picture keeps turned ones smooth.
    const Vec2 edge{1 / picture->pixels.x, 1 / picture->pixels.y};
    const Vec2 along = Direction(turn) * (half.x * (1 + 2 * edge.x));
    const Vec2 up = Vec2{-std::sin(turn), std::cos(turn)} * (half.y * (1 + 2 * edge.y));
    const Vec2 corners[4] = {toElement(middle - along - up), toElement(middle + along - up),
                             toElement(middle + along + up), toElement(middle - along + up)};
    const Vec2 low = edge * -1, high = Vec2{1, 1} + edge;
    const Vec2 uv[4] = {low, {high.x, low.y}, high, {low.x, high.y}};
    canvas.Quad(picture, corners, uv, color, {.grey = 0, .additive = additive});
}
