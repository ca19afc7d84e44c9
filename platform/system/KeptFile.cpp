#include "platform/system/KeptFile.h"

#include <openssl/sha.h>

#include "platform/core/Log.h"
#include "platform/system/Files.h"
#include "platform/system/NewFile.h"

namespace Platform::KeptFile {

namespace {

using When = NewFile::When;

std::string CopyOf(const std::string& path) { return path + ".copy"; }

std::string Digest(std::string_view text) {
    uint8_t digest[SHA256_DIGEST_LENGTH];
    SHA256(reinterpret_cast<const uint8_t*>(text.data()), text.size(), digest);
    std::string digits;
    for (const uint8_t byte : digest) {
        for (const int half : {byte >> 4, byte & 15}) digits += "0123456789abcdef"[half];
    }
    return digits;
}

std::string Sealed(std::string_view json) {
    return R"({"Digest":")" + Digest(json) + R"(","Kept":)" + std::string(json) + "}";
}

std::optional<std::string> Unsealed(const Result<std::string>& text) {
    static const size_t head = Sealed("").size() - 1;
    if (!text || text->size() <= head) return std::nullopt;
    std::string json = text->substr(head, text->size() - head - 1);
    return Sealed(json) == *text ? std::optional(std::move(json)) : std::nullopt;
}

// Of a pipe in the file's place the end would never come.
Result<std::string> TextOf(const std::string& file) {
    return Files::Exists(file) ? Files::ReadAll(file) : Failure{"There is no file " + file};
}

Result<> Put(const std::string& file, std::string_view text, When onDisk) {
    // A file can take any place but a folder's.
    if (Files::FolderExists(file)) std::rename(file.c_str(), (file + ".folder").c_str());
    return NewFile::WriteAll(file, text, NewFile::Readers::Owner, onDisk);
}

void PutCopy(const std::string& path, std::string_view text, When onDisk) {
    // The file itself is saved by now.
    if (const auto copied = Put(CopyOf(path), text, onDisk); !copied) Log::Warning(copied.Error());
}

}

bool Exists(const std::string& path) { return Files::Exists(path) || Files::Exists(CopyOf(path)); }

Result<std::string> Read(const std::string& path) {
    const auto text = TextOf(path), copy = TextOf(CopyOf(path));
    if (auto json = Unsealed(text)) {
        // The next damage must find two again.
        if (!copy || *copy != *text) PutCopy(path, *text, When::OnReturn);
        return *json;
    }
    if (text) (void)Files::WritePrivate(path + ".damaged", *text);
    const auto json = Unsealed(copy);
    if (!json) return Failure{(text ? path + " is damaged" : text.Error()) + ", and its copy can't be read"};
    Log::Warning(path + " is damaged: its copy takes its place");
    // What only can't be read now may be whole, and newer.
    if (!text && Files::Exists(path)) return *json;
    if (const auto mended = Put(path, *copy, When::OnReturn); !mended) Log::Error(mended.Error());
    return *json;
}

Result<std::string> Remains(const std::string& path) {
    return TextOf(Files::Exists(path) ? path : CopyOf(path));
}

Result<> Write(const std::string& path, const std::string& json) {
    const std::string text = Sealed(json);
    if (auto written = Put(path, text, When::OnReturn); !written) return written;
    PutCopy(path, text, When::Soon);
    return {};
}

Result<std::function<void()>> WriteSoon(const std::string& path, const std::string& json) {
    std::string text = Sealed(json);
    if (const auto written = Put(path, text, When::Soon); !written) return Failure{written.Error()};
    return std::function<void()>([path, text = std::move(text)] { PutCopy(path, text, When::OnReturn); });
}

Result<> GiveUp(const std::string& path) {
    // The copy first: it would take the place of a missing file.
    if (auto removed = Files::Remove(CopyOf(path)); !removed) return removed;
    if (!Files::Exists(path) || std::rename(path.c_str(), (path + ".former").c_str()) == 0) return {};
    return Failure{"Cannot rename " + path};
}

}
