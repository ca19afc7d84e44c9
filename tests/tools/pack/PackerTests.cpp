/*
 * Small source files are authored into a temporary folder and packed, and the tests look at what
 * comes out: the list of errors, the files on the content server, or the content as the running
 * game loads it. An empty list from PackAll() means that the run succeeded. The components and
 * assets declared here give the packer fields of known kinds to check, and the sources name them
 * by type. The folder under which a file is authored decides how it reaches the game, so the same
 * mistake can depend on where its file lies. Many expectations rest on line numbers, so the line
 * breaks inside the authored texts matter.
 */
#include <filesystem>
#include <gmock/gmock.h>

#include "foundation/FieldMarks.h"
#include "platform/drawing/pictures/Sprite.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/DataAsset.h"
#include "platform/system/Resources.h"
#include "tests/assets/AssetFixture.h"
#include "tests/data/LogLines.h"
#include "tools/pack/JsonLine.h"
#include "tools/pack/Packer.h"
#include "ui/framework/graph/UITransitionDestination.h"
#include "ui/framework/windows/WindowKey.h"

using namespace Foundation;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Both fields are named in JSON by address, so one component covers a picture and a plain text
// that the packer has to find.
struct Badge : Component {
    Asset<Sprite> icon;
    Asset<std::string> caption;
    FIELDS(icon, caption);
};
COMPONENT(Badge);

// A list of records with one field of each kind that the packer resolves: objects, a destination,
// a window key and a sound. `button` has to be set, while `mark` is left out throughout the tests
// and must not be reported.
struct Signpost : Component {
    struct Way {
        Ref<SceneObject> button;
        OptionalRef<SceneObject> mark;
        Tovanel::UI::UITransitionDestination to;
        Tovanel::UI::WindowKey key;
        std::string sound;
        FIELDS(button, mark, to, key, sound);
    };
    std::vector<Way> ways;
    FIELDS(ways);
};
COMPONENT(Signpost);

struct Names : DataAsset {
    std::vector<std::string> names;
    FIELDS(names);
};
DATA_ASSET(Names);

// An integer field on purpose, so that bounds with fractions can be tried on it.
struct Dial : Component {
    int32_t turns = 0;
    FIELDS(turns);
};
COMPONENT(Dial);
// The bounds are rounded inwards for an integer: -1.5 to 2.9 is reported as -1 to 2, so 3 is
// refused. Being static, this mark holds for every test in the program, not only for the one that
// uses it.
const FieldMarks::Marked<Dial> s_dial{{"turns", FieldMarks::ClampedValue{-1.5f, 2.9f}}};

struct PackerTest : AssetTest {
    // A missing file gives "(none)" instead of a failure, so a test can compare the text directly,
    // even to show that a file has gone.
    std::string Remote(const std::string& file) {
        auto bytes = Files::ReadAll(remote + "/Android/" + file);
        return bytes ? *bytes : "(none)";
    }

    // Encodes a single red pixel, which gives a real picture whose width of 1 can be checked after
    // loading.
    static std::string Dot() {
        const std::vector<uint8_t> bytes = EncodePng({1, 1, PixelFormat::Rgb, {255, 0, 0}});
        return {bytes.begin(), bytes.end()};
    }
    const std::string png = Dot();
};

}

// One file or more goes into each of the four folders, and each is then read back through the
// system that serves it in play. The references cross folders: the start-up badge names a built-in
// caption, and the scene in `later` names the start-up badge as a template.
TEST_F(PackerTest, WhatIsAuthoredComesToTheGameWithAllThatItNames) {
    Author("resources/UI/Busy.json", R"({"name": "Busy"})");
    Author("built-in/captions/ok.txt", "OK");
    Author("start-up/names.asset.json", R"({"type": "Names", "names": ["アキ", "ハル"]})");
    Author("start-up/icons/dot.png", png);
    Author(
        "start-up/ui/badge.json",
        R"({"name": "Badge", "components": [{"type": "Badge", "icon": "icons/dot.png", "caption": "captions/ok.txt"}]})");
    // The template is named by its address, without the folder "start-up" and without ".json".
    Author("later/scenes/Field.scene.json",
           R"({"children": [{"name": "Ground"}, {"template": "ui/badge", "name": "Sign"}]})");
    Author("later/films/opening.mp4", "film");
    Begin();
    EXPECT_EQ(Resources::Load<SceneObject>("UI/Busy")->Name(), "Busy");
    // Only ".json" falls away from the address of a data asset; the ".asset" before it stays.
    EXPECT_EQ(Wait(AssetSystem::LoadAssetAsync<Names>("names.asset")).Result()->names[1], "ハル");
    const auto badge = Wait(AssetSystem::LoadAssetAsync<Badge>("ui/badge")).Result();
    ASSERT_TRUE(badge);
    EXPECT_EQ(*badge->caption, "OK");
    EXPECT_EQ(badge->icon->Rectangle().Width, 1);

    // The order matters: what lies under `later` must still be outstanding here, and the size
    // falls to 0 only once the download has succeeded. That shows that it was not fetched along
    // with the start-up content.
    EXPECT_GT(AssetSystem::GetDownloadSize(AssetSystem::RemoteResourcesKey), 0);
    EXPECT_EQ(Wait(AssetSystem::DownloadResourcesAsync(AssetSystem::RemoteResourcesKey, 4)).Status(),
              AsyncOperationStatus::Succeeded);
    EXPECT_EQ(AssetSystem::GetDownloadSize(AssetSystem::RemoteResourcesKey), 0);
    EXPECT_EQ(*Files::ReadAll(AssetSystem::GetCachedAssetPath("films/opening.mp4")), "film");

    // The scene is asked for by its bare name, though it was authored at scenes/Field.scene.json.
    const auto scene = Wait(AssetSystem::LoadSceneAsync("Field"));
    ASSERT_EQ(scene.Status(), AsyncOperationStatus::Succeeded);
    EXPECT_EQ(ActiveScene()->Name(), "Field");
    // The icon comes by way of the template, so this holds only if the scene's content can reach
    // into that of the start-up folder.
    EXPECT_TRUE(FindByName("Sign")->Get<Badge>()->icon);
}

// Mistakes are reported in stages. A file of an unknown kind stops the run before anything else is
// looked at, so the test removes the offending files one after the other to reach the later
// messages.
TEST_F(PackerTest, SaysWhatIsWrongWithFileAndLineAndPacksNothing) {
    Author("start-up/a.json", "{\n  \"name\": \"A\",\n  \"children\": [\n    {},\n    {\"nam\": 1}]}");
    Author("start-up/b.json", "{\n  \"name\": ,\n}");
    Author("start-up/c.json",
           "{\"layer\": 1,\n \"components\": [{\n  \"type\": \"Badge\",\n  \"icon\": \"none.png\"}]}");
    Author("start-up/d.png", "no picture");
    Author("start-up/e.odd", "");
    // The picture does exist, but under `later`. Built-in content may not name what has yet to be
    // downloaded, so this is an error too.
    Author("built-in/f.json", "{\"components\": [{\"type\": \"Badge\", \"icon\": \"g.png\"}]}");
    Author("later/g.png", png);
    // The two templates name each other. The circle is reported once, at one.json, and not a
    // second time at two.json.
    Author("later/one.json", "{\"children\": [{\"template\": \"two\"}]}");
    Author("later/two.json", "{\"children\": [{\"template\": \"one\"}]}");
    // ElementsAre with one matcher demands exactly one error, so the other broken files must stay
    // unmentioned in this run.
    EXPECT_THAT(PackAll(), ElementsAre(HasSubstr("start-up/e.odd: ")));

    (void)Files::Remove(folder.Path + "/sources/start-up/e.odd");
    // Contains is enough here, since other mistakes may be listed beside the picture.
    EXPECT_THAT(PackAll(), testing::Contains(HasSubstr("start-up/d.png: ")));
    (void)Files::Remove(folder.Path + "/sources/start-up/d.png");
    EXPECT_THAT(PackAll(), testing::UnorderedElementsAre(
                               HasSubstr("start-up/a.json:5: "), HasSubstr("start-up/b.json:2: "),
                               HasSubstr("start-up/c.json:4: "), HasSubstr("built-in/f.json:1: "),
                               HasSubstr("later/one.json: it names itself")));
    // Each run above failed, so not even the folder of the output may have been made.
    EXPECT_FALSE(Files::FolderExists(folder.Path + "/content-server"));
}

// Doors, edges and nodes are checked against the root that surrounds them. Page.json leads to
// "Help" but has no root of its own, so by itself it is no mistake; it becomes one where a screen
// takes it in without offering that door.
TEST_F(PackerTest, RefusesAScreenThatLeadsNowhere) {
    Author("later/Help.json", R"({"UIWindow": {}})");
    Author("later/Plain.json", "{}");
    Author("built-in/Page.json", R"({"SimplyToNextState": {"node": "Page", "toNext": "Help"}})");
    // The first text holds the members of Screen.json and the second a part of the expected error.
    // In the case with two roots, the inner one has the door "Help", so Page is content there. The
    // outer one still cannot lead to "Page", because that node belongs to the inner root.
    const std::pair<std::string, std::string> mistakes[] = {
        {R"("UIRoot": {"doors": [{"window": "Helb"}]})", R"(no window at "Helb")"},
        {R"("UIRoot": {"doors": [{"window": "Plain"}]})", R"(no window at "Plain")"},
        {R"("UIRoot": {"doors": [{"window": "Help", "in": "SimplyToNextState"}]})", "no class of edges"},
        {R"("UIWindow": {"exit": "Fading"})", R"(no class of edges "Fading")"},
        {R"("UIRoot": {"doors": [{"window": "Help", "exits": [{"key": "A", "to": "B"}]}]})", R"(door "B")"},
        {R"("UIRoot": {}, "SimplyToNextState": {"toNext": "Bass"})", R"(door "Bass"; there are Base, Exit)"},
        {R"("UIRoot": {}, "EmptyTransition": {"edge": "Page>"})", R"(door "Page")"},
        {R"("UIRoot": {}, "children": [{"template": "Page"}])", R"(door "Help")"},
        {R"("UIRoot": {}, "SimplyToNextState": {"toNext": "Page"},
            "children": [{"UIRoot": {"doors": [{"window": "Help"}]}, "children": [{"template": "Page"}]}])",
         R"(door "Page")"},
        {R"("UIManager": {"roots": [{"key": "Town"}], "fieldCamera": "#", "fullScreenCamera": "#"},
            "Camera": {})",
         R"(no root at "ui/roots/Town")"},
    };
    // Each case overwrites the same file, so nothing has to be removed in between. Exactly one
    // error may come, and it must name Screen.json even where the faulty edge was written in
    // Page.json.
    for (const auto& [members, error] : mistakes) {
        Author("built-in/Screen.json", '{' + members + '}');
        EXPECT_THAT(PackAll(), ElementsAre(AllOf(HasSubstr("built-in/Screen.json:1: "), HasSubstr(error))));
    }
    // The counterpart that passes: the root has both the door "Help" and, through the template,
    // the node "Page" to which that door leads.
    Author("built-in/Screen.json", R"({"UIRoot": {"doors": [{"window": "Help", "to": "Page"}]},
                                       "children": [{"template": "Page"}]})");
    EXPECT_THAT(PackAll(), ElementsAre());
}

// These are names that are plain text in the source, such as sounds, window keys and nodes, and
// would otherwise fail only when a player came to them. The three files authored first supply the
// one sound and the one window that the cases may name.
TEST_F(PackerTest, RefusesWhatWouldBeMissedOnlyInPlay) {
    Author("resources/Sounds.asset.json", R"({"type": "SoundConfig", "UISoundDefs": [{"Name": "Tap"}]})");
    Author("built-in/Help.json", R"({"UIWindow": {}})");
    Author("built-in/Manager.json", R"({"Camera": {}, "UIManager": {"soloWindows": [{"window": "Help"}],
                                        "fieldCamera": "#", "fullScreenCamera": "#"}})");
    Author("built-in/dot.png", png);
    const auto way = [](const std::string& fields) {
        return "{\"UIRoot\": {},\n \"Signpost\": {\"ways\": [{\"button\": \"#\"},\n {" + fields + "}]}}";
    };
    // Shows what is accepted: "tap" finds the sound "Tap", so case does not count, and the window
    // Help has the key "HelpUI", while "Help" alone is refused below.
    const std::string right = way(R"("button": "#", "to": "Exit", "key": "HelpUI", "sound": "tap")");
    const struct {
        std::string file, text, error;
    } mistakes[] = {
        {"A.json", way(""), R"(:2: a "button" of Signpost on A is not set)"},
        {"A.json", way(R"("button": "#", "to": "Exat")"), R"(:3: there is no node and no door "Exat")"},
        {"A.json", way(R"("button": "#", "key": "Help")"), R"(:3: there is no window with the key "Help")"},
        {"A.json", way(R"("button": "#", "sound": "Tip")"), R"(:3: there is no sound "Tip")"},
        {"A.json", way(R"("button": "#", "button": "#")"), R"(:3: "button" is written twice)"},
        {"A.scene.json", "{\"children\": [\n" + way(R"("button": "#", "to": "B")") + "]}",
         ":4: there is no node"},
        {"masterdata.asset/StampTable.json",
         "{\"items\": [{\"ID\": 1, \"Sprite\": \"dot.png\"},\n {\"ID\": 2, \"Sprite\": \"dit.png\"}]}",
         R"(:2: there is nothing at "dit.png")"},
        {"masterdata.asset/AreaTable.json", R"([{"ID": 1, "ScenePaths": ["Moon"]}])",
         R"(:1: there is nothing at "Moon")"},
        {"masterdata.asset/HelpTable.json", "[{\"ID\": 1,\n \"ID\": 2}]", R"(:2: "ID" is written twice)"},
    };
    // The file is removed after each case, since the cases use different files and a mistake left
    // behind would add a second error to the next list.
    for (const auto& [file, text, error] : mistakes) {
        Author("built-in/" + file, text);
        EXPECT_THAT(PackAll(), ElementsAre(HasSubstr(file + error)));
        (void)Files::Remove(folder.Path + "/sources/built-in/" + file);
    }
    Author("built-in/A.json", right);
    EXPECT_THAT(PackAll(), ElementsAre());
}

// The limits come from the marks on the fields, and the message gives the path to the field,
// through nested records where there are any, before what was expected.
TEST_F(PackerTest, HoldsWhatIsAuthoredAgainstTheMarksOfItsField) {
    const std::string table = "built-in/masterdata.asset/AccessoryInfoTable.json";
    // The two camera ranges fail for different reasons: in [35, 180] the upper value exceeds 179,
    // while in [70, 35] both are within the limits but in the wrong order. For "gamma", one
    // component out of three, the last, is enough to be refused. The expectations with ":2:" rely
    // on the line break inside the text.
    const struct {
        std::string file, text, error;
    } mistakes[] = {
        {"built-in/A.json", R"({"Dial":
            {"turns": 3}})",
         ":2: Dial.turns: -1 to 2 was expected, not 3"},
        {"built-in/A.json", R"({"children": [{"components": [{"type": "CameraShakeAction",
            "duration": -0.5}]}]})",
         ":2: CameraShakeAction.duration: 0 to 10 was expected"},
        {"built-in/A.json", R"({"ThirdPersonCamera": {"fieldOfViewRange": [35, 180]}})", "1 to 179"},
        {"built-in/A.json", R"({"ThirdPersonCamera": {"fieldOfViewRange": [70, 35]}})", "the lower bound"},
        {"built-in/A.json", R"({"AnimatedObject": {"WeatherVaneConfig": {
            "WindStrength": [-1, 1]}}})",
         ":2: AnimatedObject.WeatherVaneConfig.WindStrength: 0 to 10"},
        {"built-in/A.json", R"({"World::BackgroundToneMapper": {"gamma": [0, 0, 2]}})", "-1 to 1"},
        {table, R"([{"ID": 1, "Components": [{"Attachments": [
            {"BoneName": "Cheek"}]}]}])",
         R"(:2: BoneName: there is no "Cheek")"},
    };
    for (const auto& [file, text, error] : mistakes) {
        Author(file, text);
        EXPECT_THAT(PackAll(), ElementsAre(AllOf(HasSubstr(file), HasSubstr(error))));
        (void)Files::Remove(folder.Path + "/sources/" + file);
    }

    // Some marks only warn. The run succeeds with an empty list and the remark goes to the log, so
    // the log is watched from here on, after the cases that fail.
    const LogLines log;
    Author("built-in/A.json", R"({"SoundDucker": {"DuckEverything": true}})");
    EXPECT_THAT(PackAll(), ElementsAre());
    EXPECT_THAT(log.Text(), HasSubstr("built-in/A.json:1: SoundDucker.DuckEverything: where it is true"));
}

// A number that stands for a row of another table is looked up there, whether it is written in a
// component, an asset, a JSON table or a CSV table.
TEST_F(PackerTest, RefusesTheIdOfARowThatIsNotThere) {
    const std::string tables = "built-in/masterdata.asset/";
    // These are the rows that do exist. The cases below name them next to ones that do not, to
    // show that only the latter are reported.
    const std::pair<std::string, std::string> rows[] = {
        {"ExcelUiCommonTextTable.json", R"([{"ID": 10020003}])"},
        {"ExcelUiSortFilterTextTable.json", R"([{"ID": 10020003}])"},
        {"HelpTable.json", R"([{"ID": 3}])"},
        {"ShopTable.json", R"({"items": [{"ID": 4, "ShopGroupId": 5}], "shopGroupItems": [{"ID": 5}]})"},
    };
    for (const auto& [file, text] : rows) Author(tables + file, text);
    // An ID can also be hidden in a text: "01_002_0005" is read as 10020005, which has no row,
    // while "01_002_0003" finds 10020003 and "of words" is left alone as no ID. In the CSV case
    // the list "0;7" gives one error, for 7; the 0 is not looked up.
    const struct {
        std::string file, text, error;
    } mistakes[] = {
        // Of a class that only its .cpp file knows.
        {"built-in/A.json", R"({"open": true, "HelpViewController": {
            "masterHelpUrlId": 4}})",
         ":2: HelpViewController.masterHelpUrlId: HelpTable has no row 4"},
        {"built-in/A.json", R"({"open": true, "OtherDescriptionMainState": {"descriptions": [
            {"TextId": 10020003},
            {"TextId": 10020004}]}})",
         ":3: OtherDescriptionMainState.descriptions.TextId: ExcelUiCommonTextTable has no row 10020004"},
        {"built-in/A.asset.json", R"({"type": "SortFilterTable", "sortGroup": [{"Items": [
            {"Name": "of words"}, {"Name": "01_002_0003"}, {"Name": "01_002_0005"}]}]})",
         ":2: SortFilterTable.sortGroup.Items.Name: ExcelUiSortFilterTextTable has no row 10020005"},
        {tables + "TicketTable.json", R"([{"ID": 1},
            {"ID": 2, "VisualKitId": 6}])",
         ":2: VisualKitId: TicketIconTable has no row 6"},
        {tables + "ExcelPassiveTable.csv", "ID,MasterEnchantIds\n1,\n2,0;7\n",
         ":3: MasterEnchantIds: EnchantTable has no row 7"},
        // What several rows share is no ID of one.
        {tables + "RandomQuestTable.json", R"([{"ID": 1, "LotId": 2}])",
         ":1: LotId: RandomQuestLotTable.items.LotId has no row 2"},
        // Roads lead between the places of the map, which are no rows.
        {tables + "QuestMapLayoutTable.json", R"([{"ID": 1, "Groups": [{"Nodes": [{"QuestId": 90001}]}],
            "Curves": [{"PreviousQuestId": 90001, "NextQuestIds": 8}]}])",
         ":2: NextQuestIds: QuestMapLayoutTable.items.Groups.Nodes.QuestId has no row 8"},
        // A shop, and no group of shops.
        {tables + "ShopTable.json", R"({"items": [{"ID": 4, "ShopGroupId": 4}]})",
         "ShopTable.shopGroupItems has no row 4"},
    };
    // The path is part of the table here, as some cases lie outside the folder of the master data.
    for (const auto& [file, text, error] : mistakes) {
        Author(file, text);
        EXPECT_THAT(PackAll(), ElementsAre(AllOf(HasSubstr(file), HasSubstr(error))));
        (void)Files::Remove(folder.Path + "/sources/" + file);
    }
    // The last case wrote over the shop table and the loop then removed it, so the right one is
    // authored again before the final run.
    Author(tables + "ShopTable.json", rows[3].second);
    EXPECT_THAT(PackAll(), ElementsAre());
}

// Here the marks themselves are wrong, not the content: a misspelt field, a misspelt path within a
// class known by name, and a misspelt table.
TEST_F(PackerTest, RefusesTheMarkOfWhatIsNotThere) {
    // Sound content, so that the one error in each run can come only from the mark.
    Author("built-in/A.json", "{}");
    // A mark enters a list shared by the whole program when it is constructed. The newest is taken
    // out again after its check; otherwise the next run would report it too, and so would later
    // tests. This must therefore be called right after each mark is made, before another one is
    // added.
    const auto expectRefusal = [&](const std::string& error) {
        EXPECT_THAT(PackAll(), ElementsAre(HasSubstr(error)));
        FieldMarks::MarkedClass::All().pop_back();
    };
    const FieldMarks::Marked<Badge> field{{"icno", FieldMarks::NoLabel{}}};
    expectRefusal("Badge has no \"icno\"");
    const FieldMarks::MarkedByName inList("OtherDescriptionMainState",
                                          {{"descriptions.TextIt", FieldMarks::NoLabel{}}});
    expectRefusal("OtherDescriptionMainState has no \"descriptions.TextIt\"");
    const FieldMarks::Marked<Dial> table{{"turns", FieldMarks::MasterId{"HelpTabel"}}};
    expectRefusal("there is no such table");
}

// A run after a change must also check again the files that depend on the changed one, even
// through a file in between. In each case the error therefore names a file that was not touched.
TEST_F(PackerTest, AChangeIsHeldAgainstWhatHasNotChanged) {
    // Screen builds on Between, which builds on Frame, and Screen sets a layer on "Title", which
    // only Frame has. There are two files for e/Part: the built-in one has the "Icon" that Whole
    // sets, and the one under `resources` is empty. Taking away the built-in one uncovers the
    // other, so the template is still found but the icon is not.
    const std::map<std::string, std::string> files = {
        {"resources/Sounds.asset.json", R"({"type": "SoundConfig", "UISoundDefs": [{"Name": "Tap"}]})"},
        {"built-in/a/Frame.json", R"({"children": [{"name": "Title"}]})"},
        {"resources/e/Part.json", "{}"},
        {"built-in/e/Part.json", R"({"children": [{"name": "Icon"}]})"},
        {"built-in/f/Whole.json", R"({"template": "e/Part", "set": {"Icon": {"layer": 5}}})"},
        {"built-in/b/Between.json", R"({"template": "a/Frame", "UISoundAction": {"SoundName": "Tap"}})"},
        {"built-in/c/Help.json", R"({"UIWindow": {}})"},
        {"built-in/d/Screen.json", R"({"template": "b/Between", "set": {"Title": {"layer": 5}},
                                       "UIRoot": {"doors": [{"window": "c/Help"}]}})"},
    };
    // A text of nullopt means that the file is removed. Emptying Frame and removing it differ:
    // emptied, it breaks Screen, which misses "Title"; removed, it breaks Between, which names it
    // directly.
    const struct {
        std::string file;
        std::optional<std::string> text;
        std::string error;
    } changes[] = {
        {"built-in/a/Frame.json", "{}", "d/Screen.json:1: "},
        {"built-in/a/Frame.json", std::nullopt, "b/Between.json:1: "},
        {"built-in/e/Part.json", std::nullopt, "f/Whole.json:1: "},
        {"built-in/c/Help.json", "{}", "d/Screen.json:2: there is no window"},
        {"resources/Sounds.asset.json", R"({"type": "SoundConfig"})", "b/Between.json:1: there is no sound"},
    };
    for (const auto& [file, text] : files) Author(file, text);
    for (const auto& [file, text, error] : changes) {
        // Each case starts from a run without errors, so that the packer has a state in which
        // everything counts as checked. ASSERT ends the test here, as the later cases would mean
        // nothing without it.
        ASSERT_THAT(PackAll(), ElementsAre());
        if (text) {
            Author(file, *text);
        } else {
            (void)Files::Remove(folder.Path + "/sources/" + file);
        }
        EXPECT_THAT(PackAll(), ElementsAre(HasSubstr(error)));
        // Puts back the original text, also after a removal, so that the next case differs in one
        // file only.
        Author(file, files.at(file));
    }
}

// Bundles are named after their folders with "_" in place of "/", so "ui/shop" and "ui_shop" would
// come out alike, and the other two names have no plain letters at all. Each file holds the name
// of its own folder, so a bundle that replaced another would show up as the wrong text.
TEST_F(PackerTest, FoldersWhoseNamesLookAlikeGetABundleEach) {
    const std::string folders[] = {"ui/shop", "ui_shop", "剣", "盾"};
    for (const std::string& name : folders) Author("start-up/" + name + "/a.txt", name);
    Begin();
    for (const std::string& name : folders)
        EXPECT_EQ(*Wait(AssetSystem::LoadAssetAsync<std::string>(name + "/a.txt")).Result(), name);
}

// The manager lacks its config, the entry its clips and the action on "Bell" its sound name. The
// fourth file names a sound and adds nothing to the list. The errors are expected in the order of
// the files.
TEST_F(PackerTest, RefusesSoundsThatCouldNeverBeHeard) {
    Author("start-up/a.json", R"({"SoundManager": {}})");
    Author("start-up/b.asset.json", R"({"type": "SoundEntry"})");
    Author("start-up/c.json", R"({"name": "Bell", "UISoundAction": {}})");
    Author("start-up/d.json",
           R"({"UISoundAction": {"SoundName": "Tap"}, "FrameRateController": {"FPS": 60}})");
    EXPECT_THAT(PackAll(),
                ElementsAre(HasSubstr("SoundManager - missing config"), HasSubstr("b.asset missing clips"),
                            HasSubstr("Bell: SoundName is null or empty.")));
}

// Follows one folder through five runs: first packing, no change, a change, the change undone, and
// the folder removed. Times of writing show what was left alone, and the hash of the catalog shows
// whether the content differs.
TEST_F(PackerTest, PacksAnewOnlyWhatHasChanged) {
    Author("start-up/icons/dot.png", png);
    Author("start-up/ui/badge.json", R"({"name": "Badge"})");
    // It shares a bundle with badge.json but never changes itself, so its content has to survive
    // when that bundle is made anew.
    Author("start-up/ui/beside.txt", "It is taken from the former bundle");
    ASSERT_THAT(PackAll(), ElementsAre());
    // Maps every file on the server to its time of writing. Two such maps are equal only if no
    // file was added, removed or written again.
    const auto written = [&] {
        std::map<std::string, int64_t> files;
        auto list = Files::ListAll(remote);
        for (const auto& file : *list) files[file.Name] = file.WrittenAt;
        return files;
    };
    const auto first = written();
    const std::string hash = Remote("Catalog_Bundled.hash");
    ASSERT_THAT(PackAll(), ElementsAre());
    EXPECT_EQ(written(), first);

    Author("start-up/ui/badge.json", R"({"name": "Badge", "layer": 5})");
    ASSERT_THAT(PackAll(), ElementsAre());
    // The icons lie in another folder than the changed badge, so their bundle must keep its old
    // time, while the catalog has to change.
    EXPECT_EQ(written().at("Android/start-up_icons.bundle"), first.at("Android/start-up_icons.bundle"));
    EXPECT_NE(Remote("Catalog_Bundled.hash"), hash);

    // The same content gives the same files, whatever was there before.
    Author("start-up/ui/badge.json", R"({"name": "Badge"})");
    ASSERT_THAT(PackAll(), ElementsAre());
    EXPECT_EQ(Remote("Catalog_Bundled.hash"), hash);

    (void)Files::RemoveTree(folder.Path + "/sources/start-up/ui");
    // With the folder gone, its bundle must go as well, rather than stay behind on the server.
    ASSERT_THAT(PackAll(), ElementsAre());
    EXPECT_EQ(Remote("start-up_ui.bundle"), "(none)");
}

// The state in packed.json can disagree with the output if a run ends before it is written. The
// test builds such a disagreement by hand and expects the packer to look at the output as well as
// at the state.
TEST_F(PackerTest, TrustsNothingThatARunBrokenOffHasLeft) {
    namespace fs = std::filesystem;
    const std::string state = folder.Path + "/packed.json", file = folder.Path + "/sources/start-up/a.txt";
    Author("start-up/a.txt", "kept");
    ASSERT_THAT(PackAll(), ElementsAre());
    const std::string bundle = Remote("start-up.bundle"), hash = Remote("Catalog_Bundled.hash");

    // A trial is packed but for the state, and the former file is put back.
    fs::copy_file(state, state + ".before");
    // Renaming keeps the file's time of writing. When it comes back below, it looks exactly as the
    // old state remembers it, so the source gives no hint that the bundle holds something else.
    fs::rename(file, folder.Path + "/aside");
    Author("start-up/a.txt", "a trial");
    ASSERT_THAT(PackAll(), ElementsAre());
    fs::rename(state + ".before", state);
    // Sets the state a second back, so that it is surely older than the bundle of the trial even
    // where file times are coarse.
    fs::last_write_time(state, fs::last_write_time(state) - std::chrono::seconds(1));
    fs::rename(folder.Path + "/aside", file);
    ASSERT_THAT(PackAll(), ElementsAre());
    // The bundle held "a trial" until the last run, so equality with the first one proves that it
    // was packed again.
    EXPECT_EQ(Remote("start-up.bundle"), bundle);

    // The same from the other side: the sources and the state agree, but a file of the output is
    // missing and has to be written again.
    fs::remove(remote + "/Android/Catalog_Bundled.hash");
    ASSERT_THAT(PackAll(), ElementsAre());
    EXPECT_EQ(Remote("Catalog_Bundled.hash"), hash);
}
