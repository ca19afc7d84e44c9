#pragma once

#include <string>

#include "foundation/Singleton.h"
#include "platform/core/Alive.h"
#include "platform/core/Enum.h"
#include "platform/core/Fields.h"
#include "platform/core/Result.h"
#include "platform/core/Routine.h"

namespace Network {

// The endpoint guide: where the servers and pages are. Its members are those of the document.
struct Guide {
    bool update_required = false;
    std::string api_server_url;
    std::string link_server_url;
    std::string link_server_bearer_token;
    std::string assetbundle_url;
    std::string terms_url;
    std::string terms_hash;
    std::string privacypolicy_url;
    std::string privacypolicy_hash;
    std::string banner_url;
    std::string contact_url;
    std::string game_status_url;
    std::string official_site_url;
    std::string official_twitter_url;
    std::string help_url;
    std::string shikin_url;
    std::string tokusyo_url;
    std::string title_code;
    bool is_transfer_service = false;
    bool is_refunding = false;
    FIELDS(update_required, api_server_url, link_server_url, link_server_bearer_token, assetbundle_url,
           terms_url, terms_hash, privacypolicy_url, privacypolicy_hash, banner_url, contact_url,
           game_status_url, official_site_url, official_twitter_url, help_url, shikin_url, tokusyo_url,
           title_code, is_transfer_service, is_refunding);
};

ENUM(StateType, (Operational, 0), (UnderMaintenance, 1), (End, 2), (NetworkError, 3));

struct MaintenanceResult {
    StateType State = StateType::UnderMaintenance;
    std::string Message;
};

// By the device's clock. From the first day on a service that can't be reached counts as closed, from the
// second on as one that pays back.
inline constexpr const char* ServiceClosingDay = "2099-12-31 00:00:00";
inline constexpr const char* ServiceRefundStart = "2100-01-01 00:00:00";

// Tells at every start where the servers are and whether the service is open.
class DestinationPointInformation : public Foundation::Singleton<DestinationPointInformation>,
                                    public Platform::Alive {
  public:
    static constexpr const char* RemoteAssetBundleDirectory = "AssetBundles2";
    static constexpr const char* AssetBundleVersionKey = "DestinationPointInformation.AssetBundleVersion";

    void Initialize(const std::string& baseUrl, std::string platform, std::string clientVersionHash);
    void Clear();

    Platform::Routine<Platform::Result<>> RequestDestinationPoint();
    Platform::Routine<MaintenanceResult> RequestMaintenanceState();

    // Once the content of this version is there.
    void UpdateAssetBundleVersion();

    bool HasGuide() const { return _hasGuide; }
    bool IsCloseService() const { return _isCloseService; }
    bool IsRefunding() const { return _isRefunding; }
    const std::string& RemoteAssetBundleVersion() const { return _remoteAssetBundleVersion; }

    bool UpdateRequired() const { return _guide.update_required; }
    bool IsTransferService() const { return _guide.is_transfer_service; }
    const std::string& ApiServerUrl() const { return _guide.api_server_url; }
    const std::string& LinkServerUrl() const { return _guide.link_server_url; }
    const std::string& LinkServerBearerToken() const { return _guide.link_server_bearer_token; }
    const std::string& AssetbundleUrl() const { return _guide.assetbundle_url; }
    const std::string& TermsUrl() const { return _guide.terms_url; }
    const std::string& TermsHash() const { return _guide.terms_hash; }
    const std::string& PrivacyPolicyUrl() const { return _guide.privacypolicy_url; }
    const std::string& PrivacyPolicyHash() const { return _guide.privacypolicy_hash; }
    const std::string& BannerUrl() const { return _guide.banner_url; }
    const std::string& OfficialSiteUrl() const { return _guide.official_site_url; }
    const std::string& OfficialTwitterUrl() const { return _guide.official_twitter_url; }
    const std::string& HelpUrl() const { return _guide.help_url; }
    const std::string& ShikinUrl() const { return _guide.shikin_url; }
    const std::string& TokusyoUrl() const { return _guide.tokusyo_url; }
    // With what support wants to know of the device and the character.
    std::string ContactUrl() const;

    // With a slash at its end.
    static std::string GetUrl(std::string url);
    // The last part of a path.
    static std::string GetHash(std::string_view url);

  private:
    friend Singleton;
    DestinationPointInformation() = default;
    ~DestinationPointInformation() = default;

    std::string _baseUrl, _platform, _clientVersionHash;
    Guide _guide;
    bool _hasGuide = false;
    std::string _remoteAssetBundleVersion;
    bool _isCloseService = false;  // once closed, closed until the game is started again
    bool _isRefunding = false;
};

}
