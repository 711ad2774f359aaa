// Our message runtime against the classes that protoc generates, on the same configuration document.
#include <malloc.h>

#include "Bench.h"
#include "peer/config.pb.h"
#include "schema/config.h"
#include "tests/codec/Filler.h"

using namespace protobuf;

namespace {

Shared<GameConfig> Document() {
    Shared<GameConfig> config = Make<GameConfig>();
    Filler(1, Filler::Everyday).Fill(*config, 3);
    config->metaGames.Clear();  // the peer does not look into members of families
    config->miniGames.Clear();
    config->pets.Clear();
    return config;
}

void Run() {
    RegisterPolymorphicMessages();
    const Shared<GameConfig> ours = Document();
    const std::string bytes = MessageWriter::ToBytes(*ours);
    peer::tallowbay::gameconfig::GameConfig theirs;
    if (!theirs.ParseFromString(bytes)) throw std::runtime_error("the peer cannot read the document");
    Report("messages.document", static_cast<double>(bytes.size()) / 1e6, "MB");

    const auto compare = [](const std::string& name, const auto& our, const auto& their) {
        our(), their();
        Report("messages." + name, Ratio(31, our, their), "ratio", 1);
        Report("messages." + name + "_time", Median(31, [&] { return Milliseconds(our); }), "ms");
    };
    compare(
        "decode", [&] { MessageReader::Read<GameConfig>(bytes); },
        [&] {
            peer::tallowbay::gameconfig::GameConfig read;
            read.ParseFromString(bytes);
        });
    compare(
        "encode", [&] { MessageWriter::ToBytes(*ours); }, [&] { theirs.SerializeAsString(); });
    compare(
        "copy", [&] { ours->Clone(); }, [&] { peer::tallowbay::gameconfig::GameConfig copy(theirs); });

    // As in a game that has run for a while: the allocator keeps what is freed, which helps the peer most.
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    mallopt(M_TRIM_THRESHOLD, 256 << 20);
    const auto ourDecode = [&] { MessageReader::Read<GameConfig>(bytes); };
    const auto theirDecode = [&] {
        peer::tallowbay::gameconfig::GameConfig read;
        read.ParseFromString(bytes);
    };
    Report("messages.decode_in_grown_heap", Ratio(31, ourDecode, theirDecode), "ratio");
}
const BenchGroup group("messages", Run);

}  // namespace
