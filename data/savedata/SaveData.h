#pragma once

#include <cstdint>
#include <string>
#include <utility>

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

// A record that is stored as JSON: for each character his own, unless it is the device's.
template <class T>
class StoredRecord {
  public:
    enum class Of { Character, Device };
    explicit StoredRecord(std::string key, Of of = Of::Character) : _key(std::move(key)), _of(of) {}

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
    const std::string _key;
    const Of _of;
    T _value;
};

// What the game remembers of the character until it ends, also while a lost link keeps him out. Another one
// begins with nothing.
template <class T>
class OfCharacter {
  public:
    T& operator*() {
        const int64_t id = SaveData::CurrentCharacterId().value_or(-1);
        if (id != -1 && std::exchange(_characterId, id) != id) _value = T();
        return _value;
    }
    T* operator->() { return &**this; }

  private:
    int64_t _characterId = -1;
    T _value{};
};

}
