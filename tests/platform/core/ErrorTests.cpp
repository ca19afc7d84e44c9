/*
 * Checks that ErrorAs finds a stored exception under its exact type alone, and that Describe names
 * type and text.
 */
#include <gtest/gtest.h>

#include "platform/core/Error.h"

using namespace Platform;

TEST(Error, IsToldApartByItsExactType) {
    const auto error = std::make_exception_ptr(ArgumentNull("name"));
    ASSERT_TRUE(ErrorAs<ArgumentNull>(error));
    EXPECT_EQ(ErrorAs<ArgumentNull>(error)->Argument(), "name");
    EXPECT_FALSE(ErrorAs<ArgumentError>(error));
    EXPECT_EQ(Describe(error), "ArgumentNull: Value cannot be null: name");
}
