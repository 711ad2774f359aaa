#include "engine/template/Node.h"

#include <cctype>
#include <set>

namespace {

// Reads one line into a node, or, when it starts with attribute=, into the element above it.
class LineParser {
public:
    LineParser(std::string_view line, Place place, Mistakes& mistakes) : line(line), place(place), mistakes(mistakes) {}

    bool StartsWithAttribute() const {
        const size_t first = line.find_first_not_of(' '), end = line.find_first_of(" \"=", first);
        return end != line.npos && line[end] == '=';
    }

    void ReadInto(Node& node, bool continuesElement) {
        at = line.find_first_not_of(' ');
        while (at < line.size() && line[at] != '#') {
            if (line[at] == ' ') {
                ++at;
            } else if (line[at] == '"') {
                SetText(node, at, ReadQuoted());
            } else {
                ReadWord(node, continuesElement);
            }
        }
    }

private:
    void Report(size_t column, const std::string& message) {
        mistakes.Add({place.file, place.line, static_cast<int>(column) + 1}, message);
    }

    void SetText(Node& node, size_t column, std::string text) {
        if (!node.text.empty()) Report(column, "a second text on one element");
        node.text = std::move(text);
    }

    std::string ReadQuoted() {  // at the opening quote
        const size_t start = at++;
        std::string text;
        for (; at < line.size() && line[at] != '"'; ++at) {
            if (line[at] == '\\' && at + 1 < line.size()) {
                ++at;
                text += line[at] == 'n' ? '\n' : line[at];
            } else {
                text += line[at];
            }
        }
        if (at >= line.size()) {
            Report(start, "this text has no closing \"");
        } else if (++at < line.size() && line[at] != ' ') {
            Report(at, "expected a space after the text");
        }
        return text;
    }

    void ReadWord(Node& node, bool continuesElement) {
        const size_t start = at;
        while (at < line.size() && line[at] != ' ' && line[at] != '=' && line[at] != '"') ++at;
        std::string word(line.substr(start, at - start));
        const int column = static_cast<int>(start) + 1;
        if (at < line.size() && line[at] == '=') {
            ++at;
            ReadAttribute(node, std::move(word), column);
        } else if (at < line.size() && line[at] == '"') {
            Report(at, "expected a space before the text");
        } else if (word[0] == '@') {
            SetText(node, start, std::move(word));
        } else if (!continuesElement && node.kind.empty() && word.back() == ':') {
            word.pop_back();
            if (!node.name.empty()) Report(start, "a second name on one element");
            const bool valid = !word.empty() && std::all_of(word.begin(), word.end(), [](unsigned char c) {
                return std::isalnum(c) || c == '_';
            });
            if (!valid) Report(start, Quoted(word) + " is no name (letters, digits, _)");
            node.name = std::move(word);
        } else if (!continuesElement && node.kind.empty()) {
            node.kind = std::move(word);
        } else {
            node.words.push_back({std::move(word), column});
        }
    }

    void ReadAttribute(Node& node, std::string key, int column) {
        std::string value;
        if (at < line.size() && line[at] == '"') {
            value = ReadQuoted();
        } else {
            const size_t start = at;
            while (at < line.size() && line[at] != ' ') ++at;
            value = line.substr(start, at - start);
            if (value.empty()) Report(column - 1, Quoted(key + "=") + " has no value");
        }
        if (node.Find(key)) Report(column - 1, Quoted(key) + " is given twice");
        node.attributes.push_back({std::move(key), std::move(value), column});
    }

    std::string_view line;
    Place place;
    Mistakes& mistakes;
    size_t at = 0;
};

}  // namespace

void Mistakes::Add(const Place& place, const std::string& message, std::string_view part) {
    all.push_back(std::string(place.file) + ":" + std::to_string(place.line) + ":" + std::to_string(place.column) +
                  ": " + message + (part.empty() ? "" : " (in part " + Quoted(part) + ")"));
}

const Node::Attribute* Node::Find(std::string_view key) const {
    const auto found = std::find_if(attributes.begin(), attributes.end(), [key](auto& a) { return a.key == key; });
    return found == attributes.end() ? nullptr : &*found;
}

std::vector<Node> ParseTemplate(const std::string& file, std::string_view text, Mistakes& mistakes) {
    Node root;
    // Where we are: the open element of each level. Pointers stay valid, as only the last child of each can grow.
    std::vector<Node*> open{&root};
    static auto& files = *new std::set<std::string>;
    const std::string_view fileName = *files.insert(file).first;
    int number = 0;
    while (!text.empty()) {
        const size_t end = std::min(text.find('\n'), text.size());
        std::string_view line = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
        ++number;
        if (!line.empty() && line.back() == '\r') line.remove_suffix(1);
        const size_t indent = line.find_first_not_of(' ');
        if (indent == line.npos || line[indent] == '#') continue;
        const Place place{fileName, number, static_cast<int>(indent) + 1};
        if (line[indent] == '\t') {
            mistakes.Add(place, "a tab: indent with spaces");
            return {};
        }
        LineParser parser(line, place, mistakes);
        if (parser.StartsWithAttribute()) {
            if (open.size() == 1) {
                mistakes.Add(place, "attributes without an element above them");
            } else {
                parser.ReadInto(*open.back(), true);
            }
            continue;
        }
        const size_t level = indent / 2;
        if (indent % 2 || level >= open.size()) {
            mistakes.Add(place, "indented by " + std::to_string(indent) + " spaces, expected at most " +
                                    std::to_string((open.size() - 1) * 2) + " (two a level)");
            return {};
        }
        open.resize(level + 1);
        Node node;
        node.place = place;
        parser.ReadInto(node, false);
        if (node.kind.empty()) mistakes.Add(place, "expected an element after '" + node.name + ":'");
        open.back()->children.push_back(std::move(node));
        open.push_back(&open.back()->children.back());
    }
    return std::move(root.children);
}
