// Callbacks that know their owner: they are skipped once it is destroyed, so nobody has to unsubscribe in time.
//
//     Action done = Action::To<&ShopPage::OnBought>(this);        // cheapest form; also std::function-like:
//     Action later(this, [this, id] { Show(id); });               // `this` is the owner
//     Action always = Unowned([] { ++starts; });                  // for what outlives every screen, and for tests
//     done();                                                     // calling an empty one does nothing
//
//     Event<int64_t> onStarsChanged;                              // a list of callbacks; may change while it is raised
//     onStarsChanged.Add<&MapButton::OnStarsChanged>(this);
#pragma once

#include <algorithm>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/Fresh.h"
#include "engine/core/Ref.h"

template <class F>
struct UnownedFunction {
    F function;
};
template <class F>
UnownedFunction<F> Unowned(F function) {
    return {std::move(function)};
}

template <class... Args>
class Callback {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}

    Callback(const Callback& other) {
        if (!copyingElement) *this = other;
    }
    Callback(Callback&&) noexcept = default;
    Callback& operator=(const Callback&) = default;
    Callback& operator=(Callback&&) noexcept = default;

    template <class F>
    requires std::is_invocable_v<F&, Args...> Callback(Tracked* owner, F function)
        : Callback(::Unowned(std::move(function))) {
        this->owner = owner, owned = true;
    }

    template <class F>
    Callback(std::nullptr_t, F) = delete;  // say Unowned(function)

    template <class F>
    requires std::is_invocable_v<F&, Args...> Callback(UnownedFunction<F> unowned)
        : data(std::make_shared<F>(std::move(unowned.function))),
          run([](void* f, Args... args) { (*static_cast<F*>(f))(std::forward<Args>(args)...); }) {}
    template <class F>  // safe without an owner, such as an Answer
    requires(std::is_invocable_v<F&, Args...>&& F::kNeedsNoOwner) Callback(F function)
        : Callback(::Unowned(std::move(function))) {}
    template <class F>
    static Callback Unowned(F function) {  // where the compiler cannot deduce the callback's type
        return ::Unowned(std::move(function));
    }

    // A member operation that takes the callback's arguments, or none.
    template <auto Method, class C>
    static Callback To(C* owner) {
        Callback callback;
        callback.owner = owner;
        callback.owned = true;
        callback.data = std::shared_ptr<void>(std::shared_ptr<void>(), owner);  // points without counting
        callback.run = [](void* target, Args... args) {
            if constexpr (std::is_invocable_v<decltype(Method), C&, Args...>) {
                (static_cast<C*>(target)->*Method)(std::forward<Args>(args)...);
            } else {
                (static_cast<C*>(target)->*Method)();
            }
        };
        return callback;
    }

    void operator()(Args... args) const {
        if (!*this) return;
        const Callback keep = *this;  // the call may replace or destroy what holds this callback
        keep.run(keep.data.get(), std::forward<Args>(args)...);
    }
    explicit operator bool() const { return run && (!owned || owner); }
    friend bool operator==(const Callback& a, const Callback& b) { return a.run == b.run && a.data == b.data; }
    bool BelongsTo(const Tracked* candidate) const { return owned && owner.get() == candidate; }

private:
    Ref<Tracked> owner;
    bool owned = false;
    std::shared_ptr<void> data;
    void (*run)(void*, Args...) = nullptr;
};

using Action = Callback<>;

// Called in the order of adding. A copy of an event has no listeners, as a copied screen has none.
template <class... Args>
class Event {
public:
    Event() = default;
    Event(const Event&) {}
    Event& operator=(const Event&) { return *this; }

    void Add(Callback<Args...> callback) {
        std::erase_if(listeners, [](const auto& listener) { return !listener; });  // their owners are gone
        listeners.push_back(std::move(callback));
    }
    template <auto Method, class C>
    void Add(C* owner) {
        Add(Callback<Args...>::template To<Method>(owner));
    }
    template <auto Method, class C>
    void Remove(C* owner) {
        Remove(Callback<Args...>::template To<Method>(owner));
    }
    void Remove(const Callback<Args...>& callback) {  // the first that equals it
        const auto found = std::find(listeners.begin(), listeners.end(), callback);
        if (found != listeners.end()) listeners.erase(found);
    }
    void RemoveAllOf(const Tracked* owner) {
        std::erase_if(listeners, [owner](const auto& callback) { return callback.BelongsTo(owner); });
    }
    void Clear() { listeners.clear(); }
    void Set(Callback<Args...> callback) {
        Clear();
        Add(std::move(callback));
    }
    bool IsEmpty() const { return listeners.empty(); }

    void operator()(Args... args) const {
        if (listeners.empty()) return;
        const auto current = listeners;  // listeners may add, remove and destroy while it is raised
        for (const auto& callback : current) callback(args...);
    }

protected:
    std::vector<Callback<Args...>> listeners;
};
