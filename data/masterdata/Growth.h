#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "data/masterdata/DataTable.h"

namespace Data {

// What a level between two entries takes.
enum class Between { Higher, Lower };
// Whether an item without a type gets the row without one.
enum class EmptyType { Matches, FindsNothing };

// Types of growth, each with what its levels bring. A level above all entries takes the last. Each kind of
// entry knows what its rows call their type.
template <class Entry, Between between = Between::Higher, EmptyType emptyType = EmptyType::Matches>
struct LevelTable : DataTable<LevelTable<Entry, between, emptyType>> {
    struct GrowthType {
        int32_t ID = 0;
        std::string Type;
        std::vector<Entry> Parameters;  // by rising Level
        FIELDS(ID, AS(Type, Entry::TypeField), Parameters);
    };

    std::vector<GrowthType> items;
    FIELDS(items);

    using DataTable<LevelTable>::Find;
    // Empty for an unknown type.
    const std::vector<Entry>& Find(const std::string& type) const {
        static const std::vector<Entry> none;
        if (emptyType == EmptyType::FindsNothing && type.empty()) return none;
        const GrowthType* const row = _byType.First(items, type);
        return row ? row->Parameters : none;
    }

    const Entry* Find(const std::string& type, int32_t level) const {
        const Entry* found = nullptr;
        for (const Entry& entry : Find(type)) {
            if (entry.Level > level && between == Between::Lower) return found;
            found = &entry;
            if (entry.Level >= level) return found;
        }
        return found;
    }
    // All 0 in place of none.
    const Entry& FindOrDefault(const std::string& type, int32_t level) const {
        static const Entry none{};
        const Entry* const found = Find(type, level);
        return found ? *found : none;
    }

    std::optional<int32_t> FindNextLevel(const std::string& type, int32_t level) const {
        for (const Entry& entry : Find(type)) {
            if (entry.Level > level) return entry.Level;
        }
        return std::nullopt;
    }

  private:
    RowsBy<GrowthType, std::string> _byType{&GrowthType::Type};
};

// For what a level gives or doesn't: an entry of zeros would name skill 0.
template <class Entry>
struct LevelUpTable : LevelTable<Entry> {
    // None also for the empty type.
    const Entry* FindOrDefault(const std::string& type, int32_t level) const {
        return type.empty() ? nullptr : this->Find(type, level);
    }
};

// Experience that an item needs for each level.
struct ItemGrowthParameter {
    static constexpr const char* TypeField = "GrowthType";
    int32_t Level = 0;
    int32_t RequiredExperiencePoint = 0;
    FIELDS(Level, RequiredExperiencePoint);
};
struct ItemGrowthTypeTable : LevelTable<ItemGrowthParameter> {
    // To leave that level; 0 for an unknown type.
    int64_t RequiredExperience(const std::string& type, int32_t level) const {
        return std::max(FindOrDefault(type, level).RequiredExperiencePoint, 0);
    }
};

// Passives of a weapon.
struct PassiveLevel {
    static constexpr const char* TypeField = "PassiveLevelUpType";
    int32_t Level = 0;
    std::vector<int32_t> PassiveIds;
    FIELDS(Level, PassiveIds);
};
struct PassiveLevelUpTable : LevelUpTable<PassiveLevel> {};

// The fatal skill of a weapon.
struct SkillLevel {
    static constexpr const char* TypeField = "SkillLevelUpType";
    int32_t Level = 0;
    int32_t SkillLevel = 0;
    int32_t SkillId = 0;  // negative keeps the skill of the level before
    std::string Description;
    FIELDS(Level, SkillLevel, SkillId, Description);
};
struct SkillLevelUpTable : LevelUpTable<SkillLevel> {};

struct LevelParameter {
    static constexpr const char* TypeField = "ParameterType";
    int32_t Level = 0;
    int32_t Hp = 0;
    int32_t Attack = 0;
    int32_t MagicAttack = 0;
    int32_t Critical = 0;
    int32_t DamageLimit = 0;
    int32_t HealLimit = 0;
    FIELDS(Level, Hp, Attack, MagicAttack, Critical, DamageLimit, HealLimit);
};
// By how much an item raises the upper limits of a character.
struct AdditionalParameterLimitTable : LevelTable<LevelParameter, Between::Higher, EmptyType::FindsNothing> {
};
// What an item in the collection adds to a character.
struct CollectionBonusParameterTable : LevelTable<LevelParameter, Between::Lower, EmptyType::FindsNothing> {};

// Jobs to which a type of those two applies.
struct TargetJobTable : DataTable<TargetJobTable> {
    struct TargetJob {
        int32_t ID = 0;
        std::string ParameterType;
        std::vector<int32_t> JobIds;
        FIELDS(ID, ParameterType, JobIds);
    };

    std::vector<TargetJob> items;
    FIELDS(items);

    using DataTable::Find;
    const TargetJob* Find(const std::string& parameterType) const {
        return _byType.First(items, parameterType);
    }
    void OnLoaded() {
        DataTable::OnLoaded();
        _byType.LogDuplicates(items);
    }

  private:
    RowsBy<TargetJob, std::string> _byType{&TargetJob::ParameterType};
};

}
