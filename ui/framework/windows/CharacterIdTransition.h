#pragma once

#include "ui/framework/windows/ModalWindowTransition.h"

namespace Tovanel::UI {

// A screen that lists characters, and a window that shows one.
struct ICharacterIdGet {
    virtual int64_t GetCharacterId() = 0;
};
struct ICharacterIdSet {
    virtual void SetCharacterId(int64_t id) = 0;
};

struct CharacterIdTransition final
    : OrderTransition<&ICharacterIdGet::GetCharacterId, &ICharacterIdSet::SetCharacterId> {};

}
