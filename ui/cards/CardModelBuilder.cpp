/*
 * Builds card models from master data and keeps them, so that a second request for an id gets the
 * same object. A public getter passes its cache to GetModel, which calls the Load specialization
 * for that model type when the id is new. Load finds the rows, collects sprites through the
 * artwork getters at the end, and gives null after reporting a missing row. GetAll sends a whole
 * table through GetModel, so single and bulk requests share one cache. Artwork that is missing is
 * not an error: the lookups fall back to an empty record.
 */
#include "ui/cards/CardModelBuilder.h"

#include <ranges>

#include "app/session/ErrorHandler.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Races.h"
#include "ui/cards/WeaponCardView.h"

namespace Tovanel::UI {

COMPONENT(CardModelBuilder);

namespace {

// Returns nullptr_t, which converts to a shared_ptr of whichever model, so a loader can report and
// leave in one statement. The value fills {0} in the message.
std::nullptr_t Report(std::string_view message, int32_t value) {
    App::ErrorHandler::AddDevError(message, {value});
    return nullptr;
}

// Gives a reference in either case, so callers need no null check. The empty record is static
// because the reference has to outlive the call; a found one points into the builder's list and
// holds only while that list is unchanged.
template <class Record, class Key>
const Record& RecordOf(const std::vector<Record>& records, Key Record::* field, Key key) {
    static const Record none{};
    const Record* const found = FirstWith(records, field, key);
    return found ? *found : none;
}

// Without a match this reads the Icon of the empty record, which gives no sprite.
template <class Key>
SpritePtr IconOf(const std::vector<KeyedSprite<Key>>& records, Key key) {
    return RecordOf(records, &KeyedSprite<Key>::Value, key).Icon.Shared();
}

// A template because weapon, armor and accessory rows are different types that share these two
// columns. The results are passed on as found, with no report from here.
template <class Row>
TargetJobs TargetJobsOf(const Row& row) {
    return {Data::Master().CollectionBonusTargetJobTable->Find(row.CollectionBonusParameterType),
            Data::Master().AdditionalParameterTargetJobTable->Find(row.AdditionalParameterLimitType)};
}

// The common look of a card: background and frame follow the rarity, and the caller supplies the
// category mark. Weapons, food and jobs put together their own visuals instead.
CardVisualData VisualOf(const CardModelBuilder& art, Types::Rarity rarity, SpritePtr category) {
    const CardRaritySprite& sprites = art.GetCardRaritySprite(rarity);
    return {sprites.CardBackground.Shared(), sprites.CardFrame.Shared(), std::move(category)};
}

// For kinds whose mark depends on the item category alone, not on a slot: relics, experience
// materials and tickets.
CardVisualData VisualOf(const CardModelBuilder& art, Types::Rarity rarity, Types::ItemCategory category) {
    return VisualOf(art, rarity, art.GetItemCategorySprite(category).Category.Shared());
}

// Accessories and relics share one table. Without this filter GetAll would send rows of the other
// kind to a loader that refuses them, and each would be reported as an error. The view is lazy and
// refers to the table's rows; kind is captured by value because the view is used after this
// function has returned.
auto RowsOfKind(Types::AccessoryItemKind kind) {
    return std::views::filter(Data::Master().ExcelAccessoryTable->items,
                              [kind](const auto& row) { return row.AccessoryItemKind == kind; });
}

// Takes the model by value and moves it into shared ownership. The type is deduced, so a loader
// can write its braces once and return the result.
template <class Model>
std::shared_ptr<Model> Share(Model model) {
    return std::make_shared<Model>(std::move(model));
}

// The first row that is missing is reported.
template <class Model>
std::shared_ptr<Model> Load(const CardModelBuilder& art, int32_t id);

// Messages that two loaders share: the first serves weapons and food, the second accessories and
// relics.
constexpr std::string_view MissingSkill = "Missing masterSkillId<{0}> in excelSkillTable";
constexpr std::string_view MissingAccessory = "Missing masterAccessoryId<{0}> in excelAccessoryTable";

// Needs four rows: weapon, display, normal skill and fatal skill. The checks run in that order and
// stop at the first gap, so one report may hide another. The display and skill reports carry the
// id that was not found, not the id of the weapon.
template <>
std::shared_ptr<WeaponCardModel> Load(const CardModelBuilder& art, int32_t id) {
    const auto* const row = Data::Master().WeaponTable->Find(id);
    if (!row) return Report("Missing masterWeaponId<{0}> in excelWeaponTable", id);
    const auto* const display = Data::Master().WeaponInfoTable->Find(row->DisplayInfoId);
    if (!display)
        return Report("Missing masterWeaponDisplayInfoId<{0}> in weaponDisplayInfoTable", row->DisplayInfoId);
    const auto* const normalSkill = Data::Master().SkillTable->Find(row->NormalSkillId);
    if (!normalSkill) return Report(MissingSkill, row->NormalSkillId);
    const auto* const fatalSkill = Data::Master().SkillTable->Find(row->FatalSkillId);
    if (!fatalSkill) return Report(MissingSkill, row->FatalSkillId);

    // The sprites come from three records: the rarity gives the frames, the element the
    // backgrounds, and the weapon class its icon and text. A record that is missing leaves its
    // sprites empty and does not stop the weapon from being built.
    const CardRaritySprite& rarity = art.GetCardRaritySprite(row->Rarity);
    const ElementVisualInfo& element = art.GetElementVisualInfo(row->Element);
    const WeaponClassSprite& weaponClass = art.GetWeaponClassSprite(row->WeaponClass);
    // The category mark is that of the fatal skill; the normal skill has no part in the visual.
    // Designated initializers have to keep the order in which the members are declared.
    const WeaponCardModel::CardVisualData visual{
        .AnimaFrame = rarity.AnimaFrame.Shared(),
        .CardBackground = element.CardBackground.Shared(),
        .CardBackgroundEffect = element.CardBackgroundEffect.Shared(),
        .CardBackgroundOverlay = element.CardBackgroundOverlay.Shared(),
        .CardFrame = rarity.CardFrame.Shared(),
        .Category = art.GetSkillCategorySprite(fatalSkill->Category),
        .EpCostFrame = rarity.EpCostFrame.Shared(),
        .WeaponClassIcon = weaponClass.Icon.Shared(),
        .WeaponClassText = weaponClass.Text.Shared(),
    };
    return Share(WeaponCardModel{TargetJobsOf(*row), *row, *display, *normalSkill, *fatalSkill, visual});
}

// The slot that picks the category mark is read from the display row, not from the armor row, so
// the display has to be found before the visual can be made.
template <>
std::shared_ptr<ArmorCardModel> Load(const CardModelBuilder& art, int32_t id) {
    const auto* const row = Data::Master().ExcelArmorTable->Find(id);
    if (!row) return Report("Missing masterArmorId<{0}> in excelArmorTable", id);
    const auto* const display = Data::Master().ArmorTable->Find(row->DisplayInfoId);
    if (!display)
        return Report("Missing masterArmorDisplayInfoId<{0}> in armorDisplayInfoTable", row->DisplayInfoId);
    return Share(ArmorCardModel{TargetJobsOf(*row), *row, *display,
                                VisualOf(art, row->Rarity, art.GetArmorCategorySprite(display->ArmorSlot))});
}

// The id may belong to a relic, since both kinds are in the same table. The kind is checked before
// the display lookup, because DisplayInfoId refers to AccessoryInfoTable for this kind and to
// RelicInfoTable for the other.
template <>
std::shared_ptr<AccessoryCardModel> Load(const CardModelBuilder& art, int32_t id) {
    const auto* const row = Data::Master().ExcelAccessoryTable->Find(id);
    if (!row) return Report(MissingAccessory, id);
    if (row->AccessoryItemKind != Types::AccessoryItemKind::Accessory)
        return Report("This item is not accessory masterAccessoryId<{0}>", id);
    const auto* const display = Data::Master().AccessoryInfoTable->Find(row->DisplayInfoId);
    if (!display)
        return Report("Missing Accessory DisplayInfoId<{0}> in accessoryInfoTable", row->DisplayInfoId);
    const CardVisualData visual = VisualOf(art, row->Rarity, art.GetAccessoryCategorySprite(display->Slot));
    // The inner braces fill the part made of jobs, row and visual; the display row comes after it.
    // RelicCardModel is built in the same shape.
    return Share(AccessoryCardModel{{TargetJobsOf(*row), *row, visual}, *display});
}

// The counterpart of the accessory loader: same table, opposite kind, another display table. The
// mark is the one for the relic category, as no slot is read here.
template <>
std::shared_ptr<RelicCardModel> Load(const CardModelBuilder& art, int32_t id) {
    const auto* const row = Data::Master().ExcelAccessoryTable->Find(id);
    if (!row) return Report(MissingAccessory, id);
    if (row->AccessoryItemKind != Types::AccessoryItemKind::Relic)
        return Report("This item is not relic masterAccessoryId<{0}>", id);
    const auto* const display = Data::Master().RelicInfoTable->Find(row->DisplayInfoId);
    if (!display) return Report("Missing Relic DisplayInfoId<{0}> in relicInfoTable", row->DisplayInfoId);
    const CardVisualData visual = VisualOf(art, row->Rarity, Types::ItemCategory::Relic);
    return Share(RelicCardModel{{TargetJobsOf(*row), *row, visual}, *display});
}

// Food has no display row, but it needs its skill. The visual holds the sprites for the dish and
// for its recipe, so one model can serve both.
template <>
std::shared_ptr<FoodCardModel> Load(const CardModelBuilder& art, int32_t id) {
    const auto* const row = Data::Master().ExcelFoodTable->Find(id);
    if (!row) return Report("Missing masterFoodId<{0}> in excelFoodTable", id);
    const auto* const skill = Data::Master().SkillTable->Find(row->SkillId);
    if (!skill) return Report(MissingSkill, row->SkillId);

    const CardRaritySprite& rarity = art.GetCardRaritySprite(row->Rarity);
    const FoodCategorySprite& category = art.GetFoodCategorySprite(row->Category);
    // CardFrame is the general frame of the rarity, while backgrounds, cost frame and recipe frame
    // are made for food. Both versions of the category icon are kept, with and without a plate.
    const FoodCardModel::CardVisualData visual{
        .Background = rarity.FoodCardBackground.Shared(),
        .CardFrame = rarity.CardFrame.Shared(),
        .Category = category.Icon.Shared(),
        .CostFrame = rarity.FoodCostFrame.Shared(),
        .TransparentCategory = category.TransparantIcon.Shared(),
        .RecipeBackground = rarity.FoodRecipeBackground.Shared(),
        .RecipeFrame = rarity.FoodRecipeFrame.Shared(),
    };
    return Share(FoodCardModel{*row, *skill, visual});
}

// Depends on a single row. The material group plays the part here that the category plays for
// food.
template <>
std::shared_ptr<FoodMaterialCardModel> Load(const CardModelBuilder& art, int32_t id) {
    const auto* const row = Data::Master().ExcelFoodMaterialTable->Find(id);
    if (!row) return Report("Missing masterMaterialId<{0}> in excelFoodMaterialTable", id);
    const CardRaritySprite& rarity = art.GetCardRaritySprite(row->Rarity);
    const auto& group = art.GetBaseFoodMaterialGroupSprite(row->BaseFoodMaterialGroup);
    // Filled by position: background, icon on a plate, icon without one, frame. The frame comes
    // last here, unlike in the visual of food, so lines should not be carried over from there.
    const FoodMaterialCardModel::CardVisualData visual{rarity.FoodCardBackground.Shared(),
                                                       group.Icon.Shared(), group.TransparantIcon.Shared(),
                                                       rarity.CardFrame.Shared()};
    return Share(FoodMaterialCardModel{*row, visual});
}

// No second table is involved; the row and its rarity are enough.
template <>
std::shared_ptr<ExperienceMaterialCardModel> Load(const CardModelBuilder& art, int32_t id) {
    const auto* const row = Data::Master().ExperienceMaterialTable->Find(id);
    if (!row) return Report("Missing masterExperienceMaterialId<{0}> in ExperienceMaterialTable", id);
    return Share(ExperienceMaterialCardModel{
        *row, VisualOf(art, row->Rarity, Types::ItemCategory::ExperienceMaterial)});
}

// The icon is looked up only if the row exists, so one test covers both gaps. The report names the
// ticket id in either case: it also appears when the ticket is there but its VisualKitId leads to
// no icon.
template <>
std::shared_ptr<TicketCardModel> Load(const CardModelBuilder& art, int32_t id) {
    const auto* const row = Data::Master().TicketTable->Find(id);
    const auto* const icon = row ? Data::Master().TicketIconTable->Find(row->VisualKitId) : nullptr;
    if (!icon) return Report("Missing ticketMasterId<{0}> in TicketTable", id);
    return Share(TicketCardModel{*row, *icon, VisualOf(art, row->Rarity, Types::ItemCategory::Ticket)});
}

// As with tickets, one report covers a missing job and a missing visual.
template <>
std::shared_ptr<JobCardModel> Load(const CardModelBuilder& art, int32_t id) {
    const auto* const row = Data::Master().JobTable->Find(id);
    const auto* const visual = row ? Data::Master().JobVisualTable->Find(row->VisualKitId) : nullptr;
    if (!visual) return Report("Missing masterJobId<{0}> in JobTable", id);
    // Background and frame come from the item category as well, not from a rarity, so job cards
    // share one look apart from their own visual row.
    const ItemCategorySprite& job = art.GetItemCategorySprite(Types::ItemCategory::Job);
    return Share(
        JobCardModel{*row, *visual, {job.Background.Shared(), job.Frame.Shared(), job.Category.Shared()}});
}

// The common part of the four looks. Only the row in looks is required: FindOrDefault supplies a
// default display if there is none, so a missing icon is not reported. The rarity passed on is
// Common for each look, which gives them the same background and frame. Displays is a template
// parameter because the display tables may differ in type; they need FindOrDefault and an
// IconPath.
template <class Model, class Displays>
std::shared_ptr<Model> LoadShape(const CardModelBuilder& art, int32_t id, const Data::LookTable& looks,
                                 const Displays& displays, const Asset<Sprite>& category,
                                 std::string_view missing) {
    const auto* const row = looks.Find(id);
    if (!row) return Report(missing, id);
    return Share(Model{{id, row->VisualKitId, displays.FindOrDefault(row->VisualKitId).IconPath,
                        VisualOf(art, Types::Rarity::Common, category.Shared())}});
}

// This loader and the next three differ in their two tables, the category mark and the message; a
// change to how looks are built belongs in LoadShape.
template <>
std::shared_ptr<HairStyleCardModel> Load(const CardModelBuilder& art, int32_t id) {
    return LoadShape<HairStyleCardModel>(
        art, id, *Data::Master().ExcelHairTable, *Data::Master().HairStyleTable,
        art.GetShapeCategorySprite().HairStyle, "Missing masterHairStyleId<{0}> in ExcelHairTable");
}

template <>
std::shared_ptr<HairColorCardModel> Load(const CardModelBuilder& art, int32_t id) {
    return LoadShape<HairColorCardModel>(
        art, id, *Data::Master().ExcelHairColorTable, *Data::Master().HairColorTable,
        art.GetShapeCategorySprite().HairColor, "Missing masterHairColorId<{0}> in ExcelHairColorTable");
}

template <>
std::shared_ptr<EyeColorCardModel> Load(const CardModelBuilder& art, int32_t id) {
    return LoadShape<EyeColorCardModel>(art, id, *Data::Master().ExcelEyeColorTable,
                                        *Data::Master().EyeColorTable, art.GetShapeCategorySprite().EyeColor,
                                        "Missing masterEyeColorId<{0}> in ExcelEyeColorTable");
}

template <>
std::shared_ptr<SkinColorCardModel> Load(const CardModelBuilder& art, int32_t id) {
    return LoadShape<SkinColorCardModel>(
        art, id, *Data::Master().ExcelSkinColorTable, *Data::Master().SkinColorTable,
        art.GetShapeCategorySprite().SkinColor, "Missing masterSkinColorId<{0}> in ExcelSkinColorTable");
}

}

// ById stores positions in InOrder, not pointers, so entries may be added at the end but not
// removed or reordered. A failed load is not remembered: asking again for the same id searches the
// tables and reports again.
template <class Model>
std::shared_ptr<Model> CardModelBuilder::GetModel(Cache<Model>& cache, int32_t masterId) {
    if (const auto known = cache.ById.find(masterId); known != cache.ById.end())
        return cache.InOrder[known->second];
    std::shared_ptr<Model> model = Load<Model>(*this, masterId);
    if (!model) return nullptr;
    // The size is read before the model is added, so it is the position the model is about to get:
    // with three models present, the new one is number 3.
    cache.ById[masterId] = cache.InOrder.size();
    return cache.InOrder.emplace_back(std::move(model));
}

// Rows that cannot be loaded are left out, so the list can be shorter than the table. If 7 was
// asked for singly and the table holds 5, 6 and 7, the order is 7, 5, 6. Rows is a forwarding
// reference because a filter view cannot be iterated when const.
template <class Model, class Rows>
auto CardModelBuilder::GetAll(Cache<Model>& cache, Rows&& rows) -> const Models<Model>& {
    // A flag is needed because a list that is not empty may hold only models that were asked for
    // singly. Once it is set, the table is not read again, and rows that failed are not retried
    // from here.
    if (cache.HasCollectedAll) return cache.InOrder;
    for (const auto& row : rows) GetModel(cache, row.ID);
    cache.HasCollectedAll = true;
    return cache.InOrder;
}

// The getters from here on only choose a cache; its type decides which Load runs. They are defined
// here because GetModel and the loaders are visible in this source file alone.
std::shared_ptr<WeaponCardModel> CardModelBuilder::GetWeaponCardModel(int32_t masterWeaponId) {
    return GetModel(_weapons, masterWeaponId);
}
std::shared_ptr<ArmorCardModel> CardModelBuilder::GetArmorCardModel(int32_t masterArmorId) {
    return GetModel(_armors, masterArmorId);
}
std::shared_ptr<AccessoryCardModel> CardModelBuilder::GetAccessoryCardModel(int32_t masterAccessoryId) {
    return GetModel(_accessories, masterAccessoryId);
}
// Takes ids from the same table as accessories but has a cache of its own. An id of the wrong kind
// gives null and enters neither cache.
std::shared_ptr<RelicCardModel> CardModelBuilder::GetRelicCardModel(int32_t masterRelicId) {
    return GetModel(_relics, masterRelicId);
}
std::shared_ptr<FoodCardModel> CardModelBuilder::GetFoodCardModel(int32_t masterFoodId) {
    return GetModel(_foods, masterFoodId);
}
std::shared_ptr<FoodMaterialCardModel> CardModelBuilder::GetFoodMaterialCardModel(int32_t masterMaterialId) {
    return GetModel(_foodMaterials, masterMaterialId);
}
std::shared_ptr<ExperienceMaterialCardModel> CardModelBuilder::GetExperienceMaterialCardModel(
    int32_t masterId) {
    return GetModel(_experienceMaterials, masterId);
}
std::shared_ptr<TicketCardModel> CardModelBuilder::GetTicketCardModel(int32_t masterId) {
    return GetModel(_tickets, masterId);
}
std::shared_ptr<JobCardModel> CardModelBuilder::GetJobCardModel(int32_t masterJobId) {
    return GetModel(_jobs, masterJobId);
}
std::shared_ptr<HairStyleCardModel> CardModelBuilder::GetHairStyleModel(int32_t masterHairStyleId) {
    return GetModel(_hairStyles, masterHairStyleId);
}
std::shared_ptr<HairColorCardModel> CardModelBuilder::GetHairColorModel(int32_t masterHairColorId) {
    return GetModel(_hairColors, masterHairColorId);
}
std::shared_ptr<EyeColorCardModel> CardModelBuilder::GetEyeColorModel(int32_t masterEyeColorId) {
    return GetModel(_eyeColors, masterEyeColorId);
}
std::shared_ptr<SkinColorCardModel> CardModelBuilder::GetSkinColorModel(int32_t masterSkinColorId) {
    return GetModel(_skinColors, masterSkinColorId);
}

// Hands over the table's rows, of which GetAll uses only the ID. The result refers to the cache
// itself.
auto CardModelBuilder::GetAllWeaponCardModel() -> const Models<WeaponCardModel>& {
    return GetAll(_weapons, Data::Master().WeaponTable->items);
}
auto CardModelBuilder::GetAllArmorCardModel() -> const Models<ArmorCardModel>& {
    return GetAll(_armors, Data::Master().ExcelArmorTable->items);
}
// Filtered by kind, as is the relic version below; the other tables hold one kind and are passed
// whole.
auto CardModelBuilder::GetAllAccessoryCardModel() -> const Models<AccessoryCardModel>& {
    return GetAll(_accessories, RowsOfKind(Types::AccessoryItemKind::Accessory));
}
auto CardModelBuilder::GetAllRelicCardModel() -> const Models<RelicCardModel>& {
    return GetAll(_relics, RowsOfKind(Types::AccessoryItemKind::Relic));
}
auto CardModelBuilder::GetAllFoodCardModel() -> const Models<FoodCardModel>& {
    return GetAll(_foods, Data::Master().ExcelFoodTable->items);
}
auto CardModelBuilder::GetAllFoodMaterialCardModel() -> const Models<FoodMaterialCardModel>& {
    return GetAll(_foodMaterials, Data::Master().ExcelFoodMaterialTable->items);
}
auto CardModelBuilder::GetAllExperienceMaterialCardModel() -> const Models<ExperienceMaterialCardModel>& {
    return GetAll(_experienceMaterials, Data::Master().ExperienceMaterialTable->items);
}
auto CardModelBuilder::GetAllJobCardModel() -> const Models<JobCardModel>& {
    return GetAll(_jobs, Data::Master().JobTable->items);
}
auto CardModelBuilder::GetAllHairStyleCardModel() -> const Models<HairStyleCardModel>& {
    return GetAll(_hairStyles, Data::Master().ExcelHairTable->items);
}
auto CardModelBuilder::GetAllHairColorCardModel() -> const Models<HairColorCardModel>& {
    return GetAll(_hairColors, Data::Master().ExcelHairColorTable->items);
}
auto CardModelBuilder::GetAllEyeColorCardModel() -> const Models<EyeColorCardModel>& {
    return GetAll(_eyeColors, Data::Master().ExcelEyeColorTable->items);
}
auto CardModelBuilder::GetAllSkinColorCardModel() -> const Models<SkinColorCardModel>& {
    return GetAll(_skinColors, Data::Master().ExcelSkinColorTable->items);
}

// The artwork getters are const and change no cache, so loaders can call them while a model is
// being built.
const CardRaritySprite& CardModelBuilder::GetCardRaritySprite(Types::Rarity rarity) const {
    return RecordOf(_raritySprites, &CardRaritySprite::Rarity, rarity);
}
const ElementVisualInfo& CardModelBuilder::GetElementVisualInfo(Types::Element element) const {
    return RecordOf(_elementVisualInfos, &ElementVisualInfo::Element, element);
}
// Returns the sprite itself, since the record holds nothing else of use; getters for records with
// several sprites return the record.
SpritePtr CardModelBuilder::GetSkillCategorySprite(Types::SkillCategory category) const {
    return IconOf(_skillCategorySprites, category);
}
const WeaponClassSprite& CardModelBuilder::GetWeaponClassSprite(Types::WeaponClass weaponClass) const {
    return RecordOf(_weaponClassSprites, &WeaponClassSprite::Class, weaponClass);
}
// Differs from GetAccessoryClassSprite only in the list it searches. The key type is the same, so
// the compiler will not notice if the two are mixed up. The accessory loader uses this one.
SpritePtr CardModelBuilder::GetAccessoryCategorySprite(Types::AccessorySlot category) const {
    return IconOf(_accessoryCategorySprites, category);
}
SpritePtr CardModelBuilder::GetAccessoryClassSprite(Types::AccessorySlot type) const {
    return IconOf(_accessoryClassSprites, type);
}
// The same pair exists for armor, and here too the loader takes the category and not the class.
SpritePtr CardModelBuilder::GetArmorCategorySprite(Types::ArmorSlot category) const {
    return IconOf(_armorCategorySprites, category);
}
SpritePtr CardModelBuilder::GetArmorClassSprite(Types::ArmorSlot type) const {
    return IconOf(_armorClassSprites, type);
}
const BaseFoodMaterialGroupSprite& CardModelBuilder::GetBaseFoodMaterialGroupSprite(
    Types::BaseFoodMaterialGroup value) const {
    return RecordOf(_baseFoodMaterialGroupSprites, &BaseFoodMaterialGroupSprite::Value, value);
}
const FoodCategorySprite& CardModelBuilder::GetFoodCategorySprite(Types::FoodCategory value) const {
    return RecordOf(_foodCategorySprites, &FoodCategorySprite::Value, value);
}
// The record's own Rarity takes no part in the search, so two records for one category could not
// be told apart by it.
const ItemCategorySprite& CardModelBuilder::GetItemCategorySprite(Types::ItemCategory category) const {
    return RecordOf(_itemCategorySprites, &ItemCategorySprite::ItemCategory, category);
}
const StatusParamSprite& CardModelBuilder::GetStatusParamSprite(StatusParamType type) const {
    return RecordOf(_statusParamSprites, &StatusParamSprite::Value, type);
}

}
