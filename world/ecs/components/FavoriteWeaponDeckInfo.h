#pragma once

#include <string>
#include <utility>

#include "world/ecs/components/WeaponDeckInfo.h"

namespace World {

// A deck that the player has saved under a name. It is known by its slot.
struct FavoriteWeaponDeckInfo {
    FavoriteWeaponDeckInfo(int32_t masterJobId, int32_t deckSlotNumber, std::string deckName)
        : DeckName(std::move(deckName)), DeckSlotNumber(deckSlotNumber), MasterJobId(masterJobId) {}

    // One of another slot changes nothing.
    void UpdateDeck(const FavoriteWeaponDeckInfo& other) {
        if (other.DeckSlotNumber == DeckSlotNumber) *this = other;
    }
    void UpdateName(std::string deckName) { DeckName = std::move(deckName); }
    void UpdateJob(int32_t masterJobId) { MasterJobId = masterJobId; }
    void UpdateWeapons(std::shared_ptr<WeaponInfo> main, WeaponSlots lead, WeaponSlots sub) {
        MainWeapon = std::move(main);
        LeadWeapons = std::move(lead);
        SubWeapons = std::move(sub);
    }

    std::string DeckName;
    int32_t DeckSlotNumber;
    WeaponSlots LeadWeapons;
    std::shared_ptr<WeaponInfo> MainWeapon;
    int32_t MasterJobId;
    WeaponSlots SubWeapons;
};

}
