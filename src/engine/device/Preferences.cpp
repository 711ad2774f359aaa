#include <chrono>
#include <utility>

#include <nlohmann/json.hpp>

#include "engine/device/DeviceFiles.h"
#include "engine/device/ForDevelopers.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"

namespace {

using Clock = std::chrono::steady_clock;
constexpr auto kRetry = std::chrono::seconds(5);  // on a full disk

struct Store {
    std::string file;  // where the values are from: tests change the folder
    nlohmann::json values = nlohmann::json::object();
    bool isChanged = false;
    std::optional<Clock::time_point> failed;
};
Store store;

void Open() {
    const std::string file = DeviceFiles::Folder() + "/preferences.json";
    if (store.file == file) return;
    Preferences::Save();
    store = {file, nlohmann::json::object(), false, {}};
    const auto text = DeviceFiles::Read(file);
    if (!text) return;
    nlohmann::json values = nlohmann::json::parse(*text, nullptr, false);
    if (values.is_object()) {
        store.values = std::move(values);
    } else {
        DeviceFiles::SetAside(file);
    }
}

const nlohmann::json* Find(const std::string& key) {
    Open();
    const auto found = store.values.find(key);
    return found != store.values.end() ? &*found : nullptr;
}

template <class T>
void Set(const std::string& key, const T& value) {
    const nlohmann::json* old = Find(key);
    if (old && *old == value) return;
    store.values[key] = value;
    store.isChanged = true;
}

}  // namespace

std::string Preferences::GetString(const std::string& key, const std::string& fallback) {
    const nlohmann::json* value = Find(key);
    return value && value->is_string() ? value->get<std::string>() : fallback;
}
int Preferences::GetInt(const std::string& key, int fallback) {
    const nlohmann::json* value = Find(key);
    return value && value->is_number_integer() ? value->get<int>() : fallback;
}
void Preferences::SetString(const std::string& key, const std::string& value) {
    Set(key, value);
}
void Preferences::SetInt(const std::string& key, int value) {
    Set(key, value);
}
bool Preferences::Has(const std::string& key) {
    return Find(key) != nullptr;
}
void Preferences::Delete(const std::string& key) {
    Open();
    if (store.values.erase(key) > 0) store.isChanged = true;
}

void Preferences::DeleteAll() {
    Open();
    store.values.clear();
    store.isChanged = true;
}

void Preferences::Save() {
    if (!store.isChanged || (store.failed && Clock::now() < *store.failed + kRetry)) return;
    try {
        DeviceFiles::Write(store.file, store.values.dump(2, ' ', false, nlohmann::json::error_handler_t::replace));
        store.isChanged = false;
        store.failed.reset();
    } catch (const DeviceError& error) {  // the game goes on with what it holds in memory
        if (!store.failed) Log::Write(Log::Warning, error.what());
        store.failed = Clock::now();
    }
}

void Preferences::Close() {
    Save();
    store = {};
}
