/*
 * Holds the groups and their settings in the order they were first asked for and finds them by
 * going through the list. Groups stay until the program ends, while a reset destroys their
 * settings.
 */
#include "foundation/Settings.h"

#include "foundation/Reset.h"

namespace Foundation::inline Settings {

namespace {

std::vector<std::unique_ptr<SettingGroup>>& Groups() {
    static std::vector<std::unique_ptr<SettingGroup>> groups;
    return groups;
}

}

void SettingGroup::Save() {
    for (const auto& [key, setting] : _settings) setting->Save();
}

ISetting* SettingGroup::Find(const std::string& fullKey) const {
    for (const auto& [key, setting] : _settings) {
        if (key == fullKey) return setting.get();
    }
    return nullptr;
}

ISetting& SettingGroup::Add(const std::string& fullKey, std::unique_ptr<ISetting> setting) {
    // The setting is loaded before it joins the list. Moving the pointer afterwards doesn't move
    // the object, so the handler that Begin adds keeps a valid `this`.
    setting->Begin();
    return *_settings.emplace_back(fullKey, std::move(setting)).second;
}

SettingGroup& PlayerSettings::Group(std::string_view name) {
    static const OnReset reset(&Reset);
    for (const auto& group : Groups()) {
        if (group->Name == name) return *group;
    }
    return *Groups().emplace_back(std::make_unique<SettingGroup>(std::string(name)));
}

void PlayerSettings::Reset() {
    // References to groups hold across a reset, but those to settings don't and must be asked for
    // again.
    for (const auto& group : Groups()) group->_settings.clear();
}

}
