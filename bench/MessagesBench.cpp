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

// A program that has run for a while keeps what was freed. One that has just begun gets fresh pages for each document,
// which costs the peer most. Whoever starts the bench may have set the allocator, so both are set here.
void KeepFreedMemory(bool on) {
    mallopt(M_MMAP_THRESHOLD, on ? 1 << 30 : 128 << 10);
    mallopt(M_TRIM_THRESHOLD, on ? 1 << 30 : 128 << 10);
    mallopt(M_TOP_PAD, on ? 16 << 20 : 0);
    malloc_trim(0);
}

void Run() {
    RegisterPolymorphicMessages();
    const Shared<GameConfig> ours = Document();
    const std::string bytes = MessageWriter::ToBytes(*ours);
    peer::tallowbay::gameconfig::GameConfig theirs;
    if (!theirs.ParseFromString(bytes)) throw std::runtime_error("the peer cannot read the document");
    Report("messages.document", static_cast<double>(bytes.size()) / 1e6, "MB");

    const auto compare = [](const std::string& name, double limit, const auto& our, const auto& their) {
        our(), their();
        Report("messages." + name, Ratio(31, our, their), "ratio", limit);
        Report("messages." + name + "_time", Median(31, [&] { return Milliseconds(our); }), "ms");
    };
    for (const bool keeps : {false, true}) {
        KeepFreedMemory(keeps);
        const std::string heap = keeps ? "_in_grown_heap" : "";
        compare(
            "decode" + heap, 0.45, [&] { MessageReader::Read<GameConfig>(bytes); },
            [&] {
                peer::tallowbay::gameconfig::GameConfig read;
                read.ParseFromString(bytes);
            });
        compare(
            "encode" + heap, 0.9, [&] { MessageWriter::ToBytes(*ours); }, [&] { theirs.SerializeAsString(); });
        compare(
            "copy" + heap, 0.5, [&] { ours->Clone(); }, [&] { peer::tallowbay::gameconfig::GameConfig copy(theirs); });
    }
}
const BenchGroup group("messages", Run);

}  // namespace
