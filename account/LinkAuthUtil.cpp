/*
 * Logs the player in to the account link and takes the links that open the game. Initialize sets
 * up the link system and listens for a link through AcceptUrl, whose handler OnUrl stores the link
 * in s_state. HasRestoreToken and GetDeepLinkInfo read it from there. Login marks the run as
 * logged in, after which Initialize returns at once. The shared state goes back to its defaults on
 * a reset.
 */
#include "account/LinkAuthUtil.h"

#include "account/sdk/LinkAPI.h"
#include "account/sdk/LinkDeepLink.h"
#include "foundation/Reset.h"
#include "platform/core/Format.h"
#include "platform/core/GiveBack.h"
#include "platform/core/Lookup.h"
#include "platform/core/Waits.h"
#include "platform/system/Url.h"

namespace App::LinkAuthUtil {

using namespace Platform;
using namespace QuelorLink;

namespace {

constexpr int FramesOfListening = 10;
constexpr int32_t GeneralErrorDialogId = 800000000;

struct State {
    bool HasLoggedIn = false;
    DeepLinkInfo DeepLink;
    int Listeners = 0;
    int64_t LinksTaken = 0;
} s_state;
const Foundation::OnReset s_reset([] { s_state = {}; });

void OnUrl(const std::string& text) {
    const std::optional<Url> url = Url::Parse(text);
    if (!url || url->Host.empty()) return;
    if (url->Host == RestoreKind) {
        // The first character of the path is dropped and the token ends at the next slash, so
        // "/abc/def" gives "abc". A restore link without a token changes nothing and is not
        // counted.
        const std::string path = url->Path.empty() ? "" : url->Path.substr(1);
        const std::string token = path.substr(0, path.find('/'));
        if (token.empty()) return;
        s_state.DeepLink.Token = token;
    }
    s_state.DeepLink.Kind = url->Host;
    ++s_state.LinksTaken;
}

}

Routine<> Initialize(std::string linkAccessToken, std::string linkBaseUrl) {
    if (Initialized()) co_return;
    LinkSystem::Initialize(LinkConfig{.LinkAccessToken = linkAccessToken, .LinkBaseUrl = linkBaseUrl});
    co_await AcceptUrl();
}

bool Initialized() { return s_state.HasLoggedIn; }

Routine<LinkAnswer<LinkLoginResult>> Login() {
    // Both conditions matter: a restore empties the session token while HasLoggedIn stays true,
    // and the server must then be asked again.
    if (Initialized() && !LinkAuth::Get().GetLinkSessionToken().empty()) {
        // Even the ready answer comes a frame later, never within the call itself.
        co_await NextFrame();
        co_return LinkAnswer<LinkLoginResult>{LinkLoginResult::Success(),
                                              LinkAuth::Get().GetLinkSessionToken()};
    }
    const LinkAnswer<LinkLoginResult> login = co_await LinkAuth::Get().LoginToLinkServer();
    if (login.Result.IsSuccess()) {
        s_state.HasLoggedIn = true;
    } else {
        Log::Error(
            Format("LinkAuth.LoginToLinkServer error: {0} {1}", login.Result.Code(), login.Result.Detail()));
    }
    co_return login;
}

int32_t LoginErrorDialogId(LinkLoginResultCode code) {
    using enum LinkLoginResultCode;
    constexpr std::pair<LinkLoginResultCode, int32_t> dialogs[] = {
        {Failure, 8000007}, {UnauthorizedClient, 8000008}, {DeviceRevoked, 8000009}, {LoginBanned, 8000010}};
    // LoginBanned gives 8000010, while a code outside the table gives GeneralErrorDialogId.
    return Lookup(dialogs, code, GeneralErrorDialogId);
}

bool IsAccountLost(const LinkLoginResult& login) {
    // The login codes have none for an invalid token, so it arrives as a plain Failure and can be
    // told only by its cause. A cause of another type, or none, makes the cast null.
    const auto* const cause = dynamic_cast<const LinkAPIResult*>(login.Cause());
    return HasAccountMoved(login) || (cause && cause->Code() == LinkAPIErrorCode::INVALID_TOKEN);
}

bool HasAccountMoved(const LinkLoginResult& login) {
    return login.Code() == LinkLoginResultCode::DeviceRevoked;
}

Routine<std::string> AcceptUrl() {
    LinkDeepLink::Get().AcceptUrl(&OnUrl);
    // Two of these may overlap: the last one to end stops the listening.
    ++s_state.Listeners;
    const GiveBack listening([] {
        if (--s_state.Listeners == 0) LinkDeepLink::Get().AcceptUrl();
    });
    const int64_t taken = s_state.LinksTaken;
    co_await Frames(FramesOfListening);
    co_return s_state.LinksTaken == taken ? "" : s_state.DeepLink.Kind;
}

// Ask before GetDeepLinkInfo, which empties the stored link.
bool HasRestoreToken() { return s_state.DeepLink.Kind == RestoreKind && !s_state.DeepLink.Token.empty(); }

DeepLinkInfo GetDeepLinkInfo() { return std::exchange(s_state.DeepLink, {}); }

}
