#include "platform/system/Preferences.h"

#include <map>
#include <nlohmann/json.hpp>
#include <sstream>
#include <utility>
#include <variant>

#include "platform/core/Log.h"
#include "platform/frame/Loop.h"
#include "platform/frame/Workers.h"
#include "platform/system/Files.h"
#include "platform/system/Folders.h"
#include "platform/system/NewFile.h"
#include "platform/system/System.h"

namespace Platform::Preferences {

Event<> OnNotSaved;

namespace {

using Value = std::variant<int32_t, std::string>;

// They are written twice, each time with a member by which damage is noticed.
constexpr const char* Checksum = "#checksum";

std::string TextOf(const nlohmann::json& members) {
    return members.dump(0, ' ', false, nlohmann::json::error_handler_t::replace);
}

// FNV-1a.
std::string ChecksumOf(const nlohmann::json& members) {
    uint64_t sum = 0xCBF29CE484222325;
    for (const char byte : TextOf(members)) sum = (sum ^ uint8_t(byte)) * 0x100000001B3;
    return std::to_string(sum);
}

// None unless the text is as it was written.
std::optional<nlohmann::json> Intact(const Result<std::string>& text) {
    nlohmann::json members = text ? nlohmann::json::parse(*text, nullptr, false) : nlohmann::json();
    if (!members.is_object()) return std::nullopt;
    const nlohmann::json checksum = members[Checksum];
    members.erase(Checksum);
    return checksum == ChecksumOf(members) ? std::optional(members) : std::nullopt;
}

struct Store {
    std::string file = Folders::Data() + "/preferences.json";
    std::map<std::string, Value, std::less<>> values;
    bool changed = false, fails = false;
    bool unread = false;  // the file is there and could not be read: it must not be written over
    int copying = 0;      // copies that workers have yet to write
    Subscription onPause = System::OnPause.Add([](bool paused) {
        if (paused) Save();
    });

    void Load();
    bool Read(const nlohmann::json& members);
    void Salvage(const std::string& text);
    void SetAside(const std::string& why);
};
std::optional<Store> s_store;

Store& Loaded() {
    if (!s_store) {
        s_store.emplace().Load();
        // What was saved from a damaged file is safe only in a new one.
        if (s_store->changed) Save();
    } else if (s_store->unread) {
        s_store->Load();
    }
    return *s_store;
}

void Store::Load() {
    const bool failedBefore = std::exchange(unread, false);
    if (!Files::Exists(file)) return;
    auto text = Files::ReadAll(file);
    if (!text) {
        if (!failedBefore) Log::Error("The preferences could not be read. " + text.Error());
        unread = true;
        return;
    }
    const auto copy = Intact(text) ? std::nullopt : Intact(Files::ReadAll(file + ".copy"));
    if (copy) {
        Read(*copy);
        return SetAside("The preferences in " + file + " are damaged; their copy takes their place");
    }
    if (Read(nlohmann::json::parse(*text, nullptr, false))) return;
    Salvage(*text);
    SetAside("The preferences in " + file + " are damaged; " + std::to_string(values.size()) +
             " of them could be read");
}

bool Store::Read(const nlohmann::json& members) {
    if (!members.is_object()) return false;
    for (const auto& [key, value] : members.items()) {
        if (key == Checksum) continue;
        if (value.is_string()) {
            values.try_emplace(key, value.get<std::string>());
        } else if (value.is_number_integer() && std::in_range<int32_t>(value.get<int64_t>())) {
            values.try_emplace(key, value.get<int32_t>());
        }
    }
    return true;
}

// The file has one member a line, so that a damaged line costs only itself.
void Store::Salvage(const std::string& text) {
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) {
        if (line.ends_with(',')) line.pop_back();
        Read(nlohmann::json::parse("{" + line + "}", nullptr, false));
    }
}

// What could not be read is kept for whoever can mend it.
void Store::SetAside(const std::string& why) {
    const std::string aside = file + ".damaged";
    changed = std::rename(file.c_str(), aside.c_str()) == 0;
    Log::Warning(why + (changed ? ". The old file is kept as " + aside : ""));
}

template <class T>
const T* Find(const std::string& key) {
    const auto& values = Loaded().values;
    const auto found = values.find(key);
    return found == values.end() ? nullptr : std::get_if<T>(&found->second);
}

void Set(const std::string& key, Value value) {
    Store& store = Loaded();
    const auto [at, isNew] = store.values.try_emplace(key, value);
    if (!isNew && at->second == value) return;
    at->second = std::move(value);
    store.changed = true;
}

// After the last hook that may still set something, and after the workers: a copy that they had no time for
// is written here.
const Loop::Turn s_saveAtTheEnd(Stage::Join, [] {
    if (!s_store) return;
    s_store->changed |= s_store->copying > 0;
    Save();
});

}

bool Has(const std::string& key) { return Loaded().values.contains(key); }

int32_t GetInt(const std::string& key, int32_t otherwise) {
    const int32_t* value = Find<int32_t>(key);
    return value ? *value : otherwise;
}

std::optional<std::string> GetText(const std::string& key) {
    const std::string* value = Find<std::string>(key);
    return value ? std::optional(*value) : std::nullopt;
}

std::string GetText(const std::string& key, const std::string& otherwise) {
    return GetText(key).value_or(otherwise);
}

void SetInt(const std::string& key, int32_t value) { Set(key, value); }
void SetText(const std::string& key, const std::string& value) { Set(key, value); }

void Remove(const std::string& key) {
    if (Loaded().values.erase(key) > 0) Loaded().changed = true;
}

bool Save() {
    Store& store = Loaded();
    if (!store.changed) return true;
    if (store.unread) return false;
    nlohmann::json members = nlohmann::json::object();
    for (const auto& [key, value] : store.values) {
        std::visit([&](const auto& held) { members[key] = held; }, value);
    }
    members[Checksum] = ChecksumOf(members);
    std::string text = TextOf(members);
    // Without waiting for the disk.
    if (const auto saved = NewFile::WriteAll(store.file, text, NewFile::Readers::Owner); !saved) {
        Log::Error("The preferences were not saved. " + saved.Error());
        if (!std::exchange(store.fails, true)) OnNotSaved.RaiseSafely();
        return false;
    }
    store.changed = store.fails = false;
    // The copy is what a power cut leaves. The disk takes its time over it.
    auto copy = [file = store.file + ".copy", text = std::move(text)] {
        if (const auto copied = Files::WritePrivate(file, text); !copied) Log::Warning(copied.Error());
    };
    if (Loop::IsQuitting()) {
        copy();
    } else {
        ++store.copying;
        Workers::InOrder().Run(std::move(copy), [](const WorkResult<void>&) {
            if (s_store) --s_store->copying;
        });
    }
    return true;
}

void ResetForTests() {
    s_store.reset();
    OnNotSaved.Clear();
}

}
