// What an event has noted in its progress record under a name: a number, a flag, a list. The first call makes the note.
#pragma once

#include "codec/Codec.h"
#include "schema/progress.h"

inline AdditionalMetaProgressInfo& NoteOf(MetaGameProgress& progress, std::string_view name) {
    if (AdditionalMetaProgressInfo* known = progress.additionalProgressInfo.Find(name)) return *known;
    auto added = protobuf::Make<AdditionalMetaProgressInfo>();
    added->id = name;
    progress.additionalProgressInfo.Put(name, added);
    return *progress.additionalProgressInfo.Find(name);
}
