/*
 * Holds the loaded master data in one instance for the whole program and gives read access to it.
 * Each member is a Table, which owns one table of rows, so this header needs the names of the
 * tables but not their definitions. Initialize loads a new instance and Set puts it in place;
 * readers go through Get(), which can be null, or through Master(), which throws instead. OnLoaded
 * walks the list in FIELDS, so a table left out of that list would not be prepared.
 */
#pragma once

#include <memory>

#include "platform/core/Error.h"
#include "platform/core/Fields.h"

namespace Foundation {
// Only declared, which is enough for the return type of Initialize. No default argument is known
// here, so void is written out below, while the .cpp can write <>.
template <class T>
class AsyncOperationHandle;
}

namespace Data {

// Tables are known by name only here: whoever asks one includes its header.
template <class T>
class Table {
  public:
    // Each table exists from the start, if empty, so the pointer is never null. T must be a full
    // type where this is used, which is why MasterDataTable's own constructor stands in the .cpp.
    Table() : _table(new T) {}
    ~Table() { delete _table; }
    // A copy would delete the same table twice. This also keeps MasterDataTable from being copied,
    // so it is handed around by shared_ptr.
    Table(const Table&) = delete;

    // Passes on being const, which a bare pointer would not do: Master() gives a const
    // MasterDataTable, so its tables can only be read.
    const T* operator->() const { return _table; }
    const T& operator*() const { return *_table; }
    // For the time of loading, while the tables are not yet const: MasterDataTable::OnLoaded calls
    // each table through this.
    T* operator->() { return _table; }
    T& operator*() { return *_table; }

  private:
    // Stays the same for the life of the box, so the address of a table holds as long as its
    // MasterDataTable does.
    T* const _table;
};

// All that the game's designers set down: Master().QuestTable->Find(id). The rows can go when
// the data is loaded anew; what is kept longer than a screen is a copy, or the ID.
class MasterDataTable {
  public:
    static constexpr const char* AssetName = "masterdata.asset";

    MasterDataTable();
    ~MasterDataTable();

    // Loads it, again where it is loaded already. Until that has succeeded, Get() gives what was there
    // before.
    static Foundation::AsyncOperationHandle<void> Initialize();
    // None before the first load.
    static const MasterDataTable* Get() { return s_instance.get(); }
    // Also true after a test or a server has used Set, and false again after a reset, which sets
    // null.
    static bool IsLoaded() { return Get() != nullptr; }
    // For tests, and for servers.
    static void Set(std::shared_ptr<const MasterDataTable> loaded) { s_instance = std::move(loaded); }

    // Parameters.h
    Table<struct CommonParametersTable> CommonParametersTable;
    // The word struct declares the type in this namespace on the spot. It also lets a member bear
    // the name of its type, since a lookup after struct passes over members.
    Table<struct TutorialParameterTable> TutorialParameterTable;

    // Texts.h
    Table<struct MessageTable> ExcelClientErrorTable;
    // Shares its type with ExcelClientErrorTable but not its rows: an ID belongs to one of the
    // two.
    Table<struct MessageTable> ExcelSimpleNotificationTable;
    // Many text tables share the type TextTable and differ only in their rows. The compiler can't
    // tell when an ID is looked up in the wrong one, so keep the ID and the member together.
    Table<struct TextTable> ExcelUiCommonTextTable;
    Table<struct ExcelUiQuestTextTable> ExcelUiQuestTextTable;
    Table<struct ExcelUiMissionTextTable> ExcelUiMissionTextTable;
    Table<struct TextTable> ExcelUiCommunicationTextTable;
    Table<struct TextTable> ExcelUiCharacterCreateTextTable;
    Table<struct TextTable> ExcelUiWeaponDeckTextTable;
    Table<struct TextTable> ExcelUiJobTextTable;
    Table<struct TextTable> ExcelUiTitleFlowTextTable;
    Table<struct TextTable> ExcelUiAreaTextTable;
    Table<struct TextTable> ExcelUiItemDetailTextTable;
    Table<struct TextTable> ExcelUiShopTextTable;
    Table<struct TextTable> ExcelUiSubMenuTextTable;
    Table<struct TextTable> ExcelUiSortFilterTextTable;
    Table<struct TextTable> ExcelUiPartyGroupTextTable;
    Table<struct TextTable> ExcelUiPurchaseTextTable;
    Table<struct TextTable> ExcelUiBackupTextTable;
    Table<struct TextTable> ExcelUiLoginBonusTextTable;
    Table<struct ExcelDialogNotificationTable> ExcelDialogNotificationTable;
    Table<struct ExcelDialogButtonTable> ExcelDialogButtonTable;
    Table<struct TextTable> ExcelUiToasterTextTable;
    Table<struct HelpTable> HelpTable;

    // Areas.h
    Table<struct AreaTable> AreaTable;
    Table<struct AreaImageTable> AreaImageTable;
    Table<struct ExcelAreaTable> ExcelAreaTable;
    Table<struct NarrativeTable> NarrativeTable;
    Table<struct ExcelFieldTable> ExcelFieldTable;
    Table<struct LoadingScreenTable> LoadingScreenTable;

    // Quests.h
    Table<struct QuestTable> QuestTable;
    Table<struct ExcelQuestEventTable> ExcelQuestEventTable;
    Table<struct QuestRewardTable> QuestRewardTable;
    Table<struct ExcelQuestGroupTable> ExcelQuestGroupTable;
    // Here the names of member and type part: callers and FIELDS write RandomQuestTable, while
    // Quests.h has to define ExcelRandomQuestScheduleTable.
    Table<struct ExcelRandomQuestScheduleTable> RandomQuestTable;
    Table<struct ExcelRandomQuestLotTable> RandomQuestLotTable;
    Table<struct ExcelRandomQuestRewardTable> RandomQuestRewardTable;
    Table<struct ExcelSkitTextTable> SkitTextTable;
    Table<struct QuestAcceptanceConditionTable> QuestAcceptanceConditionTable;
    Table<struct QuestAcceptanceConditionTargetTable> QuestAcceptanceConditionTargetTable;
    Table<struct QuestReleaseConditionTable> QuestReleaseConditionTable;
    // The member says Conditions where its type says Condition; FIELDS needs the spelling of the
    // member.
    Table<struct QuestGroupReleaseConditionTable> QuestGroupReleaseConditionsTable;
    Table<struct QuestRegulationTable> QuestRegulationTable;
    Table<struct ExcelReleaseContentTable> ExcelReleaseContentTable;

    // QuestMaps.h
    Table<struct QuestMapIconSymbolTable> QuestMapIconSymbolTable;
    Table<struct QuestMapIconBackgroundTable> QuestMapIconBackgroundTable;
    Table<struct QuestMapLayoutTable> QuestMapLayoutTable;
    Table<struct QuestMapIconLockTable> QuestMapIconLockTable;

    // Missions.h
    Table<struct MissionTable> MissionTable;
    Table<struct MissionGroupIconTable> MissionGroupIconTable;
    Table<struct ExcelMissionEventTable> ExcelMissionEventTable;
    Table<struct ExcelMissionRewardTable> ExcelMissionRewardTable;
    Table<struct MentionTable> MentionTable;
    Table<struct MissionGroupTable> MissionGroupTable;
    Table<struct ExcelMissionResetScheduleTable> MissionResetScheduleTable;
    Table<struct MissionFieldGroupTable> MissionFieldGroupTable;

    // Creatures.h
    Table<struct ExcelCreatureTable> CreatureTable;
    Table<struct CreatureInfoTable> CreatureInfoTable;
    Table<struct ExcelServantTable> ExcelServantTable;
    Table<struct NpcInfoTable> NpcInfoTable;
    Table<struct ExcelNpcTable> ExcelNpcTable;

    // Harvesting.h
    Table<struct ExcelCollectObjectTable> CollectObjectTable;
    // Asked with the VisualKitId of a row in CollectObjectTable, not with the ID of the harvest
    // point.
    Table<struct CollectObjectDefTable> CollectObjectDefTable;
    // The look of a tool is in CollectToolDefTable, which stands with the icons below because its
    // rows are just an ID and a path.
    Table<struct ExcelCollectToolTable> ExcelCollectToolTable;
    Table<struct CollectMethodEmotionTable> CollectMethodEmotionTable;
    Table<struct TreasureBoxInfoTable> TreasureBoxInfoTable;
    Table<struct DropVisualInfoTable> DropVisualInfoTable;

    // Jobs.h
    Table<struct JobVisualTable> JobVisualTable;
    Table<struct JobTable> JobTable;
    // Asked with the job's own ID, whereas JobVisualTable needs the VisualKitId from the job's
    // row.
    Table<struct JobLevelUpRewardTable> JobLevelUpRewardTable;
    Table<struct ExcelJobRewardCategoryNameTable> ExcelJobRewardCategoryNameTable;

    // Weapons.h
    Table<struct WeaponTable> WeaponTable;
    Table<struct SkillTable> SkillTable;
    Table<struct SkillBalloonTable> SkillBalloonTable;

    // Enchantments.h
    Table<struct EnchantTable> EnchantTable;
    // The default passives of a job are rows of this table, although JobRecord calls them avatar
    // passives.
    Table<struct ExcelPassiveTable> ExcelPassiveTable;
    // Asked with the PassiveEnchantType that armor and accessories carry.
    Table<struct AvatarPassiveTable> AvatarPassiveTable;

    // Growth.h
    Table<struct CollectionBonusParameterTable> CollectionBonusParameterTable;
    // Tells which jobs a bonus type applies to; the key is the same type name that
    // CollectionBonusParameterTable takes.
    Table<struct TargetJobTable> CollectionBonusTargetJobTable;
    Table<struct AdditionalParameterLimitTable> AdditionalParameterLimitTable;
    // Goes with AdditionalParameterLimitTable in the same way. It has the type of
    // CollectionBonusTargetJobTable, so mixing up the two compiles and answers with the jobs of
    // another effect.
    Table<struct TargetJobTable> AdditionalParameterTargetJobTable;
    // Between two entries the higher one counts: with entries for levels 1 and 5, level 3 needs
    // the experience of 5.
    Table<struct ItemGrowthTypeTable> ItemGrowthTypeTable;
    // FindOrDefault of this table and the next gives a pointer that can be null. In the other
    // level tables above it gives a reference, with zeros for a miss.
    Table<struct PassiveLevelUpTable> PassiveLevelUpTable;
    Table<struct SkillLevelUpTable> SkillLevelUpTable;

    // Items.h
    Table<struct ExcelArmorTable> ExcelArmorTable;
    // Holds accessories and relics alike. The kind in the row decides whether its DisplayInfoId
    // belongs to AccessoryInfoTable or to RelicInfoTable.
    Table<struct ExcelAccessoryTable> ExcelAccessoryTable;
    Table<struct TicketTable> TicketTable;
    Table<struct TicketIconTable> TicketIconTable;
    Table<struct ExcelSpecialItemTable> ExcelSpecialItemTable;
    Table<struct ExperienceMaterialTable> ExperienceMaterialTable;

    // Foods.h
    Table<struct FoodMaterialTable> ExcelFoodMaterialTable;
    Table<struct ExcelFoodRecipeTable> ExcelFoodRecipeTable;
    Table<struct FoodTable> ExcelFoodTable;

    // Shops.h
    Table<struct GachaSpecialEffectTable> GachaSpecialEffectTable;
    Table<struct GachaEffectSequenceTable> GachaEffectSequenceTable;
    Table<struct ShopTable> ShopTable;
    Table<struct ShopContentTable> ShopContentTable;
    Table<struct LoginBonusTable> LoginBonusTable;

    // Races.h
    Table<struct CharacterIconTable> CharacterIconTable;
    // The tables for the colors of eyes, hair and skin share one type, so only the member tells
    // them apart.
    Table<struct ColorTable> EyeColorTable;
    Table<struct FaceShapeTable> FaceShapeTable;
    Table<struct FaceStyleTable> FaceStyleTable;
    Table<struct FaceExpressionTable> FaceExpressionTable;
    Table<struct FaceAnimationTable> FaceAnimationTable;
    Table<struct ColorTable> HairColorTable;
    Table<struct HairShapeTable> HairShapeTable;
    Table<struct HairStyleTable> HairStyleTable;
    Table<struct RaceInfoTable> RaceInfoTable;
    Table<struct ColorTable> SkinColorTable;
    Table<struct LookTable> ExcelHairTable;
    // Has rows of LookTable, whereas EyeColorTable without the prefix has rows of ColorTable. The
    // colors of hair and skin come in the same two kinds, and an ID of one kind needn't exist in
    // the other.
    Table<struct LookTable> ExcelEyeColorTable;
    Table<struct LookTable> ExcelHairColorTable;
    Table<struct LookTable> ExcelSkinColorTable;

    // EquipmentVisuals.h
    Table<struct ArmorKitTable> ArmorKitTable;
    // How armor looks, asked with the DisplayInfoId of a row in ExcelArmorTable, which has the
    // game values.
    Table<struct ArmorTable> ArmorTable;
    Table<struct ModelInfoTable> ModelInfoTable;
    Table<struct WeaponInfoTable> WeaponInfoTable;
    Table<struct EnchantmentVisualKitTable> EnchantmentVisualKitTable;
    Table<struct AccessoryInfoTable> AccessoryInfoTable;

    // UnitDisplay.h
    Table<struct HeadUpDisplayStyleTable> HeadUpDisplayStyleTable;
    Table<struct UnitNameStyleTable> UnitNameStyleTable;

    // Sounds.h
    Table<struct MusicTrackTable> MusicTrackTable;
    Table<struct SoundEffectTable> SoundEffectTable;

    // Social.h
    Table<struct ProfileQuestionTable> ProfileQuestionTable;
    Table<struct ProfileAnswerTable> ProfileAnswerTable;
    Table<struct GroupIconTable> GroupIconTable;
    // CollectMethodEmotionTable leads here. Its Get answers -1 for a method without a row, so a
    // lookup with that result has to reckon with finding nothing.
    Table<struct EmotionTable> EmotionTable;
    Table<struct StampTable> StampTable;

    // Icons.h
    Table<struct IconTable> CollectToolDefTable;
    // The five tables of this group have the same type, so an ID that is looked up in the wrong
    // one can silently give another icon.
    Table<struct IconTable> PurchaseIconTable;
    Table<struct IconTable> PurchaseOmakeIconTable;
    // Stands in for AccessoryInfoTable where the accessory is a relic.
    Table<struct IconTable> RelicInfoTable;
    Table<struct IconTable> EnchantIconTable;

    // In the order in which they are stored.
    FIELDS(AreaTable, AreaImageTable, ExcelAreaTable, ArmorKitTable, ArmorTable, ExcelArmorTable,
           CreatureTable, CharacterIconTable, CommonParametersTable, CreatureInfoTable, EyeColorTable,
           FaceShapeTable, FaceStyleTable, FaceExpressionTable, FaceAnimationTable, HairColorTable,
           HairShapeTable, HairStyleTable, ModelInfoTable, RaceInfoTable, SkinColorTable, WeaponInfoTable,
           EnchantmentVisualKitTable, WeaponTable, EnchantTable, SkillTable, SkillBalloonTable,
           AccessoryInfoTable, ExcelServantTable, QuestTable, ExcelQuestEventTable, QuestRewardTable,
           ExcelQuestGroupTable, QuestMapIconSymbolTable, QuestMapIconBackgroundTable, RandomQuestTable,
           RandomQuestLotTable, RandomQuestRewardTable, HeadUpDisplayStyleTable, ExcelFoodMaterialTable,
           ExcelFoodRecipeTable, ExcelFoodTable, JobVisualTable, JobTable, JobLevelUpRewardTable,
           ExcelJobRewardCategoryNameTable, ProfileQuestionTable, ProfileAnswerTable,
           CollectionBonusParameterTable, CollectionBonusTargetJobTable, AdditionalParameterLimitTable,
           AdditionalParameterTargetJobTable, ExcelClientErrorTable, QuestMapLayoutTable,
           QuestMapIconLockTable, SkitTextTable, CollectObjectTable, CollectObjectDefTable,
           ExcelCollectToolTable, CollectToolDefTable, NarrativeTable, ExcelAccessoryTable,
           ItemGrowthTypeTable, UnitNameStyleTable, MissionTable, MissionGroupIconTable,
           ExcelMissionEventTable, ExcelMissionRewardTable, ExcelSimpleNotificationTable, GroupIconTable,
           EmotionTable, StampTable, QuestAcceptanceConditionTable, QuestAcceptanceConditionTargetTable,
           QuestReleaseConditionTable, QuestGroupReleaseConditionsTable, ExcelUiCommonTextTable,
           ExcelUiQuestTextTable, ExcelUiMissionTextTable, ExcelUiCommunicationTextTable,
           ExcelUiCharacterCreateTextTable, ExcelUiWeaponDeckTextTable, ExcelUiJobTextTable,
           ExcelUiTitleFlowTextTable, ExcelUiAreaTextTable, ExcelUiItemDetailTextTable, ExcelUiShopTextTable,
           ExcelUiSubMenuTextTable, ExcelUiSortFilterTextTable, ExcelUiPartyGroupTextTable,
           ExcelUiPurchaseTextTable, ExcelUiBackupTextTable, ExcelUiLoginBonusTextTable, ExcelFieldTable,
           MentionTable, ExcelDialogNotificationTable, MusicTrackTable, SoundEffectTable,
           ExcelDialogButtonTable, TutorialParameterTable, MissionGroupTable, MissionResetScheduleTable,
           MissionFieldGroupTable, LoadingScreenTable, CollectMethodEmotionTable, TicketTable,
           TicketIconTable, ExcelPassiveTable, PassiveLevelUpTable, SkillLevelUpTable,
           ExcelUiToasterTextTable, TreasureBoxInfoTable, GachaSpecialEffectTable, GachaEffectSequenceTable,
           QuestRegulationTable, ExcelReleaseContentTable, ExcelHairTable, ExcelEyeColorTable,
           ExcelHairColorTable, ExcelSkinColorTable, ExcelSpecialItemTable, NpcInfoTable, ExcelNpcTable,
           ExperienceMaterialTable, PurchaseIconTable, PurchaseOmakeIconTable, AvatarPassiveTable, HelpTable,
           RelicInfoTable, EnchantIconTable, ShopTable, ShopContentTable, DropVisualInfoTable,
           LoginBonusTable);

    // After the tables have been filled.
    void OnLoaded();

  private:
    // Set swaps the whole instance, and the old one goes with its last owner. The pointer from
    // Get() is no owner, so rows reached through it can vanish at the next load. No lock guards
    // the swap, so Set must not run while another thread reads.
    static inline std::shared_ptr<const MasterDataTable> s_instance;
};

// The loaded tables. Throws before the first load: what may run earlier asks MasterDataTable::Get().
inline const MasterDataTable& Master() { return Platform::Need(MasterDataTable::Get()); }

}
