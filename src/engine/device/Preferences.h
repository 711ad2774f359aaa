// Small settings by name, kept in one file that only its owner may read. What changes in a frame is written at its end.
#pragma once

#include <concepts>
#include <string>

namespace Preferences {
template <class T>
concept WiderThanInt = std::integral<T> &&(sizeof(T) > sizeof(int));
std::string GetString(const std::string& key, const std::string& fallback = {});
int GetInt(const std::string& key, int fallback = 0);
void SetString(const std::string& key, const std::string& value);
void SetInt(const std::string& key, int value);
void SetInt(const std::string& key, WiderThanInt auto value) = delete;  // it would be cut: store a time as a text
bool Has(const std::string& key);
void Delete(const std::string& key);
// ---- By App
void Save();   // every frame
void Close();  // at the end of a run: the next one reads the file anew
}  // namespace Preferences
