// What UI_TEMPLATE, UI_CALLS and UI_TRIGGERS register before main. Function-local, as they run in any order.
#include "engine/template/Fields.h"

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
std::vector<std::unique_ptr<Contract>>& Contracts() {
    static std::vector<std::unique_ptr<Contract>> all;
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

void TriggerContract::Register(const char* typeName, const char* field,
                               std::initializer_list<TriggerContract> triggers) {
    Contracts().push_back(std::make_unique<Contract>(Contract{typeName, field, triggers}));
}
const std::vector<TriggerContract>* TriggerContract::Find(const Component& component, std::string_view field) {
    const Contract* nearest = nullptr;  // a class may replace what its base says
    for (const auto& contract : Contracts()) {
        if (contract->field != field || !component.IsA(contract->typeName)) continue;
        if (!nearest || std::string_view(contract->typeName) == component.TypeName()) nearest = contract.get();
    }
    return nearest ? &nearest->triggers : nullptr;
}
