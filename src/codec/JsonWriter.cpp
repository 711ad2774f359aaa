#include <charconv>
#include <cmath>
#include <cstdio>

#include "codec/Base64.h"
#include "codec/Fields.h"

namespace protobuf {
namespace {

class JsonWriter {
public:
    explicit JsonWriter(bool indented) : indented(indented) {}

    void WriteFields(const Message& message) {
        Open('{');
        ForEachField(message.GetClass(), [&](const FieldInfo& field) {
            VisitMember(message, field, FieldWriter{*this, field});
        });
        Close('}');
    }
    std::string Take() { return std::move(text); }

private:
    void Write(const Message& message) {
        const ClassInfo& type = message.GetClass();
        if (!type.base) return WriteFields(message);
        Open('{');
        Item(std::string("@") + type.name);  // a member of a family names its class
        WriteFields(message);
        Close('}');
    }

    struct FieldWriter {
        JsonWriter& json;
        const FieldInfo& field;

        template <class T>
        void operator()(const T& value) {
            if (value == static_cast<T>(field.defaultValue)) return;
            json.Item(field.name);
            json.Value(value, field);
        }
        void operator()(const Str& value) {
            if (value.IsNull()) return;
            json.Item(field.name);
            json.Value(value, field);
        }
        void operator()(const AnyShared& value) {
            if (!value) return;
            json.Item(field.name);
            json.Write(*value.Get());
        }
        template <class T, class A>
        void operator()(const std::vector<T, A>& list) {
            if (list.empty()) return;
            json.Item(field.name);
            json.Open('[');
            for (const T& element : list) {
                json.Item();
                json.Value(element, field);
            }
            json.Close(']');
        }
        template <class K>
        void operator()(const AnyTable<K>& table) {
            if (table.empty()) return;
            json.Item(field.name);
            json.Open('[');
            for (const auto& entry : table.Entries()) {
                json.Item();
                json.Write(*entry.value.Get());
            }
            json.Close(']');
        }
    };

    void Value(bool value, const FieldInfo&) { text += value ? "true" : "false"; }
    void Value(uint8_t value, const FieldInfo& field) { Value(value != 0, field); }
    void Value(int32_t value, const FieldInfo& field) {
        if (field.kind == Kind::UInt32) return Number(static_cast<uint32_t>(value));
        for (int i = 0; field.names && i < field.names->count; ++i) {
            if (field.names->values[i].number == value) return Quote(field.names->values[i].name);
        }
        Number(value);
    }
    void Value(int64_t value, const FieldInfo&) { Number(value); }
    void Value(float value, const FieldInfo&) { Real(value); }
    void Value(double value, const FieldInfo&) { Real(value); }
    void Value(const Str& value, const FieldInfo& field) {
        Quote(field.kind == Kind::Bytes ? ToBase64(value) : std::string(value));
    }
    void Value(const AnyShared& value, const FieldInfo&) { Write(*value.Get()); }

    template <class T>
    void Number(T value) {
        char digits[40];
        text.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
    }
    template <class T>
    void Real(T value) {  // JSON has no number for infinity and NaN
        if (std::isfinite(value)) return Number(value);
        Quote(std::isnan(value) ? "nan" : value > 0 ? "inf" : "-inf");
    }

    void Quote(std::string_view value) {
        text += '"';
        for (const char c : value) {
            if (c == '"' || c == '\\') {
                text += '\\';
                text += c;
            } else if (static_cast<unsigned char>(c) < 32) {
                char escaped[8];
                std::snprintf(escaped, sizeof escaped, "\\u%04x", c);
                text += escaped;
            } else {
                text += c;
            }
        }
        text += '"';
    }

    void Open(char bracket) {
        text += bracket;
        first = true;
        ++depth;
    }
    void Close(char bracket) {
        --depth;
        if (!first) NewLine();
        first = false;
        text += bracket;
    }
    void Item() {
        if (!first) text += indented ? "," : ", ";
        first = false;
        NewLine();
    }
    void Item(std::string_view name) {
        Item();
        Quote(name);
        text += ": ";
    }
    void NewLine() {
        if (!indented) return;
        text += '\n';
        text.append(static_cast<size_t>(depth) * 2, ' ');
    }

    std::string text;
    bool indented, first = true;
    int depth = 0;
};

}  // namespace

std::string ToJson(const Message& message, bool indented) {
    JsonWriter writer(indented);
    writer.WriteFields(message);
    return writer.Take();
}

}  // namespace protobuf
