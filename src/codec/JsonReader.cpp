#include <charconv>
#include <cmath>
#include <limits>

#include "codec/Base64.h"
#include "codec/Fields.h"
#include "codec/Wire.h"

namespace protobuf {
namespace {

class JsonReader {
public:
    explicit JsonReader(std::string_view text) : start(text.data()), at(start), end(start + text.size()) {}

    void ReadWhole(Message& message) {
        Read(message, message.GetClass());
        if (Peek()) Fail("text after the end");
    }

private:
    struct FieldReader {
        JsonReader& json;
        const FieldInfo& field;
        template <class T>
        void operator()(T& value) {
            json.Value(value, field);
        }
        template <class T, class A>
        void operator()(std::vector<T, A>& list) {
            json.Elements([&] { AddRead(list, [&](T& element) { json.Value(element, field); }); });
        }
        template <class K>
        void operator()(AnyTable<K>& table) {
            json.Elements([&] {
                AnyShared element;
                json.Value(element, field);
                AddByKey(table, element, field);
            });
        }
    };

    void Read(Message& message, const ClassInfo& type) {
        if (++depth > kMaxDepth) Fail("nested too deeply");
        Need('{');
        if (!Take('}')) {
            do ReadField(message, type);
            while (Take(','));
            Need('}');
        }
        --depth;
    }

    void ReadField(Message& message, const ClassInfo& type) {
        const std::string name = Text();
        Need(':');
        const FieldInfo* found = nullptr;
        ForEachField(type, [&](const FieldInfo& field) {
            if (!found && name == field.name) found = &field;
        });
        if (!found) Fail(std::string(type.name) + " has no field " + name);
        try {
            VisitMember(message, *found, FieldReader{*this, *found});
        } catch (const ParseError& error) {
            throw ParseError(name + (std::strchr(error.what(), ':') ? "." : ": ") + error.what());
        }
    }

    template <class Read>
    void Elements(Read&& read) {
        Need('[');
        if (Take(']')) return;
        do {
            Peek();
            read();
        } while (Take(','));
        Need(']');
    }

    void Value(bool& value, const FieldInfo&) {
        Peek();
        const std::string_view rest(at, static_cast<size_t>(end - at));
        value = rest.starts_with("true");
        if (!value && !rest.starts_with("false")) Fail("expected true or false");
        at += value ? 4 : 5;
    }
    void Value(uint8_t& value, const FieldInfo& field) {
        bool flag;
        Value(flag, field);
        value = flag;
    }
    void Value(int32_t& value, const FieldInfo& field) {
        if (field.names && Peek() == '"') {
            const std::string name = Text();
            const auto number = NumberOf(*field.names, name);
            if (!number) Fail(std::string(field.names->name) + " has no member " + name);
            value = *number;
        } else if (field.kind == Kind::UInt32) {
            value = static_cast<int32_t>(Number<uint32_t>());
        } else {
            value = Number<int32_t>();
        }
    }
    void Value(int64_t& value, const FieldInfo&) { value = Number<int64_t>(); }
    void Value(float& value, const FieldInfo&) { value = Real<float>(); }
    void Value(double& value, const FieldInfo&) { value = Real<double>(); }
    void Value(Str& value, const FieldInfo& field) {
        std::string text = Text(), bytes;
        if (field.kind == Kind::Bytes) {
            if (!FromBase64(text, bytes)) Fail("expected base64");
            text = std::move(bytes);
        }
        value = text;
    }
    void Value(AnyShared& value, const FieldInfo& field) {
        const ClassInfo* type = field.element;
        if (!type->polymorphic) {
            if (!value) value = AnyShared(type->create());
            return Read(*value.Get(), *type);
        }
        Need('{');
        const std::string name = Text();
        Need(':');
        const ClassInfo* member = name.starts_with('@') ? PolymorphismRegistry::Find(*type, name.substr(1)) : nullptr;
        if (!member) Fail(std::string(type->name) + " has no member class " + name);
        value = AnyShared(member->create());
        Read(*value.Get(), *member);
        Need('}');
    }

    template <class T>
    T Number() {
        Peek();
        T value{};
        const auto [next, error] = std::from_chars(at, end, value);
        if (error != std::errc()) Fail("expected a number");
        at = next;
        return value;
    }
    template <class T>
    T Real() {
        if (Peek() != '"') return Number<T>();
        const std::string word = Text();
        if (word == "nan") return std::numeric_limits<T>::quiet_NaN();
        if (word != "inf" && word != "-inf") Fail("expected a number");
        return word == "inf" ? std::numeric_limits<T>::infinity() : -std::numeric_limits<T>::infinity();
    }

    std::string Text() {
        Need('"');
        std::string text;
        while (at != end && *at != '"') {
            if (*at != '\\') {
                text += *at++;
                continue;
            }
            if (++at == end) break;
            Escape(text, *at++);
        }
        Need('"');
        return text;
    }
    void Escape(std::string& text, char c) {
        static constexpr std::string_view from = "nrtbf", to = "\n\r\t\b\f";
        if (const size_t known = from.find(c); known != from.npos) {
            text += to[known];
        } else if (c == 'u') {
            uint32_t code = Hex4();
            if (code >= 0xD800 && code < 0xDC00 && end - at > 1 && at[0] == '\\' && at[1] == 'u') {
                at += 2;
                code = 0x10000 + ((code - 0xD800) << 10) + (Hex4() - 0xDC00);
            }
            AppendUtf8(text, code);
        } else {
            text += c;
        }
    }
    uint32_t Hex4() {
        uint32_t code = 0;
        if (end - at < 4 || std::from_chars(at, at + 4, code, 16).ptr != at + 4)
            Fail("expected four hexadecimal digits");
        at += 4;
        return code;
    }
    static void AppendUtf8(std::string& text, uint32_t code) {
        const auto tail = [&](int shift) { text += static_cast<char>(0x80 | (code >> shift & 0x3F)); };
        if (code < 0x80) {
            text += static_cast<char>(code);
        } else if (code < 0x800) {
            text += static_cast<char>(0xC0 | code >> 6);
            tail(0);
        } else if (code < 0x10000) {
            text += static_cast<char>(0xE0 | code >> 12);
            tail(6), tail(0);
        } else {
            text += static_cast<char>(0xF0 | (code >> 18 & 7));
            tail(12), tail(6), tail(0);
        }
    }

    char Peek() {
        while (at != end && (*at == ' ' || *at == '\n' || *at == '\r' || *at == '\t')) ++at;
        return at == end ? 0 : *at;
    }
    bool Take(char c) {
        if (Peek() != c) return false;
        ++at;
        return true;
    }
    void Need(char c) {
        if (!Take(c)) Fail(std::string("expected ") + c);
    }
    [[noreturn]] void Fail(const std::string& what) {
        const auto line = std::count(start, at, '\n') + 1;
        throw ParseError(what + " (line " + std::to_string(line) + ")");
    }

    const char *start, *at, *end;
    int depth = 0;
};

}  // namespace

void MergeFromJson(Message& message, std::string_view json) {
    try {
        JsonReader(json).ReadWhole(message);
    } catch (const ParseError& error) {
        throw ParseError(std::string(message.GetClass().name) + "." + error.what());
    }
}

}  // namespace protobuf
