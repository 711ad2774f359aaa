#include "devtools/console/ConsoleMenu.h"

#include <algorithm>
#include <sstream>

#include "engine/core/LowerCase.h"

namespace {

template <class Use>
void ForEachEntry(const ConsoleMenu::Node& folder, const std::string& path, const Use& use) {
    for (const auto& child : folder.children) {
        const std::string childPath = path.empty() ? child->name : path + "/" + child->name;
        if (child->IsFolder()) {
            ForEachEntry(*child, childPath, use);
        } else {
            use(childPath);
        }
    }
}

bool RemoveFrom(ConsoleMenu::Node& folder, const std::vector<std::string>& parts, size_t depth) {
    ConsoleMenu::Node* child = folder.Child(parts[depth]);
    if (!child) return false;
    const bool isLast = depth + 1 == parts.size();
    if (!isLast && (!RemoveFrom(*child, parts, depth + 1) || child->IsFolder())) return false;
    std::erase_if(folder.children, [child](const auto& one) { return one.get() == child; });
    return true;
}

}  // namespace

ConsoleMenu::Node* ConsoleMenu::Node::Child(std::string_view childName) const {
    const auto found =
        std::ranges::find(children, childName, [](const auto& child) { return std::string_view(child->name); });
    return found == children.end() ? nullptr : found->get();
}

std::vector<std::string> ConsoleMenu::PartsOf(std::string_view path) {
    constexpr const char* kBlanks = " \t";
    std::vector<std::string> parts;
    for (size_t begin = 0; begin <= path.size();) {
        const size_t end = std::min(path.find('/', begin), path.size());
        const std::string_view part = path.substr(begin, end - begin);
        const size_t first = part.find_first_not_of(kBlanks);
        if (first != part.npos) parts.emplace_back(part.substr(first, part.find_last_not_of(kBlanks) + 1 - first));
        begin = end + 1;
    }
    return parts;
}

void ConsoleMenu::Add(std::string_view path, Action action) {
    const std::vector<std::string> parts = PartsOf(path);
    Node* node = &root;
    for (const std::string& part : parts) {
        Node* child = node->Child(part);
        if (!child) {
            node->action = {};
            child = node->children.emplace_back(std::make_unique<Node>()).get();
            child->name = part;
        }
        node = child;
    }
    if (parts.empty()) return;
    node->children.clear();
    node->action = std::move(action);
}

void ConsoleMenu::Remove(std::string_view path) {
    if (const std::vector<std::string> parts = PartsOf(path); !parts.empty()) RemoveFrom(root, parts, 0);
}

const ConsoleMenu::Node* ConsoleMenu::Find(std::string_view path) const {
    const Node* node = &root;
    for (const std::string& part : PartsOf(path)) {
        node = node->Child(part);
        if (!node) return nullptr;
    }
    return node;
}

std::vector<std::string> ConsoleMenu::Search(std::string_view words) const {
    std::istringstream stream{LowerCase(words)};
    std::vector<std::string> wanted;
    for (std::string word; stream >> word;) wanted.push_back(word);
    std::vector<std::string> found;
    ForEachEntry(root, "", [&](const std::string& path) {
        const std::string lowered = LowerCase(path);
        const auto has = [&](const std::string& word) { return lowered.find(word) != lowered.npos; };
        if (std::ranges::all_of(wanted, has)) found.push_back(path);
    });
    return found;
}
