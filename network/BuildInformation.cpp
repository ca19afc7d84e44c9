#include "network/BuildInformation.h"

#include "foundation/Reset.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/system/Json.h"
#include "platform/system/Resources.h"

namespace App {

using namespace Platform;

namespace {

std::string s_serviceHost;
const Foundation::OnReset s_reset([] { s_serviceHost.clear(); });

}

void BuildInformation::SetServiceHost(std::string url) { s_serviceHost = std::move(url); }

BuildInformation BuildInformation::Load() {
    BuildInformation information;
    const Asset<std::string> text = Resources::Load<std::string>("BuildInformation");
    if (!text || !FromJson(*text, information)) Log::Error("The build does not say what it is");
    if (!s_serviceHost.empty()) information.ServiceHost = s_serviceHost;
    return information;
}

Types::StoreType BuildInformation::GetStoreType() const {
    if (StoreType == "google_play") return Types::StoreType::GooglePlay;
    return StoreType == "app_store" ? Types::StoreType::AppStore : Types::StoreType::Debug;
}

std::string BuildInformation::ToString() const {
    return "ProductName: " + ProductName + "\nCompanyName: " + CompanyName + "\nBuildDate: " + BuildDate +
           "\nCommitHash: " + CommitHash + "\nBranchName: " + BranchName + "\nVersion: " + Version + "\n" +
           Format("VersionCode: {0}\n", VersionCode) + "VersionHash: " + VersionHash +
           "\nServiceHost: " + ServiceHost + "\nScheme: " + Scheme + "\n";
}

}
