#include "engine/net/Pictures.h"

#include <png.h>

#include <csetjmp>
#include <cstdio>

#include <jpeglib.h>

namespace {

constexpr unsigned kLargest = 2048;  // pixels a side

struct JpegMistake : jpeg_error_mgr {
    std::jmp_buf back;
    char text[JMSG_LENGTH_MAX];
};

// No object with a destructor lives here: a damaged file jumps out of the middle.
bool ReadJpeg(const std::string& file, std::vector<uint8_t>& rgb, jpeg_decompress_struct& jpeg, JpegMistake& mistake) {
    if (setjmp(mistake.back)) return false;
    jpeg_create_decompress(&jpeg);
    jpeg_mem_src(&jpeg, reinterpret_cast<const unsigned char*>(file.data()), file.size());
    jpeg_read_header(&jpeg, TRUE);
    if (jpeg.image_width > kLargest || jpeg.image_height > kLargest) {
        std::snprintf(mistake.text, sizeof mistake.text, "too large");
        return false;
    }
    jpeg.out_color_space = JCS_RGB;
    jpeg_start_decompress(&jpeg);
    const size_t row = size_t{3} * jpeg.output_width;
    rgb.resize(row * jpeg.output_height);
    while (jpeg.output_scanline < jpeg.output_height) {
        unsigned char* line = &rgb[row * jpeg.output_scanline];
        jpeg_read_scanlines(&jpeg, &line, 1);
    }
    if (mistake.num_warnings == 0) return true;  // the missing part of a file becomes grey with only a warning
    std::snprintf(mistake.text, sizeof mistake.text, "damaged");
    return false;
}

std::string JpegToPng(std::string& file) {
    std::vector<uint8_t> rgb;
    jpeg_decompress_struct jpeg{};
    JpegMistake mistake{};
    jpeg.err = jpeg_std_error(&mistake);
    mistake.error_exit = [](j_common_ptr info) {
        auto& self = static_cast<JpegMistake&>(*info->err);
        info->err->format_message(info, self.text);
        std::longjmp(self.back, 1);
    };
    mistake.output_message = [](j_common_ptr) {};
    const bool isRead = ReadJpeg(file, rgb, jpeg, mistake);
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = jpeg.output_width;
    image.height = jpeg.output_height;
    image.format = PNG_FORMAT_RGB;
    image.flags = PNG_IMAGE_FLAG_FAST;
    jpeg_destroy_decompress(&jpeg);
    if (!isRead) return std::string("not a picture: ") + mistake.text;

    std::string png(PNG_IMAGE_PNG_SIZE_MAX(image), '\0');
    png_alloc_size_t size = png.size();
    if (!png_image_write_to_memory(&image, png.data(), &size, 0, rgb.data(), 0, nullptr)) return image.message;
    png.resize(size);
    file = std::move(png);
    return {};
}

std::string CheckPng(const std::string& file) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) {
        return std::string("not a picture: ") + image.message;
    }
    if (image.width > kLargest || image.height > kLargest) {
        png_image_free(&image);
        return "not a picture: too large";
    }
    image.format = PNG_FORMAT_RGBA;
    std::vector<uint8_t> rgba(PNG_IMAGE_SIZE(image));
    const bool isRead = png_image_finish_read(&image, nullptr, rgba.data(), 0, nullptr) != 0;
    return isRead ? std::string() : std::string("not a picture: ") + image.message;
}

}  // namespace

std::string MakePng(std::string& file) {
    return file.starts_with("\xFF\xD8") ? JpegToPng(file) : CheckPng(file);
}
