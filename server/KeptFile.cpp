/*
 * Stores JSON in an envelope with its digest, at the path and again beside it, and lets Read mend
 * a damaged file by passing the copy's content back to Write.
 */
#include "server/KeptFile.h"

#include <optional>

#include "platform/core/Log.h"
#include "platform/system/Files.h"
#include "platform/system/NewFile.h"
#include "server/Secrets.h"

namespace Server::KeptFile {

using namespace Platform;

namespace {

std::string Sealed(std::string_view json) {
    return R"({"Digest":")" + Digest(json) + R"(","Kept":)" + std::string(json) + "}";
}

std::optional<std::string> Unsealed(const Result<std::string>& text) {
    // An empty content leaves the head and one closing brace. This needs digests of one length.
    static const size_t head = Sealed("").size() - 1;
    if (!text || text->size() <= head) return std::nullopt;
    std::string json = text->substr(head, text->size() - head - 1);
    // Sealing again and comparing the whole text tests digest and envelope at once.
    return Sealed(json) == *text ? std::optional(std::move(json)) : std::nullopt;
}

}

Result<> Write(const std::string& path, const std::string& json) {
    const std::string text = Sealed(json);
    // A failure here leaves the older copy untouched.
    if (auto written = Files::WritePrivate(path, text); !written) return written;
    // What counts is saved by now.
    const auto copied = NewFile::WriteAll(path + ".copy", text, NewFile::Readers::Owner);
    if (!copied) Log::Warning(copied.Error());
    return {};
}

Result<std::string> Read(const std::string& path) {
    const auto text = Files::ReadAll(path);
    if (auto json = Unsealed(text)) return *json;
    // Has to come before Write, which replaces the damaged file.
    if (text) (void)Files::WritePrivate(path + ".damaged", *text);
    const auto json = Unsealed(Files::ReadAll(path + ".copy"));
    if (!json) return Failure{path + " is damaged, and so is its copy"};
    Log::Warning(path + " is damaged: its copy takes its place");
    if (const auto mended = Write(path, *json); !mended) Log::Error(mended.Error());
    return *json;
}

}
