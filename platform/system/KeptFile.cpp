/*
 * Keeps a JSON text in two files, PATH and PATH.copy, each wrapped together with the SHA-256 of
 * the text. They are written one after the other, so a failure during one write leaves the other
 * file alone. Read checks the file first, falls back to the copy and mends whichever of the two is
 * wrong.
 */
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
        // The high half comes first: the byte 0xa7 gives "a7".
        for (const int half : {byte >> 4, byte & 15}) digits += "0123456789abcdef"[half];
    }
    return digits;
}

std::string Sealed(std::string_view json) {
    return R"({"Digest":")" + Digest(json) + R"(","Kept":)" + std::string(json) + "}";
}

using Text = std::optional<std::string>;

Text Unsealed(const Text& text) {
    // Before the JSON stand 11 characters, 64 digits and 9 more, so it starts at 84, and a closing
    // brace follows it.
    static const size_t head = Sealed("").size() - 1;
    if (!text || text->size() <= head) return std::nullopt;
    std::string json = text->substr(head, text->size() - head - 1);
    // Sealing the JSON again and comparing the whole text also notices damage to the digest or to
    // the frame.
    return Sealed(json) == *text ? Text(std::move(json)) : std::nullopt;
}

// None where there is no file. Of a pipe in its place the end would never come.
Result<Text> TextOf(const std::string& file) {
    if (!Files::Exists(file)) return Text();
    auto text = Files::ReadAll(file);
    return text ? Result<Text>(std::move(*text)) : Failure{text.Error()};
}

Result<> Put(const std::string& file, std::string_view text, When onDisk) {
    // A file can take any place but a folder's.
    if (Files::FolderExists(file)) std::rename(file.c_str(), (file + ".folder").c_str());
    // If the folder could not be moved away, the rename in here fails and reports it.
    return NewFile::WriteAll(file, text, NewFile::Readers::Owner, onDisk);
}

void PutCopy(const std::string& path, std::string_view text, When onDisk) {
    // The file itself is saved by now.
    if (const auto copied = Put(CopyOf(path), text, onDisk); !copied) Log::Warning(copied.Error());
}

}

bool Exists(const std::string& path) { return Files::Exists(path) || Files::Exists(CopyOf(path)); }

Result<Text> Read(const std::string& path) {
    const auto text = TextOf(path);
    // It may be whole, and newer than its copy.
    if (!text) return text;
    const auto copy = TextOf(CopyOf(path));
    if (auto json = Unsealed(*text)) {
        // The next damage must find two again.
        if (!copy || *copy != *text) PutCopy(path, **text, When::OnReturn);
        return json;
    }
    // The copy may be whole and just unreadable now. An empty answer would say that nothing is
    // kept, and invite the caller to write over it.
    if (!copy) return copy;
    // Must come before Put, which replaces the damaged file.
    if (*text) (void)Files::WritePrivate(path + ".damaged", **text);
    auto json = Unsealed(*copy);
    if (json) {
        Log::Warning(path + " is damaged: its copy takes its place");
        // A failed repair is logged and no more, since the JSON itself was found.
        if (const auto mended = Put(path, **copy, When::OnReturn); !mended) Log::Error(mended.Error());
    } else if (*text || *copy) {
        Log::Error(path + " is damaged, and there is no whole copy");
    }
    return json;
}

std::string Remains(const std::string& path) {
    const auto text = TextOf(Files::Exists(path) ? path : CopyOf(path));
    // The frame is still around the text. A file that can't be read gives an empty text too.
    return text && *text ? **text : "";
}

Result<> Write(const std::string& path, const std::string& json) {
    const std::string text = Sealed(json);
    // The file is on disk before the copy is touched, so a power cut during the second write still
    // finds the new file.
    if (auto written = Put(path, text, When::OnReturn); !written) return written;
    PutCopy(path, text, When::Soon);
    return {};
}

Result<std::function<void()>> WriteSoon(const std::string& path, const std::string& json) {
    std::string text = Sealed(json);
    if (const auto written = Put(path, text, When::Soon); !written) return Failure{written.Error()};
    // Until this runs, the file may not be on disk yet, and the former copy is what a power cut
    // leaves. Path and text are held by value, so the caller's own may go.
    return std::function<void()>([path, text = std::move(text)] { PutCopy(path, text, When::OnReturn); });
}

Result<> GiveUp(const std::string& path) {
    // The copy first: it would take the place of a missing file.
    if (auto removed = Files::Remove(CopyOf(path)); !removed) return removed;
    // The rename replaces an earlier NAME.former.
    if (!Files::Exists(path) || std::rename(path.c_str(), (path + ".former").c_str()) == 0) return {};
    return Failure{"Cannot rename " + path};
}

}
