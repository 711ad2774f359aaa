// Owns a service whose class is only declared: the header that lists them all stays cheap to include.
#pragma once

#include <utility>

template <class T>
class Service {
public:
    Service() = default;
    Service(const Service&) {}  // a copied component starts without
    Service& operator=(const Service&) = delete;
    ~Service() { Reset(); }

    template <class Made = T, class... Args>
    Made& Create(Args&&... args) {
        Made* made = new Made(std::forward<Args>(args)...);
        Reset();
        service = made;
        destroy = [](T* old) { delete static_cast<Made*>(old); };
        return *made;
    }
    void Reset() {
        if (T* old = std::exchange(service, nullptr)) destroy(old);
    }
    T* get() const { return service; }
    T* operator->() const { return service; }
    T& operator*() const { return *service; }
    explicit operator bool() const { return service != nullptr; }

private:
    T* service = nullptr;
    void (*destroy)(T*) = nullptr;
};
