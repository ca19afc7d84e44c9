/*
 * Sets the HTTP handlers that make device accounts, open link sessions and restore an account by
 * e-mail and passcode, by a pair of passwords or by an export token. The three ways of restoring
 * end alike: OfferToNewDevice stores the digest of a fresh device token beside the present one.
 * The move itself waits until that token comes to /auth/sessions, where MoveToNextDevice swaps the
 * digests and cuts off the old device. Changes to backups and devices go through Accounts.Change,
 * and one that can't be saved is answered with TryLater.
 */
#include <algorithm>
#include <cctype>
#include <utility>

#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/core/Text.h"
#include "platform/frame/Clock.h"
#include "platform/system/Files.h"
#include "server/Secrets.h"
#include "server/account/LinkHttp.h"

// The account server: it knows devices, and moves an account from one to another.
namespace Server {

using namespace Link;
using namespace Platform;

namespace {

constexpr int64_t LifeOfAnExportToken = 10 * 60 * 1000;  // milliseconds
// For each account; a further token pushes out the oldest.
constexpr size_t MostExportTokens = 8;
constexpr int ShortestPassword = 8;
// Then there is one more each minute, and all passcodes take two hundred years.
constexpr int FreePasscodeTries = 10;
// The wait after each wrong passcode once the free tries are used up. At one a minute, the
// 100,000,000 passcodes take about 190 years.
constexpr int64_t TimeOfAPasscodeTry = 60 * 1000;  // milliseconds
constexpr size_t LongestEmail = 254;

bool IsEmail(std::string_view text) {
    const size_t at = text.rfind('@'), dot = text.rfind('.');
    // The cast keeps the bytes of UTF-8 letters, which may be negative as char, from counting as
    // blanks.
    const bool hasBlanks = std::ranges::any_of(text, [](char c) { return uint8_t(c) <= ' '; });
    return text.size() <= LongestEmail && !hasBlanks && at != text.npos && at > 0 && dot != text.npos &&
           dot > at + 1 && dot + 1 < text.size();
}

// No mail server tells large letters from small ones.
bool IsSameEmail(std::string_view a, std::string_view b) {
    return std::ranges::equal(
        a, b, {}, [](char c) { return std::tolower(uint8_t(c)); },
        [](char c) { return std::tolower(uint8_t(c)); });
}

std::string NewPasscode() {
    // Fifteen hex digits are 60 bits, which stoull can hold. The remainder is padded, so 42
    // becomes "00000042".
    return Format("{0:D8}", std::stoull(Secret().substr(0, 15), nullptr, 16) % 100'000'000);
}

// Both passwords go into one digest, so neither finds the account alone. Changing the order or the
// colon would make the stored digests useless.
std::string DigestOfPasswords(const std::string& user, const std::string& generated) {
    return Digest(generated + ":" + user);
}

// The present device keeps the account until the new one logs in: this answer may never arrive.
HttpAnswer OfferToNewDevice(Accounts& accounts, Account& account, const std::function<void()>& also = [] {}) {
    const std::string token = Accounts::NewDeviceToken(account);
    // What the caller adds is saved in the same change as the offer, so neither is stored without
    // the other. A later offer replaces an earlier one, whose token then no longer works.
    const bool saved = accounts.Change(account, [&] {
        account.Link.NextDeviceDigest = Digest(token);
        also();
    });
    return saved ? Texts({{"link_device_token", token}}) : TryLater();
}

// The device that had the account loses it, also in mid-play.
bool MoveToNextDevice(Servers& servers, Account& account) {
    const bool saved = servers.Accounts.Change(account, [&] {
        // The exchange empties the offer, so the same token isn't moved to twice; from here on it
        // is the ordinary device token.
        account.DeviceDigest = std::exchange(account.Link.NextDeviceDigest, "");
        account.LinkDigest.clear();
    });
    if (!saved) return false;
    // Only after the save: if that fails, the old device keeps its sessions and connections, and
    // the new one is told to try again.
    servers.Accounts.EndSessions(account);
    for (const Gate* gate : std::initializer_list<const Gate*>{&servers.Game, &servers.Chat}) {
        for (const auto& player : gate->Players()) {
            if (player->Account == &account) player->Link.HangUp();
        }
    }
    return true;
}

// Nothing leaves this machine: a letter is a file that only its owner reads.
HttpAnswer SendPasscode(Accounts& accounts, Account& account, const std::string& email,
                        const std::string& mailFolder) {
    const std::string passcode = NewPasscode();
    const std::string sentAt = FormatDate("yyyyMMdd-HHmmss", Clock::LocalTime(Clock::UtcMilliseconds()));
    // The letter is written before the digest is changed. When it can't be written, the passcode
    // given earlier stays valid.
    const Result<> sent = Files::WritePrivate(
        Format("{0}/{1}-{2}.txt", mailFolder, sentAt, account.Id),
        Format("宛先: {0}\n件名: 『ドラヴィク物語』引き継ぎパスコード\n\nパスコード: {1}\n\n"
               "タイトル画面の「サポート」から、メールアドレスとこのパスコードで引き継げます。\n",
               email, passcode));
    if (!sent) {
        Log::Error(sent.Error());
        return TryLater();
    }
    const bool saved = accounts.Change(account, [&] {
        account.Link.Email = email;
        account.Link.PasscodeDigest = Digest(passcode);
    });
    return saved ? Texts({{"code", passcode}}) : TryLater();
}

// A device first gets its token from /auth/devices, then trades it at /auth/sessions for a link
// session token, by which ForAccount finds the account in later requests.
void AnswerDevices(Servers& servers) {
    Accounts& accounts = servers.Accounts;

    ForAnybody(servers, "/auth/devices", [&](const Asked& asked) {
        if (!asked.IsPost) return Refusal("not_found", "Only a POST makes an account");
        const std::string token = accounts.NewDevice();
        return token.empty() ? TryLater() : Texts({{"link_device_token", token}});
    });

    ForAnybody(servers, "/auth/sessions", [&](const Asked& asked) {
        accounts.ReadRest();
        const std::string digest = Digest(asked.link_device_token);
        // An offered token is looked for first, as it belongs to no device until the move. After
        // the move, the lookup by device below finds the account in the usual way.
        Account* const restored =
            accounts.FindIf([&](const Account& a) { return a.Link.NextDeviceDigest == digest; });
        if (restored && !MoveToNextDevice(servers, *restored)) return TryLater();
        Account* const account = accounts.OfDevice(asked.link_device_token);
        if (!account) {
            // The game tells the player of a revoked device that his account has moved to another.
            const bool hasMoved = accounts.FindIf(
                [&](const Account& a) { return asked.link_device_token.starts_with(Format("{0}-", a.Id)); });
            if (hasMoved)
                return Json(Refusal("auth/device_revoked", "Another device has this account").Body, 401);
            // An account that couldn't be read may still turn up, so the device must not hear that
            // its token is invalid.
            if (accounts.IsUnread(asked.link_device_token)) return TryLater();
            const char* const reason =
                "No account is known for this device; a damaged one is named in the servers' own log";
            return Json(Refusal("invalid_token", reason).Body, 401);
        }
        const std::string token = accounts.NewLink(*account);
        return token.empty() ? TryLater()
                             : Texts({{"link_session_token", token}, {"uid", std::to_string(account->Id)}});
    });

    ForAnybody(servers, "/auth/login_tokens/consume",
               [](const Asked&) { return Refusal("invalid_token", "This server gives no login tokens"); });
}

void AnswerEmailBackups(Servers& servers, const std::string& mailFolder) {
    Accounts& accounts = servers.Accounts;
    // Accounts without a backup have an empty address; the check keeps an empty question from
    // matching them.
    const auto ofEmail = [&accounts](const std::string& email) {
        return accounts.FindIf(
            [&](const Account& account) { return !email.empty() && IsSameEmail(account.Link.Email, email); });
    };

    // Handlers outlive this call, so the mail folder and the search are copied into them; the
    // accounts belong to the servers and are held by reference.
    ForAccount(servers, "/auth/registration", [=, &accounts](Account& account, const Asked& asked) {
        if (!asked.IsPost) return Texts({{"email", account.Link.Email}});
        if (!IsEmail(asked.email)) return Refusal("auth/invalid_email_format", "This is no e-mail address");
        // A second backup has to go through regenerate or delete, so an address isn't replaced
        // unnoticed.
        if (!account.Link.Email.empty())
            return Refusal("auth/already_code_generated", "There is a backup already");
        if (ofEmail(asked.email))
            return Refusal("auth/email_already_used", "Another account has this address");
        return SendPasscode(accounts, account, asked.email, mailFolder);
    });

    ForAccount(servers, "/auth/registration/regenerate", [=, &accounts](Account& account, const Asked&) {
        if (account.Link.Email.empty()) return Refusal("not_found", "There is no backup");
        // A copy, because SendPasscode takes the address by reference and assigns it to this very
        // field. The new digest replaces the old one, so the former passcode stops working.
        return SendPasscode(accounts, account, std::string(account.Link.Email), mailFolder);
    });

    ForAccount(servers, "/auth/registration/delete", [&](Account& account, const Asked&) {
        const bool saved =
            accounts.Change(account, [&] { account.Link.Email = account.Link.PasscodeDigest = ""; });
        return saved ? Texts({}) : TryLater();
    });

    ForAnybody(servers, "/auth/registration/restore", [=, &accounts](const Asked& asked) {
        // While some accounts are unread, an unknown address may belong to one of them. That is
        // answered with TryLater, and only a complete search gives a refusal.
        const bool isComplete = accounts.ReadRest();
        Account* const account = ofEmail(asked.email);
        const HttpAnswer wrong =
            Refusal("auth/authentication_failed", "The address or the passcode is wrong");
        if (!account) return isComplete ? wrong : TryLater();
        LinkAccount& link = account->Link;
        const int64_t now = Clock::UtcMilliseconds();
        // After the tenth wrong passcode at time t, tries before t + 60,000 are turned down
        // without being compared or counted. The next one is compared; if it is wrong, the minute
        // starts again.
        if (link.WrongPasscodes >= FreePasscodeTries && now < link.WrongPasscodeAt + TimeOfAPasscodeTry)
            return Refusal("retry_limit_exceeded", "Too many passcodes were wrong: try again in a minute");
        if (link.PasscodeDigest != Digest(asked.code)) {
            ++link.WrongPasscodes;
            link.WrongPasscodeAt = now;
            return wrong;
        }
        link.WrongPasscodes = 0;
        return OfferToNewDevice(accounts, *account);
    });
}

void AnswerPasswordBackups(Servers& servers) {
    Accounts& accounts = servers.Accounts;

    ForAccount(servers, "/auth/restore_passwords/register", [&](Account& account, const Asked& asked) {
        if (Utf16Length(asked.user_password) < ShortestPassword)
            return Refusal("auth/invalid_user_password_format", "The password is too short");
        // Only the digest of the pair is stored, so this answer is the one time the generated half
        // can be told. Registering again replaces the pair.
        const std::string generated = Secret().substr(0, 16);
        const bool saved = accounts.Change(account, [&] {
            account.Link.PasswordDigest = DigestOfPasswords(asked.user_password, generated);
        });
        return saved ? Texts({{"user_password", asked.user_password}, {"generated_password", generated}})
                     : TryLater();
    });

    ForAnybody(servers, "/auth/restore_passwords/restore", [&](const Asked& asked) {
        const bool isComplete = accounts.ReadRest();
        const std::string digest = DigestOfPasswords(asked.user_password, asked.generated_password);
        Account* const account =
            accounts.FindIf([&](const Account& a) { return a.Link.PasswordDigest == digest; });
        if (!account)
            return isComplete ? Refusal("auth/authentication_failed", "One of the passwords is wrong")
                              : TryLater();
        return OfferToNewDevice(accounts, *account);
    });
}

void AnswerTransfers(Servers& servers) {
    Accounts& accounts = servers.Accounts;

    ForAccount(servers, "/auth/export_tokens", [&](Account& account, const Asked&) {
        const std::string token = Secret();
        const bool saved = accounts.Change(account, [&] {
            auto& tokens = account.Link.ExportTokens;
            // Tokens are added at the end, so the first is the oldest. With eight stored, the
            // ninth takes its place and the first is no longer known.
            if (tokens.size() == MostExportTokens) tokens.erase(tokens.begin());
            tokens.push_back({Digest(token), Clock::UtcMilliseconds()});
        });
        return saved ? Texts({{"link_export_token", token}}) : TryLater();
    });

    ForAnybody(servers, "/auth/restore_tokens/consume", [&](const Asked& asked) {
        const bool isComplete = accounts.ReadRest();
        const std::string digest = Digest(asked.link_restore_token);
        // Generic, since it searches const accounts first and then the found one, whose token must
        // be changeable.
        const auto tokenIn = [&](auto& tokens) {
            return std::ranges::find(tokens, digest, &LinkAccount::ExportToken::Digest);
        };
        Account* const account = accounts.FindIf(
            [&](const Account& a) { return tokenIn(a.Link.ExportTokens) != a.Link.ExportTokens.end(); });
        if (!account) return isComplete ? Refusal("invalid_token", "This token is not known") : TryLater();
        LinkAccount::ExportToken& token = *tokenIn(account->Link.ExportTokens);
        // Looked at before the age, so a used token is called used even after its ten minutes.
        if (token.IsUsed) return Refusal("auth/action_token_already_used", "This token has been used");
        if (Clock::UtcMilliseconds() > token.MadeAt + LifeOfAnExportToken)
            return Refusal("auth/action_token_expired", "This token has expired");
        // The mark and the offer are one change: a token isn't used up without an offer being
        // stored.
        return OfferToNewDevice(accounts, *account, [&] { token.IsUsed = true; });
    });
}

}

void AnswerAccountLink(Servers& servers, const std::string& mailFolder) {
    AnswerDevices(servers);
    AnswerEmailBackups(servers, mailFolder);
    AnswerPasswordBackups(servers);
    AnswerTransfers(servers);
}

}
