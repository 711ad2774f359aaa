#include <cstdio>
#include <mutex>

#include "engine/core/Callback.h"
#include "engine/device/Log.h"

namespace {
struct Listeners {
    std::mutex lock;
    std::vector<std::pair<int, Log::Listener>> all;
    int lastId = 0;
};
Listeners& listeners() {
    static Listeners& all = *new Listeners;
    return all;
}
}  // namespace

void Log::Write(Level level, std::string_view text) {
    std::vector<std::pair<int, Listener>> current;
    {
        std::lock_guard guard(listeners().lock);
        current = listeners().all;
    }
    for (const auto& [id, listener] : current) listener(level, text);
    if (!current.empty() && level == Info) return;
    const char* mark = level == Error ? "error: " : level == Warning ? "warning: " : "";
    std::fprintf(stderr, "%s%.*s\n", mark, static_cast<int>(text.size()), text.data());
}

void Log::WriteFailure(const std::string& text) {
    Write(Error, text);
    OnFailure()(text);
}
Event<std::string>& Log::OnFailure() {
    static Event<std::string>& event = *new Event<std::string>;
    return event;
}

int Log::AddListener(Listener listener) {
    std::lock_guard guard(listeners().lock);
    listeners().all.push_back({++listeners().lastId, std::move(listener)});
    return listeners().lastId;
}
void Log::RemoveListener(int id) {
    std::lock_guard guard(listeners().lock);
    std::erase_if(listeners().all, [id](const auto& entry) { return entry.first == id; });
}
