/*
 * Loads the master rows, answers whether an item exists and how rare it is, and tells the servers'
 * time and days. Exists and RarityOf share one lookup, FindRarity. The days are counted in Japan's
 * time, while moments stay in UTC milliseconds.
 */
#include "server/content/Rows.h"

#include "data/masterdata/MasterDataFile.h"
#include "data/masterdata/ScheduleUtility.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Random.h"
#include "platform/system/BundleFile.h"
#include "platform/system/Device.h"
#include "platform/system/Folders.h"

namespace Server {

using namespace Platform;

namespace {

std::shared_ptr<const Data::MasterDataTable> ReadRows() {
    const auto bundle =
        *BundleFile::Open(Folders::Content() + "/" + Device::PlatformName() + "/built-in.bundle");
    const std::string bytes = *bundle->Read(Need(bundle->Find(Data::MasterDataTable::AssetName)));
    return Data::ReadMasterData(bytes)->Master;
}

// None means that there is no such item. Categories whose rows are merely tested for existence
// answer Common, so a new category needs a case here before Exists accepts it.
std::optional<Rarity> FindRarity(const Item& item) {
    const auto in = [&](const auto& table) {
        const auto* row = RowOf(table, item.Id);
        return row ? std::optional(row->Rarity) : std::nullopt;
    };
    const auto commonIf = [](bool exists) { return exists ? std::optional(Rarity::Common) : std::nullopt; };
    switch (item.Category) {
        using enum ItemCategory;
        case Weapon:
            return in(Rows().WeaponTable);
        case Armor:
            return in(Rows().ExcelArmorTable);
        // Relics share the table of accessories, so an id from it passes under either category.
        case Accessory:
        case Relic:
            return in(Rows().ExcelAccessoryTable);
        case Food:
            return in(Rows().ExcelFoodTable);
        case FoodMaterial:
            return in(Rows().ExcelFoodMaterialTable);
        case Ticket:
            return in(Rows().TicketTable);
        case ExperienceMaterial:
            return in(Rows().ExperienceMaterialTable);
        case FoodRecipe:
            return commonIf(RowOf(Rows().ExcelFoodRecipeTable, item.Id));
        case SpecialItem:
            return commonIf(RowOf(Rows().ExcelSpecialItemTable, item.Id));
        case Job:
            return commonIf(RowOf(Rows().JobTable, item.Id));
        default:
            // These have no rows: they exist whatever their Id is. What else lands here, None
            // included, doesn't exist.
            return commonIf(item.Category == GuildCoin || item.Category == RozizIvuvo ||
                            item.Category == Exp || item.Category == LeadDeckSlot ||
                            item.Category == SubDeckSlot);
    }
}

}

const Data::MasterDataTable& Rows() {
    // Read at the first call, even if several threads come at once; if the reading throws, the
    // next call tries again.
    static const auto rows = ReadRows();
    return *rows;
}

bool Exists(const Item& item) { return FindRarity(item).has_value(); }
// Unknown items are Common as well, so this can't tell whether one exists; ask Exists for that.
Rarity RarityOf(const Item& item) { return FindRarity(item).value_or(Rarity::Common); }

DistributableObject Distributable(const Item& item) {
    return {item.Category, item.Id > 0 ? std::optional(item.Id) : std::nullopt, item.Amount};
}

bool Roll(int32_t chance, int32_t of) { return Random::Range(0, of) < chance; }

std::string DataFolder() {
    static const std::string folder = Folders::Content() + "-of-servers";
    return folder;
}

int64_t Now() { return Clock::UtcMilliseconds(); }

// Days since 1 January 1970 in Japan. 54,000,000, which is 15:00 UTC on that day, gives 86,400,000
// / 86,400,000 = 1; a millisecond earlier gives 0.
int64_t DayOf(int64_t moment) {
    constexpr int64_t hour = 3'600'000;
    return (moment + 9 * hour) / (24 * hour);
}

int64_t Today() { return DayOf(Now()); }

bool HasCome(int64_t ticks) {
    using namespace Data::ScheduleUtility;
    // Compares with the start of the day, so a row dated 18:00 today has come since midnight.
    return StartOfDay(TickTimeToDateTime(ticks)) <= Clock::JapanTime(Now());
}

}
