// One element of a template file, and the parser of the notation (docs/templates.md).
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Nearest.h"

struct Place {
    std::string_view file;  // the name itself is never freed
    int line = 0, column = 0;
};

// What was wrong, where. One cause is reported once.
class Mistakes {
public:
    void Add(const Place& place, const std::string& message, std::string_view part = {});
    const std::vector<std::string>& All() const { return all; }
    bool Any() const { return !all.empty(); }

private:
    std::vector<std::string> all;
};

struct Node {
    struct Word {
        std::string text;
        int column = 0;
    };
    struct Attribute {
        std::string key, value;
        int column = 0;
    };
    std::string name, kind, text;
    std::vector<Word> words;
    std::vector<Attribute> attributes;
    std::vector<Node> children;
    Place place;
    std::string_view part;  // the theme part it came out of; `place` is then where that part is used

    const Attribute* Find(std::string_view key) const;
    Place At(int column) const { return {place.file, place.line, column}; }
};

// The elements at the left margin.
std::vector<Node> ParseTemplate(const std::string& file, std::string_view text, Mistakes& mistakes);
