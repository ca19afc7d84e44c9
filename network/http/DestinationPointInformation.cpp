/*
 * Fetches the guide that names the servers and pages, then asks the status address in it whether
 * the service is open. Initialize comes first, as it sets the parts of the guide's address;
 * RequestDestinationPoint comes before RequestMaintenanceState, whose address is in the guide.
 * Both requests fetch their text through GetText and read it as JSON, and what they learn stays in
 * the flags and the guide for the getters.
 */
#include "network/http/DestinationPointInformation.h"

#include "network/BuildInformation.h"
#include "platform/core/Date.h"
#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/system/Device.h"
#include "platform/system/Json.h"
#include "platform/system/Preferences.h"
#include "platform/system/Url.h"
#include "platform/system/Web.h"

namespace Network {

using namespace Platform;

namespace {

struct Status {
    std::string status;
    std::string message;
    FIELDS(status, message);
};

// Any word but the two known ones counts as maintenance, so an unfamiliar status never opens the
// service.
StateType StateOf(const std::string& text) {
    if (text == "operational") return StateType::Operational;
    return text == "end" ? StateType::End : StateType::UnderMaintenance;
}

// Takes the address by value, so the coroutine keeps its own copy while it waits, even if the
// guide is replaced meanwhile.
Routine<Result<std::string>> GetText(std::string url) {
    Log::Info("DestinationPointInformation Request : " + url);
    const WebCall call = Web::Send({.Url = url});
    co_await call;
    if (!call.Error().empty()) co_return Failure{call.Error()};
    co_return std::string(call.Text());
}

// The moment is read as local time and has to be in exactly this format, as the parsed date is
// used at once.
bool IsPast(const char* moment) {
    return Clock::LocalTime(Clock::UtcMilliseconds()) >= *ParseDate("yyyy-MM-dd HH:mm:ss", moment);
}

}

void DestinationPointInformation::Initialize(const std::string& baseUrl, std::string platform,
                                             std::string clientVersionHash) {
    _baseUrl = GetUrl(baseUrl);
    _platform = std::move(platform);
    _clientVersionHash = std::move(clientVersionHash);
    Clear();
}

// Drops the guide alone. The version and both flags stay, so a closed service remains closed.
void DestinationPointInformation::Clear() {
    _guide = {};
    _hasGuide = false;
}

Routine<Result<>> DestinationPointInformation::RequestDestinationPoint() {
    const Result<std::string> text =
        co_await GetText(_baseUrl + "guide/" + _platform + "/" + _clientVersionHash);
    std::string error = text.Error();
    // Read into a local first, so _guide is replaced only by a document that was read whole.
    Guide guide;
    if (text && !FromJson(*text, guide)) error = "The guide can't be read";
    if (!error.empty()) {
        Clear();
        Log::Error("接続先が取得できませんでした : " + error);
        _isRefunding = Device::Reachability() == Device::Network::None || IsPast(ServiceRefundStart);
        // Only ever adds to the flag, while _isRefunding is set afresh by each request.
        _isCloseService |= IsPast(ServiceClosingDay);
        co_return Failure{error};
    }
    _guide = std::move(guide);
    // Has to come before the directory is appended: an address ending in "/a1b2" gives "a1b2", but
    // afterwards every guide would give "AssetBundles2".
    _remoteAssetBundleVersion = GetHash(_guide.assetbundle_url);
    _guide.assetbundle_url = _guide.assetbundle_url + "/" + RemoteAssetBundleDirectory;
    _isRefunding = _guide.is_refunding;
    _hasGuide = true;
    co_return Result<>();
}

Routine<MaintenanceResult> DestinationPointInformation::RequestMaintenanceState() {
    const Result<std::string> text = co_await GetText(_guide.game_status_url);
    Status status;
    // A failed call and an unreadable answer look the same to the caller, and neither changes
    // _isCloseService.
    if (!text || !FromJson(*text, status)) co_return MaintenanceResult{StateType::NetworkError, ""};
    const StateType state = StateOf(status.status);
    if (state == StateType::End) _isCloseService = true;
    co_return MaintenanceResult{state, status.message};
}

void DestinationPointInformation::UpdateAssetBundleVersion() {
    Preferences::SetText(AssetBundleVersionKey, _remoteAssetBundleVersion);
    Preferences::Save();
}

std::string DestinationPointInformation::ContactUrl() const {
    std::optional<Url> url = Url::Parse(_guide.contact_url);
    if (!url) return "";
    // Starts from the query that the address already has, so its other parameters are kept.
    UrlQuery query(url->Query);
    query.Set("title_code", _guide.title_code);
    query.Set("user_id", Preferences::GetText("AccountAgent.LastLoginSearchCode", "none"));
    query.Set("device", Device::Model());
    query.Set("patch", App::BuildInformation::Load().Version);
    const Device::Network network = Device::Reachability();
    if (network != Device::Network::None)
        query.Set("network", network == Device::Network::Local ? "WiFi" : "LTE・3G");
    query.Set("os", "Android");
    query.Set("version", Device::SystemVersion());
    url->Query = query.Text();
    Log::Info("contact url : " + url->Text());
    return url->Text();
}

std::string DestinationPointInformation::GetUrl(std::string url) {
    if (!url.ends_with('/')) url += '/';
    return url;
}

std::string DestinationPointInformation::GetHash(std::string_view url) {
    while (url.ends_with('/')) url.remove_suffix(1);
    // Without a slash rfind gives npos, and adding 1 wraps to 0, so the whole text is answered:
    // "a/b/" gives "b", and "b" gives "b" too.
    return std::string(url.substr(url.rfind('/') + 1));
}

}
