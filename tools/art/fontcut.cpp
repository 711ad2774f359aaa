// fontcut COLLECTION FAMILY OUT
// Takes one font out of a collection: with all its characters, without their forms for other regions and for columns.
#include <hb-subset.h>

#include <fstream>
#include <iostream>
#include <memory>
#include <string_view>

namespace {

template <auto Free>
struct FreesBy {
    template <class T>
    void operator()(T* one) const {
        Free(one);
    }
};
using Blob = std::unique_ptr<hb_blob_t, FreesBy<hb_blob_destroy>>;
using Face = std::unique_ptr<hb_face_t, FreesBy<hb_face_destroy>>;
using Input = std::unique_ptr<hb_subset_input_t, FreesBy<hb_subset_input_destroy>>;

Face FindFace(hb_blob_t* collection, std::string_view family) {
    for (unsigned i = 0; i < hb_face_count(collection); ++i) {
        Face face(hb_face_create(collection, i));
        char name[256];
        unsigned length = sizeof name;
        hb_ot_name_get_utf8(face.get(), HB_OT_NAME_ID_FONT_FAMILY, HB_LANGUAGE_INVALID, &length, name);
        if (family == std::string_view(name, length)) return face;
    }
    return nullptr;
}

}  // namespace

int main(int argc, char** argv) {
    if (argc != 4) return std::cerr << "fontcut COLLECTION FAMILY OUT\n", 1;
    const Blob collection(hb_blob_create_from_file(argv[1]));
    const Face whole = FindFace(collection.get(), argv[2]);
    if (!whole) return std::cerr << argv[1] << " has no font " << argv[2] << "\n", 1;
    const Input input(hb_subset_input_create_or_fail());
    hb_face_collect_unicodes(whole.get(), hb_subset_input_unicode_set(input.get()));
    hb_set_t* features = hb_subset_input_set(input.get(), HB_SUBSET_SETS_LAYOUT_FEATURE_TAG);
    for (const char* unused : {"locl", "vert", "vrt2"}) hb_set_del(features, hb_tag_from_string(unused, 4));
    hb_subset_input_set_flags(input.get(), HB_SUBSET_FLAGS_NO_HINTING);  // the game draws without
    const Face cut(hb_subset_or_fail(whole.get(), input.get()));
    if (!cut) return std::cerr << argv[1] << " cannot be cut\n", 1;
    const Blob font(hb_face_reference_blob(cut.get()));
    unsigned size = 0;
    const char* data = hb_blob_get_data(font.get(), &size);
    std::ofstream out(argv[3], std::ios::binary);
    if (!out.write(data, size).flush()) return std::cerr << "cannot write " << argv[3] << "\n", 1;
    return 0;
}
