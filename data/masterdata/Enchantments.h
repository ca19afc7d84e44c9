/*
 * Keeps enchantments and the passives that lead to them. The table with a single list takes its
 * lookup from DataTable; the two with several lists build theirs from DataCache and RowsBy. For
 * armor and accessories the path runs from a passive type to its record, on to the parameter for a
 * level and a job, then to the ids in its infos, and from each id to a text and an enchantment.
 * OnLoaded must follow the filling of the lists, which must not change after it.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/masterdata/DataTable.h"
#include "network/records/Battle.h"
#include "network/records/Characters.h"
#include "network/records/Decks.h"
#include "network/records/Items.h"

namespace Data {

// Enchantments (status effects) of three kinds.
struct EnchantTable {
    struct Enchant {
        int32_t ID = 0;
        std::string Name;
        std::string Description;
        int32_t VisualKitId = 0;  // row of EnchantmentVisualKitTable
        int32_t IconId = 0;       // row of EnchantIconTable
        Types::EnchantIdleReplacement IdleReplacement{};
        Types::EnchantEffect EnchantEffect{};
        std::vector<Types::Element> ApplyWeaponElements;
        std::vector<Types::WeaponClass> ApplyWeaponClasses;
        FIELDS(ID, Name, Description, VisualKitId, IconId, IdleReplacement, EnchantEffect,
               ApplyWeaponElements, ApplyWeaponClasses);
    };

    struct MpCostReductionEnchant : Enchant {
        int32_t Amount = 0;
        FIELDS_AFTER(Enchant, Amount);
    };

    struct AdditionMainWeaponClassEnchant : Enchant {
        int32_t MasterJobId = 0;
        FIELDS_AFTER(Enchant, MasterJobId);
    };

    std::vector<Enchant> enchants;
    std::vector<MpCostReductionEnchant> mpReductionEnchants;
    std::vector<AdditionMainWeaponClassEnchant> additionMainWeaponClassEnchants;
    FIELDS(enchants, mpReductionEnchants, additionMainWeaponClassEnchants);

    // Finds an enchantment of any kind.
    const Enchant* TryFind(int32_t id) const {
        // An id that stands in two lists gives the row of the list asked first, and no duplicate
        // is logged, because each cache sees only its own list. With id 40 in enchants and in
        // mpReductionEnchants, the plain row comes back here, while TryFindMpReductionEnchant(40)
        // gives the one with an Amount.
        const Enchant* found = _enchantCache.Find(enchants, id);
        if (!found) found = TryFindMpReductionEnchant(id);
        // The result points to the common Enchant part and does not tell the kind; Amount and
        // MasterJobId are reached through the TryFind of their own kind.
        return found ? found : TryFindAdditionMainWeaponClassEnchant(id);
    }
    const MpCostReductionEnchant* TryFindMpReductionEnchant(int32_t id) const {
        return _mpReductionEnchantCache.Find(mpReductionEnchants, id);
    }
    const AdditionMainWeaponClassEnchant* TryFindAdditionMainWeaponClassEnchant(int32_t id) const {
        return _additionMainWeaponClassEnchantCache.Find(additionMainWeaponClassEnchants, id);
    }
    // Each list needs its own Fill: a cache that is left out stays empty, and its lookups give
    // null.
    void OnLoaded() {
        _enchantCache.Fill(enchants);
        _mpReductionEnchantCache.Fill(mpReductionEnchants);
        _additionMainWeaponClassEnchantCache.Fill(additionMainWeaponClassEnchants);
    }

  private:
    DataCache _enchantCache, _mpReductionEnchantCache, _additionMainWeaponClassEnchantCache;
};

// Passives: the enchantments that they give, and when.
struct ExcelPassiveTable : DataTable<ExcelPassiveTable> {
    struct Passive {
        int32_t ID = 0;
        std::string Name;
        std::string Description;
        std::vector<int32_t> MasterEnchantIds;
        Types::PassiveTiming Timing{};
        FIELDS(ID, Name, Description, MasterEnchantIds, Timing);
    };

    std::vector<Passive> items;
    FIELDS(items);
};

// Passives that armor and accessories give, by type, level and job.
struct AvatarPassiveTable {
    struct AvatarPassiveInfo {
        int32_t AvatarPassiveDuplicateId = 0;
        int32_t DuplicateCount = 0;
        FIELDS(AvatarPassiveDuplicateId, DuplicateCount);
    };

    struct AvatarPassiveParameter {
        int32_t Level = 0;
        int32_t MasterJobId = 0;
        std::vector<AvatarPassiveInfo> AvatarPassiveInfos;
        FIELDS(Level, MasterJobId, AvatarPassiveInfos);
    };

    struct AvatarPassiveRecord {
        int32_t ID = 0;
        std::string PassiveEnchantType;
        std::vector<AvatarPassiveParameter> AvatarPassiveParameters;
        FIELDS(ID, PassiveEnchantType, AvatarPassiveParameters);
    };

    struct AvatarPassiveDuplicateRecord {
        int32_t ID = 0;
        std::string Name;
        std::string Description;
        FIELDS(ID, Name, Description);
    };

    // Joins an id to its enchantment, as the record above joins it to its text: an info with id 7
    // and count 2 leads to the text through TryFindDuplicateRecord(7) and to the enchantment
    // through TryFindDuplicate(7).
    struct AvatarPassiveDuplicate {
        int32_t AvatarPassiveDuplicateId = 0;
        int32_t PassiveEnchantId = 0;  // row of EnchantTable
        FIELDS(AvatarPassiveDuplicateId, PassiveEnchantId);
    };

    std::vector<AvatarPassiveRecord> avatarPassiveRecords;
    std::vector<AvatarPassiveDuplicateRecord> avatarPassiveDuplicateRecordsRecords;
    std::vector<AvatarPassiveDuplicate> avatarPassiveDuplicates;
    FIELDS(avatarPassiveRecords, avatarPassiveDuplicateRecordsRecords, avatarPassiveDuplicates);

    const AvatarPassiveRecord* Find(int32_t id) const { return _cache.Find(avatarPassiveRecords, id); }
    bool Contains(int32_t id) const { return Find(id) != nullptr; }
    const AvatarPassiveRecord* TryFindAvatarPassive(const std::string& passiveEnchantType) const {
        return _byType.First(avatarPassiveRecords, passiveEnchantType);
    }
    const AvatarPassiveDuplicateRecord* TryFindDuplicateRecord(int32_t avatarPassiveDuplicateId) const {
        return _records.First(avatarPassiveDuplicateRecordsRecords, avatarPassiveDuplicateId);
    }
    const AvatarPassiveDuplicate* TryFindDuplicate(int32_t avatarPassiveDuplicateId) const {
        return _duplicates.First(avatarPassiveDuplicates, avatarPassiveDuplicateId);
    }

    // Prepares the lookup by ID alone. The other three index their lists on their first question
    // and keep that index, so no question may come before the rows are in place.
    void OnLoaded() { _cache.Fill(avatarPassiveRecords); }

  private:
    DataCache _cache;
    // The keys are views into the rows' own strings, so the rows must stay where they are.
    RowsBy<AvatarPassiveRecord, std::string> _byType{&AvatarPassiveRecord::PassiveEnchantType};
    // Although it goes by ID, this is no DataCache: of two rows with one ID it finds the earlier,
    // and logs nothing by itself, where a DataCache finds the later and logs the clash.
    RowsBy<AvatarPassiveDuplicateRecord, int32_t> _records{&AvatarPassiveDuplicateRecord::ID};
    RowsBy<AvatarPassiveDuplicate, int32_t> _duplicates{&AvatarPassiveDuplicate::AvatarPassiveDuplicateId};
};

}
