#pragma once

#include <string>

#include "network/records/Characters.h"
#include "network/records/Chat.h"
#include "platform/core/Text.h"

// What players may call things, and say.
namespace Server {

struct Menus;

Types::SystemWordCheckResultCode CheckWords(const Menus& menus, const std::string& name);

// With a star for each character of a listed word.
std::string Masked(const Menus& menus, std::string text);

// In the codes of a request that names something.
template <class Code>
Code CheckName(const Menus& menus, const std::string& name, int longest) {
    using enum Types::SystemWordCheckResultCode;
    if (Platform::Utf16Length(name) > longest) return Code::NameTooLong;
    return CheckWords(menus, name) == Ok ? Code::Success : Code::NgWordName;
}

// Circles and decks may have blanks in their names, characters not.
Types::CharacterMakeResultCode CheckCharacterName(const Menus& menus, const std::string& name);

}
