/*
 * Checks who gets a line of the log: sinks, the terminal and the file. The log is shared by the
 * whole program, so each test takes back what it set.
 */
#include <gmock/gmock.h>
#include <string>

#include "platform/core/Log.h"
#include "tests/platform/system/TemporaryFolder.h"

using namespace Platform;

TEST(Log, SinksHearEachLineOnceAndWhereAnErrorCameFrom) {
    std::string heard;
    const int64_t sink = Log::AddSink([&](Log::Level, std::string_view text, std::string_view stack) {
        heard += std::string(text) + (stack.empty() ? ". " : " with calls. ");
        // A line written inside a sink must not come back to it, or this would never end.
        Log::Info("A sink that writes is not told of it");
    });
    Log::Info("<b>{0}</b>");
    Log::Error("Broken");
    Log::RemoveSink(sink);
    Log::Info("Nobody hears this");
    EXPECT_EQ(heard, "<b>{0}</b>. Broken with calls. ");
}

TEST(Log, TheFileGetsAllTheTerminalOnlyTroubleAndWhatIsOlderMakesRoom) {
    const TemporaryFolder folder;
    const std::string file = folder.Path + "/log.txt";
    testing::internal::CaptureStderr();
    EXPECT_FALSE(Log::KeepInFile(folder.Path + "/missing/log.txt"));
    Log::Info("Homeless");
    EXPECT_TRUE(Log::KeepInFile(file));
    Log::Info("First run");
    Log::Warning("<color=red><b>Trouble</b></color> <3>");
    // Opening the same file again moves the earlier run to ".1".
    EXPECT_TRUE(Log::KeepInFile(file));
    Log::Info("Second run");
    // Before there is a file, the terminal gets plain lines too. Known tags are stripped, "<3>"
    // stays.
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "Homeless\nwarning: Trouble <3>\n");
    EXPECT_THAT(*Files::ReadAll(file + ".1"),
                testing::MatchesRegex(".* First run\n.* warning: Trouble <3>\n"));
    EXPECT_THAT(*Files::ReadAll(file), testing::MatchesRegex("[0-9:]+ Second run\n"));

    for (int i = 0; i < 10; ++i) Log::Info(std::string(1 << 20, 'x'));
    // Ten lines of a mebibyte each were written, so older ones had to leave.
    EXPECT_LT(Files::ReadAll(file)->size(), 5u << 20);
    Log::ResetForTests();
}
