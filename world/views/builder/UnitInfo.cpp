/*
 * Gathers what the master data says of a unit's looks into one UnitInfo, and loads nothing. A
 * character starts from its race and colours, then takes its weapon and accessories, and last the
 * parts of its body. A mask of mesh parts runs through these steps: accessories clear what they
 * hide, armour clears what it covers, and the head shows what is left. A creature with a race goes
 * through the same path, and its own row then overrides some of the result; one without a race is
 * described by its row and weapon.
 */
#include "world/views/builder/UnitInfo.h"

#include "data/masterdata/MasterDataTable.h"

namespace World::AsyncBuilder {

namespace {

using Data::Geosets;
using Data::MasterDataTable;
using ModelInfo = Data::ModelInfoTable::ModelInfo;

// Characters are flattened, to stand like figures in a picture book.
constexpr glm::vec3 CharacterScale{1, 1, 0.5f};

const ModelInfo* FindModel(const MasterDataTable& master, const std::vector<Data::ItemModelData>& items,
                           Types::Race race) {
    return master.ModelInfoTable->Find(Data::GetRef(items, race));
}

// What the accessories leave to be seen.
Geosets CalculateGeosetMask(const MasterDataTable& master, const UnitInfo& info, Types::Race race) {
    // All bits are set, so everything is seen until an accessory clears its bits: a model with
    // 0b0110 turns a mask ending in 1111 into one ending in 1001.
    auto mask = Geosets(-1);
    for (const auto& accessory : info.Accessories) {
        for (const auto& component : accessory.Components) {
            if (const ModelInfo* model = FindModel(master, component.Items, race))
                mask = Clear(mask, model->Geosets);
        }
    }
    return mask;
}

// The first piece takes what it covers, and a later one that overlaps it is not worn.
bool AddArmor(const MasterDataTable& master, const CharacterConfig& config, BodyInfo& body, Geosets& mask) {
    const auto* const kit = master.ArmorKitTable->Find(body.RaceInfo.ArmorKitRef);
    if (!kit) return false;
    // The order decides who wins. If the chest covers 0b0011 and the arms 0b0010, the chest clears
    // both bits and the arms are skipped.
    const struct {
        BodySlot Slot;
        int32_t Ref, Fallback;
    } pieces[] = {{BodySlot::Chest, config.ChestRef, kit->ChestRef()},
                  {BodySlot::Arms, config.ArmsRef, kit->ArmsRef()},
                  {BodySlot::Pants, config.PantsRef, kit->PantsRef()},
                  {BodySlot::Boots, config.BootsRef, kit->BootsRef()}};
    for (const auto& piece : pieces) {
        const auto* const armor = master.ArmorTable->Find(piece.Ref, piece.Fallback);
        const ModelInfo* const model = armor ? FindModel(master, armor->Items, config.Race) : nullptr;
        // A missing armour row or model gives up the whole unit, even if the piece would have been
        // covered, since this comes before the test of the mask.
        if (!model) return false;
        if (!Data::Contains(mask, model->Geosets)) continue;
        mask = Clear(mask, model->Geosets);
        body.Parts.push_back({piece.Slot, {model->ModelPath}, model->TexturePath});
    }
    return true;
}

// Takes the mask by value: the head comes last, so what it shows need not be cleared for another
// part.
bool AddHead(const MasterDataTable& master, const CharacterConfig& config, BodyInfo& body, Geosets mask) {
    const auto* const hair = master.HairStyleTable->Find(config.HairStyleRef);
    const auto* const hairShape = hair ? master.HairShapeTable->Find(hair->ShapeRef) : nullptr;
    const auto* const face = master.FaceStyleTable->Find(config.FaceStyleRef);
    const auto* const faceShape = face ? master.FaceShapeTable->Find(face->ShapeRef) : nullptr;
    if (!hairShape || !faceShape) return false;

    // With no part of the face left to see, the eyes and the mouth are left out too, as they
    // belong to it.
    if (auto paths = faceShape->GetPaths(mask); !paths.empty()) {
        body.Parts.push_back({BodySlot::Face, std::move(paths), face->TexturePath});
        body.Parts.push_back({BodySlot::Eyes, {faceShape->EyesDecal(mask)}, {}});
        body.Parts.push_back({BodySlot::Mouth, {faceShape->MouthDecal(mask)}, {}});
    }
    if (auto paths = hairShape->GetPaths(mask); !paths.empty())
        body.Parts.push_back({BodySlot::Hair, std::move(paths), hair->TexturePath});
    return true;
}

}

std::optional<UnitInfo> FindUnitInfo(const MasterDataTable& master, const CharacterConfig& config) {
    const auto* const race = master.RaceInfoTable->Find(config.Race);
    const auto* const hairColor = master.HairColorTable->Find(config.HairColorRef);
    const auto* const skinColor = master.SkinColorTable->Find(config.SkinColorRef);
    const auto* const eyeColor = master.EyeColorTable->Find(config.EyeColorRef);
    if (!race || !hairColor || !skinColor || !eyeColor) return std::nullopt;

    UnitInfo info{.Body = BodyInfo{*race, *hairColor, *skinColor, *eyeColor, {}},
                  .Scale = CharacterScale,
                  .Attachments = race->Attachments,
                  .SoundPaths = race->SoundPaths,
                  .ModelPath = race->TemplatePath,
                  .AnimationKitPath = race->CharacterAnimationKitPath,
                  .DeathEffectPath = race->DeathEffectPath};
    if (const auto* weapon = master.WeaponInfoTable->Find(config.WeaponRef)) info.Weapon = *weapon;
    for (const int32_t id : config.AccessoryRefs) {
        if (const auto* accessory = master.AccessoryInfoTable->Find(id))
            info.Accessories.push_back(*accessory);
    }
    // The accessories must be in info by now, as the mask is worked out from them. AddArmor then
    // narrows it in place, and AddHead must run after that to leave out what the armour covers.
    Geosets mask = CalculateGeosetMask(master, info, config.Race);
    if (!AddArmor(master, config, *info.Body, mask) || !AddHead(master, config, *info.Body, mask))
        return std::nullopt;
    return info;
}

std::optional<UnitInfo> FindUnitInfo(const MasterDataTable& master, int32_t creatureID, bool isNpc) {
    const auto* const row =
        isNpc ? master.NpcInfoTable->Find(creatureID) : master.CreatureInfoTable->Find(creatureID);
    if (!row) return std::nullopt;

    std::optional<UnitInfo> info;
    // A creature with a race is built like a character. Its scale and weapon then come from that
    // path, and the Scale and WeaponRef of the row itself are not used here.
    if (const auto& extra = row->ExtraInfo; extra.Race != Types::Race::None) {
        info = FindUnitInfo(master, {.Race = extra.Race,
                                     .FaceStyleRef = extra.FaceStyleRef,
                                     .HairColorRef = extra.HairColorRef,
                                     .HairStyleRef = extra.HairStyleRef,
                                     .SkinColorRef = extra.SkinColorRef,
                                     .EyeColorRef = extra.EyeColorRef,
                                     .ArmsRef = extra.ArmsRef,
                                     .ChestRef = extra.ChestRef,
                                     .PantsRef = extra.PantsRef,
                                     .BootsRef = extra.BootsRef,
                                     .WeaponRef = extra.WeaponRef,
                                     .AccessoryRefs = extra.AccessoryRefs});
        if (!info) return std::nullopt;
    } else {
        info = UnitInfo{
            .Scale = row->Scale, .ModelPath = row->ModelAssetPath, .AnimationKitPath = row->AnimationKitPath};
        if (const auto* weapon = master.WeaponInfoTable->Find(row->WeaponRef)) info->Weapon = *weapon;
    }
    info->CreatureInfo = *row;
    // An empty field in the row leaves what the race gave, so a creature with a race and no sounds
    // of its own keeps the race's.
    if (!row->SoundPaths.empty()) info->SoundPaths = row->SoundPaths;
    if (!row->DeathSkillPath.empty()) info->DeathEffectPath = row->DeathSkillPath;
    if (!row->Attachments.empty()) info->Attachments = row->Attachments;
    return info;
}

}
