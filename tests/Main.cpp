// Each run of a test program has a folder of its own for what is saved.
#include <gtest/gtest.h>

#include "devtools/GameFolder.h"
#include "devtools/Kathmandu.h"

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    const GameFolder folder("tests");
    setenv("TMPDIR", folder.path.c_str(), 1);
    setenv("TEST_TMPDIR", (folder.path + "/").c_str(), 1);
    GoToKathmandu();
    return RUN_ALL_TESTS();
}
