/*
 * Joins rows of the master data into one read-only struct for each kind of item, so that views ask
 * a model and need not know which table holds a value. Most accessors hand out a column of a row
 * held by reference, without copying it. What is worn or wielded also carries its target jobs.
 * Weapons, food and food materials have artwork sets of their own, from which a plain card takes
 * three sprites; the other models hold those three directly. Rows and artwork are fixed when a
 * model is made, so showing another item takes another model.
 */
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "data/masterdata/EquipmentVisuals.h"
#include "data/masterdata/Foods.h"
#include "data/masterdata/Growth.h"
#include "data/masterdata/Icons.h"
#include "data/masterdata/Items.h"
#include "data/masterdata/Jobs.h"
#include "data/masterdata/Weapons.h"

// What a card shows of an item: its master rows, joined, and its artwork. CardModelBuilder makes them and
// everybody shares them, for no longer than the scene: they point into the master data.
namespace Tovanel::UI {

using SpritePtr = std::shared_ptr<Platform::Sprite>;
using TargetJob = Data::TargetJobTable::TargetJob;

// Any of them may be missing.
struct CardVisualData {
    SpritePtr Background, Frame, Category;
};

// The jobs that gain from an item in the collection, and those whose limits it raises; null for none.
struct TargetJobs {
    // Both pointers start as null, so a model without such jobs can leave them alone; test them
    // before use.
    const TargetJob* CollectionBonusTargetJob = nullptr;
    const TargetJob* AdditionalParameterTargetJob = nullptr;
};

// Without a constructor this is filled as an aggregate: the TargetJobs part first, then the
// members in the order they stand here. Moving a member changes what a positional initialiser
// means.
struct WeaponCardModel : TargetJobs {
    // Inside this struct the name hides the CardVisualData of the namespace, so Visual below has
    // this type and can't be handed to CardViewBase::SetVisual as it is.
    struct CardVisualData {
        SpritePtr AnimaFrame, CardBackground, CardBackgroundEffect, CardBackgroundOverlay, CardFrame,
            Category, EpCostFrame, WeaponClassIcon, WeaponClassText;
    };

    // A reference can't be null, so a weapon needs its status row, its display row and both skills
    // before a model of it can be made.
    const Data::WeaponTable::Weapon& WeaponStatus;
    const Data::WeaponInfoTable::WeaponInfo& WeaponDisplay;
    const Data::SkillTable::Skill& NormalSkill;
    // The one that it begins with; Data::FindCurrentFatalSkill knows that of a level.
    const Data::SkillTable::Skill& FatalSkill;
    const CardVisualData Visual;

    int32_t MasterWeaponId() const { return WeaponStatus.ID; }
    const std::string& Name() const { return WeaponStatus.Name; }
    const std::string& Description() const { return WeaponStatus.Description; }
    const std::string& GrowthType() const { return WeaponStatus.GrowthType; }
    Types::Element Element() const { return WeaponStatus.Element; }
    Types::WeaponClass WeaponClass() const { return WeaponStatus.WeaponClass; }
    Types::Rarity WeaponRarity() const { return WeaponStatus.Rarity; }
    bool CanUseExperienceMaterial() const { return WeaponStatus.CanUseExperienceMaterial; }
    const std::string& CollectionBonusType() const { return WeaponStatus.CollectionBonusParameterType; }
    const std::string& AdditionalParameterType() const { return WeaponStatus.AdditionalParameterLimitType; }
    const std::string& WeaponIconPath() const { return WeaponDisplay.IconPath; }

    // The fatal skill's accessors, from here to ConsumeAnimas, read the skill that the weapon
    // begins with. They take no level, so they don't follow a weapon as it grows.
    const std::string& FatalSkillName() const { return FatalSkill.Name; }
    const std::string& FatalSkillNameKana() const { return FatalSkill.NameKana; }
    const std::string& FatalSkillDescription() const { return FatalSkill.Description; }
    int32_t FatalSkillCost() const { return FatalSkill.Cost; }
    Types::SkillCategory FatalSkillCategory() const { return FatalSkill.Category; }
    const std::vector<Data::Anima>& RequireAnimas() const { return FatalSkill.RequireAnimas; }
    const std::vector<Data::Anima>& ConsumeAnimas() const { return FatalSkill.ConsumeAnimas; }

    // How many copies a deck may hold; 1 where the row doesn't say.
    int32_t GetDuplicateLimit(int32_t level) const;
    // The lowest level above the given one at which the limit changes, or nothing if no later
    // entry changes it. With limit 2 from level 1 and 3 from level 10, level 4 gives 10 and level
    // 10 gives nothing.
    std::optional<int32_t> FindDuplicateLimitNextUpLevel(int32_t level) const;
    Data::WeaponTable::WeaponParameter GetWeaponParameter(int32_t level) const {
        return WeaponStatus.GetWeaponParameter(level);
    }
};

struct ArmorCardModel : TargetJobs {
    // Two tables both call their row Armor: this one has the name, rarity and growth, the one
    // below has the slot and the icons for each race.
    const Data::ExcelArmorTable::Armor& ArmorStatus;
    const Data::ArmorTable::Armor& ArmorDisplay;
    const CardVisualData Visual;

    int32_t MasterArmorId() const { return ArmorStatus.ID; }
    const std::string& Name() const { return ArmorStatus.Name; }
    Types::Rarity Rarity() const { return ArmorStatus.Rarity; }
    const std::string& GrowthType() const { return ArmorStatus.GrowthType; }
    const std::string& CollectionParameterType() const { return ArmorStatus.CollectionBonusParameterType; }
    const std::string& AdditionalParameterLimitType() const {
        return ArmorStatus.AdditionalParameterLimitType;
    }
    int32_t VisualKitId() const { return ArmorStatus.DisplayInfoId; }
    Types::ArmorSlot ArmorSlot() const { return ArmorDisplay.ArmorSlot; }

    // True if at least one display row for the race has an icon path; a row with an empty path
    // doesn't count.
    bool IsSupport(Types::Race race) const;
    // Empty where there is none.
    std::string GetIconPath(Types::Race race) const;
};

// What accessories and relics have in common: they are rows of one table.
struct AccessoryRowModel : TargetJobs {
    // Relics and accessories share this row type, so their IDs come from the same table; what
    // tells them apart is the display row that the derived model adds.
    const Data::ExcelAccessoryTable::Accessory& AccessoryStatus;
    const CardVisualData Visual;

    const std::string& Name() const { return AccessoryStatus.Name; }
    Types::Rarity Rarity() const { return AccessoryStatus.Rarity; }
    const std::string& CollectionParameterType() const {
        return AccessoryStatus.CollectionBonusParameterType;
    }
    const std::string& AdditionalParameterLimitType() const {
        return AccessoryStatus.AdditionalParameterLimitType;
    }
    int32_t VisualKitId() const { return AccessoryStatus.DisplayInfoId; }
};

struct AccessoryCardModel : AccessoryRowModel {
    const Data::AccessoryInfoTable::AccessoryInfo& AccessoryDisplay;

    int32_t MasterAccessoryId() const { return AccessoryStatus.ID; }
    Types::AccessorySlot AccessorySlot() const { return AccessoryDisplay.Slot; }

    // Goes by the icon, so an accessory whose first matching row is for Race::None and has a path
    // supports every race. Armour has no such fallback.
    bool IsSupport(Types::Race race) const { return !GetIconPath(race).empty(); }
    // Empty where there is none.
    std::string GetIconPath(Types::Race race) const;
};

struct RelicCardModel : AccessoryRowModel {
    const Data::IconTable::IconRow& RelicDisplay;

    int32_t MasterRelicId() const { return AccessoryStatus.ID; }
    // Takes no race, unlike the icon of armour or an accessory; FaceOf tells the two kinds of
    // model apart by this.
    const std::string& IconPath() const { return RelicDisplay.IconPath; }
};

struct FoodCardModel {
    // Has two category marks, Category and TransparentCategory. The plain card uses the
    // transparent one, and the recipe sprites aren't read for it.
    struct CardVisualData {
        SpritePtr Background, CardFrame, Category, CostFrame, TransparentCategory, RecipeBackground,
            RecipeFrame;
    };

    const Data::FoodTable::Food& FoodData;
    const Data::SkillTable::Skill& FoodSkill;
    const CardVisualData Visual;

    int32_t MasterFoodId() const { return FoodData.ID; }
    const std::string& FoodName() const { return FoodData.Name; }
    Types::FoodCategory FoodCategory() const { return FoodData.Category; }
    Types::Rarity Rarity() const { return FoodData.Rarity; }
    const std::string& FoodIconPath() const { return FoodData.Icon; }
    const std::string& FoodSkillName() const { return FoodSkill.Name; }
    const std::string& FoodSkillNameKana() const { return FoodSkill.NameKana; }
    Types::SkillCategory FoodSkillCategory() const { return FoodSkill.Category; }
};

// Like food, it has artwork of its own type, so it needs its own FaceOf to choose the three
// sprites of a plain card.
struct FoodMaterialCardModel {
    struct CardVisualData {
        SpritePtr Background, BaseMaterialGroupSprite, BaseMaterialGroupTransparentSprite, Frame;
    };

    const Data::FoodMaterialTable::FoodMaterial& MaterialData;
    const CardVisualData Visual;

    int32_t MasterMaterialId() const { return MaterialData.ID; }
    const std::string& FoodMaterialName() const { return MaterialData.Name; }
    const std::string& GrowthType() const { return MaterialData.GrowthType; }
    Types::BaseFoodMaterialGroup BaseFoodMaterialGroup() const { return MaterialData.BaseFoodMaterialGroup; }
    Types::Rarity Rarity() const { return MaterialData.Rarity; }
    const std::string& MaterialIconPath() const { return MaterialData.Icon; }
};

struct ExperienceMaterialCardModel {
    const Data::ExperienceMaterialTable::ExperienceMaterial& DataRecord;
    const CardVisualData Visual;

    int32_t MasterId() const { return DataRecord.ID; }
    const std::string& Name() const { return DataRecord.Name; }
    const std::string& IconPath() const { return DataRecord.Icon; }
    // The row's own rarity only chooses the artwork.
    Types::Rarity Rarity() const { return Types::Rarity::Common; }
};

// Has no Rarity(), so the general FaceOf can't take it and a separate overload does.
struct TicketCardModel {
    const Data::TicketTable::Ticket& TicketData;
    const Data::TicketIconTable::TicketIcon& TicketVisualRecord;
    const CardVisualData Visual;

    int32_t MasterId() const { return TicketData.ID; }
    const std::string& TicketName() const { return TicketData.Name; }
    // The path comes from the icon row, not from the ticket's own row.
    const std::string& TicketIconPath() const { return TicketVisualRecord.BigIconSpritePath; }
};

struct JobCardModel {
    const Data::JobTable::JobRecord& JobData;
    const Data::JobVisualTable::JobVisualRecord& JobVisualRecord;
    const CardVisualData Visual;

    int32_t MasterJobId() const { return JobData.ID; }
    const std::string& JobName() const { return JobData.Name; }
    const std::string& Description() const { return JobData.Description; }
    const std::string& PreviewTexturePath() const { return JobVisualRecord.PreviewTexturePath; }
    // The reward picture serves as the icon on a card; the preview picture has its own accessor.
    const std::string& IconPath() const { return JobVisualRecord.RewardTexturePath; }
    // The same for every job. The general FaceOf calls Rarity(), so it has to be here.
    Types::Rarity Rarity() const { return Types::Rarity::Common; }
};

// A hair style or a colour.
struct ShapeCardModel {
    // Held by value, not as references to rows, so that the model can exist without a display row.
    const int32_t MasterId, VisualKitId;
    // Empty where the display row is missing.
    const std::string IconPath;
    const CardVisualData Visual;
};
// These four add nothing to ShapeCardModel, but being separate types they can't be mistaken for
// one another in an overload or a shared pointer.
struct HairStyleCardModel : ShapeCardModel {};
struct HairColorCardModel : ShapeCardModel {};
struct EyeColorCardModel : ShapeCardModel {};
struct SkinColorCardModel : ShapeCardModel {};

}
