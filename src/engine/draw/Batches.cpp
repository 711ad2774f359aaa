#include "engine/draw/Batches.h"

#include "engine/draw/Gl.h"

namespace {

constexpr const char* kVertexShader = R"(
uniform vec2 screen;
layout(location = 0) in vec4 place;
layout(location = 1) in vec4 color;
layout(location = 2) in vec4 effects;
out vec2 uv;
out vec4 tint;
out vec3 change;  // towards grey, one colour, the shape alone
flat out float smaller;
void main() {
    gl_Position = vec4(place.xy / screen * 2.0 - 1.0, 0.0, 1.0);
    uv = place.zw;
    tint = color;
    change = effects.xyz;
    smaller = effects.w * 255.0;
})";

constexpr const char* kFragmentShader = R"(
uniform sampler2D picture;
uniform vec4 clip;  // middle and half size of a rectangle with round corners
uniform float radius;
in vec2 uv;
in vec4 tint;
in vec3 change;
flat in float smaller;
out vec4 result;
#ifdef OUTLINED
uniform vec4 area;
uniform vec2 reach;
uniform vec4 edge;
vec4 Inside(vec2 at) {  // the picture without its neighbours on the page
    vec2 within = step(area.xy, at) * step(at, area.zw);
    return textureLod(picture, at, smaller) * within.x * within.y;
}
#endif
void main() {
#ifdef OUTLINED
    vec4 shown = Inside(uv);
    float around = 0.0;
    for (int i = 0; i < 16; ++i) {
        float angle = float(i) * 0.392699;
        vec2 away = vec2(cos(angle), sin(angle)) * reach;
        around = max(around, max(Inside(uv + away).a, Inside(uv + away * 0.5).a));
    }
#else
    vec4 shown = textureLod(picture, uv, smaller);
#endif
#ifdef COLOURED
    shown = mix(shown, vec4(1.0), change.y);
    shown.rgb = mix(shown.rgb, vec3(shown.a), change.z);
    float cover = shown.a;
    shown *= tint;
    shown.rgb = mix(shown.rgb, vec3(dot(shown.rgb, vec3(0.3, 0.59, 0.11))), change.x);
#else
    shown *= tint;
#endif
#ifdef OUTLINED
    shown += edge * around * (1.0 - cover);
#endif
#ifdef ROUNDED
    vec2 outside = abs(gl_FragCoord.xy - clip.xy) - clip.zw + radius;
    float distance = length(max(outside, 0.0)) + min(max(outside.x, outside.y), 0.0) - radius;
    shown *= clamp(0.5 - distance, 0.0, 1.0);
#endif
    result = shown;
})";

constexpr const char* kShaderOptions[] = {"", "#define COLOURED\n", "#define COLOURED\n#define ROUNDED\n",
                                          "#define COLOURED\n#define ROUNDED\n#define OUTLINED\n"};

unsigned Compile(GLenum type, const char* options, const char* source) {
    const char* version = gl::IsES() ? "#version 300 es\nprecision highp float;\n" : "#version 330 core\n";
    const char* const parts[] = {version, options, source};
    const unsigned shader = gl::CreateShader(type);
    gl::ShaderSource(shader, 3, parts, nullptr);
    gl::CompileShader(shader);
    GLint compiled = 0;
    gl::GetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (compiled) return shader;
    char message[1000] = "";
    gl::GetShaderInfoLog(shader, sizeof(message), nullptr, message);
    throw std::runtime_error(std::string("a shader is refused: ") + message);
}

}  // namespace

// ---- Collecting

bool Batches::Frame::SameAs(const Frame& other) const {
    return vertices.size() == other.vertices.size() && batches == other.batches && stretches == other.stretches &&
           clips == other.clips && outlines == other.outlines &&
           (vertices.empty() ||
            std::memcmp(vertices.data(), other.vertices.data(), vertices.size() * sizeof(Vertex)) == 0);
}

void Batches::Begin(Vec2 screenSize) {
    if (screenSize != screen) last = {};
    screen = screenSize;
    current.vertices.clear();
    current.batches.clear();
    current.stretches.clear();
    current.clips.clear();
    current.outlines.clear();
    batchOf.clear();
    isArranged = true;
}

void Batches::SetPlace(int order, const ClipArea& clip) {
    if (current.stretches.empty() || current.stretches.back().order != order) {
        if (!current.stretches.empty()) current.stretches.back().end = current.batches.size();
        current.stretches.push_back({order, current.batches.size(), 0});
    }
    // Lists alternate between a few clips, so the latest ones are searched for this one.
    const size_t oldest = current.clips.size() - std::min<size_t>(current.clips.size(), 8);
    size_t number = current.clips.size();
    while (number > oldest && current.clips[number - 1] != clip) --number;
    if (number == oldest) {
        current.clips.push_back(clip);
        number = current.clips.size();
    }
    this->clip = static_cast<int>(number) - 1;
}

bool Batches::IsOpen(const Vec2 (&corners)[4]) const {
    const ClipArea& clip = current.clips[static_cast<size_t>(this->clip)];
    const auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    const auto [low, high] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    return right > std::max(0.f, clip.area.min.x) && left < std::min(screen.x, clip.area.max.x) &&
           high > std::max(0.f, clip.area.min.y) && low < std::min(screen.y, clip.area.max.y);
}

// Each batch costs a phone as much as hundreds of quads. A quad that overlaps nothing drawn since can join an earlier
// batch: a list then takes one batch for all its pictures and one for all its texts.
Batches::Batch* Batches::FindBatch(unsigned texture, const Rect& area) {
    constexpr size_t kFarthest = 24;
    const size_t first = current.stretches.back().first, end = current.batches.size();
    for (size_t i = end; i > std::max(first, end - std::min(end, kFarthest)); --i) {
        Batch& batch = current.batches[i - 1];
        // Plain colours need no picture, so they go with any.
        if (batch.outline < 0 && batch.clip == clip && (!texture || !batch.texture || batch.texture == texture)) {
            return &batch;
        }
        const Rect& there = batch.area;
        if (area.min.x < there.max.x && there.min.x < area.max.x && area.min.y < there.max.y &&
            there.min.y < area.max.y) {
            return nullptr;
        }
    }
    return nullptr;
}

void Batches::Add(const Vertex (&corners)[4], unsigned texture, const Outline* edge) {
    const bool coloured = corners[0].grey || corners[0].solid || corners[0].shape;
    const bool isRounded = current.clips[static_cast<size_t>(clip)].radius > 0;
    const Shader shader = edge ? Outlined : isRounded ? Rounded : coloured ? Coloured : Plain;
    const auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    const auto [low, high] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    const Rect area{{left, low}, {right, high}};
    Batch* batch = edge ? nullptr : FindBatch(texture, area);
    if (!batch) {
        int outline = -1;
        if (edge) {
            outline = static_cast<int>(current.outlines.size());
            current.outlines.push_back(*edge);
        }
        batch = &current.batches.emplace_back(Batch{texture, clip, outline, shader, 0, 0, area});
    } else if (!batch->texture) {
        batch->texture = texture;
    }
    isArranged = isArranged && batch == &current.batches.back();
    batch->shader = std::max(batch->shader, shader);
    batch->area = {{std::min(batch->area.min.x, left), std::min(batch->area.min.y, low)},
                   {std::max(batch->area.max.x, right), std::max(batch->area.max.y, high)}};
    ++batch->count;
    batchOf.push_back(static_cast<int>(batch - current.batches.data()));
    current.vertices.insert(current.vertices.end(), std::begin(corners), std::end(corners));
}

// Puts the quads of each batch side by side.
void Batches::Arrange() {
    int first = 0;
    for (Batch& batch : current.batches) batch.first = std::exchange(first, first + batch.count);
    if (isArranged) return;
    arranged.resize(current.vertices.size());
    std::vector<int> next;
    for (const Batch& batch : current.batches) next.push_back(batch.first);
    for (size_t quad = 0; quad < batchOf.size(); ++quad) {
        const int place = next[static_cast<size_t>(batchOf[quad])]++;
        std::copy_n(&current.vertices[quad * 4], 4, &arranged[static_cast<size_t>(place) * 4]);
    }
    std::swap(current.vertices, arranged);
}

bool Batches::End() {
    Arrange();
    if (!current.stretches.empty()) current.stretches.back().end = current.batches.size();
    std::stable_sort(current.stretches.begin(), current.stretches.end(),
                     [](const Stretch& a, const Stretch& b) { return a.order < b.order; });
    const bool changed = !current.SameAs(last);
    std::swap(current, last);
    return changed;
}

Renderer::Statistics Batches::Count() const {
    return {static_cast<int>(last.vertices.size() / 4), static_cast<int>(last.batches.size())};
}

// ---- Drawing

Batches::Program Batches::MakeProgram(Shader shader) {
    Program program;
    program.id = gl::CreateProgram();
    const unsigned parts[] = {Compile(GL_VERTEX_SHADER, "", kVertexShader),
                              Compile(GL_FRAGMENT_SHADER, kShaderOptions[shader], kFragmentShader)};
    for (const unsigned part : parts) gl::AttachShader(program.id, part);
    gl::LinkProgram(program.id);
    for (const unsigned part : parts) gl::DeleteShader(part);
    GLint linked = 0;
    gl::GetProgramiv(program.id, GL_LINK_STATUS, &linked);
    if (!linked) throw std::runtime_error("the shaders do not fit together");
    program.screen = gl::GetUniformLocation(program.id, "screen");
    program.clip = gl::GetUniformLocation(program.id, "clip");
    program.radius = gl::GetUniformLocation(program.id, "radius");
    program.area = gl::GetUniformLocation(program.id, "area");
    program.reach = gl::GetUniformLocation(program.id, "reach");
    program.edge = gl::GetUniformLocation(program.id, "edge");
    return program;
}

Batches::Batches() {
    for (int shader = 0; shader < kShaders; ++shader) programs[shader] = MakeProgram(static_cast<Shader>(shader));
    gl::GenVertexArrays(1, &vertexArray);
    gl::BindVertexArray(vertexArray);
    gl::GenBuffers(1, &vertexBuffer);
    gl::BindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    gl::GenBuffers(1, &indexBuffer);
    gl::BindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    const auto attribute = [](unsigned number, GLenum type, GLboolean normalised, size_t offset) {
        gl::EnableVertexAttribArray(number);
        gl::VertexAttribPointer(number, 4, type, normalised, sizeof(Vertex), reinterpret_cast<const void*>(offset));
    };
    attribute(0, GL_FLOAT, GL_FALSE, offsetof(Vertex, x));
    attribute(1, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(Vertex, color));
    attribute(2, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(Vertex, grey));
    gl::GenTextures(1, &nothing);
    gl::BindTexture(GL_TEXTURE_2D, nothing);
    const uint8_t clear[4] = {};
    gl::TexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, clear);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    gl::Enable(GL_BLEND);
    gl::BlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    gl::ClearColor(0, 0, 0, 1);
}

Batches::~Batches() {
    gl::DeleteTextures(1, &nothing);
    for (const Program& program : programs) gl::DeleteProgram(program.id);
    gl::DeleteBuffers(1, &vertexBuffer);
    gl::DeleteBuffers(1, &indexBuffer);
    gl::DeleteVertexArrays(1, &vertexArray);
}

void Batches::GrowIndices(size_t quads) {
    if (quads <= indexedQuads) return;
    indexedQuads = std::max<size_t>(4096, quads * 3 / 2);
    std::vector<uint32_t> indices;
    indices.reserve(indexedQuads * 6);
    for (uint32_t first = 0; first < indexedQuads * 4; first += 4) {
        for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(first + corner);
    }
    gl::BufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(uint32_t)), indices.data(),
                   GL_STATIC_DRAW);
}

void Batches::Submit() {
    GrowIndices(last.vertices.size() / 4);
    gl::BufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(last.vertices.size() * sizeof(Vertex)),
                   last.vertices.data(), GL_STREAM_DRAW);
    gl::Viewport(0, 0, static_cast<int>(screen.x), static_cast<int>(screen.y));
    gl::Disable(GL_SCISSOR_TEST);
    gl::Clear(GL_COLOR_BUFFER_BIT);
    gl::Enable(GL_SCISSOR_TEST);
    for (const Stretch& stretch : last.stretches) {
        for (size_t i = stretch.first; i < stretch.end; ++i) DrawBatch(last.batches[i]);
    }
}

void Batches::DrawBatch(const Batch& batch) {
    const Program& program = programs[batch.shader];
    gl::UseProgram(program.id);
    gl::Uniform2f(program.screen, screen.x, screen.y);

    const ClipArea& clip = last.clips[static_cast<size_t>(batch.clip)];
    Rect open{{std::max(0.f, clip.area.min.x), std::max(0.f, clip.area.min.y)},
              {std::min(screen.x, clip.area.max.x), std::min(screen.y, clip.area.max.y)}};
    if (batch.shader >= Rounded) {
        const Rect rounded = clip.radius > 0 ? clip.rounded : Rect{screen * -9.f, screen * 10.f};
        const Vec2 middle = rounded.Center(), half = rounded.Size() * 0.5f;
        gl::Uniform4f(program.clip, middle.x, middle.y, half.x, half.y);
        gl::Uniform1f(program.radius, std::min({clip.radius, half.x, half.y}));
        open = {{std::floor(open.min.x), std::floor(open.min.y)}, {std::ceil(open.max.x), std::ceil(open.max.y)}};
    }
    if (batch.outline >= 0) {
        const Outline& outline = last.outlines[static_cast<size_t>(batch.outline)];
        gl::Uniform4f(program.area, outline.area.min.x, outline.area.min.y, outline.area.max.x, outline.area.max.y);
        gl::Uniform2f(program.reach, outline.width.x, outline.width.y);
        gl::Uniform4f(program.edge, outline.color[0], outline.color[1], outline.color[2], outline.color[3]);
    }
    const int left = static_cast<int>(std::lround(open.min.x)), low = static_cast<int>(std::lround(open.min.y));
    const int right = static_cast<int>(std::lround(open.max.x)), high = static_cast<int>(std::lround(open.max.y));
    gl::Scissor(left, low, std::max(0, right - left), std::max(0, high - low));

    gl::BindTexture(GL_TEXTURE_2D, batch.texture ? batch.texture : nothing);
    gl::DrawElements(GL_TRIANGLES, batch.count * 6, GL_UNSIGNED_INT,
                     reinterpret_cast<const void*>(static_cast<size_t>(batch.first) * 6 * sizeof(uint32_t)));
}
