#include <filesystem>
#include <gtest/gtest.h>

#include "platform/system/KeptFile.h"
#include "tests/platform/system/TemporaryFolder.h"

using namespace Platform;

// Too many files are open, say. A kill between two writes had left the copy older.
TEST(KeptFile, WhatCannotBeReadNowIsNotTakenFromAnOlderCopy) {
    const TemporaryFolder folder;
    const std::string file = folder.Path + "/kept.json";
    ASSERT_TRUE(KeptFile::Write(file, "1"));
    const std::string older = *Files::ReadAll(file);
    ASSERT_TRUE(KeptFile::Write(file, "2"));
    ASSERT_TRUE(Files::WriteAll(file + ".copy", older));
    std::filesystem::rename(file, file + ".away");
    std::filesystem::create_symlink("/proc/self/mem", file);  // can't be read by anybody
    EXPECT_FALSE(KeptFile::Read(file));
    std::filesystem::rename(file + ".away", file);
    EXPECT_EQ(**KeptFile::Read(file), "2");
}
