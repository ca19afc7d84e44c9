#include <gtest/gtest.h>

#include "platform/system/KeptFile.h"
#include "tests/platform/system/TemporaryFolder.h"
#include "tests/platform/system/UnreadableFile.h"

using namespace Platform;

// Too many files are open, say. A kill between two writes had left the copy older.
TEST(KeptFile, WhatCannotBeReadNowIsNotTakenFromAnOlderCopy) {
    const TemporaryFolder folder;
    const std::string file = folder.Path + "/kept.json";
    ASSERT_TRUE(KeptFile::Write(file, "1"));
    const std::string older = *Files::ReadAll(file);
    ASSERT_TRUE(KeptFile::Write(file, "2"));
    ASSERT_TRUE(Files::WriteAll(file + ".copy", older));
    {
        const UnreadableFile unreadable(file);
        EXPECT_FALSE(KeptFile::Read(file));
    }
    EXPECT_EQ(**KeptFile::Read(file), "2");
}
