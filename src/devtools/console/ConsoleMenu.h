// The developers' console as a tree: folders, and entries that do something. An entry's path has "/" between the parts.
//
//     menu.Add("Currency/Add Gems", action);
//     menu.Find("Currency/Add Gems")->action();
//
// Folders and entries stand in the order in which they came. The last one who adds a path has it: an entry in place of
// a folder ends all below it, and an entry becomes a folder as soon as something stands below it.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Callback.h"

class ConsoleMenu {
public:
    struct Node {
        std::string name;
        Action action;  // of an entry
        std::vector<std::unique_ptr<Node>> children;

        bool IsFolder() const { return !children.empty(); }
        Node* Child(std::string_view childName) const;
    };

    void Add(std::string_view path, Action action);
    void Remove(std::string_view path);             // with folders that it leaves empty
    const Node* Find(std::string_view path) const;  // null: there is none; "" is the root

    // Entries whose path has all of these words, in any place and case.
    std::vector<std::string> Search(std::string_view words) const;

    static std::vector<std::string> PartsOf(std::string_view path);  // blanks around "/" do not count

private:
    Node root;
};
