// Tries something out: a copy of the process does it, and this one goes on as if nothing had happened.
#pragma once

#include <functional>
#include <string>

// Returns what `work` returns in the copy. The copy has device files of its own, no other threads, and two minutes.
// Throws std::runtime_error with the reason when it fails, writes an error into the log, crashes or takes longer.
std::string InACopy(const std::function<std::string()>& work);
