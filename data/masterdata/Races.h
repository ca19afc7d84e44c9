#pragma once

#include <cstdint>
#include <glm/vec3.hpp>
#include <string>
#include <vector>

#include "data/masterdata/DataTable.h"
#include "data/masterdata/UnitParts.h"
#include "network/records/Characters.h"
#include "platform/core/Color.h"
#include "platform/scene/Asset.h"

namespace Platform {
class Sprite;
}

namespace Data {

using namespace Platform;

struct CharacterCreateInfoAvatarPreset {
    int32_t MasterEyeColorId = 0;
    int32_t MasterFaceId = 0;
    int32_t MasterHairColorId = 0;
    int32_t MasterHairId = 0;
    int32_t MasterSkinColorId = 0;
    FIELDS(MasterEyeColorId, MasterFaceId, MasterHairColorId, MasterHairId, MasterSkinColorId);
};

// What the creation of a character shows of a race, with the looks that it offers.
struct CharacterCreateInfo {
    Asset<Sprite> NormalIcon;
    Asset<Sprite> SelectedIcon;
    std::vector<CharacterCreateInfoAvatarPreset> AvatarPresets;
    FIELDS(NormalIcon, SelectedIcon, AvatarPresets);
};

// Races: character template, animations, sounds, outline, default armor, looks offered at character
// creation.
struct RaceInfoTable : DataTable<RaceInfoTable> {
    struct RaceInfo {
        int32_t ID = 0;
        Color OutlineColor;
        float OutlineThickness = 0;
        Types::Race Race{};
        std::string TemplatePath;
        int32_t ArmorKitRef = 0;  // row of ArmorKitTable
        std::string CharacterAnimationKitPath;
        std::string HatAnimationKitPath;
        std::string CloakAnimationKitPath;
        std::vector<LegacyAttachment> Attachments;
        std::string InCombatExpressionPath;
        std::string OutOfCombatExpressionPath;
        std::string BlinkAnimationPath;
        int32_t HUDStyleRef = 0;   // row of HeadUpDisplayStyleTable
        int32_t NameStyleRef = 0;  // row of UnitNameStyleTable
        std::vector<std::string> SoundPaths;
        glm::vec3 FaceIconCameraPosition;
        std::string DeathEffectPath;
        Data::CharacterCreateInfo CharacterCreateInfo;
        std::string IconPath;
        FIELDS(ID, OutlineColor, OutlineThickness, Race, TemplatePath, ArmorKitRef, CharacterAnimationKitPath,
               HatAnimationKitPath, CloakAnimationKitPath, Attachments, InCombatExpressionPath,
               OutOfCombatExpressionPath, BlinkAnimationPath, HUDStyleRef, NameStyleRef, SoundPaths,
               FaceIconCameraPosition, DeathEffectPath, CharacterCreateInfo, IconPath);
    };

    std::vector<RaceInfo> items;
    FIELDS(items);

    using DataTable::Find;
    const RaceInfo* Find(Types::Race race) const { return FirstWith(items, &RaceInfo::Race, race); }
};

// The mesh parts of a face.
struct FaceShapeTable : DataTable<FaceShapeTable> {
    struct FaceShape {
        int32_t ID = 0;
        std::string EarsAssetPath;
        std::string EyesDecalAssetPath;
        std::string EyesAssetPath;
        std::string MouthAssetPath;
        std::string NeckAssetPath;
        std::string MouthDecalAssetPath;
        FIELDS(ID, EarsAssetPath, EyesDecalAssetPath, EyesAssetPath, MouthAssetPath, NeckAssetPath,
               MouthDecalAssetPath);

        // The models of those parts that the mask has. The decals are none without their part.
        std::vector<std::string> GetPaths(Geosets geosetMask) const;
        std::string EyesDecal(Geosets mask) const {
            return Data::Contains(mask, Geosets::Face_Eyes) ? EyesDecalAssetPath : "";
        }
        std::string MouthDecal(Geosets mask) const {
            return Data::Contains(mask, Geosets::Face_Mouth) ? MouthDecalAssetPath : "";
        }
    };

    std::vector<FaceShape> items;
    FIELDS(items);
};

// Faces: a shape and a texture.
struct FaceStyleTable : DataTable<FaceStyleTable> {
    struct FaceStyle {
        int32_t ID = 0;
        Types::Race RaceMask{};
        int32_t ShapeRef = 0;  // row of FaceShapeTable
        std::string TexturePath;
        FIELDS(ID, RaceMask, ShapeRef, TexturePath);
    };

    std::vector<FaceStyle> items;
    FIELDS(items);
};

struct FaceExpressionTable : DataTable<FaceExpressionTable> {
    struct FaceExpression {
        int32_t ID = 0;
        std::string DataPath;
        FIELDS(ID, DataPath);
    };

    std::vector<FaceExpression> items;
    FIELDS(items);
};

struct FaceAnimationTable : DataTable<FaceAnimationTable> {
    struct FaceAnimation {
        int32_t ID = 0;
        std::string DataPath;
        FIELDS(ID, DataPath);
    };

    std::vector<FaceAnimation> items;
    FIELDS(items);
};

// The mesh parts of a hair style.
struct HairShapeTable : DataTable<HairShapeTable> {
    struct HairShape {
        int32_t ID = 0;
        std::string AhoAssetPath;
        std::string FrontAssetPath;
        std::string LongAssetPath;
        std::string NapeAssetPath;
        std::string PonytailAssetPath;
        std::string SidesAssetPath;
        std::string TailsAssetPath;
        std::string TopAssetPath;
        std::string UnderAssetPath;
        FIELDS(ID, AhoAssetPath, FrontAssetPath, LongAssetPath, NapeAssetPath, PonytailAssetPath,
               SidesAssetPath, TailsAssetPath, TopAssetPath, UnderAssetPath);

        std::vector<std::string> GetPaths(Geosets geosetMask) const;
    };

    std::vector<HairShape> items;
    FIELDS(items);
};

// Hair styles: a shape, a texture, an icon.
struct HairStyleTable : DataTable<HairStyleTable> {
    struct HairStyle {
        int32_t ID = 0;
        int32_t ShapeRef = 0;  // row of HairShapeTable
        std::string TexturePath;
        std::string IconPath;
        FIELDS(ID, ShapeRef, TexturePath, IconPath);
    };

    std::vector<HairStyle> items;
    FIELDS(items);
};

// Colours of hair, skin and eyes as they are drawn.
struct ColorTable : DataTable<ColorTable> {
    struct ColorRow {
        int32_t ID = 0;
        Color PrimaryColor{1, 1, 1, 1};
        Color SecondaryColor{1, 1, 1, 1};
        std::string IconPath;
        FIELDS(ID, PrimaryColor, SecondaryColor, IconPath);
    };

    std::vector<ColorRow> items;
    FIELDS(items);
};

// The looks that a player chooses among, by the ids that the server knows.
struct LookTable : DataTable<LookTable> {
    struct Look {
        int32_t ID = 0;
        int32_t VisualKitId = 0;  // row of HairStyleTable, HairColorTable, SkinColorTable or EyeColorTable
        FIELDS(ID, VisualKitId);
    };

    std::vector<Look> items;
    FIELDS(items);

    const Look* TryFindByVisualKitId(int32_t visualKitId) const { return _byKit.First(items, visualKitId); }

  private:
    RowsBy<Look, int32_t> _byKit{&Look::VisualKitId};
};

// Face icons of the story's characters, with what they say at the end of a quest.
struct CharacterIconTable : DataTable<CharacterIconTable> {
    struct CharacterIcon {
        int32_t ID = 0;
        std::string IconPath;
        std::string ClearText;
        std::string ContinuousText;
        std::string ForceReturnText;
        FIELDS(ID, IconPath, ClearText, ContinuousText, ForceReturnText);
    };

    std::vector<CharacterIcon> items;
    FIELDS(items);
};

}
