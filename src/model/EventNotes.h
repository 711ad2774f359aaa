// What an event has noted in its progress record under a name: a number, a flag, a list. In a record that can be
// changed the first call makes the note; in others an empty one stands for what is not there.
#pragma once

#include "codec/Codec.h"
#include "schema/model_types.h"
#include "schema/progress.h"

using EventNote = AdditionalMetaProgressInfoKey;  // the names that several events use

inline constexpr const char* kCompletedLandNote = "CompletedLand";  // the land that was completed during a run
inline constexpr const char* kUntakenPointsNote = "LastTime";       // points of the run before that were not taken
inline constexpr const char* kSettledNote = "Settled";              // what was reached at the end has been paid

inline AdditionalMetaProgressInfo& NoteOf(MetaGameProgress& progress, std::string_view name) {
    return progress.additionalProgressInfo.Ensure(name, &AdditionalMetaProgressInfo::id);
}
inline const AdditionalMetaProgressInfo& NoteOf(const MetaGameProgress& progress, std::string_view name) {
    static const AdditionalMetaProgressInfo none;
    const AdditionalMetaProgressInfo* note = progress.additionalProgressInfo.Find(name);
    return note ? *note : none;
}
auto& NoteOf(auto& progress, EventNote name) {
    return NoteOf(progress, protobuf::NameOf(name));
}
