/*
 * Numbers the menus that can be named, with None as the zero value.
 */
#pragma once

#include "platform/core/Enum.h"

namespace World {

ENUM(MenuType, (None, 0), (WeaponDeckEdit, 1), (DeckEdit, 2), (Cook, 3), (CollectionBonus, 4), (Job, 5),
     (QuestBoard, 6), (AvatarChange, 7), (CharacterProfile, 8), (SubMenu, 9), (Gacha, 10), (Shop, 11));

}
