// What UI_TEMPLATE, UI_CALLS and UI_TRIGGERS register before main. Function-local, as they run in any order.
#include "engine/template/Fields.h"

#include <cstdio>
#include <cstdlib>

namespace {
std::map<std::string, ComponentClass, std::less<>>& Classes() {
    static std::map<std::string, ComponentClass, std::less<>> all;
    return all;
}
std::vector<std::pair<const char*, std::vector<Operations::Entry>>>& OperationLists() {
    static std::vector<std::pair<const char*, std::vector<Operations::Entry>>> all;
    return all;
}
struct Contract {
    const char* typeName;
    std::string_view field;
    std::vector<TriggerContract> triggers;
};
std::multimap<int, Contract>& Contracts() {  // those of derived classes first
    static std::multimap<int, Contract> all;
    return all;
}
}  // namespace

void ComponentClass::Register(const ComponentClass& type) {
    if (!Classes().try_emplace(type.name, type).second) {
        std::fprintf(stderr, "two component classes are named %s\n", type.name);
        std::abort();
    }
}
const ComponentClass* ComponentClass::Find(std::string_view name) {
    const auto found = Classes().find(name);
    return found == Classes().end() ? nullptr : &found->second;
}
std::vector<std::string> ComponentClass::Names() {
    std::vector<std::string> names;
    for (const auto& [name, type] : Classes()) names.push_back(name);
    return names;
}

void Operations::Register(const char* typeName, std::initializer_list<Entry> entries) {
    OperationLists().push_back({typeName, entries});
}
Operation Operations::Find(const Component& component, std::string_view name) {
    for (const auto& [typeName, entries] : OperationLists()) {
        if (!component.IsA(typeName)) continue;
        for (const Entry& entry : entries) {
            if (name == entry.name) return entry.operation;
        }
    }
    return {};
}
std::vector<std::string> Operations::Names(const Component& component) {
    std::vector<std::string> names;
    for (const auto& [typeName, entries] : OperationLists()) {
        if (!component.IsA(typeName)) continue;
        for (const Entry& entry : entries) names.push_back(entry.name);
    }
    return names;
}

void TriggerContract::Register(const char* typeName, int depth, const char* field,
                               std::initializer_list<TriggerContract> triggers) {
    Contracts().emplace(-depth, Contract{typeName, field, triggers});
}
const std::vector<TriggerContract>* TriggerContract::Find(const Component& component, std::string_view field) {
    static std::map<std::pair<std::string, std::string>, std::vector<TriggerContract>> found;
    const auto [known, isNew] = found.try_emplace({component.TypeName(), std::string(field)});
    std::vector<TriggerContract>& all = known->second;
    for (const auto& [depth, contract] : Contracts()) {
        if (!isNew || contract.field != field || !component.IsA(contract.typeName)) continue;
        for (const TriggerContract& added : contract.triggers) {
            const bool isReplaced = std::any_of(all.begin(), all.end(), [&](const TriggerContract& own) {
                return std::string_view(own.trigger) == added.trigger;
            });
            if (!isReplaced) all.push_back(added);
        }
    }
    return all.empty() ? nullptr : &all;
}
