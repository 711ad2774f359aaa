// Reusable elements of the theme. A use of a part takes over its attributes, text and words, fills its $parameters, and
// puts its own children into the part's slot.
#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>

#include "engine/template/Node.h"

class ThemeParts {
public:
    void Read(const std::string& file, std::string_view text, Mistakes& mistakes);  // also colours, slices, text styles
    void Clear() { *this = {}; }
    std::vector<std::string> Names() const;
    std::vector<std::string> ParametersOf(std::string_view part) const;
    std::string_view KindOf(std::string_view part) const;  // what its body is; empty when there is no such part

    // "WarrantPopup+popupBody": at most one of the names may be a part; that part's body takes the others over.
    // Parts may use parts. Nothing when it is none.
    std::optional<Node> Expand(const Node& use) const;

private:
    struct Part {
        std::vector<Node::Attribute> parameters;  // with their defaults
        Node body;
    };
    using PartsByName = std::map<std::string, Part, std::less<>>;
    PartsByName::const_iterator PartIn(std::string_view kinds) const;
    bool Contains(const Node& node, const std::string& part, std::set<std::string>& seen) const;

    PartsByName parts;
    std::set<std::string> known;  // "part star", "textstyle body": of all files
};
