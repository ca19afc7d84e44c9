/*
 * Gives each operation a result type of its own over one shared base. The base holds the bare
 * number and a chain of causes, so that a result can explain itself by one of another type.
 * LinkResultOf adds the typed code, and LINK_RESULT makes the enum and the struct together, taking
 * the numbers from ErrorCode. A code from one list therefore keeps its number in every other list
 * made this way. LinkBridgeErrorCode doesn't belong to these: there 3 isn't UserCanceled.
 */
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
    // Null where no cause was given. It belongs to this result and its copies; don't keep the
    // pointer longer than they live.
    const LinkResultBase* Cause() const { return _cause.get(); }
    virtual std::string CodeName() const = 0;
    // Goes down the chain to the first result that has words of its own: a LinkResult made from a
    // LinkBridgeResult gives the device's detail.
    virtual std::string Detail() const { return _cause ? _cause->Detail() : ""; }
    virtual std::string ToString() const;

  protected:
    // A plain number, as a base that is no template can't know the enum. That is what lets a cause
    // have other codes than its result.
    LinkResultBase(int32_t codeValue, std::shared_ptr<const LinkResultBase> cause)
        : _codeValue(codeValue), _cause(std::move(cause)) {}

  private:
    int32_t _codeValue;
    // Shared among copies of the result, and const, so that no copy can change another's cause.
    std::shared_ptr<const LinkResultBase> _cause;
};

// Self is the deriving type itself, which lets Success() return it. It must be constructible from
// a code alone, and in its enum 0 must mean success.
template <class Self, class TEnum>
class LinkResultOf : public LinkResultBase {
  public:
    using CodeType = TEnum;

    // Until an operation says otherwise it has failed.
    LinkResultOf(TEnum code = TEnum(1)) : LinkResultBase(int32_t(code), nullptr) {}
    // Keeps a copy, so the caller's cause may go away. The copy has the type the argument is
    // declared with: pass the concrete result, as the abstract base can't be copied.
    template <std::derived_from<LinkResultBase> CauseType>
    LinkResultOf(TEnum code, const CauseType& cause)
        : LinkResultBase(int32_t(code), std::make_shared<CauseType>(cause)) {}
    static Self Success() { return Self(TEnum(0)); }

    // A cast without a check: the number isn't compared with the enum's list.
    TEnum Code() const { return TEnum(CodeValue()); }
    std::string CodeName() const override { return Platform::NameOf(Code()); }
};

// What a number means is the same for every operation.
ENUM(ErrorCode, (Success, 0), (Failure, 1), (UnauthorizedClient, 2), (UserCanceled, 3), (DeviceRevoked, 100),
     (LoginBanned, 101), (AlreadyCodeGenerated, 110), (InvalidEmailFormat, 111), (EmailAlreadyUsed, 112),
     (ActionTokenInvalid, 120), (ActionTokenExpired, 121), (ActionTokenAlreadyUsed, 122),
     (ActionTokenRevoked, 123), (InvalidUserPasswordFormat, 130), (PurchaseClientDisabled, 200),
     (PurchaseServerDisabled, 201), (PurchaseAgeUnregistered, 210), (ProcessConflicted, 220), (NotFound, 221),
     (PurchaseDisabled, 222), (PurchaseDeferred, 223), (BirthDateNotRegistered, 224),
     (PurchaseLimitExceeded, 225), (IssueOrderFailed, 226), (LaunchStorePurchaseFailed, 227),
     (MultipleBuyRequestRefused, 228), (LaunchStoreRestoreFailed, 229), (IncorrectReceipt, 230),
     (SendReceiptFailed, 231), (DeliverFailed, 232), (ConsumeFailed, 233), (PurchaseBanned, 234),
     (PurchaseStoreTypeDisabled, 235));

// Each operation has its own list of them, some under shorter names.
#define LINK_RESULT(Name, ...)                                                                           \
    ENUM(Name##Code, CODE(Success), CODE(Failure), CODE(UnauthorizedClient) __VA_OPT__(, ) __VA_ARGS__); \
    struct Name final : LinkResultOf<Name, Name##Code> {                                                 \
        using LinkResultOf::LinkResultOf;                                                                \
    }
// LINK_RESULT above may name CODE before it is defined, as macros are expanded only where it is
// used. All three must stay defined down to the last use.
#define CODE(name) CODE_AS(name, name)
// CODE_AS(Expired, ActionTokenExpired) becomes (Expired, 121): the short name with the shared
// number.
#define CODE_AS(name, shared) (name, int32_t(ErrorCode::shared))

// No codes beyond the common three; __VA_OPT__ then leaves out the comma too.
LINK_RESULT(LinkResult);
LINK_RESULT(LinkLoginResult, CODE(DeviceRevoked), CODE(LoginBanned));
LINK_RESULT(LinkEmailBackupResult, CODE(AlreadyCodeGenerated), CODE(InvalidEmailFormat),
            CODE(EmailAlreadyUsed));
LINK_RESULT(LinkRestoreAccountResult, CODE_AS(Invalid, ActionTokenInvalid),
            CODE_AS(Expired, ActionTokenExpired), CODE_AS(AlreadyUsed, ActionTokenAlreadyUsed),
            CODE_AS(Revoked, ActionTokenRevoked));
LINK_RESULT(LinkPasswordBackupResult, CODE(InvalidUserPasswordFormat));
LINK_RESULT(LinkPurchaseSettingAvailableResult, CODE_AS(ClientDisabled, PurchaseClientDisabled),
            CODE_AS(ServerDisabled, PurchaseServerDisabled));
// StoreTypeDisabled here and PurchaseStoreTypeDisabled in LinkPurchaseResult are both 235. Compare
// numbers, not names, across operations.
LINK_RESULT(LinkPurchaseAvailableResult, CODE_AS(ClientDisabled, PurchaseClientDisabled),
            CODE_AS(ServerDisabled, PurchaseServerDisabled), CODE(BirthDateNotRegistered),
            CODE(PurchaseBanned), CODE_AS(StoreTypeDisabled, PurchaseStoreTypeDisabled));
LINK_RESULT(LinkPurchaseAgeAvailableResult, CODE_AS(Unregistered, PurchaseAgeUnregistered));
LINK_RESULT(LinkPurchaseResult, CODE(UserCanceled), CODE(ProcessConflicted), CODE(NotFound),
            CODE(PurchaseDisabled), CODE(PurchaseDeferred), CODE(BirthDateNotRegistered),
            CODE(PurchaseLimitExceeded), CODE(IssueOrderFailed), CODE(LaunchStorePurchaseFailed),
            CODE(MultipleBuyRequestRefused), CODE(LaunchStoreRestoreFailed), CODE(IncorrectReceipt),
            CODE(SendReceiptFailed), CODE(DeliverFailed), CODE(ConsumeFailed), CODE(PurchaseBanned),
            CODE(PurchaseStoreTypeDisabled));

#undef CODE_AS
#undef CODE
#undef LINK_RESULT

// "purchase/limit_exceeded" is the code PURCHASE_LIMIT_EXCEEDED, from the server and from the store.
std::string CodeNameOf(std::string errorName);

// A wrong use of the link. Its message goes to the link's log.
class LinkException : public Platform::Error {
  public:
    // Making one may post to the action queue, which takes the wrapper's lock. Never make one
    // while holding it.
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
