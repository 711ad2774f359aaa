// What the build makes of a schema, compiled.
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

namespace {

// The base of a family is written by hand, and its members stand in the same schema file.
TEST(Generator, AHandWrittenClassMayBeBuiltOnInItsOwnFile) {
    std::string name = testing::TempDir() + "schema-XXXXXX";
    const std::filesystem::path folder = mkdtemp(name.data());
    std::filesystem::create_directories(folder / "schema");
    std::ofstream(folder / "shapes.proto") << R"(syntax = "proto2";
package tallowbay.shapes;
import "options.proto";
message Drawing { repeated Shape shapes = 1; }
message Shape {
    option (schema.poly) = true;
    option (schema.code) = "Shape.h";
    optional string name = 1;
}
message Circle {
    option (schema.base) = "Shape";
    option (schema.type) = 101;
    optional int32 radius = 10;
})";
    std::ofstream(folder / "Shape.h") << R"(#pragma once
#include "codec/Containers.h"
#include "codec/Descriptor.h"
#include "schema/forward/shapes.h"
namespace tallowbay::shapes {
class Shape : public protobuf::Message {
public:
    bool IsNamed() const { return !name.empty(); }
#include "schema/Shape.fields.inc"
};
}
)";
    std::ofstream(folder / "use.cpp") << R"(#include "schema/shapes.cpp"
bool Use(const Circle& circle) { return circle.IsNamed() && circle.radius > 0; }
)";
    const std::string command = "cd '" + folder.string() + "' && protoc -I. -I'" SOURCE_FOLDER "/src/schema' " +
                                "--include_imports --include_source_info -o all.pb shapes.proto && '" MESSAGE_GENERATOR
                                "' all.pb schema && '" COMPILER "' -std=c++20 -fsyntax-only -I. -I'" SOURCE_FOLDER
                                "/src' use.cpp";
    EXPECT_EQ(std::system(command.c_str()), 0);
    std::filesystem::remove_all(folder);
}

// Two developers who each add a member at the same time take the same next number, and nothing else would tell them.
TEST(Generator, TwoOfAFamilyCannotHaveOneNumber) {
    std::string name = testing::TempDir() + "schema-XXXXXX";
    const std::filesystem::path folder = mkdtemp(name.data());
    std::filesystem::create_directories(folder / "schema");
    std::ofstream(folder / "shapes.proto") << R"(syntax = "proto2";
package tallowbay.shapes;
import "options.proto";
message Shape { option (schema.poly) = true; }
message Circle { option (schema.base) = "Shape"; option (schema.type) = 101; }
message Square { option (schema.base) = "Shape"; option (schema.type) = 101; }
message Star { option (schema.base) = "Shape"; option (schema.type) = 102; })";
    const std::string command = "cd '" + folder.string() + "' && protoc -I. -I'" SOURCE_FOLDER "/src/schema' " +
                                "--include_imports --include_source_info -o all.pb shapes.proto && '" MESSAGE_GENERATOR
                                "' all.pb schema 2>errors; grep -q 'Circle and Square.*103' errors";
    EXPECT_EQ(std::system(command.c_str()), 0);
    std::filesystem::remove_all(folder);
}

}  // namespace
