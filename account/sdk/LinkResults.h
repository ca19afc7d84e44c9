#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "platform/core/Enum.h"
#include "platform/core/Error.h"

// How the operations of the account link end.
namespace QuelorLink {

// A code, 0 for success, and the lower result that explains a failure.
class LinkResultBase {
  public:
    virtual ~LinkResultBase() = default;

    int32_t CodeValue() const { return _codeValue; }
    bool IsSuccess() const { return _codeValue == 0; }
    const LinkResultBase* Cause() const { return _cause.get(); }
    virtual std::string CodeName() const = 0;
    virtual std::string Detail() const { return _cause ? _cause->Detail() : ""; }
    virtual std::string ToString() const;

  protected:
    LinkResultBase(int32_t codeValue, std::shared_ptr<const LinkResultBase> cause)
        : _codeValue(codeValue), _cause(std::move(cause)) {}

  private:
    int32_t _codeValue;
    std::shared_ptr<const LinkResultBase> _cause;
};

template <class Self, class TEnum>
class LinkResultOf : public LinkResultBase {
  public:
    using CodeType = TEnum;

    // Until an operation says otherwise it has failed.
    LinkResultOf(TEnum code = TEnum(1)) : LinkResultBase(int32_t(code), nullptr) {}
    template <std::derived_from<LinkResultBase> CauseType>
    LinkResultOf(TEnum code, const CauseType& cause)
        : LinkResultBase(int32_t(code), std::make_shared<CauseType>(cause)) {}
    static Self Success() { return Self(TEnum(0)); }

    TEnum Code() const { return TEnum(CodeValue()); }
    std::string CodeName() const override { return Platform::NameOf(Code()); }
};

// Every operation has its own list of codes, and one number means the same in all of them.
#define LINK_RESULT(Name, ...)                                                                       \
    ENUM(Name##Code, (Success, 0), (Failure, 1), (UnauthorizedClient, 2)__VA_OPT__(, ) __VA_ARGS__); \
    struct Name final : LinkResultOf<Name, Name##Code> {                                             \
        using LinkResultOf::LinkResultOf;                                                            \
    }

LINK_RESULT(LinkResult);
LINK_RESULT(LinkLoginResult, (DeviceRevoked, 100), (LoginBanned, 101));
LINK_RESULT(LinkEmailBackupResult, (AlreadyCodeGenerated, 110), (InvalidEmailFormat, 111),
            (EmailAlreadyUsed, 112));
LINK_RESULT(LinkRestoreAccountResult, (Invalid, 120), (Expired, 121), (AlreadyUsed, 122), (Revoked, 123));
LINK_RESULT(LinkPasswordBackupResult, (InvalidUserPasswordFormat, 130));
LINK_RESULT(LinkPurchaseSettingAvailableResult, (ClientDisabled, 200), (ServerDisabled, 201));
LINK_RESULT(LinkPurchaseAvailableResult, (ClientDisabled, 200), (ServerDisabled, 201),
            (BirthDateNotRegistered, 224), (PurchaseBanned, 234), (StoreTypeDisabled, 235));
LINK_RESULT(LinkPurchaseAgeAvailableResult, (Unregistered, 210));
LINK_RESULT(LinkPurchaseResult, (UserCanceled, 3), (ProcessConflicted, 220), (NotFound, 221),
            (PurchaseDisabled, 222), (PurchaseDeferred, 223), (BirthDateNotRegistered, 224),
            (PurchaseLimitExceeded, 225), (IssueOrderFailed, 226), (LaunchStorePurchaseFailed, 227),
            (MultipleBuyRequestRefused, 228), (LaunchStoreRestoreFailed, 229), (IncorrectReceipt, 230),
            (SendReceiptFailed, 231), (DeliverFailed, 232), (ConsumeFailed, 233), (PurchaseBanned, 234),
            (PurchaseStoreTypeDisabled, 235));

#undef LINK_RESULT

// "purchase/limit_exceeded" is the code PURCHASE_LIMIT_EXCEEDED, from the server and from the store.
std::string CodeNameOf(std::string errorName);

// A wrong use of the link. Its message goes to the link's log.
class LinkException : public Platform::Error {
  public:
    explicit LinkException(const std::string& message, std::exception_ptr inner = nullptr);
};

// The device's side of a bridge has failed.
class LinkInternalException final : public LinkException {
  public:
    explicit LinkInternalException(const std::string& cause) : LinkException("Exception: " + cause) {}
};

class LinkSessionTokenNotFoundException final : public LinkException {
  public:
    LinkSessionTokenNotFoundException()
        : LinkException("Link session token is required. Please call LinkAuth.LoginToLinkServer() first.") {}
};

class LinkPurchaseNotInitializedException final : public LinkException {
  public:
    LinkPurchaseNotInitializedException()
        : LinkException("LINK Purchase is not initialized. Please call LinkPurchase.Initialize() first.") {}
};

}
