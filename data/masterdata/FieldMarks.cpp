/*
 * Says what plain values in table rows stand for, for the most part which table an ID leads to.
 * Each Marked object covers one row type and pairs field names with marks; a MasterId holds a
 * table's name, or a path to a list or field inside it. The objects sit in an unnamed namespace
 * and are not used further here, so whatever they do happens as they are constructed at program
 * start. Fields are named by text, so renaming one in its table means renaming it here too.
 */
#include "foundation/FieldMarks.h"

#include "data/masterdata/AllTables.h"

using namespace Data;
using namespace Foundation::FieldMarks;
using Foundation::EnumMark;

namespace {

// Of characters: what they wear and hold hangs there.
ENUM(BoneName, (Root, 0), (Hips, 1), (Belt, 2), (Spine, 3), (Chest, 4), (Head, 5), (L_ShoulderArmor, 6),
     (L_UpperArm, 7), (L_LowerArm, 8), (L_Hand, 9), (L_Weapon, 10), (R_ShoulderArmor, 11), (R_UpperArm, 12),
     (R_LowerArm, 13), (R_Hand, 14), (R_Weapon, 15), (L_Skirt0, 16), (L_UpperLeg, 17), (L_LowerLeg, 18),
     (L_Foot, 19), (R_Skirt0, 20), (R_UpperLeg, 21), (R_LowerLeg, 22), (R_Foot, 23));
// The parameter only selects the overload by its type. Each mark stands at the first bone of its
// group: 6 to 10 are the left arm, 11 to 15 the right arm, 16 to 19 the left leg. The order of the
// enum therefore matters, and a new bone belongs beside those of its group.
constexpr auto MarksOf(BoneName) {
    return std::array{EnumMark{.Member = "Root", .Group = "Body"},
                      EnumMark{.Member = "L_ShoulderArmor", .Group = "Left arm"},
                      EnumMark{.Member = "R_ShoulderArmor", .Group = "Right arm"},
                      EnumMark{.Member = "L_Skirt0", .Group = "Left leg"},
                      EnumMark{.Member = "R_Skirt0", .Group = "Right leg"}};
}

// The text is the field's name, while BoneName() is a value of the enum above.
const Marked<Data::ItemAttachment> s_itemAttachment{
    {"BoneName", EnumField(BoneName())},
    {"Rotation", EulerAngles{}},
};

// What names one row of several tables, by another field's word, has no mark: the servers' check
// knows the rewards, wares and targets among them.
constexpr MasterId Areas{"ExcelAreaTable"}, Armor{"ArmorTable"}, Characters{"CharacterIconTable"},
    Creatures{"CreatureInfoTable"}, Enchants{"EnchantTable"}, Events{"ExcelQuestEventTable"},
    Fields{"ExcelFieldTable"}, Gauges{"HeadUpDisplayStyleTable"}, Ingredients{"ExcelFoodMaterialTable"},
    Jobs{"JobTable"}, MapPlaces{"QuestMapLayoutTable.items.Groups.Nodes.QuestId"},
    MissionGroups{"MissionGroupTable"}, Missions{"MissionTable"}, Models{"ModelInfoTable"},
    Music{"MusicTrackTable"}, NameStyles{"UnitNameStyleTable"},
    NodeBackgrounds{"QuestMapIconBackgroundTable"}, NodeLocks{"QuestMapIconLockTable"},
    NodeSymbols{"QuestMapIconSymbolTable"}, Passives{"ExcelPassiveTable"}, Places{"AreaTable"},
    QuestGroups{"ExcelQuestGroupTable"}, Quests{"QuestTable"}, Recipes{"ExcelFoodRecipeTable"},
    Skills{"SkillTable"}, Skits{"NarrativeTable"}, TicketIcons{"TicketIconTable"}, Tickets{"TicketTable"},
    Weapons{"WeaponInfoTable"};

// Two tables of areas are in play: Areas is ExcelAreaTable, whose rows are marked here, and Places
// is AreaTable, which VisualKitId leads to. Fields with a plural name take the same mark as a
// single ID. CannotWarpMessage holds an ID, not the text itself.
const Marked<ExcelAreaTable::Area> s_area{
    {"FieldId", Fields},
    {"VisualKitId", Places},
    {"MusicId", Music},
    {"BattleMusicId", Music},
    {"PlayerPassiveIds", Passives},
    {"CreaturePassiveIds", Passives},
    {"PreconditionQuestIds", Quests},
    {"CannotWarpMessage", MasterId{"ExcelUiAreaTextTable"}},
};
// The start of a circle: a field leads to a mission group, that to a mission field group, and that
// back to a field.
const Marked<ExcelFieldTable::Field> s_field{{"MissionGroupId", MissionGroups}};

// StartAreaId and NodeAreaId lead to different tables, ExcelAreaTable and AreaTable, so a value of
// one must not be copied to the other.
const Marked<QuestTable::Quest> s_quest{
    {"CharacterIconId", Characters},
    {"ClearCharacterIconId", Characters},
    {"ResultCharacterIconId", Characters},
    {"ContinuousCharacterIconId", Characters},
    {"FailureQuestEventIds", Events},
    {"SuccessQuestEventIds", Events},
    {"FirstSkitId", Skits},
    {"SkitId", Skits},
    {"SuccessSkitId", Skits},
    {"QuestGroupId", QuestGroups},
    {"StartAreaId", Areas},
    {"MusicId", Music},
    {"NodeAreaId", Places},
    {"NodeBackgroundId", NodeBackgrounds},
    {"NodeSymbolIconId", NodeSymbols},
    {"NodeNpcSymbolIconId", NodeSymbols},
    {"NodeLockIconId", NodeLocks},
    // Of what it costs only tickets have IDs.
    {"QuestContinueResourcesId", Tickets},
    {"QuestAcceptanceResourcesId", Tickets},
};
// The preconditions are rows of QuestTable, unlike the quest IDs inside a map's layout, which are
// looked up among its nodes.
const Marked<ExcelQuestGroupTable::QuestGroup> s_questGroup{
    {"QuestMapId", MasterId{"QuestMapLayoutTable"}},
    {"PreconditionQuestIds", Quests},
};
// Its places have IDs of their own where they are no quests.
const Marked<QuestMapLayoutTable::QuestMapLayoutNode> s_questMapNode{
    {"ArrivalQuestIds", MapPlaces}, {"BackgroundIconId", NodeBackgrounds}, {"AreaIconId", Places},
    {"SymbolIconId", NodeSymbols},  {"NpcSymbolIconId", NodeSymbols},      {"LockIconId", NodeLocks},
};
// MapPlaces follows a path through the groups and nodes of the maps to QuestId, so an ID here has
// to belong to a node, whether or not it is a quest.
const Marked<QuestMapLayoutTable::QuestMapLayoutGroup> s_questMapGroup{
    {"ArrivalQuestIds", MapPlaces},
    {"ArrivalMissionIds", Missions},
};
// Both ends of a curve are nodes, hence MapPlaces rather than Quests. One node can lead to
// several.
const Marked<QuestMapLayoutTable::QuestMapLayoutCurve> s_questMapCurve{
    {"PreviousQuestId", MapPlaces},
    {"NextQuestIds", MapPlaces},
};
// An ID despite its name; the same field of a mission event is marked alike below.
const Marked<ExcelQuestEventTable::QuestEvent> s_questEvent{{"DestinationArea", Areas}};
// The row's own ID is the quest's ID, so rewards are found with the quest's number. The
// regulations below do the same.
const Marked<QuestRewardTable::QuestRewards> s_questRewards{{"ID", Quests}};
const Marked<QuestRegulationTable::QuestRegulation> s_questRegulation{{"ID", Quests}};
const Marked<ExcelReleaseContentTable::ReleaseContent> s_releaseContent{{"MasterQuestId", Quests}};
const Marked<QuestAcceptanceConditionTable::QuestAcceptanceCondition> s_acceptance{{"QuestId", Quests}};
// TargetId is a job here, whereas TargetIds in the two release conditions below are quests. The
// word alone does not tell the table.
const Marked<QuestAcceptanceConditionTargetTable::QuestAcceptanceConditionTarget> s_acceptanceTarget{
    {"QuestAcceptanceConditionId", MasterId{"QuestAcceptanceConditionTable"}},
    {"TargetId", Jobs},
};
const Marked<QuestReleaseConditionTable::QuestReleaseCondition> s_release{
    {"QuestId", Quests},
    {"TargetIds", Quests},
};
const Marked<QuestGroupReleaseConditionTable::QuestGroupReleaseCondition> s_groupRelease{
    {"QuestGroupId", QuestGroups},
    {"TargetIds", Quests},
};
// LotId and RewardGroupId are matched against a field of that name, which the path spells out, not
// against the ID of a row.
const Marked<ExcelRandomQuestScheduleTable::RandomQuestSchedule> s_randomQuest{
    {"RandomQuestId", Quests},
    {"QuestGroupId", QuestGroups},
    {"LotId", MasterId{"RandomQuestLotTable.items.LotId"}},
    {"RewardGroupId", MasterId{"RandomQuestRewardTable.items.RewardGroupId"}},
};
const Marked<ExcelRandomQuestLotTable::RandomQuestLot> s_randomQuestLot{{"QuestId", Quests}};

// ReleaseMissionId leads back into MissionTable, so one mission can depend on another.
const Marked<MissionTable::Mission> s_mission{
    {"MissionGroupId", MissionGroups},
    {"SuccessMissionEventId", MasterId{"ExcelMissionEventTable"}},
    {"ReleaseQuestId", Quests},
    {"ReleaseMissionId", Missions},
};
// Matched by the MissionFieldGroupId of the rows, not by their ID.
const Marked<MissionGroupTable::MissionGroup> s_missionGroup{
    {"MissionFieldGroupId", MasterId{"MissionFieldGroupTable.items.MissionFieldGroupId"}}};
const Marked<MissionFieldGroupTable::MissionFieldGroup> s_missionFieldGroup{{"FieldId", Fields}};
const Marked<ExcelMissionEventTable::MissionEvent> s_missionEvent{{"DestinationArea", Areas}};
const Marked<ExcelMissionRewardTable::MissionReward> s_missionReward{{"MissionId", Missions}};
const Marked<ExcelMissionResetScheduleTable::MissionResetSchedule> s_missionReset{
    {"MissionGroupId", MissionGroups}};
const Marked<MentionTable::Mention> s_mention{{"MasterQuestId", Quests}, {"AreaId", Areas}};
// The words of a mention are a row type of their own, so they need marks apart from those of
// Mention.
const Marked<MentionTable::MentionWord> s_mentionWord{
    {"IconId", Characters},
    {"SoundEffectId", MasterId{"SoundEffectTable"}},
};

// VisualKitId has no fixed table: here it is CreatureInfoTable, for an NPC NpcInfoTable, for a job
// JobVisualTable. That is why each row type states its own.
const Marked<ExcelCreatureTable::Creature> s_creature{
    {"VisualKitId", Creatures},
    {"MusicId", Music},
    {"NameVisualKitId", NameStyles},
    {"HudVisualKitId", Gauges},
};
// Leads straight to the looks in WeaponInfoTable, not to the weapons of WeaponTable.
const Marked<CreatureInfoTable::CreatureInfo> s_creatureInfo{{"WeaponRef", Weapons}};
// The path ends in VisualKitId, so durations are tied to how a skill looks; skills with the same
// kit share them.
constexpr MasterId SkillKits{"SkillTable.items.VisualKitId"};
// Creatures and weapons each declare a SkillDuration. They are separate types, so both need
// marking.
const Marked<CreatureInfoTable::SkillDuration> s_creatureSkill{{"SkillVisualKitId", SkillKits}};
const Marked<WeaponInfoTable::SkillDuration> s_weaponSkill{{"SkillVisualKitId", SkillKits}};
// Wears single armor pieces by slot instead of naming an ArmorKitTable row as a race does.
const Marked<CreatureInfoTable::CreatureExtraInfo> s_creatureExtraInfo{
    {"FaceStyleRef", MasterId{"FaceStyleTable"}},
    {"HairStyleRef", MasterId{"HairStyleTable"}},
    {"SkinColorRef", MasterId{"SkinColorTable"}},
    {"EyeColorRef", MasterId{"EyeColorTable"}},
    {"HairColorRef", MasterId{"HairColorTable"}},
    {"ChestRef", Armor},
    {"ArmsRef", Armor},
    {"PantsRef", Armor},
    {"BootsRef", Armor},
    {"WeaponRef", Weapons},
    {"AccessoryRefs", MasterId{"AccessoryInfoTable"}},
};
const Marked<ExcelNpcTable::Npc> s_npc{{"VisualKitId", MasterId{"NpcInfoTable"}}};
// A servant takes its looks from the same table as a creature.
const Marked<ExcelServantTable::Servant> s_servant{{"SkillId", Skills}, {"VisualKitId", Creatures}};
const Marked<ExcelCollectObjectTable::CollectObject> s_collectObject{
    {"VisualKitId", MasterId{"CollectObjectDefTable"}},
    {"HudVisualKitId", Gauges},
};
const Marked<ExcelCollectToolTable::CollectTool> s_collectTool{
    {"VisualKitId", MasterId{"CollectToolDefTable"}}};
// The path names a list other than items, as EmotionTable holds several.
const Marked<CollectMethodEmotionTable::CollectMethodEmotion> s_collectMethodEmotion{
    {"EmotionVisualKitId", MasterId{"EmotionTable.emotionKits"}}};

const Marked<RaceInfoTable::RaceInfo> s_race{
    {"ArmorKitRef", MasterId{"ArmorKitTable"}},
    {"HUDStyleRef", Gauges},
    {"NameStyleRef", NameStyles},
};
// Apart from the face, these lead to the Excel tables of hair and colors, while the similar fields
// of CreatureExtraInfo lead to HairStyleTable, SkinColorTable and the like. The IDs are not
// interchangeable.
const Marked<CharacterCreateInfoAvatarPreset> s_avatarPreset{
    {"MasterEyeColorId", MasterId{"ExcelEyeColorTable"}},   {"MasterFaceId", MasterId{"FaceStyleTable"}},
    {"MasterHairColorId", MasterId{"ExcelHairColorTable"}}, {"MasterHairId", MasterId{"ExcelHairTable"}},
    {"MasterSkinColorId", MasterId{"ExcelSkinColorTable"}},
};
const Marked<FaceStyleTable::FaceStyle> s_faceStyle{{"ShapeRef", MasterId{"FaceShapeTable"}}};
const Marked<HairStyleTable::HairStyle> s_hairStyle{{"ShapeRef", MasterId{"HairShapeTable"}}};
const Marked<ArmorKitTable::ArmorKit> s_armorKit{{"ArmorRefs", Armor}};
// Marked once for all that hold an ItemModelData, armor pieces and accessory components alike.
const Marked<ItemModelData> s_itemModel{{"ModelRef", Models}};

// PassiveEnchantIds leads to passives despite its name; the enchants follow from there, through
// MasterEnchantIds of a passive.
const Marked<WeaponTable::Weapon> s_weapon{
    {"DisplayInfoId", Weapons},   {"NormalSkillId", Skills},       {"FatalSkillId", Skills},
    {"AwakeningSkillId", Skills}, {"PassiveEnchantIds", Passives},
};
const Marked<SkillTable::Skill> s_skill{
    {"BalloonId", MasterId{"SkillBalloonTable"}},
    {"EnchantIds", Enchants},
};
const Marked<PassiveLevel> s_passiveLevel{{"PassiveIds", Passives}};
// A negative SkillId can stand here too: FindCurrentFatalSkill takes it to mean that the step
// changes nothing.
const Marked<SkillLevel> s_skillLevel{{"SkillId", Skills}};
const Marked<EnchantTable::Enchant> s_enchant{
    {"VisualKitId", MasterId{"EnchantmentVisualKitTable"}},
    {"IconId", MasterId{"EnchantIconTable"}},
};
// The weapon class is given as a job, so MasterJobId is a row of JobTable.
const Marked<EnchantTable::AdditionMainWeaponClassEnchant> s_weaponClassEnchant{{"MasterJobId", Jobs}};
const Marked<ExcelPassiveTable::Passive> s_passive{{"MasterEnchantIds", Enchants}};
const Marked<AvatarPassiveTable::AvatarPassiveParameter> s_avatarPassive{{"MasterJobId", Jobs}};
// Names a second list inside AvatarPassiveTable. Both row types below take this one mark, which
// ties them to the same list.
constexpr MasterId Duplicates{"AvatarPassiveTable.avatarPassiveDuplicateRecordsRecords"};
const Marked<AvatarPassiveTable::AvatarPassiveInfo> s_avatarPassiveInfo{
    {"AvatarPassiveDuplicateId", Duplicates}};
// PassiveEnchantId is an enchant here, whereas the PassiveEnchantIds of a weapon are passives.
const Marked<AvatarPassiveTable::AvatarPassiveDuplicate> s_avatarPassiveDuplicate{
    {"AvatarPassiveDuplicateId", Duplicates},
    {"PassiveEnchantId", Enchants},
};

// Passives again, although the name speaks of enchants.
const Marked<JobTable::JobRecord> s_job{
    {"VisualKitId", MasterId{"JobVisualTable"}},
    {"DefaultAvatarPassiveEnchantIds", Passives},
};
// The ID of a reward row is that of the job it belongs to.
const Marked<JobLevelUpRewardTable::RewardRecord> s_jobRewards{{"ID", Jobs}};
const Marked<TargetJobTable::TargetJob> s_targetJob{{"JobIds", Jobs}};

// From the armor as an item to its looks: the mark named Armor is ArmorTable, not the table whose
// rows are marked here.
const Marked<ExcelArmorTable::Armor> s_armor{{"DisplayInfoId", Armor}};
// Special items and tickets share one table of icons.
const Marked<ExcelSpecialItemTable::SpecialItem> s_specialItem{{"VisualKitId", TicketIcons}};
const Marked<TicketTable::Ticket> s_ticket{{"VisualKitId", TicketIcons}};
const Marked<FoodTable::Food> s_food{{"SkillId", Skills}, {"RecipeMasterId", Recipes}};
const Marked<FoodMaterialTable::FoodMaterial> s_foodMaterial{{"RecipeMasterId", Recipes}};
// The five ingredients are separate fields, so each needs its own line. FinishedProductId has no
// mark: recipes make foods as well as materials, and a MasterId names one table.
const Marked<ExcelFoodRecipeTable::FoodRecipe> s_foodRecipe{
    {"FoodMaterial1Id", Ingredients}, {"FoodMaterial2Id", Ingredients}, {"FoodMaterial3Id", Ingredients},
    {"FoodMaterial4Id", Ingredients}, {"FoodMaterial5Id", Ingredients},
};
// Groups of shops are a second list in the same table as the shops.
const Marked<ShopTable::ShopRecord> s_shop{{"ShopGroupId", MasterId{"ShopTable.shopGroupItems"}}};
// ResourcesId is marked as a ticket, as the cost fields of a quest are.
const Marked<ShopContentTable::ContentRecord> s_shopContent{
    {"ContentGroupId", MasterId{"ShopContentTable.groups"}},
    {"ResourcesId", Tickets},
};

// Both fields lead to other lists of EmotionTable itself.
const Marked<EmotionTable::Emotion> s_emotion{
    {"Category", MasterId{"EmotionTable.categories"}},
    {"VisualKitId", MasterId{"EmotionTable.emotionKits"}},
};
const Marked<StampTable::StampRecord> s_stamp{{"Category", MasterId{"StampTable.categories"}}};
// The text follows the spelling of the field, small first letter included.
const Marked<ProfileAnswerTable::AnswerRecord> s_answer{{"questionId", MasterId{"ProfileQuestionTable"}}};

}
