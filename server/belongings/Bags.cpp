/*
 * Answers the requests for a character's bags. AnswerBags ties each endpoint to one field of
 * Character, and AnswerBag registers a handler that copies that field whole into one field of the
 * answer. Nothing here changes the character.
 */
#include "network/http/HoldingsEndpoints.h"
#include "server/Servers.h"
#include "server/Subjects.h"
#include "server/belongings/Character.h"

// The game fetches each bag once, and follows Item.Obtain from then on.
namespace Server {

using namespace Network;

namespace {

template <class Endpoint, class List, class Bag>
void AnswerBag(Api& api, List Endpoint::ResponseData::* list, Bag Character::* bag) {
    // Both member pointers are captured by value, so the handler outlives this call.
    api.Answer<Endpoint>(
        [=](Character& character, const auto&, auto& answer) { answer.*list = character.*bag; });
}

}

void AnswerBags(Servers& servers) {
    Api& api = servers.Api;
// The two fields need only be assignable, so GuildCoins, a plain number, goes the same way as the
// lists.
#define BAG(Endpoint, List, Bag) AnswerBag<Endpoint>(api, &Endpoint::ResponseData::List, &Character::Bag)
    BAG(CharacterWeaponList, Weapons, Weapons);
    BAG(CharacterArmorList, Armors, Armors);
    BAG(CharacterAccessoryList, Accessories, Accessories);
    BAG(CharacterFoodList, Foods, Foods);
    BAG(CharacterFoodMaterialList, FoodMaterials, FoodMaterials);
    BAG(CharacterFoodRecipeList, FoodRecipes, Recipes);
    BAG(CharacterExperienceMaterialList, ExperienceMaterials, ExperienceMaterials);
    BAG(TicketList, Tickets, Tickets);
    BAG(GuildCoinGet, GuildCoin, GuildCoins);
#undef BAG
}

}
