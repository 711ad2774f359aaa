// The thread that moves the bytes: all transfers at once. Private to the HTTP code.
#pragma once

#include <atomic>
#include <memory>
#include <string>

#include "engine/core/Callback.h"
#include "engine/net/Http.h"

struct HttpTransfer {
    enum Kind : uint8_t { Get, Picture, Post, Ping };

    // Set before it starts.
    std::string url, form;
    Kind kind = Get;
    size_t limit = 0;  // of the body, in bytes; 0: as usual for its kind
    bool acceptsOnlyHttps = false;

    // The thread's until the transfer is handed over, the main thread's afterwards.
    HttpResult result = HttpResult::ConnectionError;
    int status = 0, connectMilliseconds = -1;
    std::string body, error;

    // Both may look at these at any time.
    std::atomic<float> progress = 0;
    std::atomic<bool> cancelled = false;

    // The main thread's only.
    bool sent = false, done = false;
    Action whenDone;
};

namespace Transfers {
void Start(std::shared_ptr<HttpTransfer> transfer);
bool AreUnderway();
void Wake();  // one was cancelled
void SetCertificates(std::string pemFile);
std::string Certificates();
}  // namespace Transfers
