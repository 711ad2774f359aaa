// What may stand in front of a drawing: gradients, filters, styles and blocks that it can name.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

class Definitions {
public:
    explicit Definitions(std::string text);

    // All of it, but of the symbols only what the drawing uses: a land has hundreds, and a building a dozen.
    std::string For(const std::string& drawing) const;
    bool Has(const std::string& id) const { return symbolOf.contains(id); }

private:
    std::string always;
    std::vector<std::string> symbols;
    std::map<std::string, size_t, std::less<>> symbolOf;  // by id; what lies in no symbol has symbols.size()
};
