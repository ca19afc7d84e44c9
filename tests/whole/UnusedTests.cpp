/*
 * Searches the program and its content for what nothing uses, gives or shows, and fails on each
 * find that has no reason listed. Writing reads the sources and data files once and answers which
 * files say a word; Filled walks the master data in memory and notes which columns and enumeration
 * values occur. The tests gather names from these, or from the lists of rewards, wares and spawns,
 * and most hand them to ExpectOnly. That one fails in both directions, so a reason has to be taken
 * out as soon as its thing is used. One test compares days instead: what the collection hides must
 * not be had earlier.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <map>
#include <set>
#include <unordered_map>

#include "data/masterdata/MasterDataFile.h"
#include "data/masterdata/RowType.h"
#include "data/masterdata/ScheduleUtility.h"
#include "data/sound/SoundConfig.h"
#include "platform/core/Date.h"
#include "platform/system/Files.h"
#include "platform/system/Json.h"
#include "server/content/Menus.h"
#include "server/content/World.h"

// What nothing uses gets a use, goes, or stands here with the reason.
namespace {

using namespace Platform;
using Data::RowType;
using Types::ItemCategory;

using Names = std::set<std::string>;

// Why goes into the failure message when one of the names has come into use.
struct Reason {
    const char* Why;
    std::vector<std::string> Names;  // one that ends in * stands for all that begin so
};

// Each listed name strikes out what it fits and has to strike out something. A name that two
// reasons cover therefore fails at the second, as nothing is left for it. What remains at the end
// had no reason.
void ExpectOnly(const Names& unused, const std::vector<Reason>& reasons) {
    Names left = unused;
    for (const Reason& reason : reasons)
        for (const std::string& name : reason.Names) {
            const bool isFamily = name.ends_with('*');
            // The bool counts as 1, so only the star is cut off: "RaceInfoTable.*" becomes
            // "RaceInfoTable.". In "SkillTable.Type *" the space stays, so it fits the values of
            // that column but not the column itself.
            const std::string beginning = name.substr(0, name.size() - isFamily);
            const size_t known = std::erase_if(left, [&](const std::string& one) {
                return isFamily ? one.starts_with(beginning) : one == name;
            });
            EXPECT_GT(known, 0u) << name << " has a use: it needs no reason (" << reason.Why << ") any more";
        }
    for (const std::string& name : left) ADD_FAILURE() << name << " has no use";
}

// The cast is needed because isalnum is undefined for negative numbers, which the bytes of
// Japanese text can be as plain char.
bool IsWord(char c) { return std::isalnum(uint8_t(c)) || c == '_'; }

// The program and its content, without its tests.
class Writing {
  public:
    struct File {
        std::string Path, Text;
        // Up to the first dot of the whole path, so a header and its source share one stem, and
        // "SoundConfig.asset.json" gives "SoundConfig". A dot in a folder's name cuts there
        // already. The view points into Path and lives no longer than it.
        std::string_view Stem() const { return std::string_view(Path).substr(0, Path.find('.')); }
        bool IsCode() const { return Path.ends_with(".h") || Path.ends_with(".cpp"); }
    };
    std::vector<File> Files;

    // Read once, at the first call, and shared by the tests. It has to stay unchanged, since its
    // words are views into the texts of Files.
    static const Writing& Get() {
        static const Writing writing;
        return writing;
    }

    static void EachLine(std::string_view text, auto take) {
        // Hands over each line without its leading spaces. A last line without a line break
        // counts, a break at the very end adds no empty line, and blank lines arrive empty. The
        // views are good only as long as the text is.
        for (size_t begin = 0, end; begin < text.size(); begin = end + 1) {
            end = std::min(text.find('\n', begin), text.size());
            const std::string_view line = text.substr(begin, end - begin);
            take(line.substr(std::min(line.find_first_not_of(' '), line.size())));
        }
    }

    // WhatIsUsed leaves out what the templates say that nothing loads.
    enum class By { Anything, WhatIsUsed };

    // Whether any file says this word whose path begins otherwise.
    bool IsSaidOutside(const std::string& path, const std::string& word, By by = By::WhatIsUsed) const {
        // Words are compared whole. The path is only a beginning, so a folder, a single file or a
        // stem with its dot can be excluded.
        const auto found = _words.find(word);
        return found != _words.end() && std::ranges::any_of(found->second, [&](int file) {
                   return !Files[file].Path.starts_with(path) &&
                          (by == By::Anything || !_unnamed.contains(file));
               });
    }

    // A component's own file names it where it adds one or derives another from it.
    bool IsNamed(const std::string& component, std::string_view stem, By by) const {
        // The dot keeps neighbours apart: "ui/Button." excludes Button.h and Button.cpp, but not
        // ButtonRow.h.
        return IsSaidOutside(std::string(stem) + '.', component, by) || _usedAtHome.contains(component);
    }

    // The templates that nothing loads. What they say doesn't count.
    Names UnnamedTemplates() const {
        Names names;
        for (const int file : _unnamed) names.emplace(Files[file].Stem());
        return names;
    }

  private:
    Writing() {
        // The tests' folder isn't in this list, so a thing that only tests mention counts as
        // unused.
        for (const char* folder : {"platform", "foundation", "network", "assets", "data", "account", "ui",
                                   "world", "features", "app", "server", "tools", "content"})
            for (const Platform::Files::Entry& file : *Platform::Files::ListAll(folder)) {
                // Folder and name together make the path by which the callers exclude files, as in
                // "content/resources/sounds/".
                const std::string path = std::string(folder) + '/' + file.Name;
                // What tools are told of a class is no use of it.
                if (path.find("/FieldMarks.") != path.npos || path.starts_with("tools/viewer/")) continue;
                if (path.ends_with(".h") || path.ends_with(".cpp") || path.ends_with(".json") ||
                    path.ends_with(".csv"))
                    Files.push_back({path, *Platform::Files::ReadAll(path)});
            }
        // Only after all files are in. The words are views into their texts, and a growing vector
        // could move short strings and leave the views hanging.
        for (size_t i = 0; i < Files.size(); ++i) Read(Files[i].Text, int(i), Files[i].IsCode());
        // Gathered apart and stored at the end. IsSaidOutside looks at _unnamed, which is still
        // empty here, so each template is judged against all files, whatever their order.
        std::set<int> unnamed;
        for (size_t i = 0; i < Files.size(); ++i) {
            // Templates are the files of content outside the .asset folders, without the lists of
            // pictures and sounds.
            const std::string& path = Files[i].Path;
            const bool isTemplate = path.starts_with("content/") && path.find(".asset/") == path.npos &&
                                    !path.ends_with(".pictures.json") && !path.ends_with(".sounds.json");
            // The last part of the stem: "content/built-in/ui/cards/AvatarCard" gives
            // "AvatarCard", which some other file has to say as a word.
            const std::string name(Files[i].Stem().substr(Files[i].Stem().rfind('/') + 1));
            if (isTemplate && !IsSaidOutside(path, name)) unnamed.insert(int(i));
        }
        _unnamed = std::move(unnamed);
    }

    // Cuts a text into words and notes who says them. In code, comments and includes are passed
    // over, since they don't use what they mention; in data everything counts. From "class Door :
    // public Panel" it takes Panel, also as used at home, but not Door.
    void Read(std::string_view text, int file, bool isCode) {
        // The word before, whatever signs, comments or includes stand between.
        std::string_view former;
        for (size_t at = 0; at < text.size();) {
            // After a colon the two slashes belong to an address within a text and begin no
            // comment.
            const bool isComment = text.substr(at, 2) == "//" && (at == 0 || text[at - 1] != ':');
            if (isCode && (isComment || text.substr(at, 8) == "#include")) {
                at = std::min(text.find('\n', at), text.size());
            } else if (!IsWord(text[at])) {
                ++at;
            } else {
                const size_t begin = at;
                while (at < text.size() && IsWord(text[at])) ++at;
                const std::string_view word = text.substr(begin, at - begin);
                // Declaring and registering a class is no use of it.
                if (former != "class" && former != "struct" && former != "COMPONENT") {
                    // The word before isn't empty in the conditions below, so begin is at least 1
                    // there and the look at the sign before it stays within the text.
                    Add(word, file);
                    if (former == "public" ||
                        ((former == "Add" || former == "GetOrAdd") && text[begin - 1] == '<'))
                        _usedAtHome.insert(word);
                }
                former = word;
            }
        }
    }

    void Add(std::string_view word, int file) {
        // The constructor reads file after file, so a file met already can only be the last in the
        // list, and one comparison keeps each file single.
        std::vector<int>& files = _words[word];
        if (files.empty() || files.back() != file) files.push_back(file);
    }

    // From each word to the indices in Files, in rising order, of those that say it.
    std::unordered_map<std::string_view, std::vector<int>> _words;
    std::set<int> _unnamed;
    // Words met right after "public" or as the argument of Add< or GetOrAdd<, in whichever file.
    // IsNamed takes them as named even if only their own file says so.
    std::set<std::string_view> _usedAtHome;
};

// Goes over the code twice: first to gather the components, the classes and which of them carry
// the mark, then to judge, since a component may be registered in a file that comes before its
// class.
TEST(Unused, ComponentsSaySo) {
    constexpr std::string_view Mark = "Nothing uses it yet.";
    const Writing& writing = Writing::Get();
    Names components;
    std::map<std::string, std::pair<std::string_view, bool>, std::less<>> classes;  // file and mark
    for (const Writing::File& file : writing.Files) {
        if (!file.IsCode()) continue;
        // Set by a comment line that ends with the mark and kept until the next line that is
        // neither a comment, a registration nor the head of a template. A blank line clears it, so
        // the comment has to stand directly above its class.
        bool isMarked = false;
        Writing::EachLine(file.Text, [&](std::string_view line) {
            if (line.starts_with("//")) {
                isMarked = isMarked || line.ends_with(Mark);
            } else if (line.starts_with("COMPONENT(")) {
                // The 10 is the length of "COMPONENT(". The next line cuts off namespaces:
                // "UI::Door" becomes "Door", and a name without a colon stays whole, because npos
                // + 1 is 0.
                const std::string_view name = line.substr(10, line.find(')') - 10);
                components.emplace(name.substr(name.rfind(':') + 1));
            } else if (!line.starts_with("template <")) {
                for (const std::string_view kind : {"class ", "struct "}) {
                    // Forward declarations end with a semicolon and are passed over; an empty
                    // class, ending with "{};", is not.
                    if (!line.starts_with(kind) || (line.ends_with(';') && !line.ends_with("{};"))) continue;
                    const std::string_view rest = line.substr(kind.size());
                    const size_t end = size_t(std::ranges::find_if_not(rest, IsWord) - rest.begin());
                    // The first class of a name is kept. Its stem is a view into the path of a
                    // file in Writing, which outlives the test.
                    classes.try_emplace(std::string(rest.substr(0, end)), file.Stem(), isMarked);
                }
                isMarked = false;
            }
        });
    }
    for (const std::string& component : components) {
        const auto found = classes.find(component);
        // Others have the same names.
        if (found == classes.end() || component == "ShowBones" || component == "Skeleton") continue;
        const auto [stem, isMarked] = found->second;
        // Without the mark a component has to be named somewhere, even if only by a template that
        // nothing loads. With the mark, nothing that is itself in use may name it. One named only
        // by such a template passes both, marked or not.
        EXPECT_TRUE(isMarked || writing.IsNamed(component, stem, Writing::By::Anything))
            << "nothing names " << component << ", and its comment doesn't end with \"" << Mark << '"';
        EXPECT_FALSE(isMarked && writing.IsNamed(component, stem, Writing::By::WhatIsUsed))
            << component << " is in use, but its comment ends with \"" << Mark << '"';
    }
}

TEST(Unused, TemplatesSoundsAndTexts) {
    const Writing& writing = Writing::Get();
    // Templates, sounds and texts share one set, so the reasons below can speak of them all in one
    // call.
    Names unused = writing.UnnamedTemplates();
    const std::string rows = "content/built-in/masterdata.asset/", sounds = "content/resources/sounds/";
    const JsonText config(*Files::ReadAll(sounds + "SoundConfig.asset.json"));
    const JsonValue defs = config.Root().Member("UISoundDefs");
    for (size_t i = 0; i < defs.Size(); ++i) {
        std::string name;
        defs.Element(i).Member("Name").Get(name);
        // The whole folder of sounds is excluded, since the configuration that declares a sound
        // isn't a use of it.
        if (!writing.IsSaidOutside(sounds, name)) unused.insert("sound " + name);
    }
    for (const Files::Entry& file : *Files::ListAll(rows)) {
        if (!file.Name.ends_with(".csv")) continue;
        const std::string path = rows + file.Name;
        std::set<int64_t> ids, used;
        Writing::EachLine(*Files::ReadAll(path), [&](std::string_view line) {
            // The ID is the first column. A heading or a blank line yields 0 from atoll and is
            // dropped with it.
            const int64_t id = std::atoll(std::string(line.substr(0, line.find(','))).c_str());
            if (id > 0) ids.insert(id);
        });
        // Any mention of the number as a word counts, wherever outside the table's own file it
        // stands.
        const auto isSaid = [&](int64_t id) { return writing.IsSaidOutside(path, std::to_string(id)); };
        // A set runs upwards, and this needs it: when an ID is judged, the one before it has been.
        // If 2004011 is said somewhere, 2004012 and then 2004013 count as used through it.
        for (const int64_t id : ids) {
            // Some are counted on from the one before, or from a round number that is no text.
            bool isUsed = isSaid(id) || used.contains(id - 1);
            // For 2004017 this tries 2004010 and 2004000 first. Such a number helps only if it is
            // said somewhere and is no row itself, for then it is a base that code adds to.
            for (const int64_t round : {10, 100, 1000, 10000})
                isUsed = isUsed || (!ids.contains(id / round * round) && isSaid(id / round * round));
            if (isUsed) {
                used.insert(id);
            } else {
                // Table and number with a space between, the form in which the reasons name them.
                unused.insert(file.Name.substr(0, file.Name.find('.')) + ' ' + std::to_string(id));
            }
        }
    }
    ExpectOnly(unused,
               {{"pages of developers",
                 {"content/built-in/ui/entrance/LoginConsole", "content/built-in/ui/menus/StatusSample",
                  "content/built-in/ui/shop/gacha/EffectTest"}},
                {"they are whole, and wait for a place",
                 {"content/built-in/ui/battle/RandomWeaponCard", "content/built-in/ui/cards/AvatarCard",
                  "content/built-in/ui/social/GroupBarMini", "content/resources/kit/Accordion"}},
                {"the code counts up to them from another text",
                 {"ExcelSimpleNotificationTable 130010005", "ExcelSimpleNotificationTable 131010005",
                  "ExcelUiCommonTextTable 10010040", "ExcelUiItemDetailTextTable 2004000*"}}});
}

// Which columns any row fills, and which values of enumerations any has. Tables of the same rows count as
// one.
class Filled {
  public:
    // Takes the address of a row or record in memory and finds each field by its offset, so type
    // has to be the type of what stands there.
    void See(const std::string& table, const RowType& type, const char* value) {
        for (const RowType::Field& field : type.Fields) {
            // Keyed by the field's description, so tables of one row type share an entry, named
            // after the first. The references hold although See below adds further entries, since
            // a map doesn't move its elements.
            auto& [name, isFilled] = _columns[&field];
            if (name.empty()) name = table + '.' + field.Name;
            // Unlike ||, this calls See even when the column is known to be filled; otherwise the
            // values in later rows would go unnoticed.
            isFilled |= See(table, name, *field.Type, value + field.Offset);
        }
    }

    Names Missing() const {
        // Brings together different fields that bear the same name within a table. One that is
        // filled is enough.
        std::map<std::string, bool> columns;
        for (const auto& [field, column] : _columns) columns[column.first] |= column.second;
        Names missing;
        for (const auto& [name, isFilled] : columns)
            if (!isFilled) missing.insert(name);
        // Only enumerations of which some value has been seen are here. If none occurs, the
        // columns themselves are reported and not every single value.
        for (const auto& [first, uses] : _values)
            for (const EnumMember& member : uses.Members)
                if (member.Name != std::string_view("None") && !uses.Seen.contains(member.Value))
                    missing.insert(uses.Column + ' ' + member.Name);
        return missing;
    }

  private:
    // What has been seen of one enumeration, under the name of the column where it was first met.
    struct Values {
        std::string Column;
        EnumMembers Members;
        std::set<int32_t> Seen;
    };

    // Tells whether the value is more than its type's nothing, and notes what lies inside lists
    // and records on the way.
    bool See(const std::string& table, const std::string& column, const RowType& type, const char* value) {
        // A record counts as filled in itself; whether its fields are is noted for each of them.
        if (type.Holds == RowType::Record) {
            See(table, type, value);
            return true;
        }
        // An empty list is unfilled, and its first element isn't asked for. Otherwise the elements
        // lie one after another, Size bytes apart, and all are visited for their values.
        if (type.Holds == RowType::List) {
            const size_t count = type.Count(value);
            const auto* const first = count ? static_cast<const char*>(type.First(value)) : nullptr;
            for (size_t i = 0; i < count; ++i)
                See(table, column, *type.Element, first + i * type.Element->Size);
            return count > 0;
        }
        if (type.Holds == RowType::Text) return !reinterpret_cast<const std::string*>(value)->empty();
        // Only those who load it are told its address.
        if (type.Holds == RowType::Named) return true;
        // Any byte other than zero will do for numbers and flags. Enumerations go on below,
        // because their None may have another number than 0.
        const bool isFilled = std::any_of(value, value + type.Size, [](char byte) { return byte != 0; });
        if (type.Names.Count == 0) return isFilled;
        const int32_t number = *reinterpret_cast<const int32_t*>(value);
        // A number without a name counts as unfilled, just as None does.
        const EnumMember* const member = FindMember(type.Names, number);
        if (!member || member->Name == std::string_view("None")) return false;
        // Keyed by the first of the enumeration's members, so all columns of one enumeration share
        // an entry: a value seen in any of them is seen for all.
        Values& values = _values[type.Names.First];
        if (values.Column.empty()) values = {column, type.Names, {}};
        values.Seen.insert(number);
        return true;
    }

    std::map<const RowType::Field*, std::pair<std::string, bool>> _columns;
    std::map<const EnumMember*, Values> _values;
};

TEST(Unused, ColumnsOfRowsAndTheirValues) {
    Filled filled;
    // The cast only satisfies the signature of TablesOf; the rows are read and not changed. The
    // order of the tables decides under which column a shared enumeration is reported, and so what
    // the reasons have to call it.
    for (const Data::TableOf& table : Data::TablesOf(const_cast<Data::MasterDataTable&>(Server::Rows())))
        filled.See(table.Name, *table.Type, static_cast<const char*>(table.Content));
    ExpectOnly(
        filled.Missing(),
        {
            {"only the servers' rules know them",
             {"CreatureTable.Ethnicon2", "CreatureTable.PassiveEnchantIds",
              "EnchantTable.ApplyWeaponElements", "EnchantTable.EnchantEffect *",
              "ExcelAreaTable.CreaturePassiveIds", "ExcelCollectToolTable.Disposable",
              "ExcelQuestEventTable.TriggerKind *", "FaceStyleTable.RaceMask", "SkillTable.Type *",
              "WeaponTable.AwakeningSkillId", "WeaponTable.SlotRegulation",
              "WeaponTable.WeaponDuplicateLimitType", "WeaponTable.WeaponParameterType"}},
            {"they are further kinds of what there is",
             {"AccessoryInfoTable.Type *", "CreatureInfoTable.Name *", "EnchantTable.IdleReplacement *",
              "ExcelFoodMaterialTable.FoodMaterialGroup *", "ExcelFoodMaterialTable.TasteGroup *",
              "ExcelFoodTable.Category Fruit", "ExcelQuestEventTable.ItemCategory *", "HairShapeTable.*",
              "JobTable.RecommendParameters *", "MentionTable.StepKind Tap", "MentionTable.TriggerKind *",
              "ModelInfoTable.Geosets *", "MusicTrackTable.Category *",
              "QuestAcceptanceConditionTable.Operator And", "QuestAcceptanceConditionTargetTable.Reason Job",
              "QuestMapLayoutTable.NodeKind *", "QuestTable.QuestContinueResourcesKind GuildCoin",
              "ShopContentTable.ItemCategory *", "WeaponTable.WeaponClass *"}},
            {"the models of today need none",
             {"AccessoryInfoTable.AnimationKitPath", "AccessoryInfoTable.PlayEffectsOnAwake",
              "AccessoryInfoTable.Race", "CreatureInfoTable.HasWeapon", "EmotionTable.Race",
              "ModelInfoTable.MaterialPath", "RaceInfoTable.*", "SkillBalloonTable.SkillNameMaterialPath",
              "WeaponInfoTable.*"}},
            {"what there is stands open from the first day",
             {"ExcelAccessoryTable.CollectionRevealObtained", "ExcelArmorTable.CollectionRevealDatetime",
              "ExcelFoodMaterialTable.CollectionReveal*", "ExcelFoodRecipeTable.CollectionReveal*",
              "ExcelQuestGroupTable.CloseFlag", "ExcelReleaseContentTable.Content QuestBoardClick",
              "HelpTable.HideFlag", "MissionGroupTable.CloseFlag", "QuestMapLayoutTable.ArrivalMissionIds",
              "QuestRegulationTable.MenuEnable", "QuestTable.NodeHide*", "QuestTable.NodeKind"}},
            {"no quest, item or skill of today asks for it",
             {"ExcelAccessoryTable.PassiveEnchantType", "ExcelFoodRecipeTable.FoodMaterial5*",
              "ExcelMissionEventTable.*", "ExcelQuestEventTable.DestinationPointZ",
              "MissionTable.DefaultProgressCount", "QuestMapLayoutTable.GeneralMasterId",
              "QuestAcceptanceConditionTargetTable.Description", "QuestTable.NodeNpcSymbolIconId",
              "RandomQuestLotTable.Quests", "SkillTable.WaitTime", "TutorialParameterTable.intItems"}},
        });
}

using Things = std::set<std::pair<ItemCategory, int64_t>>;

// Adds all that some list of rewards, drops, prizes or goods gives.
void AddGiven(const JsonValue& from, Things& given) {
    // Goes down through lists and objects to any depth; other values end the way. An object with
    // "RewardCategory": "Food" and "RewardId": 12 adds Food 12.
    for (size_t i = 0; from.IsList() && i < from.Size(); ++i) AddGiven(from.Element(i), given);
    if (!from.IsObject()) return;
    std::string category;
    int64_t id = 0;
    for (const std::string& name : from.Names()) {
        const JsonValue member = from.Member(name);
        if (name.ends_with("Category")) member.Get(category);
        if (name == "Id" || name == "RewardId" || name == "ItemId") member.Get(id);
        // Every member is searched as well, so gifts nested in an object are found whether or not
        // it is a gift itself.
        AddGiven(member, given);
    }
    // Only after all members, since the category may stand before or after the id. Without an id
    // it stays 0.
    if (const auto known = FromName<ItemCategory>(category)) given.emplace(*known, id);
}

// The shop's goods have a name of their own because the test of the days leaves them out of what
// is simply given and looks at when they are sold.
const std::string MasterRows = "content/built-in/masterdata.asset/", Wares = "ShopContentTable.json";

// Gathers from the JSON files of the servers and of the master data whose bare names isWanted
// accepts.
Things GivenBy(auto isWanted) {
    Things given;
    for (const std::string& folder : {std::string("server/"), MasterRows})
        for (const Files::Entry& file : *Files::List(folder))
            if (file.Name.ends_with(".json") && isWanted(file.Name))
                AddGiven(JsonText(*Files::ReadAll(folder + file.Name)).Root(), given);
    return given;
}

// The gachas wait for that day by themselves.
TEST(Dates, HideInTheCollectionOnlyWhatNobodyCanHaveYet) {
    // Two rules for what has a day of revealing: it may not be among the gifts at all, as these
    // bear no day here, and it may not be sold before that day.
    const auto menus = Server::Menus::Read("server/menus.json");
    const Things given = GivenBy([](const std::string& file) { return file != Wares; });
    std::map<std::pair<ItemCategory, int64_t>, std::string> soldFrom;
    const JsonText text(*Files::ReadAll(MasterRows + Wares));
    const JsonValue wares = text.Root().Member("items");
    for (size_t i = 0; i < wares.Size(); ++i) {
        Things goods;
        AddGiven(wares.Element(i), goods);
        int64_t id = 0;
        wares.Element(i).Member("ID").Get(id);
        std::string from;
        for (const Server::Menus::Shop& shop : menus->Shops)
            if (const auto* terms = FirstWith(shop.Contents, &Server::Menus::ShopContent::Id, id))
                from = terms->Schedule ? terms->Schedule->From : "";
        // Keeps the earliest sale. Days are compared as text, which follows the calendar as long
        // as year, month and day come in this order with leading zeros; goods without a schedule
        // have an empty text, which sorts before every day. The right side is evaluated first, so
        // contains still answers for the time before soldFrom[thing] makes an entry.
        for (const auto& thing : goods)
            soldFrom[thing] = soldFrom.contains(thing) ? std::min(soldFrom[thing], from) : from;
    }
    const auto check = [&](ItemCategory category, const auto& items) {
        for (const auto& row : items) {
            // Zero means that the item has no such day, and nothing is asked of it.
            if (row.CollectionRevealDatetime == 0) continue;
            const std::string day = FormatDate(
                "yyyy-MM-dd", Data::ScheduleUtility::TickTimeToDateTime(row.CollectionRevealDatetime));
            const std::pair thing(category, int64_t(row.ID));
            EXPECT_FALSE(given.contains(thing)) << NameOf(category) << row.ID << " is given before " << day;
            if (soldFrom.contains(thing))
                EXPECT_GE(soldFrom[thing], day) << NameOf(category) << row.ID << " is sold before its day";
        }
    };
    const Data::MasterDataTable& rows = Server::Rows();
    check(ItemCategory::Weapon, rows.WeaponTable->items);
    check(ItemCategory::Armor, rows.ExcelArmorTable->items);
    check(ItemCategory::Accessory, rows.ExcelAccessoryTable->items);
    // The same table twice, because its items can be given as accessories or as relics.
    // WhatNobodyMeets likewise accepts either.
    check(ItemCategory::Relic, rows.ExcelAccessoryTable->items);
    check(ItemCategory::FoodRecipe, rows.ExcelFoodRecipeTable->items);
}

TEST(Unused, WhatNobodyMeets) {
    // Starts with all gifts and goods, then adds what comes by other ways: lots, first weapons and
    // cooking.
    Things given = GivenBy([](const std::string&) { return true; });
    const Data::MasterDataTable& rows = Server::Rows();
    const Server::WorldPlan& plan = Server::Plan();
    const auto menus = Server::Menus::Read("server/menus.json");
    // A lot names only a rarity, so each weapon of that rarity counts as obtainable.
    for (const Server::Menus::Gacha& gacha : menus->Gachas)
        for (const Server::Menus::Lot& lot : gacha.Lots)
            for (const auto& weapon : rows.WeaponTable->items)
                if (weapon.Rarity == lot.Rarity) given.emplace(ItemCategory::Weapon, weapon.ID);
    for (const int32_t weapon : rows.JobTable->defaultWeapons) given.emplace(ItemCategory::Weapon, weapon);
    // A dish or ingredient counts only if its recipe can be had, so this has to come after the
    // gifts are gathered.
    for (const auto& recipe : rows.ExcelFoodRecipeTable->items)
        if (given.contains({ItemCategory::FoodRecipe, recipe.ID}))
            given.emplace(recipe.RecipeType == Types::RecipeType::Food ? ItemCategory::Food
                                                                       : ItemCategory::FoodMaterial,
                          recipe.FinishedProductId);

    Names unused;
    // The words in what serve the message; the category is what is looked up together with the ID.
    const auto addUngiven = [&](const char* what, ItemCategory category, const auto& items) {
        for (const auto& row : items)
            if (!given.contains({category, row.ID}))
                unused.insert(std::string(what) + ' ' + std::to_string(row.ID));
    };
    using enum ItemCategory;
    addUngiven("weapon", Weapon, rows.WeaponTable->items);
    addUngiven("armour", Armor, rows.ExcelArmorTable->items);
    addUngiven("food", Food, rows.ExcelFoodTable->items);
    addUngiven("ingredient", FoodMaterial, rows.ExcelFoodMaterialTable->items);
    addUngiven("recipe", FoodRecipe, rows.ExcelFoodRecipeTable->items);
    addUngiven("ticket", Ticket, rows.TicketTable->items);
    addUngiven("experience material", ExperienceMaterial, rows.ExperienceMaterialTable->items);
    addUngiven("special item", SpecialItem, rows.ExcelSpecialItemTable->items);
    for (const auto& row : rows.ExcelAccessoryTable->items)
        if (!given.contains({Accessory, row.ID}) && !given.contains({Relic, row.ID}))
            unused.insert("accessory " + std::to_string(row.ID));

    std::set<int64_t> creatures, areas, people;
    // Areas and quests both have spawns, hence the generic parameter.
    const auto addSpawns = [&](const auto& places) {
        for (const auto& place : places)
            for (const Server::WorldPlan::Spawn& spawn : place.Spawns) creatures.insert(spawn.Id);
    };
    addSpawns(plan.Areas);
    addSpawns(plan.Quests);
    // Servants are tied to creatures only by their visual kit, so every creature with the kit of a
    // servant counts as met.
    for (const auto& servant : rows.ExcelServantTable->items)
        for (const auto& row : rows.CreatureTable->items)
            if (row.VisualKitId == servant.VisualKitId) creatures.insert(row.ID);
    // An area is met if the plan has it, and a person if some area of the plan places them.
    for (const Server::WorldPlan::Area& area : plan.Areas) {
        areas.insert(area.Id);
        for (const Server::WorldPlan::Placed& npc : area.Npcs) people.insert(npc.Id);
    }
    const auto addUnmet = [&](const char* what, const std::set<int64_t>& met, const auto& items) {
        for (const auto& row : items)
            if (!met.contains(row.ID)) unused.insert(std::string(what) + ' ' + std::to_string(row.ID));
    };
    addUnmet("creature", creatures, rows.CreatureTable->items);
    addUnmet("area", areas, rows.ExcelAreaTable->items);
    addUnmet("person", people, rows.ExcelNpcTable->items);
    const Writing& writing = Writing::Get();
    for (const auto& page : rows.HelpTable->items) {
        // Searched in the raw text with its quotation marks and single space, so the files have to
        // be written in just this way.
        const std::string opener = "\"masterHelpUrlId\": " + std::to_string(page.ID);
        const auto opens = [&](const Writing::File& file) {
            const size_t at = file.Text.find(opener);
            // The sign after the number is looked at so that 12 isn't taken for page 1. At the
            // very end of the text it is the closing zero, which is no digit.
            return at != file.Text.npos && !std::isdigit(uint8_t(file.Text[at + opener.size()]));
        };
        if (std::ranges::none_of(writing.Files, opens)) unused.insert("help page " + std::to_string(page.ID));
    }
    // No reasons are accepted here: whatever can't be had or met fails.
    ExpectOnly(unused, {});
}

}
