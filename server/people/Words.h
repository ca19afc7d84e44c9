#pragma once

#include <string>

#include "network/records/Characters.h"
#include "network/records/Chat.h"
#include "platform/core/Text.h"

// What players may call things, and say.
namespace Server {

struct Menus;

Types::SystemWordCheckResultCode CheckWords(const Menus& menus, const std::string& name);

// As names are kept. A heart is a plain sign in them, and loses the unseen one that asks for its coloured
// form; a digit loses the key around it.
std::string PlainName(std::string name);

// With a star for each character of a listed word, unless it only lies in another.
std::string Masked(const Menus& menus, std::string text);

// In the codes of a request that names something. Makes the name a plain one.
template <class Code>
Code CheckName(const Menus& menus, std::string& name, int longest) {
    using enum Types::SystemWordCheckResultCode;
    name = PlainName(std::move(name));
    if (Platform::Utf16Length(name) > longest) return Code::NameTooLong;
    return CheckWords(menus, name) == Ok ? Code::Success : Code::NgWordName;
}

// Circles and decks may have blanks in their names, characters not.
Types::CharacterMakeResultCode CheckCharacterName(const Menus& menus, std::string& name);

}
