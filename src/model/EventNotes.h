// What an event has noted in its progress record under a name: a number, a flag, a list. The first call makes the note.
#pragma once

#include "codec/Codec.h"
#include "schema/progress.h"

inline AdditionalMetaProgressInfo& NoteOf(MetaGameProgress& progress, std::string_view name) {
    return progress.additionalProgressInfo.Ensure(name, &AdditionalMetaProgressInfo::id);
}
