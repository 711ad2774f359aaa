// Messages: plain classes whose fields are described by one table per class; one runtime reads, writes, copies,
// compares and merges them all. Messages are written as .proto files in src/schema.
//
// protoc's own runtime would not do: its classes have no subclasses, as the kinds of events are, nobody can keep a
// nested message for itself, and reading takes more than twice as long (bench/MessagesBench.cpp). This one handles
// enumerations as the numbers they are, which needs -fno-strict-aliasing.
//
// A message is shared by counted references, as nested ones and table elements are looked up, kept and replaced as
// objects. One thread at a time uses a message and all it refers to.
#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <utility>

#include "codec/Str.h"

namespace protobuf {

struct ClassInfo;
template <class T>
class Shared;

class Message {
public:
    virtual ~Message() = default;
    virtual const ClassInfo& GetClass() const = 0;

    Shared<Message> CloneMessage() const;  // deep
    bool Equals(const Message& other) const;
    int32_t GetHashCode() const;  // over the contents: equal messages have equal ones
    size_t CalculateSize() const;
    // Scalars and texts take the other's value, also when that is 0 or null; nested messages merge; lists grow; tables
    // take the other's elements. Elements are shared, not copied.
    void MergeFrom(const Message& other);

#ifndef __SANITIZE_ADDRESS__
    static void* operator new(size_t size);
    static void operator delete(void* memory, size_t size);
#endif

protected:
    Message() = default;
    Message(const Message&) = delete;  // copying is Clone
    Message& operator=(const Message&) = delete;

private:
    friend class AnyShared;
    uint32_t references = 0;
};

struct MissingMessage : std::logic_error {
    using std::logic_error::logic_error;
};
[[noreturn]] void ThrowMissing(const ClassInfo* type);
const Message& NewDefault(const ClassInfo& type);

class AnyShared {
public:
    AnyShared() = default;
    explicit AnyShared(Message* message) : message(message) {
        if (message) ++message->references;
    }
    AnyShared(const AnyShared& other) : AnyShared(other.message) {}
    AnyShared(AnyShared&& other) noexcept : message(std::exchange(other.message, nullptr)) {}
    AnyShared& operator=(AnyShared other) noexcept {
        std::swap(message, other.message);
        return *this;
    }
    ~AnyShared() {
        if (message && --message->references == 0) delete message;
    }
    Message* Get() const { return message; }
    explicit operator bool() const { return message != nullptr; }
    friend bool operator==(const AnyShared& a, const AnyShared& b) { return a.message == b.message; }

private:
    Message* message = nullptr;
};

// A reference to a message, or none. Through a const reference nothing can be changed, and an absent message reads as
// one with all defaults, so configuration needs no tests. Through any other reference an absent message throws.
template <class T>
class Shared : public AnyShared {
public:
    Shared() = default;
    Shared(std::nullptr_t) {}
    explicit Shared(T* message) : AnyShared(message) {}
    explicit Shared(AnyShared message) : AnyShared(std::move(message)) {}
    template <class U>
    requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>) Shared(const Shared<U>& other)
        : AnyShared(other) {}

    T* get() { return static_cast<T*>(Get()); }
    const T* get() const { return static_cast<const T*>(Get()); }
    T* operator->() { return &**this; }
    const T* operator->() const { return &**this; }
    T& operator*() {
        if (!Get()) ThrowMissing(Class());
        return *get();
    }
    const T& operator*() const { return Get() ? *get() : DefaultInstance(); }
    T& Ensure() {  // makes an empty one when there is none
        if (!Get()) *this = Shared(new T);
        return *get();
    }

private:
    static const ClassInfo* Class() {
        if constexpr (std::is_same_v<T, Message>) {
            return nullptr;
        } else {
            return &T::Info;
        }
    }
    static const T& DefaultInstance() {
        if constexpr (std::is_abstract_v<T>) {
            ThrowMissing(Class());
        } else {
            static const T& instance = static_cast<const T&>(NewDefault(*Class()));
            return instance;
        }
    }
};

template <class T>
Shared<T> Make() {
    return Shared<T>(new T);
}
template <class T, class... Args>
Shared<T> Make(Args&&... args) {
    return Shared<T>(new T(std::forward<Args>(args)...));
}

}  // namespace protobuf

using protobuf::Shared;
