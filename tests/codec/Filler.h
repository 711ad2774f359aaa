// Messages with made-up contents.
#pragma once

#include <random>
#include <string>
#include <vector>

#include "codec/Fields.h"
#include "codec/Registry.h"

namespace protobuf {

// Fills any message with values of every size, some fields left out.
class Filler {
public:
    enum Values { Extreme, Everyday };
    explicit Filler(unsigned seed, Values values = Extreme) : random(seed), values(values) {}

    void Fill(Message& message, int depth) {
        ForEachField(message.GetClass(), [&](const FieldInfo& field) {
            if (Below(4) >= (values == Everyday ? 2 : 1)) VisitMember(message, field, Put{*this, field, depth});
        });
    }

private:
    struct Put {
        Filler& filler;
        const FieldInfo& field;
        int depth;

        void operator()(bool& value) { value = true; }
        void operator()(uint8_t& value) { value = filler.Below(2) != 0; }
        void operator()(int32_t& value) {
            value = field.names ? field.names->values[filler.Below(field.names->count)].number
                                : static_cast<int32_t>(filler.Number());
        }
        void operator()(int64_t& value) { value = filler.Number(); }
        void operator()(float& value) { value = static_cast<float>(filler.Number()) / 7; }
        void operator()(double& value) { value = static_cast<double>(filler.Number()) / 7; }
        void operator()(Str& value) { value = filler.Text(); }
        void operator()(AnyShared& value) { value = filler.Make(field, depth); }
        template <class T, class A>
        void operator()(std::vector<T, A>& list) {
            for (int i = filler.Below(4); i > 0 && (depth > 0 || !field.element); --i) (*this)(list.emplace_back());
        }
        template <class K>
        void operator()(AnyTable<K>& table) {
            const FieldInfo& key = field.element->fields[field.keyIndex];
            for (int i = filler.Below(key.names ? key.names->count : filler.TableSize(depth)); i > 0 && depth > 0;
                 --i) {
                const AnyShared element = filler.Make(field, depth);
                const int number = key.names ? key.names->values[i].number : i;
                VisitMember(*element.Get(), key, [&](auto& value) {
                    if constexpr (std::is_same_v<std::remove_cvref_t<decltype(value)>, Str>) {
                        value = "some_key_" + std::to_string(number);
                    } else if constexpr (std::is_integral_v<std::remove_cvref_t<decltype(value)>>) {
                        value = static_cast<std::remove_cvref_t<decltype(value)>>(number);
                    }
                });
                AddByKey(table, element, field);
            }
        }
    };

    int Below(int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); }
    // Everyday messages have large tables, but only at the top.
    int TableSize(int depth) const { return values == Everyday && depth > 2 ? 3000 : 4; }
    std::string Text() {
        return std::string(static_cast<size_t>(Below(values == Extreme ? 40 : 20)), 'a') + "\xC3\xA9";
    }
    int64_t Number() {
        if (values == Everyday) return Below(10) == 0 ? Below(1000000) : Below(200);
        const auto bits = static_cast<int64_t>(random() | static_cast<uint64_t>(random()) << 32);
        return bits >> Below(64);
    }
    AnyShared Make(const FieldInfo& field, int depth) {
        const ClassInfo* type = field.element;
        if (type->polymorphic) {
            std::vector<const ClassInfo*> members;
            for (const ClassInfo* candidate : AllClasses()) {
                if (candidate->base == type && candidate->typeNumber != 0) members.push_back(candidate);
            }
            type = members[static_cast<size_t>(Below(static_cast<int>(members.size())))];
        }
        AnyShared message(type->create());
        if (depth > 0) Fill(*message.Get(), depth - 1);
        return message;
    }

    std::mt19937 random;
    Values values;
};

}  // namespace protobuf
