/*
 * Sends requests to the account and purchase server and turns what comes back into a LinkAPIResult
 * with the answer's text. LinkWebAPI::Send adds the device's fields to the caller's, puts them in
 * the query of a GET or the JSON body of a POST, and finishes its Later with what OutcomeOf makes
 * of the call. Refusals go through LinkAPIResult::Build, which finds the code for the server's
 * error name. Logging needs both switches in IsLogged, and requests and answers are written there
 * with the values of secret fields masked.
 */
#include "account/sdk/LinkAPI.h"

#include "platform/core/Format.h"
#include "platform/system/Device.h"
#include "platform/system/Url.h"
#include "platform/system/Web.h"

namespace QuelorLink {

using namespace Platform;

namespace {

constexpr const char* Mask = "***";

struct LinkWebAPIErrorResponse {
    std::string error;
    std::string error_description;
    std::optional<PurchaseRestriction> restrictions;
    FIELDS(error, error_description, restrictions);
};

// Judges by name alone, for requests and answers alike: "link_device_token" and "user_password"
// match by their endings. A new secret field whose name fits none of these must be added here, or
// its value is logged.
bool IsSecret(std::string_view name) {
    return name.ends_with("_token") || name.ends_with("_password") || name == "code" || name == "email" ||
           name == "receipt" || name == "signature";
}

// Works on its own copy, so the request still carries the real values.
LinkAPI::Fields Masked(LinkAPI::Fields fields) {
    for (LinkAPI::Field& field : fields) {
        if (IsSecret(field.Name)) field.Value = Mask;
    }
    return fields;
}

std::string ToQueryString(const LinkAPI::Fields& fields) {
    std::string query;
    for (const auto& [name, value] : fields) {
        // Null when the field holds a number, which is then written in decimal.
        const auto* const text = std::get_if<std::string>(&value);
        query += (query.empty() ? "" : "&") + PercentEncode(name) + "=" +
                 PercentEncode(text ? *text : std::to_string(std::get<int32_t>(value)));
    }
    return query;
}

std::string ToBody(const LinkAPI::Fields& fields) {
    JsonWriter body;
    for (const LinkAPI::Field& field : fields) {
        // The first field, known by its address, opens the object and the later ones put a comma
        // before themselves. This needs at least one field, and Send passes three or more.
        body.Mark(&field == &fields.front() ? '{' : ',');
        body.Put(std::string_view(field.Name));
        body.Mark(':');
        std::visit([&](const auto& value) { WriteJson(body, value); }, field.Value);
    }
    body.Mark('}');
    return body.Take();
}

void WriteMasked(JsonWriter& to, const JsonValue& value) {
    // Writes the value if it can be read as the given type, and tells whether it did. Whole
    // numbers are tried before fractions.
    const auto putAs = [&](auto plain) {
        if (!value.Get(plain)) return false;
        to.Put(plain);
        return true;
    };
    if (value.IsObject()) {
        to.Mark('{');
        for (bool first = true; const std::string& name : value.Names()) {
            if (!std::exchange(first, false)) to.Mark(',');
            to.Put(name);
            to.Mark(':');
            // Decided before looking at the value, so a list or an object under a secret name is
            // hidden as a whole.
            if (IsSecret(name)) {
                to.Put(std::string_view(Mask));
            } else {
                WriteMasked(to, value.Member(name));
            }
        }
        to.Mark('}');
    } else if (value.IsList()) {
        to.Mark('[');
        for (size_t i = 0; i < value.Size(); ++i) {
            if (i > 0) to.Mark(',');
            WriteMasked(to, value.Element(i));
        }
        to.Mark(']');
    } else if (!putAs(std::string()) && !putAs(false) && !putAs(int64_t()) && !putAs(0.0)) {
        // Also what is no JSON at all: nobody can tell what it gives away.
        to.Put(std::string_view("?"));
    }
}

bool IsLogged() { return LinkSystem::DebugEnabled() && LinkSystem::LogAPIEnabled(); }

LinkResponse<std::string> OutcomeOf(const WebCall& call) {
    using enum LinkAPIErrorCode;
    // Must come before the next test, since 0 is also below 400 and would count as a success.
    if (call.Status() == 0) return {LinkAPIResult(NETWORK, "VelkinWebRequest error: " + call.Error()), ""};
    if (call.Status() < 400) return {LinkAPIResult::Success(), std::string(call.Text())};
    LinkWebAPIErrorResponse refusal;
    // An error page that is not JSON ends here, and a status of 502 gives the detail "HTTP error
    // 502".
    if (!FromJson(call.Text(), refusal))
        return {LinkAPIResult(INTERNAL_SERVER_ERROR, Format("HTTP error {0}", call.Status())), ""};
    const auto result = LinkAPIResult::Build(refusal.error, refusal.error_description, refusal.restrictions);
    if (IsLogged()) LinkSystem::Log("error: " + result.ToString());
    return {result, ""};
}

}

std::string MaskedJson(std::string_view json) {
    JsonWriter masked;
    WriteMasked(masked, JsonText(json).Root());
    return masked.Take();
}

LinkAPIResult LinkAPIResult::Build(const std::string& errorName, std::string detail,
                                   std::optional<PurchaseRestriction> restrictions) {
    const std::string name = CodeNameOf(errorName);
    auto code = FromName<LinkAPIErrorCode>(name);
    // A refusal is none the better for calling itself a success.
    if (code == LinkAPIErrorCode::SUCCESS) code.reset();
    if (!code) LinkSystem::Log(Format("Link API unknown error: {0} detail: {1}", name, detail));
    LinkAPIResult result(code.value_or(LinkAPIErrorCode::UNKNOWN), std::move(detail));
    // The constructor has put the code's own name here. The server's spelling replaces it, so that
    // an error mapped to UNKNOWN can still be told apart.
    result.Name = errorName;
    result.Restrictions = std::move(restrictions);
    return result;
}

Later<LinkResponse<std::string>> LinkWebAPI::Send(HttpMethod method, const std::string& path, Fields own) {
    const bool isPost = method == Post;
    Fields fields = {
        {"os_name", LinkConfig::OSName}, {"os_version", Device::System()}, {"device", Device::Model()}};
    // A POST always has this field, empty while tracking is off; a GET has it only while tracking
    // is on.
    if (isPost || _config.EnableDeviceTracking)
        fields.push_back({"idfv", _config.EnableDeviceTracking ? Idfv : ""});
    fields.insert(fields.end(), own.begin(), own.end());

    const std::string url = _config.LinkBaseUrl + path;
    const Later<LinkResponse<std::string>> response;
    Web::Send({.IsPost = isPost,
               .Url = isPost ? url : url + "?" + ToQueryString(fields),
               .Headers = {{"Authorization", "Bearer " + _config.LinkAccessToken},
                           {"Content-Type", "application/json"}},
               .Body = isPost ? ToBody(fields) : ""},
              [=, shown = Masked(fields)](const WebCall& call) {
                  if (IsLogged()) {
                      LinkSystem::Log(Format("api {0} : {1}\nrequest: {2}\nVelkinWebRequest error: {3}", url,
                                             call.Status(), isPost ? ToBody(shown) : ToQueryString(shown),
                                             call.IsNetworkError() ? call.Error() : ""));
                      LinkSystem::Log("response: " + MaskedJson(call.Text()));
                  }
                  response.Finish(OutcomeOf(call));
              });
    return response;
}

}
