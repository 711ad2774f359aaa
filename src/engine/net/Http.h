// HTTP. Nothing here waits: a request is polled, awaited in a routine, or calls back, always on the main thread.
//
//     HttpRequest request(address + "/config-12.bytes");
//     request.Send();
//     while (!request.IsDone()) { bar->SetValue(request.Progress()); co_await NextFrame{}; }   // or: co_await request;
//     if (request.Result() == HttpResult::Success) Use(request.Body());
//     if (co_await request.Within(60) == HttpResult::Success) ...       // who cannot wait for longer
//
// The request owns its transfer: when it is destroyed, with its routine or its screen, the transfer ends and nobody is
// called. Only http and https are spoken, also after a redirect; certificates and host names are checked.
#pragma once

#include <limits>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Routine.h"

class Sprite;
struct HttpTransfer;

enum class HttpResult : uint8_t {
    InProgress,
    Success,
    ConnectionError,  // there was no answer: no network, unknown host, refused, bad certificate, a forbidden redirect
    ProtocolError,    // the server answered with a status other than 2xx; the body is there
    DataError,        // the answer broke off, is too long, or is not the picture that was asked for
};
const char* NameOf(HttpResult result);

class HttpRequest : public Tracked {
public:
    HttpRequest() = default;                // counts as failed
    explicit HttpRequest(std::string url);  // a GET, not yet sent
    HttpRequest(HttpRequest&& other) noexcept : transfer(std::move(other.transfer)) {}
    HttpRequest& operator=(HttpRequest&& other) noexcept;
    HttpRequest(const HttpRequest&) : Tracked() {}  // a copied screen has asked for nothing
    HttpRequest& operator=(const HttpRequest&) { return *this = HttpRequest(); }
    ~HttpRequest() override;

    void AcceptOnlyHttps();       // also after a redirect: for addresses that anybody may have named
    void SetLimit(size_t bytes);  // a longer answer breaks off as a DataError; without it 64 MB, 8 MB for a picture
    void Send(Action whenDone = {});
    void SendForPicture(Action whenDone = {});  // PNG or JPEG
    void Cancel();                              // as if it had never been asked for

    bool IsDone() const { return Result() != HttpResult::InProgress; }
    HttpResult Result() const;
    float Progress() const;            // 0 to 1; stays 0 when the server does not tell the length
    int Status() const;                // 0 when there was no answer
    const std::string& Error() const;  // for logs; empty after success
    const std::string& Body() const;   // also of an error status
    std::string TakeBody();
    Sprite Picture() const;  // after SendForPicture; empty when it failed

    struct Arrival {  // co_await request: how it ended, or InProgress when the time was up first
        Ref<HttpRequest> request;
        double endTime = std::numeric_limits<double>::infinity();
        static bool IsOver(void* arrival);
        bool Suspend(RoutineState& self) { return !IsOver(this) && self.Sleep(0, IsOver, this); }
        HttpResult Result(RoutineState&) const { return request ? request->Result() : HttpResult::ConnectionError; }
    };
    Arrival AsWait() & { return {this}; }
    Arrival Within(double seconds) { return {this, Routines::Now() + seconds}; }

private:
    void Start(Action whenDone);
    std::shared_ptr<HttpTransfer> transfer;
};

namespace Http {
using Form = std::vector<std::pair<std::string, std::string>>;
std::string Query(const Form& fields);                      // name=A%20%26%20B&more=...: for an address after its "?"
void PostForm(const std::string& url, const Form& fields);  // nobody waits for the answer; a failure is logged
// How long it takes to connect to "host" or "host:port", in milliseconds; -1 when it cannot be reached in 5 seconds.
void Ping(const std::string& host, Callback<int> milliseconds);
bool IsBusy();  // somebody waits for an answer: pictures of screens are taken once it has come
void SetCertificates(std::string pemFile);  // whom to trust in place of the system's list, for servers of one's own
}  // namespace Http
