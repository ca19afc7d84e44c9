/*
 * Turns an item's category and master id into what the interface shows: name, description, largest
 * amount and small icon. ToName and ToDescription both go through TextsOf, which builds the two
 * texts together and of which each keeps one. Categories with a table look up their row and mostly
 * fall back to a text made of kind and id, while the others read fixed common texts. A small icon
 * comes as a sprite or as a path, and Setup uses whichever is filled.
 */
#include "ui/cards/UiItem.h"

#include "data/masterdata/Foods.h"
#include "data/masterdata/Items.h"
#include "data/masterdata/Jobs.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "data/masterdata/Weapons.h"
#include "data/records/RecordConverters.h"
#include "platform/core/Log.h"
#include "ui/cards/UiCommonText.h"
#include "ui/widgets/AssetImage.h"
#include "ui/widgets/UIPreloadResources.h"
#include "world/ecs/components/ActivatableFood.h"

namespace Tovanel::UI {

using Types::ItemCategory;

ItemValue ItemValue::From(const Types::ShopConsumedResource& src) {
    // A resource without a master id gets -1, so it compares equal to an ItemValue that was made
    // from its category alone.
    return {Data::ToItemCategory(src.Kind), int32_t(src.MasterId.value_or(-1))};
}

namespace UiItem {

namespace {

struct Texts {
    std::string Name, Description;
};

Texts Common(int32_t nameId, int32_t descriptionId) {
    return {UiCommonText::Reference(nameId), UiCommonText::Reference(descriptionId)};
}

template <class Row>
const std::string& NameOr(const std::string& missing, const Row* row) {
    // Hands back a reference to the row's name or to the fallback, so the fallback must live as
    // long as the result is used. A row with an empty name is treated like a missing one.
    return row && !row->Name.empty() ? row->Name : missing;
}

// A row that has no description is described by its name.
template <class Row>
Texts OfRow(const Row* row, const std::string& missing) {
    const std::string& name = NameOr(missing, row);
    // Chosen at compile time for each Row, so that one template serves tables with and without a
    // description. A description that is there but empty stays empty, unlike an empty name.
    if constexpr (requires { row->Description; }) {
        return {name, row ? row->Description : missing};
    } else {
        return {name, name};
    }
}

Texts OfMaterial(int32_t id, const std::string& missing) {
    const auto* const row = Data::Master().ExperienceMaterialTable->Find(id);
    Texts texts = OfRow(row, missing);
    // The row's description is a pattern with a place for the experience points. The fallback is a
    // finished text and there are no points to put into it, so it is left alone.
    if (row) texts.Description = Format(texts.Description, row->ObtainedExperiencePoint);
    return texts;
}

// A food is described by what eating it does.
Texts OfFood(int32_t id, const std::string& missingName, const std::string& missingDescription) {
    const auto* const food = Data::Master().ExcelFoodTable->Find(id);
    // The description belongs to the food's skill, so a food whose skill is not found keeps its
    // name and gets the fallback description.
    const auto* const skill = food ? Data::Master().SkillTable->Find(food->SkillId) : nullptr;
    return {NameOr(missingName, food), skill ? skill->Description : missingDescription};
}

Texts OfRecipe(int32_t id) {
    const auto* const recipe = Data::Master().ExcelFoodRecipeTable->Find(id);
    // An unknown recipe gives two empty texts. The fallbacks below are for a known recipe whose
    // product has no row or no name.
    if (!recipe) return {};
    const std::string missing = Format("FoodRecipe{0}", id);
    // A recipe of any type but Food has its product looked up among the food materials.
    return recipe->RecipeType == Types::RecipeType::Food
               ? OfFood(recipe->FinishedProductId, missing, Format("FoodRecipe({0})", id))
               : OfRow(Data::Master().ExcelFoodMaterialTable->Find(recipe->FinishedProductId), missing);
}

Texts TextsOf(ItemCategory category, int64_t masterId) {
    // The tables are searched by a 32-bit id, so the value is narrowed here, and only the case
    // None prints it in full.
    const auto id = int32_t(masterId);
    // The fallback is built whether or not the row is found: "Job{0}" with the id 12 gives
    // "Job12".
    const auto of = [id](const auto& table, const char* missing) {
        return OfRow(table->Find(id), Format(missing, id));
    };
    // clang-format off
    switch (category) {
        using enum ItemCategory;
        // The backslash keeps the two question marks and the bracket from being read as a
        // trigraph. The id 5 is shown as three question marks and (5).
        case None:               return {Format("??\?({0})", masterId), UiCommonText::Reference(10040000)};
        case Exp:                return Common(10030001, 10040001);
        case MainDeckSlot:       return Common(10030009, 10030009);
        case LeadDeckSlot:       return Common(10030010, 10040010);
        case SubDeckSlot:        return Common(10030011, 10030011);
        case GuildCoin:          return Common(10030014, 10040014);
        case RozizIvuvo:         return Common(10030019, 10040000);
        case Weapon:             return of(Data::Master().WeaponTable, "Weapon({0})");
        case Armor:              return of(Data::Master().ExcelArmorTable, "Armor({0})");
        case Accessory:          return of(Data::Master().ExcelAccessoryTable, "Accessory({0})");
        // Relics are rows of the accessory table, so only the fallback text differs from the case
        // above.
        case Relic:              return of(Data::Master().ExcelAccessoryTable, "Relic({0})");
        case FoodMaterial:       return of(Data::Master().ExcelFoodMaterialTable, "FoodMaterial({0})");
        case Job:                return of(Data::Master().JobTable, "Job{0}");
        case Ticket:             return of(Data::Master().TicketTable, "Ticket{0}");
        case ExperienceMaterial: return OfMaterial(id, Format("ExperienceMaterial({0})", id));
        case Food:               return OfFood(id, Format("Food({0})", id), Format("Food({0})", id));
        case FoodRecipe:         return OfRecipe(id);
        // Categories that are not listed get empty texts, not a text with the id.
        default:                 return {};
    }
    // clang-format on
}

}

std::string ToName(ItemCategory category, int64_t masterId) { return TextsOf(category, masterId).Name; }

std::string ToName(const Types::DistributableObject& src) {
    // The categories with fixed texts ignore the id, so -1 does for an object that has none.
    return ToName(src.Category, src.MasterId.value_or(-1));
}

std::string ToDescription(ItemCategory category, int64_t masterId) {
    return TextsOf(category, masterId).Description;
}

ItemCategory KindOfAccessory(int64_t masterId) {
    const auto* const row = Data::Master().ExcelAccessoryTable->Find(int32_t(masterId));
    const bool isRelic = row && row->AccessoryItemKind == Types::AccessoryItemKind::Relic;
    // An id without a row counts as an accessory.
    return isRelic ? ItemCategory::Relic : ItemCategory::Accessory;
}

int32_t FoodMaxAmount() { return World::ActivatableFood::MaxAmount(); }

int32_t FoodMaterialMaxAmount() {
    return Data::Master().CommonParametersTable->GetInt("FOOD_MATERIAL_AMOUNT_MAX");
}

int64_t MaxAmount(ItemCategory category) {
    using enum ItemCategory;
    if (category == Food) return FoodMaxAmount();
    if (category == FoodMaterial) return FoodMaterialMaxAmount();
    if (category == GuildCoin) return 9'999'999'999'999;
    if (category == Ticket || category == ExperienceMaterial) return 999'999'999;
    // The 0 is a limit of its own, distinct from the -1 for categories without a known limit.
    return category == RozizIvuvo ? 0 : -1;
}

std::string SmallIconPath(ItemCategory category, int32_t masterId) {
    if (category != ItemCategory::Ticket) return "";
    const auto* const ticket = Data::Master().TicketTable->Find(masterId);
    // The icon is found in two steps, from the ticket to its VisualKitId and from there to the
    // icon row. Whichever is missing is logged with the id that failed, and the path stays empty.
    if (!ticket) {
        Log::Error(Format("Error : Ticket.xlsxに ID:{0}が見つかりませんでした。", masterId));
        return "";
    }
    const auto* const icons = Data::Master().TicketIconTable->Find(ticket->VisualKitId);
    if (icons) return icons->SmallIconSpritePath;
    Log::Error(Format("Error : TicketIcon に ID:{0}が見つかりませんでした。", ticket->VisualKitId));
    return "";
}

SmallIcon SmallIconPathOrSprite(ItemCategory category, int32_t masterId) {
    const UIPreloadResources* const shared = UIPreloadResources::Get();
    // While the shared resources are not there, both currencies fall through to the last line,
    // where their path is empty and their sprite null.
    if (shared && category == ItemCategory::RozizIvuvo) return {.Sprite = shared->RozizIvuvoIconS.Shared()};
    if (shared && category == ItemCategory::GuildCoin) return {.Sprite = shared->GuildCoinIconS.Shared()};
    return {.Path = SmallIconPath(category, masterId)};
}

void Setup(AssetImage& image, const SmallIcon& icon, bool setNativeSize) {
    // The path goes first, and the sprite is passed on even when it is null, as it is for an item
    // with neither.
    if (icon.Path.empty()) {
        image.Setup(icon.Sprite, setNativeSize);
    } else {
        image.Setup(icon.Path, setNativeSize);
    }
}

}

}
