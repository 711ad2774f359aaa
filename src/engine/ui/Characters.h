// Texts as characters, for what edits them. What the player sees as one may be several: a Thai consonant with its
// marks, a flag, a family. Those are never cut apart.
#pragma once

#include <string>
#include <string_view>

namespace Characters {
std::u32string Of(std::string_view utf8);
std::string ToUtf8(std::u32string_view characters);
size_t Next(std::u32string_view text, size_t at);  // behind the one that begins there
size_t Previous(std::u32string_view text, size_t at);
std::u32string_view FirstOf(std::u32string_view text, size_t most);  // whole ones only
std::u32string_view WithoutBlanksAround(std::u32string_view text);   // invisible characters count as blanks
}  // namespace Characters
