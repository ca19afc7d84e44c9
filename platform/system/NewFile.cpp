/*
 * Writes a file under a name beside its path and renames it when it is complete. Make claims such
 * a name by a lock, Write appends, and Finish renames and gives up the descriptor; a NewFile
 * destroyed before that removes what it wrote. The descriptor is thus the mark of ownership, and
 * -1 means that nothing is left to clean up. RemoveUnfinished uses the same lock to tell leftovers
 * from files still being written.
 */
#include "platform/system/NewFile.h"

#include <cerrno>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <sys/stat.h>
#include <system_error>
#include <unistd.h>

namespace Platform {

namespace {

constexpr std::string_view Unfinished = ".new";

Failure CannotWrite(const std::string& path) {
    return {"Cannot write " + path + ": " + std::system_category().message(errno)};
}

// A writer holds the lock of its unfinished file; what nobody holds was left by a killed process.
enum class Claim { Ours, Taken, Moved };
// Between open and flock the former holder may have renamed or removed the file. The lock then
// sits on a file that no longer has this name, which comparing inode and device reveals.
Claim Lock(int file, const std::string& name) {
    if (flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) return Claim::Taken;
    struct stat opened, named;
    if (fstat(file, &opened) != 0 || stat(name.c_str(), &named) != 0) return Claim::Moved;
    return opened.st_ino == named.st_ino && opened.st_dev == named.st_dev ? Claim::Ours : Claim::Moved;
}

}

Result<> NewFile::WriteAll(const std::string& path, std::string_view bytes, Readers readers, When onDisk) {
    auto file = Make(path, readers);
    if (!file) return Failure{file.Error()};
    // An early return destroys the file object, and the unfinished file goes with it.
    if (auto written = file->Write(bytes); !written) return written;
    return file->Finish(onDisk);
}

Result<NewFile> NewFile::Make(const std::string& path, Readers readers) {
    std::error_code ignored;
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
    const mode_t mode = readers == Readers::Owner ? 0600 : 0666;
    for (int other = 0; other < 1000;) {
        const std::string beside = path + std::string(Unfinished) + (other == 0 ? "" : std::to_string(other));
        // No O_TRUNC here: another writer may hold this file, and its bytes would be lost. It is
        // emptied once the lock is ours.
        const int file = open(beside.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC | O_NOFOLLOW, mode);
        if (file < 0) return CannotWrite(path);
        const Claim claim = Lock(file, beside);
        if (claim == Claim::Ours) {
            // Takes over the descriptor before the next steps can fail, so that their returns also
            // unlink and close.
            NewFile made(path, beside, file);
            if (ftruncate(file, 0) != 0) return CannotWrite(path);
            // The mode given to open counts for a new file only; one left by a killed process may
            // be readable by others.
            if (readers == Readers::Owner && fchmod(file, mode) != 0) return CannotWrite(path);
            return made;
        }
        close(file);
        // Taken moves on from PATH.new to PATH.new1, PATH.new2 and so on; Moved tries the same
        // name again.
        if (claim == Claim::Taken) ++other;
    }
    return Failure{"Cannot write " + path + ": too many write it at once"};
}

NewFile::NewFile(NewFile&& other) noexcept
    : _path(std::move(other._path)),
      _beside(std::move(other._beside)),
      _file(std::exchange(other._file, -1)) {}

NewFile::~NewFile() {
    if (_file < 0) return;
    // Before close, which drops the lock: after it another writer could claim this name and lose
    // its file here.
    unlink(_beside.c_str());
    close(_file);
}

bool NewFile::Reserve(int64_t bytes) {
    // KEEP_SIZE takes the room without making the file longer, so unused room does not show up as
    // zeros at its end. A length of 0 would be refused by fallocate, hence the shortcut.
    return bytes <= 0 || fallocate(_file, FALLOC_FL_KEEP_SIZE, 0, bytes) == 0;
}

Result<> NewFile::Write(std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t written = write(_file, bytes.data(), bytes.size());
        if (written < 0 && errno != EINTR) return CannotWrite(_path);
        // The system may take a part only; the loop goes on with the rest.
        if (written > 0) bytes.remove_prefix(written);
    }
    return {};
}

Result<> NewFile::Finish(When onDisk) {
    // Must precede the rename, or a power cut could leave the final name on a file without its
    // bytes.
    if (onDisk == When::OnReturn && fsync(_file) != 0) return CannotWrite(_path);
    if (std::rename(_beside.c_str(), _path.c_str()) != 0) return CannotWrite(_path);
    close(std::exchange(_file, -1));
    if (onDisk == When::OnReturn) {
        const std::string folder = std::filesystem::path(_path).parent_path();
        const int entries = open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
        if (entries >= 0) {
            // The new name is an entry of the folder, so the folder has to reach the disk as well.
            fsync(entries);
            close(entries);
        }
    }
    return {};
}

void RemoveUnfinished(const std::string& folder) {
    std::error_code error;
    for (std::filesystem::directory_iterator entry(folder, error), end; entry != end;
         entry.increment(error)) {
        const std::string name = entry->path();
        // "a.json.new12" has the extension ".new12", so numbered names match too.
        if (!entry->path().extension().string().starts_with(Unfinished)) continue;
        const int file = open(name.c_str(), O_WRONLY | O_CLOEXEC | O_NOFOLLOW);
        if (file < 0) continue;
        // Unlinked while the lock is held, so no new writer can have claimed the name in between.
        if (Lock(file, name) == Claim::Ours) unlink(name.c_str());
        close(file);
    }
}

}
