#include <nlohmann/json.hpp>

#include "engine/device/Device.h"

namespace {

struct Store {
    std::string file;  // the folder may be another one by now, as in tests
    nlohmann::json values = nlohmann::json::object();
};

Store& Open() {
    static Store store;
    const std::string file = DeviceFiles::Folder() + "/preferences.json";
    if (store.file == file) return store;
    store = {file, nlohmann::json::object()};
    const auto text = DeviceFiles::Read(file);
    if (!text) return store;
    nlohmann::json values = nlohmann::json::parse(*text, nullptr, false);
    if (values.is_object()) {
        store.values = std::move(values);
    } else {
        DeviceFiles::SetAside(file);
    }
    return store;
}

void Save(const Store& store) {
    try {
        DeviceFiles::Write(store.file, store.values.dump(2, ' ', false, nlohmann::json::error_handler_t::replace));
    } catch (const DeviceError& error) {  // the game goes on with what it holds in memory
        Log::Write(Log::Error, error.what());
    }
}

template <class T>
void Set(const std::string& key, const T& value) {
    Store& store = Open();
    if (store.values.contains(key) && store.values[key] == value) return;
    store.values[key] = value;
    Save(store);
}

}  // namespace

std::string Preferences::GetString(const std::string& key, const std::string& fallback) {
    const auto& values = Open().values;
    const auto found = values.find(key);
    return found != values.end() && found->is_string() ? found->get<std::string>() : fallback;
}
int Preferences::GetInt(const std::string& key, int fallback) {
    const auto& values = Open().values;
    const auto found = values.find(key);
    return found != values.end() && found->is_number_integer() ? found->get<int>() : fallback;
}
void Preferences::SetString(const std::string& key, const std::string& value) {
    Set(key, value);
}
void Preferences::SetInt(const std::string& key, int value) {
    Set(key, value);
}
bool Preferences::Has(const std::string& key) {
    return Open().values.contains(key);
}
void Preferences::Delete(const std::string& key) {
    Store& store = Open();
    if (store.values.erase(key) > 0) Save(store);
}
