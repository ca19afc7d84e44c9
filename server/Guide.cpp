/*
 * Tells a game by HTTP where its servers and pages are and whether they are open, and serves the
 * pages and the content themselves. The guide is put together once from the servers' addresses,
 * while the JSON files that amend guide and status are read at each request. The status handler
 * keeps a reference to the servers, which must therefore outlive it.
 */
#include "network/http/DestinationPointInformation.h"
#include "platform/core/Fields.h"
#include "platform/core/Log.h"
#include "platform/system/Files.h"
#include "platform/system/Json.h"
#include "server/Servers.h"
#include "server/content/Rows.h"

// Where everything is, and whether it is open.
namespace Server {

namespace {

struct Status {
    std::string status = "operational";
    std::string message;
    FIELDS(status, message);
};

// The game adds the last folder.
constexpr const char* ContentVersion = "/content/local";

// The record comes by value, so an amendment changes this one answer and not the defaults behind
// it. Without the file the defaults go out as they are; an unreadable one is logged and an answer
// still goes out.
HttpAnswer Amended(auto record, const std::string& file) {
    const auto amendment = Platform::Files::ReadAll(file);
    if (amendment && !Platform::FromJson(*amendment, record)) Platform::Log::Error(file + " can't be read");
    return {.Body = Platform::ToJson(record), .Headers = {{"Content-Type", "application/json"}}};
}

HttpAnswer PageAt(const HttpRequest& request) {
    HttpRequest page = request;
    if (page.Path.ends_with('/')) page.Path.pop_back();
    // A name without a dot means a page: /pages/terms becomes /pages/terms.html and is read from
    // terms.html in the data folder's pages.
    if (page.Path.find('.') == std::string::npos) page.Path += ".html";
    HttpAnswer answer = FilesOf("/pages/", DataFolder() + "/pages")(page);
    if (page.Path.ends_with(".html")) answer.Headers = {{"Content-Type", "text/html; charset=utf-8"}};
    return answer;
}

}

void AnswerGuide(Servers& servers, const std::string& folder, const std::string& content) {
    const std::string url = servers.Url(), pages = url + "/pages/";
    Network::Guide guide;
    guide.terms_hash = guide.privacypolicy_hash = "1";
    guide.title_code = "dravik";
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
    guide.help_url = url + "/pages";  // the rows name the rest
    guide.shikin_url = pages + "payment";
    guide.tokusyo_url = pages + "commerce";
    servers.Http.Handle("/guide/",
                        [=](const HttpRequest&) { return Amended(guide, folder + "/guide.json"); });
    servers.Http.Handle("/status", [&servers, folder](const HttpRequest&) {
        Status status;
        // Asked at each request, so maintenance shows as soon as it is set. It is told in an
        // ordinary answer with status 200, and status.json is applied on top of it.
        const auto trouble = servers.Troubles.Of("/status", "http");
        if (trouble && trouble->Kind == Troubles::Kind::Maintenance)
            status = {"under_maintenance", "終了まで、しばらくお待ちください。"};
        return Amended(status, folder + "/status.json");
    });
    servers.Http.Handle("/pages/", PageAt);
    if (content.empty()) return;
    // What follows this prefix is looked up below the content folder:
    // /content/local/AssetBundles2/a/b is the file a/b there.
    const std::string below = std::string(ContentVersion) + "/AssetBundles2/";
    servers.Http.Handle(below, FilesOf(below, content));
}

}
