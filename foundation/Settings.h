/*
 * Ties observable values to the stored preferences. A group builds the full key, makes the setting
 * on the first request and has it load its value and listen to its own changes, so that SetValue
 * alone is enough to store a new value. Later requests find the same object by its key. Groups own
 * their settings and callers get references.
 */
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <utility>
#include <vector>

#include "foundation/Observable.h"
#include "platform/core/Log.h"
#include "platform/system/Json.h"
#include "platform/system/Preferences.h"

// Small values of the player that outlive the game:
// PlayerSettings::Group("LocalAgreements").GetString("TermsOfAgreementHash").SetValue(hash);
namespace Foundation::inline Settings {

using namespace Platform;

// Has no value type, so that a group can own settings of different kinds in one list.
class ISetting {
  public:
    virtual ~ISetting() = default;
    virtual void Load() = 0;
    virtual void Save() = 0;
    // Takes the stored value, and from then on stores every change.
    virtual void Begin() = 0;
};

template <class T, class Equal = std::equal_to<T>>
class Setting : public Observable<T, Equal>, public ISetting {
  public:
    // The base is initialized first, so it copies the default before the last initializer moves it
    // away.
    Setting(std::string key, T defaultValue)
        : Observable<T, Equal>(defaultValue), Key(std::move(key)), DefaultValue(std::move(defaultValue)) {}

    void Begin() override {
        // Loading comes before the handler is added, so the value just read isn't written back. A
        // key that was never stored stays absent until the first change or an explicit Save.
        this->Load();
        // The handler captures `this`, so a setting must stay at its address; the group holds it
        // by pointer for that.
        this->Changed.Add([this](auto&) { this->Save(); }).Forever();
    }

  protected:
    const std::string Key;
    const T DefaultValue;
};

class IntSetting final : public Setting<int32_t> {
  public:
    using Setting::Setting;
    void Load() override { SetValue(Preferences::GetInt(Key, DefaultValue)); }
    void Save() override { Preferences::SetInt(Key, Value()); }
};

class StringSetting final : public Setting<std::optional<std::string>> {
  public:
    using Setting::Setting;
    void Load() override {
        const auto stored = Preferences::GetText(Key);
        SetValue(stored ? stored : DefaultValue);
    }
    void Save() override {
        // No value is stored as a missing key, so a later Load gives the default: with the default
        // "en", a setting without a value loads as "en".
        if (Value()) {
            Preferences::SetText(Key, *Value());
        } else {
            Preferences::Remove(Key);
        }
    }
};

// Records and lists change when their text does.
struct EqualAsJson {
    template <class T>
    bool operator()(const T& a, const T& b) const {
        // T needs no == of its own, but each SetValue writes both values out as text.
        return ToJson(a) == ToJson(b);
    }
};

template <class T>
class JsonSetting final : public Setting<T, EqualAsJson> {
  public:
    using Setting<T, EqualAsJson>::Setting;
    void Load() override {
        T value = this->DefaultValue;
        // An empty text counts as nothing stored: the default is kept and no error is logged.
        const std::string stored = Preferences::GetText(this->Key, "");
        // A damaged text stays where it is until the next change.
        if (!stored.empty() && !FromJson(stored, value))
            Log::Error("The setting " + this->Key + " is damaged");
        this->SetValue(std::move(value));
    }
    void Save() override { Preferences::SetText(this->Key, ToJson(this->Value())); }
};

// Gives one object for each key, which lives as long as the game and keeps the default of the first call.
class SettingGroup {
  public:
    explicit SettingGroup(std::string name) : Name(std::move(name)) {}
    SettingGroup(const SettingGroup&) = delete;

    const std::string Name;

    IntSetting& GetInt(std::string_view key, int32_t defaultValue = 0) {
        return Get<IntSetting>(key, defaultValue);
    }
    StringSetting& GetString(std::string_view key, std::optional<std::string> defaultValue = std::nullopt) {
        return Get<StringSetting>(key, std::move(defaultValue));
    }
    template <class T>
    JsonSetting<T>& GetValue(std::string_view key, T defaultValue = {}) {
        return Get<JsonSetting<T>>(key, std::move(defaultValue));
    }

    // Writes every setting that was asked for.
    void Save();

  private:
    friend class PlayerSettings;

    template <class Kind, class T>
    Kind& Get(std::string_view key, T defaultValue) {
        // Key "Volume" in group "Audio" becomes "Audio.Volume", both in the list and in the
        // preferences.
        const std::string fullKey = Name + "." + std::string(key);
        ISetting* setting = Find(fullKey);
        // The default is used only here; for a setting that exists, the one passed is dropped.
        if (!setting) setting = &Add(fullKey, std::make_unique<Kind>(fullKey, std::move(defaultValue)));
        // A key has one kind: GetInt on a key first asked for with GetString throws below, and so
        // does GetValue with another T.
        if (auto* found = dynamic_cast<Kind*>(setting)) return *found;
        throw InvalidOperation("The setting " + fullKey + " is of another kind");
    }
    ISetting* Find(const std::string& fullKey) const;
    ISetting& Add(const std::string& fullKey, std::unique_ptr<ISetting> setting);

    // The pairs may move as the vector grows, but the settings stay where they are, so references
    // handed out remain valid.
    std::vector<std::pair<std::string, std::unique_ptr<ISetting>>> _settings;
};

class PlayerSettings {
  public:
    static SettingGroup& Group(std::string_view name);

  private:
    static void Reset();
};

}
