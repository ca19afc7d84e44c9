#include "platform/core/Fields.h"
#include "platform/system/Json.h"
#include "server/Servers.h"

// Where everything is, and whether it is open.
namespace Server {

namespace {

struct Guide {
    bool update_required = false;
    std::string api_server_url;
    std::string link_server_url;
    std::string link_server_bearer_token;
    std::string assetbundle_url;
    std::string terms_url;
    std::string terms_hash = "1";
    std::string privacypolicy_url;
    std::string privacypolicy_hash = "1";
    std::string banner_url;
    std::string contact_url;
    std::string game_status_url;
    std::string official_site_url;
    std::string official_twitter_url;
    std::string help_url;
    std::string shikin_url;
    std::string tokusyo_url;
    std::string title_code = "dravik";
    bool is_transfer_service = false;
    bool is_refunding = false;
    FIELDS(update_required, api_server_url, link_server_url, link_server_bearer_token, assetbundle_url,
           terms_url, terms_hash, privacypolicy_url, privacypolicy_hash, banner_url, contact_url,
           game_status_url, official_site_url, official_twitter_url, help_url, shikin_url, tokusyo_url,
           title_code, is_transfer_service, is_refunding);
};

struct Status {
    std::string status = "operational";
    std::string message;
    FIELDS(status, message);
};

// The game adds the last folder.
constexpr const char* ContentVersion = "/content/local";

}

void AnswerGuide(Servers& servers, const std::string& content) {
    const std::string url = servers.Url(), pages = url + "/pages/";
    Guide guide;
    guide.api_server_url = url + servers.Api.Path();
    guide.link_server_url = url;
    guide.assetbundle_url = url + ContentVersion;
    guide.game_status_url = url + "/status";
    guide.terms_url = pages + "terms";
    guide.privacypolicy_url = pages + "privacy";
    guide.banner_url = pages + "banner";
    guide.contact_url = pages + "contact";
    guide.official_site_url = pages + "news";
    guide.official_twitter_url = pages + "social";
    guide.help_url = pages + "help";
    guide.shikin_url = pages + "payment";
    guide.tokusyo_url = pages + "commerce";
    servers.Http.Handle("/guide/", [text = Platform::ToJson(guide)](const HttpRequest&) -> HttpAnswer {
        return {.Body = text, .Headers = {{"Content-Type", "application/json"}}};
    });
    servers.Http.Handle("/status", [&servers](const HttpRequest&) -> HttpAnswer {
        Status status;
        const auto trouble = servers.Troubles.Of("/status", "http");
        if (trouble && trouble->Kind == Troubles::Kind::Maintenance)
            status = {"under_maintenance", "ただいまメンテナンス中です。しばらくお待ちください。"};
        return {.Body = Platform::ToJson(status), .Headers = {{"Content-Type", "application/json"}}};
    });
    servers.Http.Handle("/pages/", [](const HttpRequest& ) -> HttpAnswer {
        return {.Body =
                    "<!DOCTYPE html><meta charset=\"utf-8\"><title>ドラヴィク物語</title>"
                    "<p>このページはまだありません。",
                .Headers = {{"Content-Type", "text/html; charset=utf-8"}}};
    });
    if (content.empty()) return;
    const std::string below = std::string(ContentVersion) + "/AssetBundles2/";
    servers.Http.Handle(below, FilesOf(below, content));
}

}
