/*
 * Serves the avatar sets of a character: reading them through the API, and editing, wearing and
 * first making them through the game's requests. AnswerLooks ties each request to its handler.
 * Edits and changes of set go through ChangeLooks, which saves by Hero::Change and compares the
 * digest from AvatarOf before and after, so that people around hear of visible changes only. Make
 * saves by itself, as it sets the name too, and always tells. Notifications are put off with
 * AfterAnswer.
 */
#include "server/belongings/Looks.h"

#include <set>

#include "network/http/HoldingsEndpoints.h"
#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/SessionFamilies.h"
#include "platform/system/Json.h"
#include "server/Secrets.h"
#include "server/Subjects.h"
#include "server/field/Hero.h"
#include "server/people/Words.h"

// Character making and the avatar sets.
namespace Server {

using namespace Network;
using Platform::Need;

namespace {

AvatarSet* FindSet(Character& character, int64_t number) {
    return FirstWith(character.AvatarSets, &AvatarSet::SetNumber, number);
}

// A set is wearable when the character owns each piece and no slot is taken twice. Inserting into
// the set of slots fails on the second piece for a slot, so two helmets, or the same id listed
// twice, are refused. Relics are turned down even when owned.
bool CanWear(const Character& character, const AvatarSet& set) {
    const Data::MasterDataTable& rows = Rows();
    std::set<ArmorSlot> armorSlots;
    for (const int64_t id : set.MasterArmorIds) {
        if (!FirstWith(character.Armors, &Armor::MasterArmorId, id)) return false;
        const int32_t look = Need(RowOf(rows.ExcelArmorTable, id)).DisplayInfoId;
        if (!armorSlots.insert(rows.ArmorTable->FindOrDefault(look).ArmorSlot).second) return false;
    }
    std::set<AccessorySlot> accessorySlots;
    for (const int64_t id : set.MasterAccessoryIds) {
        if (!FirstWith(character.Accessories, &Accessory::MasterAccessoryId, id)) return false;
        const auto& row = Need(RowOf(rows.ExcelAccessoryTable, id));
        if (row.AccessoryItemKind == AccessoryItemKind::Relic ||
            !accessorySlots.insert(rows.AccessoryInfoTable->FindOrDefault(row.DisplayInfoId).Slot).second)
            return false;
    }
    return true;
}

// The others are told only where it shows.
bool ChangeLooks(Hero& hero, const std::function<void()>& change) {
    // Taken before the change, which overwrites what it is made from. Editing a set that isn't
    // worn leaves the digest as it was, and nobody is told.
    const std::string before = AvatarOf(hero.Character).Digest;
    if (!hero.Change(change)) return false;
    if (AvatarOf(hero.Character).Digest != before) AfterAnswer([&hero] { TellLooks(hero); });
    return true;
}

// The set has to exist already; none is added here. The body goes through SetBody, so the answer
// is copied from the stored set after the change and may differ from what was asked. On success
// the result is left as the caller passed it.
void UpdateSet(Hero& hero, const AvatarSet& asked, int64_t& result, AvatarSet& updated) {
    AvatarSet* set = FindSet(hero.Character, asked.SetNumber);
    const auto update = [&] {
        SetBody(*set, asked.Race, asked.Shape);
        set->MasterArmorIds = asked.MasterArmorIds;
        set->MasterAccessoryIds = asked.MasterAccessoryIds;
    };
    if (set && CanWear(hero.Character, asked) && ChangeLooks(hero, update)) {
        updated = *set;
    } else {
        result = Refused;
    }
}

// The number is checked first because AvatarOf needs a set with the current number, and would fail
// for this character from then on.
void WearSet(Hero& hero, int64_t number, int64_t& result) {
    if (!FindSet(hero.Character, number) ||
        !ChangeLooks(hero, [&] { hero.Character.AvatarSetNumber = number; }))
        result = Refused;
}

void Make(Hero& hero, std::string name, Race race, const CharacterShape& shape,
          CharacterMakeResultCode& result) {
    result = CheckCharacterName(hero.Servers.Menus, name);
    if (result != CharacterMakeResultCode::Success) return;
    // Outside the tutorial the change isn't even tried, and the answer is Failure, as when saving
    // fails. Each set gets the same body, while its armor and accessories stay.
    const bool isSaved = hero.Character.IsInTutorial() && hero.Change([&] {
        hero.Character.Name = name;
        for (AvatarSet& set : hero.Character.AvatarSets) SetBody(set, race, shape);
    });
    if (!isSaved) {
        result = CharacterMakeResultCode::Failure;
        return;
    }
    AfterAnswer([&hero] {
        TellLooks(hero);
        TellCharacterInfo(hero);
    });
}

}

// Puts together what others see: the set that is worn and the main weapon in the current job's
// deck. Changing the job or that weapon can therefore alter the digest too, without any edit to a
// set.
Avatar AvatarOf(const Character& character) {
    const AvatarSet& set =
        Need(FirstWith(character.AvatarSets, &AvatarSet::SetNumber, character.AvatarSetNumber));
    Avatar avatar{set.Race,
                  set.Shape,
                  set.MasterArmorIds,
                  set.MasterAccessoryIds,
                  character.DeckOf(character.JobId).Main,
                  ""};
    // Computed over the avatar before the digest itself is stored, so equal looks give equal
    // digests. Only its first 16 characters are kept.
    avatar.Digest = Digest(Platform::ToJson(avatar)).substr(0, 16);
    return avatar;
}

void SetBody(AvatarSet& set, Race race, const CharacterShape& shape) {
    // Falls back to the first row's id, so each of these tables needs at least one row: at(0)
    // throws on an empty one.
    const auto in = [](const auto& table, int64_t id) {
        return RowOf(table, id) ? id : table->items.at(0).ID;
    };
    const Data::MasterDataTable& rows = Rows();
    // An unknown race, or None, becomes Man, so a stored set always has a real one.
    set.Race = Platform::IsKnown(race) && race != Race::None ? race : Race::Man;
    set.Shape = {in(rows.FaceStyleTable, shape.FaceId), in(rows.ExcelEyeColorTable, shape.EyeColorId),
                 in(rows.ExcelHairTable, shape.HairId), in(rows.ExcelHairColorTable, shape.HairColorId),
                 in(rows.ExcelSkinColorTable, shape.SkinColorId)};
}

void TellLooks(Hero& hero) {
    hero.TellAround(hero.Game.Character->OnAvatarUpdateNotification, hero.Id, hero.Character.Name,
                    AvatarOf(hero.Character));
}

void TellCharacterInfo(Hero& hero) {
    const Character& character = hero.Character;
    hero.Tell(hero.Game.Login->OnCharacterInfoNotification, character.Id, character.Name, AvatarOf(character),
              character.CurrentJob(), character.SearchCode);
}

void AnswerLooks(Servers& servers) {
    servers.Api.Answer<CharacterAvatarSetList>([](Character& character, const auto&, auto& answer) {
        answer = {character.AvatarSetNumber, character.AvatarSets};
    });
    // Works for any character that can be found by id, not only the one who asks.
    servers.Api.Answer<CharacterAvatarGet>([&servers](const auto& asked, auto& answer) {
        const Character* anybody = servers.Accounts.FindCharacter(asked.CharacterId);
        if (anybody) answer.Avatar = Present(AvatarOf(*anybody));
        return anybody ? Api::NoError : Api::NoCharacter;
    });
    auto& character = *servers.Game.Character;
    character.SendAvatarSetUpdateRequest.Serve(UpdateSet);
    character.SendCurrentAvatarSetChangeRequest.Serve(WearSet);
    character.SendCharacterMakeRequest.Serve(Make);
}

}
