/*
 * Converts a model file whole, to show that it is good, and then cut short at several lengths,
 * where the error must begin with the name the caller gave.
 */
#include <gtest/gtest.h>

#include "platform/system/Files.h"
#include "platform/system/Folders.h"
#include "tools/media/Model.h"

using namespace Platform;

TEST(Models, ABrokenFileIsNamed) {
    const std::string whole = *Files::ReadAll(Folders::Content() + "/../art/built-in/harvest/shapes.glb");
    ASSERT_TRUE(Media::ConvertModel("harvest/shapes.glb", whole));
    // A GLB file opens with a header of 12 bytes and a chunk header of 8, so 19 bytes end one
    // short of both.
    for (const size_t length : {size_t(0), size_t(19), size_t(5000), whole.size() - 9}) {
        const auto read =
            Media::ConvertModel("harvest/shapes.glb", std::string_view(whole).substr(0, length));
        EXPECT_FALSE(read);
        EXPECT_TRUE(read.Error().starts_with("harvest/shapes.glb: ")) << read.Error();
    }
}
