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

namespace QuelorLink {

using namespace Platform;

namespace {

constexpr const char* TokenFile = "/link/device-token.json";
constexpr const char* CopyFile = "/link/device-token.copy.json";
// No server knows it: the login fails, where no token at all would begin a new account over the lost one.
constexpr const char* DamagedToken = "damaged";

struct StoredToken {
    std::string Token;
    uint32_t Check = 0;
    FIELDS(Token, Check);
};

bool IsWhole(const std::string& token) { return !token.empty() && token != DamagedToken; }

// Empty where there is no such file.
std::string ReadToken(const char* name) {
    const std::string file = Folders::Data() + name;
    if (!Files::Exists(file)) return "";
    const auto text = Files::ReadAll(file);
    StoredToken stored;
    if (text && FromJson(*text, stored) && !stored.Token.empty() &&
        stored.Check == Foundation::CRC32::GetCrc32(stored.Token))
        return stored.Token;
    Log::Warning("This file is damaged: " + file);
    return DamagedToken;
}

Result<> WriteToken(const char* name, const std::string& token) {
    const std::string file = Folders::Data() + name;
    if (token.empty()) return Files::Remove(file);
    return Files::WritePrivate(file, ToJson(StoredToken{token, Foundation::CRC32::GetCrc32(token)}));
}

struct Links {
    std::vector<std::string> Held;
    LinkDeepLinkBridge::AcceptDeepLinkCallback Listener;
} s_links;
const Foundation::OnReset s_resetLinks([] { s_links = {}; });

void DeliverLinks() {
    if (s_links.Held.empty() || !s_links.Listener) return;
    LinkSystem::PostAction([] {
        // He may have stopped listening since.
        while (!s_links.Held.empty() && s_links.Listener) {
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

LinkResult LinkBridgeResult::ToLinkResult() const {
    return IsSuccess() ? LinkResult::Success() : LinkResult(LinkResultCode::Failure, *this);
}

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

std::string LinkAuthDeviceBridge::GetLinkDeviceToken() {
    const std::string token = ReadToken(TokenFile), copy = ReadToken(CopyFile);
    if (token == copy) return token;
    if (!IsWhole(token) && !IsWhole(copy)) return DamagedToken;
    // The next damage must find two again.
    const std::string& whole = IsWhole(token) ? token : copy;
    if (const Result<> mended = WriteToken(IsWhole(token) ? CopyFile : TokenFile, whole); !mended)
        Log::Warning(mended.Error());
    return whole;
}

void LinkAuthDeviceBridge::SetLinkDeviceToken(const std::string& token) {
    // The copy first: where either fails, the device is left with the account that it had.
    for (const char* name : {CopyFile, TokenFile}) {
        if (const Result<> done = WriteToken(name, token); !done) throw LinkInternalException(done.Error());
    }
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
