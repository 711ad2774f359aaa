#include "codec/Times.h"

#include "codec/Fields.h"

void protobuf::ForEachTime(Message& message, const std::function<void(int64_t&)>& call) {
    const auto goOn = [&](const AnyShared& below) {
        if (below) ForEachTime(*below.Get(), call);
    };
    ForEachField(message.GetClass(), [&](const FieldInfo& field) {
        VisitMember(message, field, [&](auto& member) {
            using T = std::remove_cvref_t<decltype(member)>;
            if constexpr (std::is_same_v<T, int64_t>) {
                if (field.isTime) call(member);
            } else if constexpr (std::is_same_v<T, List<int64_t>>) {
                for (int64_t& time : member) {
                    if (field.isTime) call(time);
                }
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
