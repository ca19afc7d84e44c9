/*
 * Groups the sprites and colours of cards into plain records that CardModelBuilder holds and
 * searches. Some records carry a key, such as a rarity or an element, and are kept in lists; the
 * others exist once and are read directly. A default-made record stands for a key without artwork,
 * so the defaults here are what a card then gets.
 */
#pragma once

#include "network/records/Battle.h"
#include "network/records/Characters.h"
#include "network/records/Items.h"
#include "platform/core/Color.h"
#include "platform/drawing/pictures/Sprite.h"
#include "platform/scene/Asset.h"

// The records of the pictures that cards are put together from.
namespace Tovanel::UI {

using namespace Platform;

ENUM(StatusParamType, (HP, 0), (Attack, 1), (MagicAttack, 2), (Critical, 3), (DamageLimit, 4),
     (HealLimit, 5));

// Weapons take their frames from here but their background from the element; food has backgrounds
// of its own and shares CardFrame with the other cards.
struct CardRaritySprite {
    Types::Rarity Rarity{};
    Asset<Sprite> AnimaFrame, CardBackground, CardFrame, EpCostFrame, FoodCardBackground, FoodCostFrame,
        FoodRecipeBackground, FoodRecipeFrame;
    FIELDS(Rarity, AnimaFrame, CardBackground, CardFrame, EpCostFrame, FoodCardBackground, FoodCostFrame,
           FoodRecipeBackground, FoodRecipeFrame);
};

struct ElementVisualInfo {
    Types::Element Element{};
    // Zero in each channel, so an element without a record yields a fully transparent colour.
    Color ElementColor{0, 0, 0, 0};
    Asset<Sprite> CardBackground, CardBackgroundEffect, CardBackgroundOverlay, DrawEffect, SmallSymbol,
        Symbol;
    FIELDS(Element, ElementColor, CardBackground, CardBackgroundEffect, CardBackgroundOverlay, DrawEffect,
           SmallSymbol, Symbol);
};

// The mark of a skill's category, a slot or a status.
template <class Key>
struct KeyedSprite {
    // The key that a lookup compares; KeyedSprite serves several key types, so that one search
    // function is enough.
    Key Value{};
    Asset<Sprite> Icon;
    FIELDS(Value, Icon);
};
using StatusParamSprite = KeyedSprite<StatusParamType>;

struct WeaponClassSprite {
    Types::WeaponClass Class{};
    Asset<Sprite> Icon, Text;
    FIELDS(Class, Icon, Text);
};

// On a plate, and without one.
template <class Key>
struct FoodGroupSprite {
    Key Value{};
    Asset<Sprite> Icon, TransparantIcon;
    FIELDS(Value, Icon, TransparantIcon);
};
using BaseFoodMaterialGroupSprite = FoodGroupSprite<Types::BaseFoodMaterialGroup>;
using FoodCategorySprite = FoodGroupSprite<Types::FoodCategory>;

// Looked up by ItemCategory alone. Job cards take Background, Frame and Category from here, while
// relics, tickets and experience materials take only Category and get the rest from their rarity.
struct ItemCategorySprite {
    Types::ItemCategory ItemCategory{};
    Asset<Sprite> ItemIcon, Category, Frame, Background;
    Types::Rarity Rarity{};
    FIELDS(ItemCategory, ItemIcon, Category, Frame, Background, Rarity);
};

struct CardExtensionSprite {
    Asset<Sprite> LeadEmptyCardFrame, LevelUp, LockedCardFrame, MainEmptyCardFrame, NewMark, RareBadge,
        SubEmptyCardFrame;
    FIELDS(LeadEmptyCardFrame, LevelUp, LockedCardFrame, MainEmptyCardFrame, NewMark, RareBadge,
           SubEmptyCardFrame);
};

// The artwork for what the player has yet to find.
struct UnknownCardSprite {
    Asset<Sprite> Background, FoodBackground, Frame, RecipeBackground, RecipeFrame;
    FIELDS(Background, FoodBackground, Frame, RecipeBackground, RecipeFrame);
};

// One record for all looks: the loader of a look picks the member of its own kind, so no key is
// needed.
struct ShapeCategorySprite {
    Asset<Sprite> HairStyle, Race, HairColor, EyeColor, SkinColor;
    FIELDS(HairStyle, Race, HairColor, EyeColor, SkinColor);
};

}
