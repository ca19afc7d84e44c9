#pragma once

#include <stdlib.h>
#include <string>

#include "platform/system/Files.h"
#include "platform/system/Folders.h"

// A folder of its own for a test, gone with it. The game's cache and data lie in it meanwhile.
class TemporaryFolder {
  public:
    TemporaryFolder() {
        char name[] = "/tmp/dravik-test-XXXXXX";
        if (!mkdtemp(name)) throw Platform::InvalidOperation("no temporary folder");
        Path = name;
        Platform::Folders::SetCache(Path + "/cache");
        Platform::Folders::SetData(Path + "/data");
    }
    ~TemporaryFolder() {
        Platform::Folders::ResetForTests();
        (void)Platform::Files::RemoveTree(Path);
    }
    TemporaryFolder(const TemporaryFolder&) = delete;

    std::string Path;
};
