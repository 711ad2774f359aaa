// Every class against an independent implementation of the wire format, and against damaged bytes.
#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>
#include <gtest/gtest.h>

#include <fstream>
#include <random>
#include <set>

#include "codec/Codec.h"
#include "codec/Fields.h"
#include "codec/Registry.h"
#include "tests/codec/Filler.h"

namespace pb = google::protobuf;
using namespace protobuf;

namespace {

// Whether it stands for members of a family whose type number nobody knows. It keeps their bytes as they came.
bool IsPlaceholder(const ClassInfo& type) {
    return type.base && type.typeNumber == 0;
}

bool HoldsFamilies(const ClassInfo& type, std::set<const ClassInfo*>& seen) {
    if (type.polymorphic || type.base) return true;
    if (!seen.insert(&type).second) return false;
    return std::any_of(type.fields, type.fields + type.count,
                       [&](const FieldInfo& field) { return field.element && HoldsFamilies(*field.element, seen); });
}

// All schema files as the other implementation understands them.
class Peer {
public:
    Peer() {
        std::ifstream in(SCHEMA_SET, std::ios::binary);
        pb::FileDescriptorSet files;
        files.ParseFromIstream(&in);
        for (const auto& file : files.file()) {
            if (file.name().rfind("google/", 0) == 0) continue;
            const pb::FileDescriptor* built = pool.BuildFile(file);
            for (int i = 0; i < built->message_type_count(); ++i)
                types[built->message_type(i)->name()] = built->message_type(i);
        }
    }
    std::unique_ptr<pb::Message> Create(const std::string& name) {
        return std::unique_ptr<pb::Message>(factory.GetPrototype(types.at(name))->New());
    }

private:
    pb::DescriptorPool pool{pb::DescriptorPool::generated_pool()};
    pb::DynamicMessageFactory factory{&pool};
    std::map<std::string, const pb::Descriptor*> types;
};

// Field by field: does the other's message hold what ours does? Empty: yes.
std::string Difference(const Message& ours, const pb::Message& theirs);

struct Compare {
    const FieldInfo& field;
    const pb::Message& theirs;
    const pb::Reflection& access = *theirs.GetReflection();
    const pb::FieldDescriptor* other = theirs.GetDescriptor()->FindFieldByName(field.name);

    int64_t Whole(int index) const {
        const bool list = index >= 0;
        switch (other->cpp_type()) {
            case pb::FieldDescriptor::CPPTYPE_BOOL:
                return list ? access.GetRepeatedBool(theirs, other, index) : access.GetBool(theirs, other);
            case pb::FieldDescriptor::CPPTYPE_INT32:
                return list ? access.GetRepeatedInt32(theirs, other, index) : access.GetInt32(theirs, other);
            case pb::FieldDescriptor::CPPTYPE_UINT32:
                return static_cast<int32_t>(access.GetUInt32(theirs, other));
            case pb::FieldDescriptor::CPPTYPE_UINT64:
                return static_cast<int64_t>(access.GetUInt64(theirs, other));
            case pb::FieldDescriptor::CPPTYPE_ENUM:
                return list ? access.GetRepeatedEnumValue(theirs, other, index) : access.GetEnumValue(theirs, other);
            default:
                return list ? access.GetRepeatedInt64(theirs, other, index) : access.GetInt64(theirs, other);
        }
    }
    std::string Element(const AnyShared& value, int index) const {
        return Difference(*value.Get(), access.GetRepeatedMessage(theirs, other, index));
    }

    template <class T>
    std::string operator()(const T& value) const {
        if constexpr (std::is_same_v<T, float>) {
            return value == access.GetFloat(theirs, other) ? "" : "differs";
        } else if constexpr (std::is_same_v<T, double>) {
            return value == access.GetDouble(theirs, other) ? "" : "differs";
        } else {
            return static_cast<int64_t>(value) == Whole(-1) ? "" : "differs";
        }
    }
    std::string operator()(const Str& value) const {
        if (value.IsNull() == access.HasField(theirs, other)) return "is there in one only";
        return value == access.GetString(theirs, other) ? "" : "differs";
    }
    std::string operator()(const AnyShared& value) const {
        if (!value == access.HasField(theirs, other)) return "is there in one only";
        return value ? Difference(*value.Get(), access.GetMessage(theirs, other)) : "";
    }
    template <class T, class A>
    std::string operator()(const std::vector<T, A>& list) const {
        if (static_cast<int>(list.size()) != access.FieldSize(theirs, other)) return "has another length";
        for (size_t i = 0; i < list.size(); ++i) {
            const int index = static_cast<int>(i);
            std::string wrong;
            if constexpr (std::is_same_v<T, AnyShared>) {
                wrong = Element(list[i], index);
            } else if constexpr (std::is_same_v<T, Str>) {
                if (list[i] != access.GetRepeatedString(theirs, other, index)) wrong = "differs";
            } else {
                if (static_cast<int64_t>(list[i]) != Whole(index)) wrong = "differs";
            }
            if (!wrong.empty()) return wrong;
        }
        return "";
    }
    template <class K>
    std::string operator()(const AnyTable<K>& table) const {
        if (static_cast<int>(table.size()) != access.FieldSize(theirs, other)) return "has another length";
        int index = 0;
        for (const auto& entry : table.Entries()) {
            if (const std::string wrong = Element(entry.value, index++); !wrong.empty()) return wrong;
        }
        return "";
    }
};

std::string Difference(const Message& ours, const pb::Message& theirs) {
    std::string difference;
    if (!theirs.GetReflection()->GetUnknownFields(theirs).empty()) return "unknown fields";
    ForEachField(ours.GetClass(), [&](const FieldInfo& field) {
        if (!difference.empty()) return;
        const std::string wrong = VisitMember(ours, field, Compare{field, theirs});
        if (!wrong.empty()) difference = std::string(field.name) + " " + wrong;
    });
    return difference;
}

AnyShared Filled(const ClassInfo& type, unsigned seed, int depth) {
    AnyShared message(type.create());
    Filler(seed).Fill(*message.Get(), depth);
    return message;
}

TEST(Peer, ReadsWhatWeWriteAndWritesWhatWeRead) {
    RegisterPolymorphicMessages();
    Peer peer;
    int compared = 0;
    for (const ClassInfo* type : AllClasses()) {
        std::set<const ClassInfo*> seen;
        if (HoldsFamilies(*type, seen)) continue;
        ++compared;
        for (unsigned seed = 1; seed <= 3; ++seed) {
            const AnyShared ours = Filled(*type, seed, 2);
            const std::unique_ptr<pb::Message> theirs = peer.Create(type->name);
            ASSERT_TRUE(theirs->ParseFromString(MessageWriter::ToBytes(*ours.Get()))) << type->name;
            ASSERT_EQ(Difference(*ours.Get(), *theirs), "") << type->name;
            const AnyShared back(type->create());
            MessageReader::MergeFrom(*back.Get(), theirs->SerializeAsString());
            ASSERT_TRUE(back.Get()->Equals(*ours.Get())) << type->name;
        }
    }
    EXPECT_GT(compared, 400);
}

// Copies, JSON and bytes of every class, families included, hold the same.
TEST(EveryClass, LosesNothingOnAnyWay) {
    RegisterPolymorphicMessages();
    for (const ClassInfo* type : AllClasses()) {
        if (!type->create || IsPlaceholder(*type)) continue;
        const AnyShared message = Filled(*type, 7, 2);
        const std::string bytes = MessageWriter::ToBytes(*message.Get());
        const AnyShared fromJson(type->create()), fromBytes(type->create());
        MergeFromJson(*fromJson.Get(), ToJson(*message.Get()));
        MessageReader::MergeFrom(*fromBytes.Get(), bytes);
        const Shared<Message> copy = message.Get()->CloneMessage();
        for (const Message* other : {fromJson.Get(), fromBytes.Get(), copy.Get()}) {
            ASSERT_TRUE(other->Equals(*message.Get())) << type->name;
            ASSERT_EQ(MessageWriter::ToBytes(*other), bytes) << type->name;
        }
    }
}

// Whatever comes in ends in an exception or a whole message. This program runs under sanitizers.
TEST(EveryClass, SurvivesDamagedBytes) {
    RegisterPolymorphicMessages();
    std::mt19937 random(5);
    int whole = 0, refused = 0;
    const auto read = [&](const ClassInfo& type, std::string_view bytes) {
        const AnyShared message(type.create());
        try {
            MessageReader::MergeFrom(*message.Get(),
                                     std::string(bytes));  // an own block, so that no byte beyond is read
            MessageWriter::ToBytes(*message.Get());
            ++whole;
        } catch (const ParseError&) {
            ++refused;
        }
    };
    for (const ClassInfo* type : AllClasses()) {
        if (!type->create) continue;
        const std::string bytes = MessageWriter::ToBytes(*Filled(*type, 3, 1).Get()).substr(0, 400);
        for (size_t length = 0; length < bytes.size(); ++length) read(*type, std::string_view(bytes).substr(0, length));
        for (int i = 0; i < 100 && !bytes.empty(); ++i) {
            std::string damaged = bytes;
            for (int k = 0; k < 3; ++k) damaged[random() % damaged.size()] = static_cast<char>(random());
            read(*type, damaged);
        }
    }
    EXPECT_GT(whole, 1000);
    EXPECT_GT(refused, 1000);
}

TEST(Families, AnUnknownMemberIsKeptAsItCame) {
    RegisterPolymorphicMessages();
    // GameConfig.pets (26): type 999 with two bytes of its own, and the base's petId.
    const std::string bytes("\xD2\x01\x10\xF8\xA3\xE8\x03\xE7\x07\xF2\xA3\xE8\x03\x02\x08\x01\x0A\x01\x61", 19);
    for (const ClassInfo* type : AllClasses()) {
        if (std::string_view(type->name) != "GameConfig") continue;
        const AnyShared config(type->create()), fromJson(type->create());
        MessageReader::MergeFrom(*config.Get(), bytes);
        EXPECT_EQ(MessageWriter::ToBytes(*config.Get()), bytes);
        MergeFromJson(*fromJson.Get(), ToJson(*config.Get()));
        EXPECT_EQ(MessageWriter::ToBytes(*fromJson.Get()), bytes);
    }
}

}  // namespace
