#include "tests/whole/Tour.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "platform/system/Files.h"
#include "platform/ui/Sight.h"
#include "tools/fingers/Fingers.h"

using namespace Platform;

namespace {

// Padded, so that names sort as the numbers do.
std::string Digits(int number, size_t count) {
    const std::string digits = std::to_string(number);
    return std::string(count - std::min(count, digits.size()), '0') + digits;
}

// FILE/LINE-NUMBER CAPTION, by the file and the line of the test that is running.
std::string NextName(std::string caption) {
    static const testing::TestInfo* s_test = nullptr;
    static int s_pictures = 0;
    const testing::TestInfo* const test = testing::UnitTest::GetInstance()->current_test_info();
    if (std::exchange(s_test, test) != test) s_pictures = 0;
    // Signs that mean something in a file's name.
    std::ranges::replace_if(caption, [](char c) { return c == '/' || c == '?' || c == '*'; }, ' ');
    return std::filesystem::path(test->file()).stem().string() + '/' + Digits(test->line(), 3) + '-' +
           Digits(++s_pictures, 2) + ' ' + caption;
}

}

void NotePicture(std::string_view caption, double secondsToSettle) {
    const char* const folder = std::getenv("DRAVIK_PICTURES");
    if (!folder) return;
    Fingers::Wait(secondsToSettle);
    const std::string file = folder + ('/' + NextName(std::string(caption)));
    Fingers::SavePicture(file + ".png");
    EXPECT_TRUE(Files::WriteAll(file + ".txt", Sight::Tree()));
}
