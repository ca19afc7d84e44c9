#include "foundation/FieldMarks.h"

#include "data/masterdata/UnitParts.h"

using namespace Foundation::FieldMarks;
using Foundation::EnumMark;

namespace {

// Of characters: what they wear and hold hangs there.
ENUM(BoneName, (Root, 0), (Hips, 1), (Belt, 2), (Spine, 3), (Chest, 4), (Head, 5), (L_ShoulderArmor, 6),
     (L_UpperArm, 7), (L_LowerArm, 8), (L_Hand, 9), (L_Weapon, 10), (R_ShoulderArmor, 11), (R_UpperArm, 12),
     (R_LowerArm, 13), (R_Hand, 14), (R_Weapon, 15), (L_Skirt0, 16), (L_UpperLeg, 17), (L_LowerLeg, 18),
     (L_Foot, 19), (R_Skirt0, 20), (R_UpperLeg, 21), (R_LowerLeg, 22), (R_Foot, 23));
constexpr auto MarksOf(BoneName) {
    return std::array{EnumMark{.Member = "Root", .Group = "Body"},
                      EnumMark{.Member = "L_ShoulderArmor", .Group = "Left arm"},
                      EnumMark{.Member = "R_ShoulderArmor", .Group = "Right arm"},
                      EnumMark{.Member = "L_Skirt0", .Group = "Left leg"},
                      EnumMark{.Member = "R_Skirt0", .Group = "Right leg"}};
}

const Marked<Data::ItemAttachment> s_itemAttachment{
    {"BoneName", EnumField(BoneName())},
    {"Rotation", EulerAngles{}},
};

}
