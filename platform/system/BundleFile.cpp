/*
 * Writes and reads bundles, single files in which a line of JSON describes the bytes after it.
 * Opening reads that line, checks each entry against the file's size and builds an index by name;
 * after that the object does not change, and assets are read on demand through the one descriptor
 * it owns.
 */
#include "platform/system/BundleFile.h"

#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <sys/stat.h>
#include <system_error>
#include <unistd.h>

#include "platform/system/Json.h"
#include "platform/system/NewFile.h"

namespace Platform {

namespace {

// Bounds how much is read in search of the line's end, so a large file of another kind is given up
// early.
constexpr size_t LongestList = 64 << 20;

// Answers how many bytes there were; fewer than asked for only at the file's end.
Result<size_t> ReadAt(int file, const std::string& path, int64_t offset, std::span<char> to) {
    // One pread may bring less than asked for, hence the loop. It takes its offset as an argument
    // and leaves the descriptor's own position alone, so threads can share the descriptor.
    size_t size = 0;
    while (size < to.size()) {
        const ssize_t read = pread(file, to.data() + size, to.size() - size, offset + int64_t(size));
        if (read < 0 && errno == EINTR) continue;
        if (read < 0) return Failure{"Cannot read " + path + ": " + std::system_category().message(errno)};
        if (read == 0) break;
        size += size_t(read);
    }
    return size;
}

Result<std::string> ReadAt(int file, const std::string& path, int64_t offset, size_t length) {
    std::string bytes(length, '\0');
    const auto read = ReadAt(file, path, offset, std::span(bytes));
    if (!read) return Failure{read.Error()};
    bytes.resize(*read);
    return bytes;
}

}

Result<> WriteBundle(const std::string& path, const std::vector<BundleItem>& items) {
    std::vector<BundleFile::Entry> list;
    int64_t offset = 0;
    for (const BundleItem& item : items) {
        // Offsets count from the first byte after the list, since the list's own length is not
        // known yet. Items of 10 and 5 bytes get 0 and 10. The bytes must follow in the same order
        // below.
        list.push_back({item.Name, item.Type, offset, int64_t(item.Bytes.size()), item.Uses});
        offset += list.back().Length;
    }
    auto file = NewFile::Make(path);
    if (!file) return Failure{file.Error()};
    if (auto written = file->Write(ToJson(list) + '\n'); !written) return written;
    for (const BundleItem& item : items) {
        if (auto written = file->Write(item.Bytes); !written) return written;
    }
    return file->Finish();
}

Result<std::shared_ptr<const BundleFile>> BundleFile::Open(const std::string& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return Failure{"Cannot open " + path + ": " + std::system_category().message(errno)};
    // From here on the object owns the descriptor, so a failure in reading the list closes it too.
    const std::shared_ptr<BundleFile> bundle(new BundleFile(path, file));
    if (const auto read = bundle->ReadList(); !read) return Failure{read.Error()};
    return std::shared_ptr<const BundleFile>(bundle);
}

BundleFile::~BundleFile() { close(_file); }

Result<> BundleFile::ReadList() {
    std::string head;
    size_t end;
    while ((end = head.find('\n')) == head.npos) {
        // Twice as much each time: a long list costs few reads, a short one reads little of what follows.
        auto more = ReadAt(_file, _path, int64_t(head.size()), std::max<size_t>(head.size(), 16384));
        if (!more) return Failure{more.Error()};
        if (more->empty() || head.size() > LongestList) return Failure{_path + " is no bundle"};
        head += *more;
    }
    struct stat info;
    if (!FromJson(std::string_view(head).substr(0, end), _entries) || fstat(_file, &info) != 0) {
        return Failure{_path + " is no bundle"};
    }
    const int64_t start = int64_t(end) + 1, size = info.st_size - start;
    for (Entry& entry : _entries) {
        // The length is compared with what is left after the offset, as a sum of the two could
        // overflow. With 100 bytes, offset 90 and length 11 fail because 11 > 10.
        if (entry.Offset < 0 || entry.Length < 0 || entry.Offset > size ||
            entry.Length > size - entry.Offset) {
            return Failure{_path + " is cut short"};
        }
        // Makes the offset count from the start of the file: if the line break is at 120, offset 0
        // becomes 121.
        entry.Offset += start;
    }
    // Keys and values point into the list, which must not change from now on. Of entries with the
    // same name, the first is found.
    for (const Entry& entry : _entries) _byName.emplace(entry.Name, &entry);
    return {};
}

const BundleFile::Entry* BundleFile::Find(std::string_view name) const {
    const auto found = _byName.find(name);
    return found == _byName.end() ? nullptr : found->second;
}

Result<std::string> BundleFile::Read(const Entry& entry) const {
    auto bytes = ReadAt(_file, _path, entry.Offset, size_t(entry.Length));
    // The size was checked on opening, but the file may have been shortened since.
    if (bytes && int64_t(bytes->size()) < entry.Length) return Failure{_path + " is cut short"};
    return bytes;
}

Result<size_t> BundleFile::Read(const Entry& entry, int64_t from, std::span<char> to) const {
    // Keeps the read within this entry, as another may follow it. From 8 in an entry of 10 bytes,
    // a buffer of 4 gets 2; from its end on, the answer is 0.
    const int64_t left = std::max<int64_t>(entry.Length - from, 0);
    return ReadAt(_file, _path, entry.Offset + from, to.first(std::min(to.size(), size_t(left))));
}

}
