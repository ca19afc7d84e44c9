#pragma once

#include <initializer_list>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "account/sdk/LinkResults.h"
#include "account/sdk/LinkWrapper.h"
#include "account/sdk/purchase/PurchaseRecords.h"
#include "platform/system/Json.h"

namespace QuelorLink {

// The last three are the client's own; the others are the names of the server's errors.
ENUM(LinkAPIErrorCode, (SUCCESS, 0), (INVALID_TOKEN, 1), (UNAUTHORIZED_CLIENT, 2), (NOT_FOUND, 3),
     (RETRY_LIMIT_EXCEEDED, 4), (PURCHASE_LIMIT_EXCEEDED, 5), (PURCHASE_ALREADY_DELIVERED, 6),
     (PURCHASE_BIRTH_DATE_NOT_REGISTERED, 7), (PURCHASE_DISABLED, 8), (PURCHASE_STORE_TYPE_DISABLED, 9),
     (PURCHASE_BANNED, 10), (PURCHASE_DEFERRED, 11), (PURCHASE_INCORRECT, 12),
     (PURCHASE_EMPTY_IN_APP_RECEIPT, 13), (PURCHASE_ALREADY_JUDGED, 14), (PURCHASE_GAME_SERVER_ERROR, 15),
     (PURCHASE_DELIVER_FAILED, 16), (AUTH_ACTION_TOKEN_EXPIRED, 17), (AUTH_ACTION_TOKEN_ALREADY_USED, 18),
     (AUTH_ACTION_TOKEN_REVOKED, 19), (AUTH_EMAIL_ALREADY_USED, 20), (AUTH_INVALID_EMAIL_FORMAT, 21),
     (AUTH_INVALID_USER_PASSWORD_FORMAT, 22), (AUTH_ALREADY_CODE_GENERATED, 23),
     (AUTH_AUTHENTICATION_FAILED, 24), (AUTH_AUTHENTICATION_EXPIRED, 25), (AUTH_BANNED, 26),
     (AUTH_DEVICE_REVOKED, 27), (NETWORK, 28), (INTERNAL_SERVER_ERROR, 29), (UNKNOWN, 30));

// How a call to the account server has ended.
class LinkAPIResult final : public LinkResultOf<LinkAPIResult, LinkAPIErrorCode> {
  public:
    LinkAPIResult(LinkAPIErrorCode code = LinkAPIErrorCode::UNKNOWN, std::string detail = {})
        : LinkResultOf(code), Name(CodeName()), _detail(std::move(detail)) {}
    static LinkAPIResult Build(const std::string& errorName, std::string detail,
                               std::optional<PurchaseRestriction> restrictions = {});
    // For an answer that is no JSON of the expected kind.
    static LinkAPIResult Unreadable() {
        return LinkAPIResult(LinkAPIErrorCode::INTERNAL_SERVER_ERROR, "Invalid JSON");
    }

    std::string Detail() const override { return _detail; }

    // As the result of an operation. What is not listed is `otherwise`; every failure has this as its cause.
    template <class Result, class Code = typename Result::CodeType>
    Result To(std::type_identity_t<std::initializer_list<std::pair<LinkAPIErrorCode, Code>>> codes = {},
              std::type_identity_t<Code> otherwise = Code::Failure) const {
        if (IsSuccess()) return Result::Success();
        if (this->Code() == LinkAPIErrorCode::UNAUTHORIZED_CLIENT) return {Code::UnauthorizedClient, *this};
        for (const auto& [known, code] : codes) {
            if (known == this->Code()) return {code, *this};
        }
        return {otherwise, *this};
    }

    std::string Name;  // as the server wrote it
    std::optional<PurchaseRestriction> Restrictions;

  private:
    std::string _detail;
};

template <class Record>
struct LinkResponse {
    LinkAPIResult Result;
    Record Body;  // as it is made, after a failure
};

// The way to the account and purchase server.
class LinkAPI {
  public:
    enum HttpMethod { Get, Post };
    struct Field {
        const char* Name;
        std::variant<std::string, int32_t> Value;
    };
    using Fields = std::vector<Field>;

    virtual ~LinkAPI() = default;
    virtual Platform::Later<LinkResponse<std::string>> Send(HttpMethod method, const std::string& path,
                                                            Fields fields) = 0;

    // The same, with the answer read into a record.
    template <class Record>
    Platform::Later<LinkResponse<Record>> Call(HttpMethod method, const std::string& path,
                                               Fields fields = {}) {
        return Converted(Send(method, path, std::move(fields)), [](const LinkResponse<std::string>& text) {
            LinkResponse<Record> response{text.Result, {}};
            if (text.Result.IsSuccess() && !Platform::FromJson(text.Body, response.Body))
                response.Result = LinkAPIResult::Unreadable();
            return response;
        });
    }

    // What tells this device from others, where tracking is on.
    std::string Idfv;
};

// JSON over HTTP. Any number of calls at once; nothing is tried again.
class LinkWebAPI final : public LinkAPI {
  public:
    explicit LinkWebAPI(LinkConfig config) : _config(std::move(config)) {}
    Platform::Later<LinkResponse<std::string>> Send(HttpMethod method, const std::string& path,
                                                    Fields fields) override;

  private:
    const LinkConfig _config;
};

// A JSON text as the log may show it: without tokens, passwords, addresses and receipts.
std::string MaskedJson(std::string_view json);

}
