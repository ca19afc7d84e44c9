#pragma once

#include <cstdint>
#include <string>

#include "platform/core/Log.h"
#include "platform/core/Request.h"
#include "platform/system/Json.h"
#include "platform/system/Preferences.h"

namespace Data {

// What the game remembers on this device between two runs, one kind of it: see SaveDataManager.
class SaveData {
  public:
    virtual ~SaveData() = default;

    // Empty or usual where nothing is stored.
    virtual void Load() = 0;
    virtual void ResetData() = 0;

    // Who is playing; whoever knows that answers.
    static inline Platform::Request<int64_t()> CurrentCharacterId;

    // Each character has keys of its own.
    static std::string GetSaveDataName(const std::string& key) {
        return key + std::to_string(CurrentCharacterId().value_or(-1));
    }
};

// A record that is stored as JSON under the key of the character, or of the device.
template <class T>
class StoredRecord {
  public:
    enum class Of { Character, Device };
    explicit StoredRecord(const char* key, Of of = Of::Character) : _key(key), _of(of) {}

    T* operator->() { return &_value; }
    const T* operator->() const { return &_value; }
    T& operator*() { return _value; }
    const T& operator*() const { return _value; }

    // False where nothing is stored. A text that can't be read is left alone until the next time something is
    // written.
    bool Load() {
        _value = T();
        const auto text = Platform::Preferences::GetText(Key());
        if (text && !Platform::FromJson(*text, _value)) {
            Platform::Log::Error("What is stored as " + Key() + " can't be read: starting anew");
            return false;
        }
        return text.has_value();
    }
    // On disk once the preferences are saved.
    void Write() const { Platform::Preferences::SetText(Key(), Platform::ToJson(_value)); }
    void Remove() const { Platform::Preferences::Remove(Key()); }
    std::string Key() const { return _of == Of::Device ? _key : SaveData::GetSaveDataName(_key); }

  private:
    const char* const _key;
    const Of _of;
    T _value;
};

}
