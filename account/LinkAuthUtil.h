#pragma once

#include <string>

#include "account/sdk/LinkAuth.h"
#include "platform/core/Routine.h"

// The game's side of the account link: one login for the whole run, and the link that the game was opened
// with. Backups and restores are asked of QuelorLink::LinkAuth::Get() itself.
namespace App::LinkAuthUtil {

inline constexpr const char* RestoreKind = "restore";

struct DeepLinkInfo {
    std::string Kind;  // the link's host; empty for none
    std::string Token;
};

// Ends when a link that opened the game has been taken. After the first login it does nothing.
Platform::Routine<> Initialize(std::string linkAccessToken, std::string linkBaseUrl);
// Whether a login has succeeded in this run.
bool Initialized();

// Brings the session token. The server is asked only while the link has none, as after a restore.
Platform::Routine<QuelorLink::LinkAnswer<QuelorLink::LinkLoginResult>> Login();
// Which dialog tells the player of a failed one.
int32_t LoginErrorDialogId(QuelorLink::LinkLoginResultCode code);
// Whether the device's account can't be opened here any more: its token, or the account itself, is damaged or
// gone, or it has moved to another device.
bool IsAccountLost(const QuelorLink::LinkLoginResult& login);
bool HasAccountMoved(const QuelorLink::LinkLoginResult& login);

// Listens for ten frames, and gives the kind of the last link that came meanwhile.
Platform::Routine<std::string> AcceptUrl();
bool HasRestoreToken();
// Once: it is forgotten then.
DeepLinkInfo GetDeepLinkInfo();

}
