#include "codec/Numbers.h"

#include "codec/Fields.h"

void protobuf::ForEachInt64(Message& message, const std::function<void(std::string_view, int64_t&)>& call) {
    const auto goOn = [&](const AnyShared& below) {
        if (below) ForEachInt64(*below.Get(), call);
    };
    ForEachField(message.GetClass(), [&](const FieldInfo& field) {
        VisitMember(message, field, [&](auto& member) {
            using T = std::remove_cvref_t<decltype(member)>;
            if constexpr (std::is_same_v<T, int64_t>) {
                call(field.name, member);
            } else if constexpr (std::is_same_v<T, List<int64_t>>) {
                for (int64_t& value : member) call(field.name, value);
            } else if constexpr (std::is_same_v<T, AnyShared>) {
                goOn(member);
            } else if constexpr (std::is_same_v<T, AnyMessageList::Elements>) {
                for (const AnyShared& element : member) goOn(element);
            } else if constexpr (requires { member.Entries(); }) {
                for (const auto& entry : member.Entries()) goOn(entry.value);
            }
        });
    });
}
