/*
 * Reads, writes, lists and removes files by path, and turns what the system refuses into a text.
 * Reading goes through a C stream, listing through one template over two standard iterators, and
 * both writers hand over to NewFile, which gives a file its name once its bytes are complete.
 * Nothing is kept between calls, so another process can change the answer of a check before the
 * next call acts on it.
 */
#include "platform/system/Files.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <memory>
#include <sys/stat.h>

#include "platform/system/NewFile.h"

namespace fs = std::filesystem;

namespace Platform::Files {

namespace {

// Gives, for example, "Cannot read a.json: No such file or directory".
Failure Cannot(const char* what, const std::string& path, const std::error_code& error) {
    return {std::string("Cannot ") + what + " " + path + ": " + error.message()};
}

// Cut to milliseconds, not rounded: 12 s and 345678901 ns give 12345. For a link it is the time of
// the link itself, and 0 where the file can't be asked, as when it is gone by now.
int64_t WrittenAt(const fs::path& path) {
    struct stat info;
    if (lstat(path.c_str(), &info) != 0) return 0;
    return info.st_mtim.tv_sec * int64_t(1000) + info.st_mtim.tv_nsec / 1000000;
}

template <class Walk>
Result<std::vector<Entry>> Entries(const std::string& folder, bool filesOnly) {
    std::error_code error;
    std::vector<Entry> found;
    for (auto at = Walk(folder, error); !error && at != Walk(); at.increment(error)) {
        // An error of its own: an entry that vanishes during the walk is skipped, while an error
        // of the walk itself ends the loop and fails the whole listing.
        std::error_code gone;
        // A link to a folder counts as a file, so ListAll names it and does not go below it.
        const bool isFolder = at->is_directory(gone) && !at->is_symlink(gone);
        if (gone || (filesOnly && isFolder)) continue;
        const std::string path = at->path();
        // Below "saves" the path "saves/a/b.txt" is cut at 6 and leaves "a/b.txt"; in "saves/" the
        // slash is counted already.
        const size_t name = folder.size() + (folder.ends_with('/') ? 0 : 1);
        found.push_back({path.substr(name), isFolder, WrittenAt(at->path())});
    }
    if (error) return Cannot("list", folder, error);
    std::sort(found.begin(), found.end(), [](const Entry& a, const Entry& b) { return a.Name < b.Name; });
    return found;
}

}

bool Exists(const std::string& path) {
    std::error_code error;
    return fs::is_regular_file(path, error);
}

bool FolderExists(const std::string& path) {
    std::error_code error;
    return fs::is_directory(path, error);
}

Result<std::string> ReadAll(const std::string& path) {
    std::unique_ptr<FILE, int (*)(FILE*)> file(std::fopen(path.c_str(), "rbe"), std::fclose);
    // Taken at once, before another call can change errno. It has a meaning only where the open
    // failed.
    std::error_code error(errno, std::system_category());
    if (!file) return Cannot("read", path, error);
    std::string bytes;
    struct stat info;
    // One more than expected: the read that falls short tells the end.
    bytes.resize(fstat(fileno(file.get()), &info) == 0 ? info.st_size + 1 : 1);
    size_t size = 0;
    while (!std::feof(file.get())) {
        // The file grew, or its size was unknown. Without new room fread would be asked for 0
        // bytes and never meet the end, and the loop would not stop.
        if (size == bytes.size()) bytes.resize(size + 65536);
        errno = 0;
        size += std::fread(bytes.data() + size, 1, bytes.size() - size, file.get());
        if (std::ferror(file.get())) return Cannot("read", path, {errno, std::system_category()});
    }
    // A file of 10 bytes gets a buffer of 11; the read stops at 10 and marks the end, and the
    // spare byte goes here.
    bytes.resize(size);
    return bytes;
}

Result<> WriteAll(const std::string& path, std::string_view bytes) {
    return NewFile::WriteAll(path, bytes, NewFile::Readers::Everybody);
}

Result<> WritePrivate(const std::string& path, std::string_view bytes) {
    return NewFile::WriteAll(path, bytes, NewFile::Readers::Owner, NewFile::When::OnReturn);
}

Result<> MakeFolder(const std::string& path) {
    std::error_code error;
    fs::create_directories(path, error);
    if (error) return Cannot("make folder", path, error);
    return {};
}

Result<std::vector<Entry>> List(const std::string& folder) {
    return Entries<fs::directory_iterator>(folder, false);
}

Result<std::vector<Entry>> ListAll(const std::string& folder) {
    return Entries<fs::recursive_directory_iterator>(folder, true);
}

Result<> Remove(const std::string& file) {
    std::error_code error;
    fs::remove(file, error);
    if (error) return Cannot("remove", file, error);
    return {};
}

Result<> RemoveTree(const std::string& folder) {
    std::error_code error, ignored;
    // Another process may be removing it too, and take a file from under this one.
    do fs::remove_all(folder, error);
    while (error == std::errc::no_such_file_or_directory && fs::exists(folder, ignored));
    // Still missing after the loop means that the folder is gone, which is what was asked for.
    if (error && error != std::errc::no_such_file_or_directory) return Cannot("remove", folder, error);
    return {};
}

Result<> RemoveIfEmpty(const std::string& folder) {
    std::error_code error;
    // The system refuses to remove a folder that holds something, so a file that arrives after the
    // check is not lost.
    if (fs::is_directory(folder, error)) fs::remove(folder, error);
    if (error && error != std::errc::directory_not_empty && error != std::errc::no_such_file_or_directory) {
        return Cannot("remove", folder, error);
    }
    return {};
}

Result<> CheckWritable(const std::string& folder, size_t bytes) {
    // Left unfinished, it is gone.
    auto trial = NewFile::Make(folder + "/trial");
    if (!trial) return Failure{trial.Error()};
    // A refusal is no verdict yet: the file system may not know how to reserve, so zeros are then
    // really written.
    if (trial->Reserve(int64_t(bytes))) return {};
    // Slow, but it tells what is wrong, if anything is.
    return trial->Write(std::string(bytes, '\0'));
}

Result<uint64_t> FreeBytes(const std::string& folder) {
    std::error_code error;
    const fs::space_info space = fs::space(folder, error);
    if (error) return Cannot("ask for the free space of", folder, error);
    // Not space.free, which also counts blocks that an ordinary user can't have.
    return uint64_t(space.available);
}

bool IsPlainName(std::string_view name) {
    // Empty, "." and ".." would name the folder itself or the one above, a slash would add a step,
    // and a zero byte would end the path early in system calls. "a..b" passes.
    return !name.empty() && name != "." && name != ".." && name.find('/') == name.npos &&
           name.find('\0') == name.npos;
}

}
