/*
 * Asks the server about status, age, birth date and balance, and starts the buying, restoring and
 * force-consuming routines. A question of one call is converted straight from its response; a
 * process of several steps is a coroutine that Run starts and RunToEnd finishes, so the caller
 * holds a Later either way. The store must have been initialised with success before products are
 * fetched or paid for, and one shared flag lets a single payment process run at a time.
 */
#include "account/sdk/purchase/LinkPurchase.h"

#include "platform/core/Log.h"
#include "platform/core/ParseNumber.h"

namespace QuelorLink {

using namespace Platform;
using enum LinkAPIErrorCode;

namespace {

// Whatever an endpoint for status and age may answer.
struct Status {
    bool enabled = false, child = false;
    std::optional<PurchaseRestriction> restrictions;
    std::string birth_date;
    std::vector<PointEntry> balance;
    FIELDS(enabled, child, restrictions, birth_date, balance);
};
using Response = LinkResponse<Status>;

// The result is looked at first, because the body of a failed response may hold just the default
// false, which would read as an adult.
bool IsChild(const Response& response) { return !response.Result.IsSuccess() || response.Body.child; }

// Takes the number before the next dash off the text.
std::optional<int32_t> TakeNumber(std::string_view& text) {
    // With "1990-04-12" the part is "1990" and "04-12" is left. Without a dash find gives npos and
    // the part is the whole text, so the min keeps remove_prefix within it: for "12" it removes 2
    // characters, not 3.
    const std::string_view part = text.substr(0, text.find('-'));
    text.remove_prefix(std::min(part.size() + 1, text.size()));
    return Platform::ParseNumber<int32_t>(part);
}

}

LinkPurchase::LinkPurchase(const LinkContext& context, std::shared_ptr<LinkAuth> auth)
    : _config(context.Config), _api(context.API), _bridge(context.PurchaseBridge), _auth(std::move(auth)) {}

// RunToEnd finishes the same Later that is returned here. The caller has to set the running flag
// before this call; the end of the routine only clears it.
template <class Answer>
Later<Answer> LinkPurchase::Run(Routine<Answer> routine, bool* running) {
    const Later<Answer> later;
    Need(LinkSystemObject::Get(true)).Start(RunToEnd(std::move(routine), later, running));
    return later;
}

template <class Answer>
Routine<> LinkPurchase::RunToEnd(Routine<Answer> routine, Later<Answer> later, bool* running) {
    // Taken before the routine is moved from. The flag is a member of the LinkPurchase, which may
    // be gone at the end, so it is written only while that object lives.
    const Life purchases = routine.Frame()->object;
    Answer answer;
    // Whatever the routine throws is logged, and the answer goes out with its default values.
    // Otherwise the flag would stay set and the Later would never finish.
    try {
        answer = co_await std::move(routine);
    } catch (...) {
        Log::Exception(std::current_exception(), "A purchase");
    }
    // First, so that whoever hears the answer may start the next one.
    if (running && purchases) *running = false;
    later.Finish(std::move(answer));
}

// Has to be called before Run: thrown inside a routine, this exception would be caught by RunToEnd
// and reach the caller only as a default answer.
void LinkPurchase::NeedInitialized() const {
    if (!_isInitialized) throw LinkPurchaseNotInitializedException();
}

Later<LinkResult> LinkPurchase::PurchaseInitialize() {
    // After a success the bridge is not asked again. While its answer is still to come the flag is
    // false, and another call goes through to the bridge, where LocalStore throws.
    if (_isInitialized) return AtOnce(LinkResult::Success());
    const LinkPurchaseBridge::Answered initialized = _bridge->Initialize(_config);
    initialized.WhenDone(
        WhileAlive(*this, [this](const LinkBridgeResult& result) { _isInitialized = result.IsSuccess(); }));
    return Converted(initialized, [](const LinkBridgeResult& result) { return result.ToLinkResult(); });
}

Later<LinkPurchaseSettingAvailableResult> LinkPurchase::CheckSettingAvailable() {
    return Run(AskForSetting());
}

Routine<LinkPurchaseSettingAvailableResult> LinkPurchase::AskForSetting() {
    using enum LinkPurchaseSettingAvailableResultCode;
    const LinkBridgeResult store = co_await AskStore([this] { return _bridge->CheckStoreAvailable(); });
    if (!store.IsSuccess()) co_return ClientDisabled;
    const Response response = co_await _api->Call<Status>(LinkAPI::Get, "/purchase/status");
    if (response.Result.IsSuccess() && !response.Body.enabled)
        co_return LinkPurchaseSettingAvailableResult(ServerDisabled, response.Result);
    co_return response.Result.To<LinkPurchaseSettingAvailableResult>();
}

Later<PurchaseAvailableAnswer> LinkPurchase::CheckPurchaseAvailable() {
    _auth->NeedLinkSessionToken();
    return Run(AskForAccountStatus());
}

Routine<PurchaseAvailableAnswer> LinkPurchase::AskForAccountStatus() {
    using enum LinkPurchaseAvailableResultCode;
    const LinkBridgeResult store = co_await AskStore([this] { return _bridge->CheckStoreAvailable(); });
    if (!store.IsSuccess()) co_return PurchaseAvailableAnswer{.Result = ClientDisabled};
    const Response response = co_await _api->Call<Status>(
        LinkAPI::Post, "/purchase/account_status", {Session(), {"store_type", _bridge->GetStoreType()}});
    co_return PurchaseAvailableAnswer{response.Result.To<LinkPurchaseAvailableResult>(
                                          {{PURCHASE_BIRTH_DATE_NOT_REGISTERED, BirthDateNotRegistered},
                                           {PURCHASE_DISABLED, ServerDisabled},
                                           {PURCHASE_STORE_TYPE_DISABLED, StoreTypeDisabled},
                                           {PURCHASE_BANNED, PurchaseBanned}}),
                                      IsChild(response), response.Body.restrictions};
}

Later<AgeAnswer<LinkPurchaseAgeAvailableResult>> LinkPurchase::CheckAgeAvailable() {
    _auth->NeedLinkSessionToken();
    return Converted(
        _api->Call<Status>(LinkAPI::Get, "/purchase/ages/child", {Session()}), [](const Response& response) {
            return AgeAnswer<LinkPurchaseAgeAvailableResult>{
                response.Result.To<LinkPurchaseAgeAvailableResult>(
                    {{PURCHASE_BIRTH_DATE_NOT_REGISTERED, LinkPurchaseAgeAvailableResultCode::Unregistered}}),
                IsChild(response)};
        });
}

Later<AgeAnswer<LinkResult>> LinkPurchase::InputAge(int32_t year, int32_t month) {
    _auth->NeedLinkSessionToken();
    return Converted(
        _api->Call<Status>(LinkAPI::Post, "/purchase/ages", {Session(), {"year", year}, {"month", month}}),
        [](const Response& response) {
            return AgeAnswer<LinkResult>{response.Result.To<LinkResult>(), IsChild(response)};
        });
}

Later<BirthDateAnswer> LinkPurchase::RequestBirthDate() {
    _auth->NeedLinkSessionToken();
    return Converted(_api->Call<Status>(LinkAPI::Get, "/purchase/ages/birth_date", {Session()}),
                     [](const Response& response) -> BirthDateAnswer {
                         if (!response.Result.IsSuccess()) return {response.Result.To<LinkResult>()};
                         std::string_view date = response.Body.birth_date;
                         // The initialisers run from left to right on the same view, so year must
                         // stand before month. A day behind them is left unread.
                         const auto year = TakeNumber(date), month = TakeNumber(date);
                         if (!year || !month) return {LinkAPIResult::Unreadable().To<LinkResult>()};
                         return {LinkResult::Success(), *year, *month};
                     });
}

Later<BalanceAnswer> LinkPurchase::ShowBalance() {
    _auth->NeedLinkSessionToken();
    return AskForBalance();
}

// Has no session check of its own; ShowBalance makes it first. On failure Balance stays empty,
// which keeps a failed request apart from a balance without entries.
Later<BalanceAnswer> LinkPurchase::AskForBalance() {
    return Converted(_api->Call<Status>(LinkAPI::Post, "/purchase/balance", {Session()}),
                     [](const Response& response) {
                         BalanceAnswer answer{response.Result.To<LinkResult>(), {}};
                         if (answer.Result.IsSuccess()) answer.Balance = Balance{response.Body.balance};
                         return answer;
                     });
}

Later<FetchProductsAnswer> LinkPurchase::FetchProducts(const std::vector<std::string>& productIds) {
    NeedInitialized();
    return _bridge->FetchProducts(productIds);
}

Later<BuyProductAnswer> LinkPurchase::BuyProduct(std::string productId, std::string gameInfo,
                                                 std::string worldName) {
    NeedInitialized();
    // The exchange tests and claims the flag in one step. A refused call leaves it true and does
    // not go through Run, so it cannot free the flag of the process that holds it.
    if (std::exchange(_isProcessRunning, true))
        return AtOnce(BuyProductAnswer{.Result = LinkPurchaseResultCode::ProcessConflicted});
    return Run(BuyProcess(std::move(productId), std::move(gameInfo), std::move(worldName)),
               &_isProcessRunning);
}

Later<RestoreProductsAnswer> LinkPurchase::RestoreProducts() {
    NeedInitialized();
    if (std::exchange(_isProcessRunning, true))
        return AtOnce(RestoreProductsAnswer{.Result = LinkPurchaseResultCode::ProcessConflicted});
    // The inner run frees the flag when the restore itself ends. The outer one is given no flag,
    // so a balance request still under way does not block the next payment.
    return Run(WithBalance(Run(RestoreProcess(), &_isProcessRunning)));
}

Later<ForceConsumeAnswer> LinkPurchase::ForceConsume() {
    if (!LinkSystem::DebugEnabled()) throw InvalidOperation("ForceConsume must not be called in production.");
    NeedInitialized();
    if (std::exchange(_isProcessRunning, true))
        return AtOnce(ForceConsumeAnswer{.Result = LinkPurchaseResultCode::ProcessConflicted});
    return Run(ForceConsumeProcess(), &_isProcessRunning);
}

}
