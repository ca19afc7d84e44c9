/*
 * Keeps the device token and a random device id in files under the data folder, holds the links
 * that open the game, and turns the device's error names into results. Reading the token also
 * moves one from the first versions into today's form, so a read may write. A link waits in
 * s_links until somebody listens, and then goes out through the link's action queue, not inside
 * the call that brought it.
 */
#include "account/sdk/LinkBridges.h"

#include <random>
#include <vector>

#include "foundation/Reset.h"
#include "foundation/bytes/Hashing.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/system/Files.h"
#include "platform/system/Folders.h"
#include "platform/system/Json.h"
#include "platform/system/KeptFile.h"

namespace QuelorLink {

using namespace Platform;

namespace {

std::string TokenFile() { return Folders::Data() + "/link/device-token.json"; }
// No server knows it: the login fails, where no token at all would begin a new account over the lost one.
constexpr const char* DamagedToken = "damaged";

// A token with a check sum of its own is one that the first versions of the game have kept, in two files.
struct FirstVersionsToken {
    std::string Token;
    uint32_t Check = 0;
    FIELDS(Token, Check);
};
std::string FirstVersionsCopy() { return Folders::Data() + "/link/device-token.copy.json"; }

// Anything but a whole record gives empty, so that the caller goes on to the next place.
std::string TokenOfFirstVersions(const std::string& file) {
    FirstVersionsToken stored;
    const bool isWhole = FromJson(KeptFile::Remains(file), stored) && !stored.Token.empty() &&
                         stored.Check == Foundation::CRC32::GetCrc32(stored.Token);
    return isWhole ? stored.Token : "";
}

struct Links {
    std::vector<std::string> Held;
    LinkDeepLinkBridge::AcceptDeepLinkCallback Listener;
} s_links;
const Foundation::OnReset s_resetLinks([] { s_links = {}; });

// Posting twice does no harm: the first action delivers what is held, and a later one finds
// nothing.
void DeliverLinks() {
    if (s_links.Held.empty() || !s_links.Listener) return;
    LinkSystem::PostAction([] {
        // He may have stopped listening since.
        while (!s_links.Held.empty() && s_links.Listener) {
            // Copied and taken off before the call, so that a listener that throws or opens
            // another link doesn't get this one again.
            const std::string url = s_links.Held.front();
            s_links.Held.erase(s_links.Held.begin());
            s_links.Listener(url);
        }
    });
}

}

LinkBridgeResult LinkBridgeResult::NotImplemented() {
    return LinkBridgeResult(LinkBridgeErrorCode::NOT_IMPLEMENTED, "not implemented");
}

// "google_play/purchase_failed" gives GOOGLE_PLAY_PURCHASE_FAILED, 17. A name outside the list is
// logged and becomes UNKNOWN, with its detail kept.
LinkBridgeResult LinkBridgeResult::Build(const std::optional<std::string>& name, std::string detail) {
    if (!name) return Success();
    const auto code = FromName<LinkBridgeErrorCode>(CodeNameOf(*name));
    if (!code) LinkSystem::Log(Format("LinkBridge native error: {0} detail: {1}", CodeNameOf(*name), detail));
    return LinkBridgeResult(code.value_or(LinkBridgeErrorCode::UNKNOWN), std::move(detail));
}

std::string LinkBridgeResult::ToString() const {
    return IsSuccess() ? "[LinkBridgeResult success]"
                       : Format("[LinkBridgeResult {0} {1}]", CodeName(), _detail);
}

// Whatever the device's code, the outcome is Failure; the code itself lives on in the cause.
LinkResult LinkBridgeResult::ToLinkResult() const {
    return IsSuccess() ? LinkResult::Success() : LinkResult(LinkResultCode::Failure, *this);
}

// Made once from 16 random bytes and read back afterwards. One that can't be written throws, as
// the next call would make another.
std::string LinkAuthDeviceBridge::GetIdfv() {
    const std::string file = Folders::Data() + "/link/device-id";
    if (auto known = Files::ReadAll(file)) return *known;
    std::random_device chance;
    uint8_t bytes[16];
    for (uint8_t& byte : bytes) byte = uint8_t(chance());
    const std::string id = Foundation::ToHashString(bytes);
    if (const auto written = Files::WritePrivate(file, id); !written)
        throw LinkInternalException(written.Error());
    return id;
}

// Tries the first versions' record in the main file, then today's form, a JSON string, then the
// copy. With none found, it is empty where there is no main file and the damaged mark where there
// is one. A read error throws before the copy is tried.
std::string LinkAuthDeviceBridge::GetLinkDeviceToken() {
    std::string former = TokenOfFirstVersions(TokenFile()), otherwise;
    if (former.empty() && KeptFile::Exists(TokenFile())) {
        const auto kept = KeptFile::Read(TokenFile());
        std::string token;
        if (!kept) throw LinkInternalException(kept.Error());
        if (*kept && FromJson(**kept, token)) return token;
        otherwise = DamagedToken;
    }
    if (former.empty()) former = TokenOfFirstVersions(FirstVersionsCopy());
    if (former.empty()) return otherwise;
    SetLinkDeviceToken(former);
    return former;
}

void LinkAuthDeviceBridge::SetLinkDeviceToken(const std::string& token) {
    // The main file comes first: should this fail, the copy is still there and may be the only
    // good token.
    Result<> done =
        token.empty() ? KeptFile::GiveUp(TokenFile()) : KeptFile::Write(TokenFile(), ToJson(token));
    // It would bring back an account that has been given up.
    if (done) done = Files::Remove(FirstVersionsCopy());
    if (!done) throw LinkInternalException(done.Error());
}

void LinkDeepLinkDeviceBridge::Open(std::string url) {
    s_links.Held.push_back(std::move(url));
    DeliverLinks();
}

void LinkDeepLinkDeviceBridge::AcceptDeepLink(AcceptDeepLinkCallback callback) {
    s_links.Listener = std::move(callback);
    DeliverLinks();
}

void LinkLoggerDeviceBridge::NativeLog(const std::string& message) {
    const std::string line = "[LinkWrapper] " + message;
    Log::Info(line);
    if (NativeLogListenerEnabled) LinkSystem::InvokeLogListeners(line);
}

}
