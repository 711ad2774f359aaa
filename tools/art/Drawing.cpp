#include "Drawing.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <regex>
#include <set>
#include <sstream>

#include "Sources.h"

namespace {

using Options = std::map<std::string, std::string>;

float Number(const Options& options, const std::string& name, float fallback) {
    const auto given = options.find(name);
    if (given == options.end()) return fallback;
    char* end = nullptr;
    const float value = std::strtof(given->second.c_str(), &end);
    if (end == given->second.c_str() || *end) throw std::runtime_error(name + "=" + given->second + " is no number");
    return value;
}

std::string Replace(const std::string& text, const std::regex& what,
                    const std::function<std::string(const std::smatch&)>& by) {
    std::string result;
    auto rest = text.begin();
    for (std::sregex_iterator found(text.begin(), text.end(), what), end; found != end; ++found) {
        result.append(rest, text.begin() + found->position()) += by(*found);
        rest = text.begin() + found->position() + found->length();
    }
    return result.append(rest, text.end());
}

// Turns every colour round the grey axis (YIQ), so that its brightness stays.
std::string TurnHue(const std::string& text, float degrees) {
    static const std::regex color("\"#([0-9a-fA-F]{6}|[0-9a-fA-F]{3})\"");
    const float angle = degrees * 3.14159265f / 180, c = std::cos(angle), s = std::sin(angle);
    return Replace(text, color, [&](const std::smatch& found) {
        std::string digits = found[1];
        if (digits.size() == 3) digits = {digits[0], digits[0], digits[1], digits[1], digits[2], digits[2]};
        const unsigned long value = std::stoul(digits, nullptr, 16);
        const float r = value >> 16 & 255, g = value >> 8 & 255, b = value & 255;
        const float y = .299f * r + .587f * g + .114f * b;
        const float i = .596f * r - .274f * g - .322f * b, q = .211f * r - .523f * g + .312f * b;
        const float i2 = i * c - q * s, q2 = i * s + q * c;
        const auto byte = [](float v) { return static_cast<int>(std::clamp(v, 0.f, 255.f)); };
        char hex[12];
        std::snprintf(hex, sizeof hex, "\"#%02x%02x%02x\"", byte(y + .956f * i2 + .621f * q2),
                      byte(y - .272f * i2 - .647f * q2), byte(y - 1.106f * i2 + 1.703f * q2));
        return std::string(hex);
    });
}

// Ids must differ when several icons share one drawing; what they name elsewhere (shared.svg) stays.
std::string WithOwnIds(const std::string& body, const std::string& prefix) {
    static const std::regex definition("\\bid=\"([^\"]+)\""), use("(\\bid=\"|url\\(#|href=\"#)([^\")]+)");
    std::set<std::string> own;
    for (std::sregex_iterator found(body.begin(), body.end(), definition), end; found != end; ++found) {
        own.insert((*found)[1]);
    }
    return Replace(body, use, [&](const std::smatch& found) {
        return found[1].str() + (own.contains(found[2]) ? prefix : "") + found[2].str();
    });
}

// A dark edge of even width: the blurred shape, cut off where it is still faint. Glows and steam get none.
std::string OutlineFilter(const std::string& id, float width) {
    const float blur = width * .8f, slope = std::max(5.5f * blur, 5.f);  // less would leave a haze all round
    std::ostringstream out;
    out << "<filter id=\"" << id << "\" x=\"-20%\" y=\"-20%\" width=\"140%\" height=\"140%\" "
        << "color-interpolation-filters=\"sRGB\"><feColorMatrix in=\"SourceAlpha\" values=\"0 0 0 0 0  0 0 0 0 0  "
        << "0 0 0 0 0  0 0 0 4 -2.7\"/><feGaussianBlur stdDeviation=\"" << blur
        << "\"/><feColorMatrix values=\"0 0 0 0 .2  0 0 0 0 .13  0 0 0 0 .3  0 0 0 " << slope << " "
        << .5f - slope * .106f << "\" result=\"edge\"/><feMerge><feMergeNode in=\"edge\"/>"
        << "<feMergeNode in=\"SourceGraphic\"/></feMerge></filter>";
    return out.str();
}

std::string ExpandIcons(const std::string& svg, Sources& sources);

std::string PlaceIcon(const Options& options, const std::string& id, Sources& sources) {
    for (const auto& [name, value] : options) {
        static const std::set<std::string> known{"name", "x",   "y",       "size",   "turn",
                                                 "flip", "hue", "outline", "shadow", "opacity"};
        if (!known.contains(name)) throw std::runtime_error("an icon has no " + name);
    }
    const auto name = options.find("name");
    if (name == options.end()) throw std::runtime_error("an icon needs its name");
    const Icon icon = sources.FindIcon(name->second);
    const float x = Number(options, "x", 0), y = Number(options, "y", 0), size = Number(options, "size", icon.width);
    const float scale = size / icon.width, outline = Number(options, "outline", 0);
    std::string body = WithOwnIds(ExpandIcons(icon.body, sources), id + "_");
    if (const float degrees = Number(options, "hue", 0)) body = TurnHue(body, degrees);

    std::ostringstream out;
    if (options.contains("shadow")) {
        out << "<ellipse cx=\"" << x << "\" cy=\"" << y << "\" rx=\"" << size * .44f << "\" ry=\"" << size * .07f
            << "\" fill=\"#12313b\" opacity=\".3\" filter=\"url(#soft)\"/>";
    }
    if (outline > 0) out << OutlineFilter(id, outline);
    out << "<g opacity=\"" << Number(options, "opacity", 1) << "\"";
    if (outline > 0) out << " filter=\"url(#" << id << ")\"";
    out << "><g transform=\"translate(" << x << "," << y << ") rotate(" << Number(options, "turn", 0) << ") scale("
        << (options.contains("flip") ? -scale : scale) << "," << scale << ") translate(" << -icon.width / 2 << ","
        << -icon.foot << ")\">" << body << "</g></g>";
    return out.str();
}

std::string ExpandIcons(const std::string& svg, Sources& sources) {
    static const std::regex element("<icon ([^>]*)/>"), attribute("(\\w+)=\"([^\"]*)\"");
    int number = 0;
    return Replace(svg, element, [&](const std::smatch& found) {
        const std::string text = found[1];
        Options options;
        for (std::sregex_iterator a(text.begin(), text.end(), attribute), end; a != end; ++a) {
            options[(*a)[1]] = (*a)[2];
        }
        return PlaceIcon(options, "icon" + std::to_string(++number), sources);
    });
}

// <part wall="x,y,width,height" class="f3"/>: a block of lands.svg, stretched, with an edge that is not.
std::string ExpandParts(const std::string& svg) {
    static const std::regex part("<part (\\w+)=\"([^,\"]+),([^,\"]+),([^,\"]+),([^,\"]+)\"([^>]*)/>");
    return std::regex_replace(svg, part,
                              "<g$6><g class=\"part part-$1\"><use href=\"#part-$1\" x=\"$2\" y=\"$3\" width=\"$4\" "
                              "height=\"$5\"/></g></g>");
}

// A filter covers the shape and half as much again. For a single straight line that may be nothing, so such lines get
// an invisible frame.
std::string GiveLinesRoom(const std::string& svg) {
    static const std::regex firstInGroup(
        "(<g [^>]*(?:class|filter)=[^>]*>(?:\\s*<g[^>]*>)*)\\s*(<path[^>]*? d=\"M *(-?[0-9.]+)[ ,]*(-?[0-9.]+))");
    return std::regex_replace(svg, firstInGroup,
                              "$1<path fill=\"none\" stroke=\"none\" d=\"M$3,$4m-20,-20h40v40h-40Z\"/>$2");
}

// Of two elements with one id the first counts: the drawing would show something else than was drawn.
void RefuseTakenIds(const std::string& svg, const Definitions& definitions) {
    static const std::regex definition("\\bid=\"([^\"]+)\"");
    for (std::sregex_iterator found(svg.begin(), svg.end(), definition), end; found != end; ++found) {
        if (definitions.Has((*found)[1])) throw std::runtime_error(found->str() + " is taken: shared.svg");
    }
}

// Without its gradient or filter a shape is black, or gone. Blocks may be left out: a face without a beard names none.
void RefuseUnknownPaint(const std::string& svg, const Definitions& definitions) {
    constexpr std::string_view mark = "url(#";
    for (size_t at = svg.find(mark); at != svg.npos; at = svg.find(mark, at + 1)) {
        const size_t begin = at + mark.size();
        const std::string id = svg.substr(begin, svg.find(')', begin) - begin);
        if (!definitions.Has(id) && svg.find(" id=\"" + id + "\"") == svg.npos)
            throw std::runtime_error("#" + id + " is neither in the drawing nor in shared.svg");
    }
}

// A drawing of nothing but one icon, which fills it up to its outline.
std::string IconAlone(const SpriteLine& line, Sources& sources) {
    const std::string name = line.source.substr(5);
    const Icon icon = sources.FindIcon(name);
    const float width = Number(line.options, "size", icon.width), height = width * icon.height / icon.width;
    const float edge = Number(line.options, "outline", 0) * 1.3f, inner = width - 2 * edge;
    std::ostringstream out;
    out << "<svg xmlns=\"http://www.w3.org/2000/svg\" xmlns:xlink=\"http://www.w3.org/1999/xlink\" width=\"" << width
        << "\" height=\"" << height << "\"><icon name=\"" << name << "\" x=\"" << width / 2 << "\" y=\""
        << edge + icon.foot * inner / icon.width << "\" size=\"" << inner << "\"";
    for (const auto& [option, value] : line.options) {
        if (option != "size" && option != "scale") out << " " << option << "=\"" << value << "\"";
    }
    out << "/></svg>";
    return out.str();
}

}  // namespace

float SpriteLine::Scale() const {
    return Number(options, "scale", 1);
}

std::string ComposeSvg(const SpriteLine& line, Sources& sources) {
    static const std::regex variable("\\$(\\w+)");
    std::string svg;
    if (line.source.starts_with("icon:")) {
        svg = IconAlone(line, sources);
    } else {
        svg = Replace(sources.Read(sources.sheetFolder + "/" + line.source), variable, [&](const std::smatch& found) {
            const auto given = line.options.find(found[1]);
            if (given == line.options.end()) throw std::runtime_error("its line does not say " + found[1].str() + "=");
            return given->second;
        });
    }
    const Definitions& definitions = sources.DefinitionsFor(svg);
    RefuseTakenIds(svg, definitions);
    svg = ExpandIcons(ExpandParts(GiveLinesRoom(svg)), sources);
    RefuseUnknownPaint(svg, definitions);
    const size_t start = svg.find("<svg"), end = svg.find('>', start);
    if (start == svg.npos || end == svg.npos) throw std::runtime_error("there is no <svg> in it");
    return svg.insert(end + 1, definitions.For(svg));
}
