#include "Drawing.h"

#include <librsvg/rsvg.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <fstream>
#include <nlohmann/json.hpp>
#include <regex>
#include <sstream>

namespace {

// What every drawing may use.
constexpr const char* kDefinitions = R"(
<filter id="outline" x="-10%" y="-10%" width="120%" height="120%">
  <feMorphology in="SourceAlpha" operator="dilate" radius="OUTLINE" result="wide"/><feFlood flood-color="#3a2a52"/>
  <feComposite in2="wide" operator="in" result="edge"/>
  <feMerge><feMergeNode in="edge"/><feMergeNode in="SourceGraphic"/></feMerge></filter>
<filter id="soft" x="-40%" y="-60%" width="180%" height="220%"><feGaussianBlur stdDeviation="6"/></filter>
)";

std::string ReadFile(const std::string& path) {
    std::ifstream file(path);
    if (!file) throw std::runtime_error("cannot read " + path);
    return (std::ostringstream() << file.rdbuf()).str();
}

void ReplaceAll(std::string& text, const std::string& from, const std::string& to) {
    for (size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size()) text.replace(at, from.size(), to);
}

// Turns every colour of an SVG text by some degrees.
std::string TurnHue(const std::string& text, float degrees) {
    static const std::regex color("#([0-9a-fA-F]{6}|[0-9a-fA-F]{3})\\b");
    const float angle = degrees * 3.14159265f / 180, c = std::cos(angle), s = std::sin(angle);
    std::string turned;
    auto rest = text.begin();
    for (std::sregex_iterator found(text.begin(), text.end(), color), end; found != end; ++found) {
        std::string digits = (*found)[1];
        if (digits.size() == 3) digits = {digits[0], digits[0], digits[1], digits[1], digits[2], digits[2]};
        const unsigned value = static_cast<unsigned>(std::stoul(digits, nullptr, 16));
        const float r = value >> 16 & 255, g = value >> 8 & 255, b = value & 255;
        // Around the grey axis of YIQ.
        const float y = .299f * r + .587f * g + .114f * b, i = .596f * r - .274f * g - .322f * b;
        const float q = .211f * r - .523f * g + .312f * b, i2 = i * c - q * s, q2 = i * s + q * c;
        const auto byte = [](float v) { return static_cast<int>(std::clamp(v, 0.f, 255.f)); };
        char hex[8];
        std::snprintf(hex, sizeof hex, "#%02x%02x%02x", byte(y + .956f * i2 + .621f * q2),
                      byte(y - .272f * i2 - .647f * q2), byte(y - 1.106f * i2 + 1.703f * q2));
        turned.append(rest, text.begin() + found->position());
        turned += hex;
        rest = text.begin() + found->position() + found->length();
    }
    return turned.append(rest, text.end());
}

// Ids must differ when several icons share one drawing.
std::string WithOwnIds(std::string body, int number) {
    static const std::regex id("id=\"([^\"]+)\"");
    std::vector<std::string> ids;
    for (std::sregex_iterator found(body.begin(), body.end(), id), end; found != end; ++found)
        ids.push_back((*found)[1]);
    for (const std::string& name : ids) {
        const std::string own = "i" + std::to_string(number) + "_" + name;
        ReplaceAll(body, "id=\"" + name + "\"", "id=\"" + own + "\"");
        ReplaceAll(body, "url(#" + name + ")", "url(#" + own + ")");
        ReplaceAll(body, "href=\"#" + name + "\"", "href=\"#" + own + "\"");
    }
    return body;
}

// <icon name="castle" x="300" y="990" size="400" hue="40" flip="yes" outline="yes" shadow="yes"/>: stands on (x, y).
std::string ExpandIcons(const std::string& svg, const IconSet& icons) {
    static const std::regex element("<icon ([^>]*)/>"), attribute("(\\w+)=\"([^\"]*)\"");
    std::string expanded;
    auto rest = svg.begin();
    int number = 0;
    for (std::sregex_iterator found(svg.begin(), svg.end(), element), end; found != end; ++found) {
        const std::string text = (*found)[1];
        std::map<std::string, std::string> values;
        for (std::sregex_iterator a(text.begin(), text.end(), attribute); a != end; ++a) values[(*a)[1]] = (*a)[2];
        const IconSet::Icon& icon = icons.Find(values["name"]);
        const float size = std::stof(values["size"]), scale = size / icon.size;
        std::string body = WithOwnIds(icon.body, ++number);
        if (values.contains("hue")) body = TurnHue(body, std::stof(values["hue"]));
        std::ostringstream out;
        if (values.contains("shadow")) {
            out << "<ellipse cx=\"" << values["x"] << "\" cy=\"" << values["y"] << "\" rx=\"" << size * .44f
                << "\" ry=\"" << size * .07f << "\" fill=\"#123b12\" opacity=\".28\" filter=\"url(#soft)\"/>";
        }
        out << "<g transform=\"translate(" << values["x"] << "," << values["y"] << ") rotate("
            << (values.contains("turn") ? values["turn"] : "0") << ") scale("
            << (values.contains("flip") ? -scale : scale) << "," << scale << ") translate(" << -icon.size / 2 << ","
            << -icon.size * .97f << ")\"" << (values.contains("outline") ? " filter=\"url(#outline)\"" : "") << ">"
            << body << "</g>";
        expanded.append(rest, svg.begin() + found->position());
        expanded += out.str();
        rest = svg.begin() + found->position() + found->length();
    }
    return expanded.append(rest, svg.end());
}

std::string IconDrawing(const SpriteLine& line, const IconSet& icons) {
    const IconSet::Icon& icon = icons.Find(line.source.substr(5));
    const auto option = [&](const char* name, const char* fallback) {
        const auto given = line.options.find(name);
        return given == line.options.end() ? std::string(fallback) : given->second;
    };
    const std::string size = option("size", "128");
    const float margin = option("outline", "").empty() ? 1 : 4;  // room for the edge
    const std::string body = TurnHue(icon.body, std::stof(option("hue", "0")));
    std::ostringstream out;
    out << "<svg xmlns=\"http://www.w3.org/2000/svg\" xmlns:xlink=\"http://www.w3.org/1999/xlink\" width=\"" << size
        << "\" height=\"" << size << "\" viewBox=\"" << -margin << " " << -margin << " " << icon.size + 2 * margin
        << " " << icon.size + 2 * margin << "\"><g" << (margin > 1 ? " filter=\"url(#outline)\"" : "") << ">" << body
        << "</g></svg>";
    return out.str();
}

Picture Render(const std::string& svg, float scale) {
    GError* error = nullptr;
    RsvgHandle* handle = rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error);
    if (!handle) throw std::runtime_error(error->message);
    gdouble width = 0, height = 0;
    if (!rsvg_handle_get_intrinsic_size_in_pixels(handle, &width, &height))
        throw std::runtime_error("the SVG has no size");
    Picture picture{static_cast<int>(std::ceil(width * scale)), static_cast<int>(std::ceil(height * scale)), {}};
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, picture.width, picture.height);
    cairo_t* cairo = cairo_create(surface);
    const RsvgRectangle viewport{0, 0, width * scale, height * scale};
    const bool drawn = rsvg_handle_render_document(handle, cairo, &viewport, &error);
    cairo_surface_flush(surface);
    picture.rgba.resize(static_cast<size_t>(picture.width) * static_cast<size_t>(picture.height) * 4);
    const int stride = cairo_image_surface_get_stride(surface);
    const uint8_t* rows = cairo_image_surface_get_data(surface);
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            uint32_t pixel;
            std::memcpy(&pixel, rows + y * stride + x * 4, 4);
            uint8_t* out =
                &picture
                     .rgba[(static_cast<size_t>(y) * static_cast<size_t>(picture.width) + static_cast<size_t>(x)) * 4];
            out[0] = static_cast<uint8_t>(pixel >> 16);
            out[1] = static_cast<uint8_t>(pixel >> 8);
            out[2] = static_cast<uint8_t>(pixel);
            out[3] = static_cast<uint8_t>(pixel >> 24);
        }
    }
    cairo_destroy(cairo);
    cairo_surface_destroy(surface);
    g_object_unref(handle);
    if (!drawn) throw std::runtime_error(error->message);
    return picture;
}

}  // namespace

float SpriteLine::Scale() const {
    const auto given = options.find("scale");
    return given == options.end() ? 1 : std::stof(given->second);
}

IconSet::IconSet(const std::string& iconsJson) {
    const nlohmann::json set = nlohmann::json::parse(ReadFile(iconsJson));
    for (const auto& [name, icon] : set["icons"].items()) {
        icons[name] = {icon["body"].get<std::string>(), icon.value("width", 128.f)};
    }
}

const IconSet::Icon& IconSet::Find(const std::string& name) const {
    const auto found = icons.find(name);
    if (found == icons.end()) throw std::runtime_error("no icon " + name);
    return found->second;
}

Picture DrawSprite(const SpriteLine& line, const std::string& folder, const IconSet& icons) {
    std::string svg =
        line.source.starts_with("icon:") ? IconDrawing(line, icons) : ReadFile(folder + "/" + line.source);
    for (const auto& [name, value] : line.options) ReplaceAll(svg, "$" + name, value);
    svg = ExpandIcons(svg, icons);
    std::string definitions = kDefinitions;
    ReplaceAll(definitions, "OUTLINE", line.source.starts_with("icon:") ? "2.2" : "1.1");
    const size_t end = svg.find('>', svg.find("<svg"));
    svg.insert(end + 1, "<defs>" + definitions + "</defs>");
    return Render(svg, line.Scale());
}
