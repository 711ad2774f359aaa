// The player's record stands in the context. A login replaces it as a whole, a copy that comes with one of the server's
// answers in parts: then those who keep something of it begin anew. They are named in src/start, which knows them all.
#pragma once

class GlobalContext;

void OnRecordReplaced(GlobalContext& context, bool isBoardNew);
