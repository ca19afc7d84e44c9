/*
 * Passes each URL that opens the game to one of two listeners, and keeps the bridge registered
 * only while at least one of them is set. A URL whose last piece but one is "restore" brings a
 * token, which the token listener gets alone; other URLs go whole to the URL listener.
 */
#include "account/sdk/LinkDeepLink.h"

#include "account/sdk/LinkWrapper.h"

namespace QuelorLink {

using namespace Platform;

namespace {

// Takes the last piece between slashes off the text.
std::string_view TakeLastPiece(std::string_view& text) {
    while (text.ends_with('/')) text.remove_suffix(1);
    // Without a slash rfind gives npos, and npos + 1 is 0: the piece is the whole text.
    const std::string_view piece = text.substr(text.rfind('/') + 1);
    text.remove_suffix(piece.size());
    return piece;
}

}

LinkDeepLink& LinkDeepLink::Get() { return LinkWrapper::Get().DeepLink(); }

void LinkDeepLink::AcceptUrl(AcceptUrlCallback callback) {
    _onAcceptUrl = std::move(callback);
    RefreshRegistration();
}

void LinkDeepLink::AcceptLinkToken(AcceptLinkTokenCallback callback) {
    _onAcceptLinkToken = std::move(callback);
    RefreshRegistration();
}

void LinkDeepLink::RefreshRegistration() {
    const bool wanted = _onAcceptUrl || _onAcceptLinkToken;
    // Only a change between none and some reaches the bridge; swapping one listener for another
    // doesn't.
    if (std::exchange(_callbackEnabled, wanted) == wanted) return;
    if (wanted) {
        _bridge->AcceptDeepLink(Bind<&LinkDeepLink::OnAcceptDeepLink>(this));
    } else {
        _bridge->AcceptDeepLink();
    }
}

void LinkDeepLink::OnAcceptDeepLink(const std::string& url) {
    std::string_view rest = url;
    const std::string_view last = TakeLastPiece(rest);
    // Copied before the next call shortens rest. It is what the log gets of a restore link,
    // without the token.
    const std::string withoutLast(rest);
    const bool isRestore = TakeLastPiece(rest) == "restore";
    if (isRestore && _onAcceptLinkToken)
        return _onAcceptLinkToken(TokenKind::RestoreToken, std::string(last));
    if (_onAcceptUrl) return _onAcceptUrl(url);
    LinkSystem::Log("Unhandled URL: " + (isRestore ? withoutLast : url));
}

}
