#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "platform/core/Event.h"

// The other applications of the device: browser, mail, store, a successor of the game.
namespace Platform::Apps {

// Hands a URL of any scheme but file: to the application that takes it. False when the text is no such URL.
// Nothing of it is logged: a link may carry a token.
bool Open(const std::string& url);
// What was handed over, oldest first.
const std::vector<std::string>& Opened();

// Who takes it. Nobody, until the program names the desktop: a test must not fill a screen with pages.
void SetOpener(std::function<void(const std::string& url)> opener);
void OpenOnDesktop(const std::string& url);
// The desktop had no application for a link, or that did not start.
extern Event<> OnNotOpened;

// By package name.
bool IsInstalled(const std::string& package);
void SetInstalled(std::set<std::string> packages);

void ResetForTests();

}
