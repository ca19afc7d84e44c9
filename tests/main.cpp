/*
 * Runs the tests under a listener that resets the Foundation before each one; Append takes
 * ownership of it, hence the bare new.
 */
#include <gmock/gmock.h>

#include "foundation/Reset.h"

namespace {

// No test depends on which ran before it.
class FreshStart : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { Foundation::ResetForTests(); }
};

}

int main(int count, char** arguments) {
    testing::InitGoogleMock(&count, arguments);
    testing::UnitTest::GetInstance()->listeners().Append(new FreshStart);
    return RUN_ALL_TESTS();
}
