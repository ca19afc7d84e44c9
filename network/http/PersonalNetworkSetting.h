#pragma once

#include "foundation/Settings.h"

namespace Network {

// An API server of a developer's own, for WebApi::SetHost. Nothing uses it yet.
class PersonalNetworkSetting {
  public:
    auto& Scheme() const { return _group.GetString("Scheme", "http"); }
    auto& HostName() const { return _group.GetString("HostName", ""); }
    auto& HostPort() const { return _group.GetInt("HostPort", 3000); }
    auto& ApiVersion() const { return _group.GetString("ApiVersion", "v1"); }

  private:
    Foundation::SettingGroup& _group = Foundation::PlayerSettings::Group("PersonalNetworkSettings");
};

}
