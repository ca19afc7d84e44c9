#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "platform/core/Event.h"

// Small values that outlive the game, by key: kept in memory at once, in a file after Save() and whenever the
// game is paused or ends. A key that holds the other kind of value reads as if it were missing.
namespace Platform::Preferences {

bool Has(const std::string& key);
int32_t GetInt(const std::string& key, int32_t otherwise = 0);
std::optional<std::string> GetText(const std::string& key);
std::string GetText(const std::string& key, const std::string& otherwise);

void SetInt(const std::string& key, int32_t value);
void SetText(const std::string& key, const std::string& value);
void Remove(const std::string& key);

// Outlives the game from then on, however it ends; says false, and logs why, when it could not be written.
bool Save();

// Nothing can be written. Again only after something could.
extern Event<> OnNotSaved;

// Forgets what was not saved, and reads the file again when next asked.
void ResetForTests();

}
