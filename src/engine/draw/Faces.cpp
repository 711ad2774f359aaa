#include "engine/draw/Faces.h"

#include <hb-ft.h>

#include <deque>
#include <mutex>

#include "engine/device/Log.h"
#include "engine/device/Resources.h"
#include "engine/device/Threads.h"

namespace {

struct FontFile {
    const char* file;
    float bolder = 0;
};

// Titles begin with the first, other texts with the third. The languages of the game share no letters but the Latin
// ones, so one order serves them all. The others are for what players write.
const std::vector<FontFile> kFonts = {
    {"lilita-one-latin-400-normal.woff2"},
    {"lilita-one-latin-ext-400-normal.woff2"},
    {"baloo-2-latin-800-normal.woff2"},
    {"baloo-2-latin-ext-800-normal.woff2"},
    {"mitr-thai-600-normal.woff2"},
    {"baloo-2-vietnamese-800-normal.woff2"},
    {"baloo-2-devanagari-800-normal.woff2"},
    {"manrope-cyrillic-800-normal.woff2", 0.02f},
    {"manrope-cyrillic-ext-800-normal.woff2", 0.02f},
    {"manrope-greek-800-normal.woff2", 0.02f},
    {"baloo-bhaijaan-2-arabic-800-normal.woff2"},
    {"rubik-hebrew-800-normal.woff2"},
    {"NotoSansCJKtc-Bold.otf", 0.018f},
    {"noto-emoji-emoji-700-normal.woff2", 0.02f},
};
constexpr size_t kFirstOfBody = 2;

struct Chains {
    std::deque<Face> faces;
    std::map<std::string, std::vector<int>, std::less<>> byName;
    struct ForCharacter {
        const std::vector<int>* chain;
        char32_t character;
        bool operator==(const ForCharacter&) const = default;
    };
    struct Hash {
        size_t operator()(const ForCharacter& key) const {
            return std::hash<const void*>()(key.chain) * 31 + key.character;
        }
    };
    std::unordered_map<ForCharacter, int, Hash> found;
};
Chains& chains() {
    static Chains& all = *new Chains;
    return all;
}

int NumberOf(const std::string& file, const FontFile& font) {
    std::deque<Face>& faces = chains().faces;
    for (size_t i = 0; i < faces.size(); ++i) {
        if (faces[i].file == file) return static_cast<int>(i);
    }
    faces.push_back({file, font.bolder});
    return static_cast<int>(faces.size()) - 1;
}

std::mutex opening;  // FreeType's rule: one thread at a time opens or closes a face
struct Closes {
    void operator()(FT_Face face) const {
        std::lock_guard guard(opening);
        FT_Done_Face(face);
    }
};
using OpenedFace = std::unique_ptr<FT_FaceRec, Closes>;

OpenedFace OpenFace(const std::string& path) {  // on any thread
    std::lock_guard guard(opening);
    FT_Face face = nullptr;
    FT_New_Face(Faces::Library(), path.c_str(), 0, &face);
    return OpenedFace(face);
}

void Take(Face& face, OpenedFace opened) {
    face.tried = true;
    face.outlines = opened.release();
    if (!face.outlines) {
        Log::Write(Log::Error, "font " + face.file + " is missing or damaged");
        return;
    }
    hb_face_t* tables = hb_ft_face_create_referenced(face.outlines);
    face.shaping = hb_font_create(tables);
    hb_font_set_scale(face.shaping, kShapingUnits, kShapingUnits);
    hb_face_destroy(tables);
}

bool Open(Face& face) {
    if (!face.tried) Take(face, OpenFace(face.file));
    return face.outlines != nullptr;
}

bool Has(int number, char32_t character) {
    Face& face = chains().faces[static_cast<size_t>(number)];
    return Open(face) && FT_Get_Char_Index(face.outlines, character) != 0;
}

// Characters that change the one before them: accents, and those that join emoji or give them their colour.
bool IsMark(char32_t character) {
    return (character >= 0x300 && character < 0x370) || character == 0x200D ||
           (character >= 0xFE00 && character < 0xFE10) || (character >= 0x1F3FB && character < 0x1F400);
}

}  // namespace

FT_Library Faces::Library() {
    static const FT_Library library = [] {
        FT_Library opened = nullptr;
        if (FT_Init_FreeType(&opened) != 0) throw std::runtime_error("FreeType does not start");
        return opened;
    }();
    return library;
}

void Faces::SetChains(const std::string& folder) {
    Chains& all = chains();
    all.byName.clear();
    all.found.clear();
    for (size_t i = 0; i < kFonts.size(); ++i) {
        const int number = NumberOf(Resources::Folder() + "/" + folder + "/" + kFonts[i].file, kFonts[i]);
        all.byName["title"].push_back(number);
        if (i >= kFirstOfBody) all.byName["body"].push_back(number);
    }
    for (Face& face : all.faces) face.ordered = false;  // what another run ordered never came
}

bool Faces::OpenNext() {
    for (const int number : chains().byName["title"]) {  // the chain for titles has all fonts
        Face& face = Get(number);
        if (face.tried) continue;
        if (std::exchange(face.ordered, true)) return true;  // it is on its way
        Background::Run([file = face.file] { return OpenFace(file); },
                        [&face](OpenedFace opened) {
                            if (!face.tried) Take(face, std::move(opened));  // else a text has opened it meanwhile
                        });
        return true;
    }
    return false;
}

int Faces::For(char32_t character, std::string_view chainName, int previous) {
    if (previous >= 0 && IsMark(character) && Has(previous, character)) return previous;
    auto& byName = chains().byName;
    auto chain = byName.find(chainName);
    if (chain == byName.end()) {
        const auto body = byName.find("body");
        if (body == byName.end()) return -1;
        Log::Write(Log::Error, "a text style asks for the unknown font " + std::string(chainName));
        chain = byName.emplace(chainName, body->second).first;
    }
    const auto [known, isNew] = chains().found.try_emplace({&chain->second, character}, -1);
    if (!isNew) return known->second;
    for (const int number : chain->second) {
        if (Has(number, character)) return known->second = number;
    }
    for (const int number : chain->second) {  // nobody has it: an empty box
        if (chains().faces[static_cast<size_t>(number)].outlines) known->second = number;
    }
    return known->second;
}

Face& Faces::Get(int number) {
    return chains().faces[static_cast<size_t>(number)];
}
