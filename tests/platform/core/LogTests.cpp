#include <gtest/gtest.h>
#include <string>

#include "platform/core/Log.h"

using namespace Platform;

TEST(Log, SinksHearEachLineOnceAndWhereAnErrorCameFrom) {
    std::string heard;
    const int64_t sink = Log::AddSink([&](Log::Level, std::string_view text, std::string_view stack) {
        heard += std::string(text) + (stack.empty() ? ". " : " with calls. ");
        Log::Info("A sink that writes is not told of it");
    });
    Log::Info("<b>{0}</b>");
    Log::Error("Broken");
    Log::RemoveSink(sink);
    Log::Info("Nobody hears this");
    EXPECT_EQ(heard, "<b>{0}</b>. Broken with calls. ");
}
