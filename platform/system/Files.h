#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Result.h"

// Files by path. What goes wrong comes back as a text that names the file.
namespace Platform::Files {

bool Exists(const std::string& path);
bool FolderExists(const std::string& path);

Result<std::string> ReadAll(const std::string& path);

// Makes the folders on the way. Whoever looks meanwhile, or after a crash, finds the old bytes or the new.
Result<> WriteAll(const std::string& path, std::string_view bytes);
// For what the player would miss or must keep secret: readable by the owner only, on disk on return.
Result<> WritePrivate(const std::string& path, std::string_view bytes);

Result<> MakeFolder(const std::string& path);

struct Entry {
    std::string Name;  // ListAll: the path below the folder
    bool IsFolder = false;
    int64_t WrittenAt = 0;  // UTC, in milliseconds
};
// What lies directly in the folder, by name.
Result<std::vector<Entry>> List(const std::string& folder);
// All files below the folder, however deep.
Result<std::vector<Entry>> ListAll(const std::string& folder);

// Removing what is not there is a success.
Result<> Remove(const std::string& file);
Result<> RemoveTree(const std::string& folder);
// Leaves a folder that holds anything.
Result<> RemoveIfEmpty(const std::string& folder);

// Tries it: makes the folder, takes the room for so many bytes there and gives it back.
Result<> CheckWritable(const std::string& folder, size_t bytes);
Result<uint64_t> FreeBytes(const std::string& folder);

// Whether a name from outside may become one step of a path.
bool IsPlainName(std::string_view name);

}
