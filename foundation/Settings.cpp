#include "foundation/Settings.h"

#include "foundation/Reset.h"

namespace Foundation::inline Settings {

namespace {

std::vector<std::unique_ptr<SettingGroup>>& Groups() {
    static std::vector<std::unique_ptr<SettingGroup>> groups;
    return groups;
}

// Those that a reset has left, until somebody asks for them.
std::vector<const ISetting*> s_left;

}

void SettingGroup::Save() {
    for (const auto& [key, setting] : _settings) setting->Save();
}

ISetting* SettingGroup::Find(const std::string& fullKey) const {
    for (const auto& [key, setting] : _settings) {
        if (key != fullKey) continue;
        // A test may have stored a value of its own by now.
        if (std::erase(s_left, setting.get())) setting->Load();
        return setting.get();
    }
    return nullptr;
}

ISetting& SettingGroup::Add(const std::string& fullKey, std::unique_ptr<ISetting> setting) {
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

// The objects stay, since others may hold them; they forget who follows them and read what is stored.
void PlayerSettings::Reset() {
    s_left.clear();
    for (const auto& group : Groups()) {
        for (const auto& [key, setting] : group->_settings) {
            setting->Begin();
            s_left.push_back(setting.get());
        }
    }
}

}
