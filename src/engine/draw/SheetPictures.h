// The file of a sheet's pictures, SHEET.pictures. Each is packed for itself, in the order of the sheet's list, so that
// one is read without the others:
//     "pictures" COUNT OFFSET...     32 bits each, least first; one offset more than there are pictures
// Without such a file the pictures are cut out of the page they were drawn on.
#pragma once

#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "engine/draw/Pixels.h"

// The folder or the bundle that has the files of some sheets.
class SheetFiles {
public:
    virtual ~SheetFiles() = default;
    static constexpr size_t kAll = std::string::npos;
    // On any thread; nothing if it cannot be read.
    virtual std::optional<std::string> Read(const std::string& name, size_t offset, size_t size) const = 0;
};

class SheetPictures {
public:
    struct Place {
        int number;  // in the sheet
        int x, y, width, height;
    };
    SheetPictures(std::string pageFile, std::shared_ptr<const SheetFiles> files)
        : pageFile(std::move(pageFile)), files(std::move(files)) {}
    Pixels Read(const Place& place) const;                   // on any thread
    bool ArePacked() const;                                  // else each takes as long as the whole page
    static std::string FileOf(const std::string& pageFile);  // the pictures of SHEET-NUMBER.png

private:
    void ReadOffsets() const;
    Pixels ReadFromPage(const Place& place) const;

    std::string pageFile;
    std::shared_ptr<const SheetFiles> files;
    mutable std::once_flag hasOffsets;
    mutable std::vector<uint32_t> offsets;  // none: there is only the page
};

std::string PackPictures(const std::vector<PixelBytes>& pictures);
