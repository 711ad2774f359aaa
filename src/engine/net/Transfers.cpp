#include "engine/net/Transfers.h"

#include <curl/curl.h>

#include <csignal>
#include <mutex>
#include <thread>

#include "engine/device/System.h"
#include "engine/device/Threads.h"
#include "engine/net/Pictures.h"

namespace {

constexpr long kConnectSeconds = 30, kPingSeconds = 5;
constexpr long kSlowest = 100, kSlowSeconds = 120;  // bytes a second, and how long: then the connection is dead
constexpr size_t kMostBytes = 64'000'000, kMostPictureBytes = 8'000'000;  // a broken server must not fill the memory

std::atomic<int> underway = 0;  // answers that somebody waits for and has not been told of

struct Underway {
    Underway() { ++underway; }
    ~Underway() { --underway; }
};

struct Running {
    std::shared_ptr<HttpTransfer> transfer;
    std::shared_ptr<Underway> counted;
    CURL* handle = nullptr;
    char error[CURL_ERROR_SIZE] = "";
    bool isTooLong = false;
};

size_t LimitOf(const HttpTransfer& transfer) {
    if (transfer.limit > 0) return transfer.limit;
    return transfer.kind == HttpTransfer::Picture ? kMostPictureBytes : kMostBytes;
}

size_t Receive(const char* bytes, size_t, size_t count, void* data) {
    Running& running = *static_cast<Running*>(data);
    HttpTransfer& transfer = *running.transfer;
    if (transfer.cancelled) return 0;
    curl_off_t whole = 0;  // when the server tells it
    curl_easy_getinfo(running.handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &whole);
    const size_t received = transfer.body.size() + count;
    running.isTooLong = std::max(received, static_cast<size_t>(std::max<curl_off_t>(whole, 0))) > LimitOf(transfer);
    if (running.isTooLong) return 0;
    try {
        transfer.body.append(bytes, count);
    } catch (const std::exception&) {  // no memory left; curl must not see the exception
        return 0;
    }
    if (whole > 0) transfer.progress = static_cast<float>(received) / static_cast<float>(whole);
    return count;
}

void Describe(Running& running, const std::string& certificates) {
    CURL* const handle = running.handle;
    const HttpTransfer& transfer = *running.transfer;
    const auto set = [handle](CURLoption option, auto value) { curl_easy_setopt(handle, option, value); };
    set(CURLOPT_URL, transfer.url.c_str());
    const char* const protocols = transfer.acceptsOnlyHttps ? "https" : "http,https";
    set(CURLOPT_PROTOCOLS_STR, protocols);
    set(CURLOPT_REDIR_PROTOCOLS_STR, protocols);
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 10L);
    set(CURLOPT_SSL_VERIFYPEER, 1L);
    set(CURLOPT_SSL_VERIFYHOST, 2L);
    if (!certificates.empty()) set(CURLOPT_CAINFO, certificates.c_str());
    set(CURLOPT_CONNECTTIMEOUT, kConnectSeconds);
    set(CURLOPT_LOW_SPEED_LIMIT, kSlowest);
    set(CURLOPT_LOW_SPEED_TIME, kSlowSeconds);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);  // a name that is still being looked up holds nobody up
    set(CURLOPT_USERAGENT, ("Tallowbay/" + System::AppVersion()).c_str());
    set(CURLOPT_ERRORBUFFER, running.error);
    set(CURLOPT_WRITEFUNCTION, Receive);
    set(CURLOPT_WRITEDATA, &running);
    if (transfer.kind == HttpTransfer::Post) {
        set(CURLOPT_POSTFIELDSIZE, static_cast<long>(transfer.form.size()));
        set(CURLOPT_POSTFIELDS, transfer.form.c_str());
    } else if (transfer.kind == HttpTransfer::Ping) {
        set(CURLOPT_CONNECT_ONLY, 1L);
        set(CURLOPT_PROXY, "");
        set(CURLOPT_FRESH_CONNECT, 1L);
        set(CURLOPT_TIMEOUT, kPingSeconds);
    }
}

void TakeResult(Running& running, CURLcode code) {
    HttpTransfer& transfer = *running.transfer;
    long status = 0;
    curl_easy_getinfo(running.handle, CURLINFO_RESPONSE_CODE, &status);
    transfer.status = static_cast<int>(status);
    const bool isFinalAnswer = status >= 200 && status / 100 != 3;
    if (running.isTooLong) {
        transfer.result = HttpResult::DataError;
        transfer.error = "the answer is longer than " + std::to_string(LimitOf(transfer)) + " bytes";
        transfer.body = {};
        return;
    }
    if (code != CURLE_OK) {
        transfer.result = isFinalAnswer ? HttpResult::DataError : HttpResult::ConnectionError;
        transfer.error = *running.error ? running.error : curl_easy_strerror(code);
        return;
    }
    if (transfer.kind == HttpTransfer::Ping) {
        curl_off_t connected = 0, found = 0;  // microseconds since the start
        curl_easy_getinfo(running.handle, CURLINFO_CONNECT_TIME_T, &connected);
        curl_easy_getinfo(running.handle, CURLINFO_NAMELOOKUP_TIME_T, &found);
        transfer.connectMilliseconds = static_cast<int>((connected - found + 999) / 1000);
    } else if (status / 100 != 2) {
        transfer.result = HttpResult::ProtocolError;
        transfer.error = "HTTP status " + std::to_string(status);
        return;
    }
    if (transfer.kind == HttpTransfer::Picture) transfer.error = MakePng(transfer.body);
    transfer.result = transfer.error.empty() ? HttpResult::Success : HttpResult::DataError;
    transfer.progress = 1;
}

// Ends with the program, at once: what is under way breaks off.
class TransferThread {
public:
    TransferThread() {
        std::signal(SIGPIPE, SIG_IGN);          // a server that hangs up must not end the game
        curl_global_init(CURL_GLOBAL_DEFAULT);  // first, so that it is cleaned up after this
        multi = curl_multi_init();
        thread = std::thread([this] { Run(); });
    }
    ~TransferThread() {
        ending = true;
        curl_multi_wakeup(multi);
        thread.join();
        curl_multi_cleanup(multi);
    }

    void Start(std::shared_ptr<HttpTransfer> transfer) {
        auto arrived = std::make_unique<Running>();
        const bool isAwaited = transfer->kind == HttpTransfer::Get || transfer->kind == HttpTransfer::Picture;
        if (isAwaited) arrived->counted = std::make_shared<Underway>();
        arrived->transfer = std::move(transfer);
        {
            std::lock_guard guard(lock);
            arriving.push_back(std::move(arrived));
        }
        Wake();
    }
    void Wake() { curl_multi_wakeup(multi); }
    void SetCertificates(std::string pemFile) {
        std::lock_guard guard(lock);
        certificates = std::move(pemFile);
    }
    std::string Certificates() {
        std::lock_guard guard(lock);
        return certificates;
    }

private:
    void Run() {
        while (!ending) {
            TakeArriving();
            std::erase_if(running, [this](const auto& one) {
                if (!one->transfer->cancelled) return false;
                Close(*one);
                return true;
            });
            int count = 0;
            curl_multi_perform(multi, &count);
            while (const CURLMsg* message = curl_multi_info_read(multi, &count)) {
                if (message->msg == CURLMSG_DONE) HandOver(message->easy_handle, message->data.result);
            }
            curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
        }
        for (const auto& one : running) Close(*one);
    }

    void TakeArriving() {
        std::lock_guard guard(lock);
        for (auto& arrived : std::exchange(arriving, {})) {
            running.push_back(std::move(arrived));
            running.back()->handle = curl_easy_init();
            Describe(*running.back(), certificates);
            curl_multi_add_handle(multi, running.back()->handle);
        }
    }

    void HandOver(CURL* handle, CURLcode code) {
        const auto one = std::find_if(running.begin(), running.end(), [&](auto& r) { return r->handle == handle; });
        if (one == running.end()) return;
        TakeResult(**one, code);
        Close(**one);
        MainThread::Post([transfer = std::move((*one)->transfer), counted = std::move((*one)->counted)] {
            transfer->done = true;
            const Action whenDone = std::exchange(transfer->whenDone, {});
            whenDone();
        });
        running.erase(one);
    }

    void Close(Running& one) {
        curl_multi_remove_handle(multi, one.handle);
        curl_easy_cleanup(std::exchange(one.handle, nullptr));
    }

    CURLM* multi = nullptr;
    std::mutex lock;
    std::vector<std::unique_ptr<Running>> arriving;
    std::string certificates;
    std::vector<std::unique_ptr<Running>> running;  // the thread's own
    std::atomic<bool> ending = false;
    std::thread thread;
};
TransferThread& transferThread() {
    static TransferThread one;
    return one;
}

}  // namespace

void Transfers::Start(std::shared_ptr<HttpTransfer> transfer) {
    transferThread().Start(std::move(transfer));
}
bool Transfers::AreUnderway() {
    return underway > 0;
}
void Transfers::Wake() {
    transferThread().Wake();
}
void Transfers::SetCertificates(std::string pemFile) {
    transferThread().SetCertificates(std::move(pemFile));
}
std::string Transfers::Certificates() {
    return transferThread().Certificates();
}
