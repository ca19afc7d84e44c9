/*
 * Keeps small int and text values in one map, s_store, and mirrors them in a JSON file. Nearly
 * every function goes through Loaded(), which builds the store and reads the file on first use.
 * The setters merely mark the store as changed; Save() writes the whole map, and runs on request,
 * on pause and at the end of the loop. A file that exists but could not be read blocks saving
 * until a later read succeeds.
 */
#include "platform/system/Preferences.h"

#include <map>
#include <nlohmann/json.hpp>
#include <sstream>
#include <utility>
#include <variant>

#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/frame/Loop.h"
#include "platform/frame/Workers.h"
#include "platform/system/Folders.h"
#include "platform/system/KeptFile.h"
#include "platform/system/System.h"

namespace Platform::Preferences {

Event<> OnNotSaved;

namespace {

using Value = std::variant<int32_t, std::string>;

struct Store {
    std::string file = Folders::Data() + "/preferences.json";
    std::map<std::string, Value, std::less<>> values;
    // changed: the map differs from what was last saved. fails: the last save failed and
    // OnNotSaved has been told.
    bool changed = false, fails = false;
    bool unread = false;  // the file is there and could not be read: it must not be written over
    int copying = 0;      // copies that workers have yet to write
    Subscription onPause = System::OnPause.Add([](bool paused) {
        if (paused) Save();
    });

    void Load();
    void Read(const std::string& json);
    void Salvage(const std::string& text);
};
std::optional<Store> s_store;

// The store is in place before Load() runs, so the Save() below, which calls Loaded() again, finds
// it and does not start over.
Store& Loaded() {
    if (!s_store) {
        s_store.emplace().Load();
        // What was salvaged is safe only in a new file.
        if (s_store->changed) Save();
    } else if (s_store->unread) {
        // Each access tries again, so a file that was out of reach for a while still comes in.
        s_store->Load();
    }
    return *s_store;
}

// Tells apart a failed read, a whole file, a damaged one and none at all; the last leaves the map
// as it is. A run of failed reads is logged once.
void Store::Load() {
    const bool failedBefore = std::exchange(unread, false);
    const auto kept = KeptFile::Read(file);
    if (!kept) {
        if (!failedBefore) Log::Error("The preferences could not be read. " + kept.Error());
        unread = true;
    } else if (*kept) {
        Read(**kept);
    } else if (KeptFile::Exists(file)) {
        Salvage(KeptFile::Remains(file));
        changed = true;
        Log::Warning(Format("{0} of the preferences could be read", values.size()));
    }
}

// What is kept goes before what the game has set without knowing it.
void Store::Read(const std::string& json) {
    // Without exceptions: text that doesn't parse gives a value that is no object, and is ignored.
    const nlohmann::json members = nlohmann::json::parse(json, nullptr, false);
    if (!members.is_object()) return;
    for (const auto& [key, value] : members.items()) {
        if (value.is_string()) {
            // Other kinds are skipped, and so are whole numbers beyond 32 bits, such as
            // 3000000000.
            values[key] = value.get<std::string>();
        } else if (value.is_number_integer() && std::in_range<int32_t>(value.get<int64_t>())) {
            values[key] = value.get<int32_t>();
        }
    }
}

// The file has one member a line, so that a damaged line costs only itself.
void Store::Salvage(const std::string& text) {
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) {
        if (line.ends_with(',')) line.pop_back();
        // The line "volume": 7, becomes {"volume": 7}. The file's own braces give {{} and {}},
        // which don't parse and add nothing.
        Read("{" + line + "}");
    }
}

template <class T>
const T* Find(const std::string& key) {
    const auto& values = Loaded().values;
    const auto found = values.find(key);
    return found == values.end() ? nullptr : std::get_if<T>(&found->second);
}

// Setting an equal value leaves the store unchanged, so the next Save() has nothing to write. The
// number 5 and the text "5" are not equal.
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
    // An indent of 0 still puts each member on its own line, which Salvage() needs. Bytes that are
    // not UTF-8 are replaced, where dump() would otherwise throw.
    auto copy = KeptFile::WriteSoon(store.file,
                                    members.dump(0, ' ', false, nlohmann::json::error_handler_t::replace));
    if (!copy) {
        Log::Error("The preferences were not saved. " + copy.Error());
        // Raised at the first failure of a run; a save that succeeds arms it again.
        if (!std::exchange(store.fails, true)) OnNotSaved.RaiseSafely();
        return false;
    }
    store.changed = store.fails = false;
    // The disk takes its time over the copy.
    if (Loop::IsQuitting()) {
        (*copy)();
    } else {
        // changed is already cleared, so this count is what tells the hook at the end that a copy
        // is still due.
        ++store.copying;
        Workers::InOrder().Run(std::move(*copy), [](const WorkResult<void>&) {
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
