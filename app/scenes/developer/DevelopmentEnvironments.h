#pragma once

#include <cstdint>
#include <exception>
#include <string>
#include <vector>

#include "foundation/Singleton.h"
#include "platform/core/Fields.h"
#include "platform/core/Request.h"
#include "platform/core/Result.h"
#include "platform/core/Routine.h"

namespace App {

// A set of servers that a developer can point the game at.
struct StartupServerManifest {
    std::string Scheme, Id, Name, MasterdataBuildTarget, Host;
    int32_t Port = 0;
    std::string ApiVersion;
    bool AllowDirectUpload = false;
    FIELDS(AS(Scheme, "scheme"), AS(Id, "id"), AS(Name, "name"),
           AS(MasterdataBuildTarget, "masterdata_build_target"), AS(Host, "host"), AS(Port, "port"),
           AS(ApiVersion, "apiVersion"), AS(AllowDirectUpload, "allowDirectUpload"));
};

// The list of them. A build for players has no source for it, and refuses.
class DevelopmentEnvironments : public Foundation::Singleton<DevelopmentEnvironments>,
                                public Platform::Alive {
  public:
    using Manifests = std::vector<StartupServerManifest>;
    using Rejected = Platform::Delegate<void(std::exception_ptr)>;

    // Bound in a developer's build.
    Platform::Request<void(std::string scheme, Platform::Delegate<void(const Manifests&)>, Rejected)> Source;

    // While one runs, another does nothing.
    void FetchEnvironments(const std::string& scheme, Platform::Delegate<void()> onFulfilled,
                           Rejected onRejected);
    bool Fetching() const { return _fetching; }
    const Manifests& StartupServerManifests() const { return _manifests; }

    // For a source: posts this JSON, and gives the answer's text.
    static Platform::Routine<Platform::Result<std::string>> WebRequest(
        std::string url, std::vector<std::pair<std::string, std::string>> requestHeader,
        std::string parameters);

  private:
    friend Singleton;
    DevelopmentEnvironments() = default;
    ~DevelopmentEnvironments() = default;

    Manifests _manifests;
    bool _fetching = false;
};

}
