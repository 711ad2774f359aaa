// A file held open for reading: its bytes stay the same when another one takes its name.
#pragma once

#include <optional>
#include <string>

class OpenFile {
public:
    explicit OpenFile(const std::string& path);  // throws nothing: see Size
    OpenFile(const OpenFile&) = delete;
    ~OpenFile();

    std::optional<size_t> Size() const;                                 // none: it could not be opened, or is no file
    std::optional<std::string> Read(size_t offset, size_t size) const;  // all of it or nothing; on any thread
    static std::optional<std::string> ReadWhole(const std::string& path);

private:
    int descriptor;
};
