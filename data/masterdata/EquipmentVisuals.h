/*
 * Declares the tables that say how equipment is drawn and heard. Rows lead to one another by ID: a
 * kit's ArmorRefs pick rows of ArmorTable, their Items hold ItemModelData, and the ModelRef in
 * there picks a row of ModelInfoTable. Accessories and weapons are built from components that
 * carry their own attachments. The only logic is the slot lookup of a kit and the icon lookup of a
 * weapon; the rest is data.
 */
#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

#include "data/masterdata/DataTable.h"
#include "data/masterdata/UnitParts.h"
#include "network/records/Characters.h"
#include "network/records/Items.h"
#include "platform/core/Enum.h"

namespace Data {

// The numbers are written out, so a new kind can be added without shifting the others.
ENUM(AccessoryType, (Head, 0), (Hat, 1), (Face, 2), (Back, 3), (Cloak, 4), (Hip, 5));

// Models of armor and accessories, with the mesh parts they cover.
struct ModelInfoTable : DataTable<ModelInfoTable> {
    struct ModelInfo {
        int32_t ID = 0;
        // The type is written with its namespace because the field takes the same name, which
        // would otherwise change its meaning within the struct.
        Data::Geosets Geosets{};
        std::string MaterialPath;
        std::string ModelPath;
        std::string TexturePath;
        FIELDS(ID, Geosets, MaterialPath, ModelPath, TexturePath);
    };

    std::vector<ModelInfo> items;
    FIELDS(items);
};

// Sets of armor pieces, one for each armor slot.
struct ArmorKitTable : DataTable<ArmorKitTable> {
    struct ArmorKit {
        // RaceInfoTable points here with its ArmorKitRef.
        int32_t ID = 0;
        std::vector<int32_t> ArmorRefs;            // rows of ArmorTable
        std::vector<Types::ArmorSlot> ArmorSlots;  // parallel to ArmorRefs
        FIELDS(ID, ArmorRefs, ArmorSlots);

        // -1 where the kit has nothing for the slot.
        int32_t GetArmorRef(Types::ArmorSlot armorSlot) const {
            // The position of the first match, or ArmorSlots.size() where the slot is not listed.
            const size_t at = size_t(std::ranges::find(ArmorSlots, armorSlot) - ArmorSlots.begin());
            // Both tests are needed, as the lists may differ in length. With slots {Chest, Arms}
            // and refs {10, 11, 12}, Arms is at 1 and gives 11. Boots gives position 2, which is
            // still within the refs, and the second test turns it into -1 instead of 12.
            return at < ArmorRefs.size() && at < ArmorSlots.size() ? ArmorRefs[at] : -1;
        }
        // These four pass on the -1 of GetArmorRef, so callers have to allow for it before looking
        // up a row.
        int32_t ArmsRef() const { return GetArmorRef(Types::ArmorSlot::Arms); }
        int32_t ChestRef() const { return GetArmorRef(Types::ArmorSlot::Chest); }
        int32_t PantsRef() const { return GetArmorRef(Types::ArmorSlot::Pants); }
        int32_t BootsRef() const { return GetArmorRef(Types::ArmorSlot::Boots); }
    };

    std::vector<ArmorKit> items;
    FIELDS(items);
};

// How an armor piece looks: a model and an icon for each race.
struct ArmorTable : DataTable<ArmorTable> {
    struct Armor {
        // ExcelArmorTable leads here by its DisplayInfoId, so this is not the ID of the item that
        // a player owns.
        int32_t ID = 0;
        std::vector<ItemModelData> Items;
        Types::ArmorSlot ArmorSlot{};
        FIELDS(ID, Items, ArmorSlot);
    };

    std::vector<Armor> items;
    FIELDS(items);
};

// How an accessory looks: slot, icons and components for each race.
struct AccessoryInfoTable : DataTable<AccessoryInfoTable> {
    struct AccessoryIcon {
        Types::Race Race{};
        std::string IconPath;
        FIELDS(Race, IconPath);
    };

    struct AccessoryComponentInfo {
        int32_t ID = 0;
        bool PlayEffectsOnAwake = false;
        std::string AnimationKitPath;
        std::vector<ItemAttachment> Attachments;
        std::vector<ItemModelData> Items;
        FIELDS(ID, PlayEffectsOnAwake, AnimationKitPath, Attachments, Items);
    };

    struct AccessoryInfo {
        int32_t ID = 0;
        AccessoryType Type{};
        Types::AccessorySlot Slot{};
        std::vector<AccessoryIcon> Icons;
        std::vector<AccessoryComponentInfo> Components;
        FIELDS(ID, Type, Slot, Icons, Components);
    };

    std::vector<AccessoryInfo> items;
    FIELDS(items);
};

// How a weapon looks and sounds: components, animations, skills.
struct WeaponInfoTable : DataTable<WeaponInfoTable> {
    // Names its model and material by path, whereas armor and accessories go through ItemModelData
    // to a row of ModelInfoTable.
    struct WeaponComponentInfo {
        bool PlayEffectsOnAwake = false;
        std::string ModelPath;
        std::string MaterialPath;
        std::string AnimationKitPath;
        WeaponState ActiveStates{};
        std::vector<LegacyAttachment> Attachments;
        // These three lists hold the same ItemAttachment that accessories use, so the marks for
        // its bone and rotation in FieldMarks.cpp apply here too.
        std::vector<ItemAttachment> DrawnAttachments;
        std::vector<ItemAttachment> WithdrawnAttachments;
        std::vector<ItemAttachment> RaisedAttachments;
        FIELDS(PlayEffectsOnAwake, ModelPath, MaterialPath, AnimationKitPath, ActiveStates, Attachments,
               DrawnAttachments, WithdrawnAttachments, RaisedAttachments);
    };

    struct SkillDuration {
        // Compared with the VisualKitId of the rows in SkillTable, not with their ID.
        int32_t SkillVisualKitId = 0;
        float Duration = 0;
        FIELDS(SkillVisualKitId, Duration);
    };

    struct WeaponInfo {
        // WeaponTable leads here by its DisplayInfoId.
        int32_t ID = 0;
        std::string IconPath;
        std::string CharacterAnimationKitPath;
        std::string HatAnimationKitPath;
        std::string CloakAnimationKitPath;
        std::vector<WeaponComponentInfo> Components;
        std::vector<std::string> SkillPaths;
        std::vector<std::string> SoundPaths;
        std::vector<SkillDuration> SkillDurations;
        FIELDS(ID, IconPath, CharacterAnimationKitPath, HatAnimationKitPath, CloakAnimationKitPath,
               Components, SkillPaths, SoundPaths, SkillDurations);
    };

    std::vector<WeaponInfo> items;
    FIELDS(items);

    // Empty when the weapon is missing.
    const std::string& GetIconPath(int32_t id) const { return FindOrDefault(id).IconPath; }
};

// Effects shown on a unit while an enchantment lasts.
struct EnchantmentVisualKitTable : DataTable<EnchantmentVisualKitTable> {
    // Rows of EnchantTable point here with their VisualKitId.
    struct EnchantmentVisualKit {
        int32_t ID = 0;
        std::string VisualKitPath;
        FIELDS(ID, VisualKitPath);
    };

    std::vector<EnchantmentVisualKit> items;
    FIELDS(items);
};

}
