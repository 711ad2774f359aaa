// Immutable text or bytes with three states: null, empty and filled. Null and empty differ on the wire and in ==; most
// code asks only empty(), which is true for both. Up to 15 bytes are held in place, longer ones are shared by copies,
// also between threads.
#pragma once

#include <atomic>
#include <cstdint>
#include <cstring>
#include <new>
#include <string>
#include <string_view>
#include <utility>

#include "codec/Pool.h"

namespace protobuf {

class Str {
public:
    Str() : text{} { inPlace[15] = kNull; }
    Str(std::string_view text) { Set(text); }
    Str(const char* text) : Str(std::string_view(text)) {}
    Str(const std::string& text) : Str(std::string_view(text)) {}
    Str(const Str& other) {
        Take(other);
        if (IsLong()) text.block->references.fetch_add(1, std::memory_order_relaxed);
    }
    Str(Str&& other) noexcept {
        Take(other);
        other.inPlace[15] = kNull;
    }
    Str& operator=(Str other) noexcept {
        std::swap(text, other.text);
        return *this;
    }
    ~Str() { Release(); }

    // Without the temporary of an assignment: reading a message is a fifth faster. The text must not lie in this one.
    void Assign(std::string_view newText) {
        Release();
        Set(newText);
    }

    bool IsNull() const { return inPlace[15] == kNull; }
    bool empty() const { return size() == 0; }
    size_t size() const { return IsLong() ? text.size : IsNull() ? 0 : static_cast<size_t>(15 - inPlace[15]); }
    const char* c_str() const { return IsLong() ? text.block->Chars() : IsNull() ? "" : inPlace; }
    std::string_view view() const { return {c_str(), size()}; }
    std::string str() const { return std::string(view()); }
    operator std::string_view() const { return view(); }

    friend bool operator==(const Str& a, const Str& b) { return a.IsNull() == b.IsNull() && a.view() == b.view(); }
    friend bool operator==(const Str& a, std::string_view b) { return a.view() == b; }
    friend bool operator==(const Str& a, const char* b) { return a.view() == b; }
    friend bool operator==(const Str& a, const std::string& b) { return a.view() == b; }

    friend std::string operator+(std::string_view a, const Str& b) { return std::string(a).append(b.view()); }
    friend std::string operator+(const Str& a, std::string_view b) { return a.str().append(b); }

private:
    // The last byte tells the state: 15 less the length of a text in place, so that it also ends a full one.
    static constexpr char kNull = 0x40, kLong = 0x41;
    struct Block {
        std::atomic<uint32_t> references;
        char* Chars() { return reinterpret_cast<char*>(this + 1); }
    };
    struct Text {
        Block* block;
        uint32_t size, state;
    };
    union {
        char inPlace[16];
        Text text;
    };

    bool IsLong() const { return inPlace[15] == kLong; }
    void Take(const Str& other) { std::memcpy(inPlace, other.inPlace, sizeof inPlace); }
    void Release() {
        if (!IsLong()) return;
        std::atomic<uint32_t>& references = text.block->references;  // the only one needs no locked operation
        if (references.load(std::memory_order_acquire) == 1 ||
            references.fetch_sub(1, std::memory_order_acq_rel) == 1) {
            FreeBlock(text.block, sizeof(Block) + text.size + 1);
        }
    }
    void Set(std::string_view newText) {
        if (newText.size() <= 15) {
            std::memset(inPlace, 0, sizeof inPlace);
            if (!newText.empty()) std::memcpy(inPlace, newText.data(), newText.size());
            inPlace[15] = static_cast<char>(15 - newText.size());
            return;
        }
        Block* block = new (TakeBlock(sizeof(Block) + newText.size() + 1)) Block{1};
        std::memcpy(block->Chars(), newText.data(), newText.size());
        block->Chars()[newText.size()] = 0;
        text = {block, static_cast<uint32_t>(newText.size()), 0};
        inPlace[15] = kLong;
    }
};
static_assert(sizeof(Str) == 16);

}  // namespace protobuf
