/*
 * Reads JSON templates into object trees, copies them with Instantiate, and compares the results,
 * error texts and calls with what is expected. The fixture is also the AssetFinder, so nested
 * templates and style sheets asked for while reading come from its own map and constant instead of
 * from files. The small components write to one shared string when they are created or called,
 * which shows what ran and in which order. Templates must be added before another template that
 * refers to them is read.
 */
#include <gmock/gmock.h>

#include "platform/scene/ComponentFields.h"
#include "platform/scene/DataAsset.h"
#include "platform/scene/StyleSheet.h"
#include "platform/scene/Template.h"
#include "tests/platform/scene/SceneFixture.h"

namespace Platform::TemplateTests {

ENUM(Side, (Left, 0), (Right, 1));

// Shared by all the components here, so the fixture's constructor empties it for each test. Tests
// also empty it midway when only what follows counts.
std::string s_log;

class Label : public Component {
  public:
    std::string text = "plain";
    Color color{};
    float size = 0;
    FIELDS(text, color, size);
};
COMPONENT(Label);

namespace Deck {
// Shares its short name and its Begin with the struct in Race. A bare "Opening" is therefore
// ambiguous, while "Deck::Opening" is enough to tell them apart.
struct Opening : Component {
    void Begin() { s_log += "deck "; }
    CALLS(Begin);
};
COMPONENT(Opening);
}
namespace Race {
struct Opening : Component {
    void Begin() { s_log += "race "; }
    CALLS(Begin);
};
COMPONENT(Opening);
}

// Has FIELDS but, unlike the other components, no COMPONENT line. FieldsAreNeverLostInSilence
// expects the copying of an object that carries it to throw.
struct Unlisted : Component {
    int32_t value = 0;
    FIELDS(value);
};

struct Shelf : Component {
    // JSON and error texts call it "priceTag", without the underscore. When the JSON leaves it
    // out, an object named PriceTag fills it.
    Ref<Label> _priceTag;
    // May stay unset even in a strict read, where an unset _priceTag is an error.
    OptionalRef<Label> note;
    std::vector<AuthoredCall> calls;
    FIELDS(_priceTag, note, calls);
};
COMPONENT(Shelf);

class Panel : public Component {
  public:
    Ref<Label> caption;
    Ref<SceneObject> body;
    std::vector<Ref<Label>> rows;
    std::optional<int32_t> count;
    Side side = Side::Left;
    glm::vec3 size{1, 1, 1};
    Asset<Label> row;
    FIELDS(caption, body, rows, count, side, size, row);

    // Reads through caption, so the reference must already point to its label when this hook runs.
    // The logged text also shows which label that was.
    void OnCreated() override { s_log += "created:" + caption->text + " "; }
    void Show() { s_log += "show "; }
    void Count(int32_t n) { s_log += std::to_string(n) + " "; }
    CALLS(Show, Count);
};
COMPONENT(Panel);

class Numbers : public DataAsset {
  public:
    std::vector<int32_t> values;
    FIELDS(values);
    // Not listed in FIELDS, so it is never filled from JSON; OnLoaded works it out from values.
    int32_t sum = 0;
    void OnLoaded() override {
        for (int32_t value : values) sum += value;
    }
};
DATA_ASSET(Numbers);

// Paths after "#" start at the object that carries the component, and a lone "#" is that object
// itself. The text row.json appears twice on purpose: once as an asset held by a field, once as a
// child that gets the new name First.
constexpr std::string_view PanelText = R"({
    "name": "Panel", "layer": "HUD", "position": [1, 2, 3],
    "components": [{"type": "Panel", "caption": "#Head/Caption", "body": "#", "rows": ["#Head/Caption"],
                    "count": 3, "side": "Right", "row": "row.json"}],
    "children": [
        {"name": "Head", "children": [{"name": "Caption", "components": [{"type": "Label", "text": "{0}"}]}]},
        {"template": "row.json", "name": "First"}
    ]
})";

class TemplateTest : public SceneTest, protected AssetFinder {
  protected:
    TemplateTest() {
        s_log.clear();
        Add("row.json", R"({"name": "Row", "Label": {"text": "row"}})");
    }
    // Goes through Read, so bad text throws here and the address stays without a template.
    void Add(const std::string& address, std::string_view text) { _known[address] = Read(text); }
    // Throws on an error, so tests that look at error texts call ReadTemplate themselves. The
    // fixed address matters: a root without a name of its own is called "Read" after it.
    std::shared_ptr<SceneObject> Read(std::string_view text) {
        auto read = ReadTemplate("ui/Read.json", text, *this);
        if (!read) throw Error(read.Error());
        return *read;
    }
    // Gives the same style sheet for whatever address is asked, parsed anew each time. For an
    // unknown object address the map makes an empty entry, and that null becomes "there is no
    // SceneObject at ..." in the reader's error.
    std::shared_ptr<void> Find(const std::type_info& type, const std::string& address) override {
        if (type == typeid(StyleSheet)) return *StyleSheet::Read(address, Styles, *this);
        return type == typeid(SceneObject) ? _known[address] : nullptr;
    }
    // Off unless a test turns it on. Without it a required reference may stay unset when a
    // template is read; with it that is an error.
    bool IsStrict() const override { return _isStrict; }

    // "link" takes text and size from "body" and replaces the colour, so a Label with it has size
    // 28 from "small". "round" names itself as its base to bring about the error for a circle, and
    // does no harm until something uses it.
    static constexpr std::string_view Styles = R"({
        "colors": {"ink": "ff0000", "sea": "000000 0000ff"},
        "measures": {"size": {"small": 28}},
        "styles": {"body": {"Label": {"text": "body", "color": "ink", "size": "small"}},
                   "link": {"style": "body", "Label": {"color": "sea 50%"}},
                   "round": {"style": "round"}}})";
    std::map<std::string, std::shared_ptr<SceneObject>> _known;
    bool _isStrict = false;
};

TEST_F(TemplateTest, CopiesPointIntoThemselvesAndBeginInsideTheCall) {
    auto read = ReadTemplate("panel.json", PanelText, *this);
    ASSERT_TRUE(read) << read.Error();
    const Panel& original = *(*read)->Get<Panel>();
    EXPECT_EQ(original.row->text, "row") << "fields can be read before the first copy";
    // Reading alone must not run OnCreated; that is left to the copies.
    EXPECT_EQ(s_log, "");

    Panel* const copy = Instantiate(original);
    // The hook has already run when Instantiate returns, and the text is the label's own, so
    // caption was set before it.
    EXPECT_EQ(s_log, "created:{0} ");
    EXPECT_EQ(copy->body, &copy->Object());
    EXPECT_EQ(copy->caption->Object().Path(), "Panel/Head/Caption");
    // A reference inside the tree has to move to the copy's own label. Were it merely copied,
    // changes to the copy would reach the template.
    EXPECT_NE(copy->caption, original.caption);
    EXPECT_EQ(copy->rows[0], copy->caption);
    EXPECT_EQ(copy->side, Side::Right);
    EXPECT_EQ(copy->count, 3);
    EXPECT_EQ(copy->Object().Layer(), 15);
    EXPECT_EQ(copy->Object().LocalPosition(), glm::vec3(1, 2, 3));
    EXPECT_EQ(copy->Object().ChildByName("First")->Get<Label>()->text, "row");

    // What stands in a scene is a template too, with its present values.
    copy->caption->text = "changed";
    s_log.clear();
    // The copy begins inactive and is then switched on. One entry is expected in all, with the
    // text as changed on the living object and not the "{0}" from the file.
    Instantiate(*copy, nullptr, Place::Origin, Begin::Inactive)->Object().SetActive(true);
    EXPECT_EQ(s_log, "created:changed ");
}

TEST_F(TemplateTest, ErrorsNameTheFileThePathAndTheNearestName) {
    // Whole messages are compared here: file, path of indexes and names, cause, and the nearest
    // name if one is close. "raw.json" gets no such hint, since addresses are looked up through
    // Find.
    const struct {
        const char* text;
        const char* error;
    } cases[] = {
        {R"({"components": [{"type": "Lable"}]})",
         R"(f.json, at components/0: there is no component "Lable"; the nearest is "Label")"},
        {R"({"children": [{"components": [{"type": "Label", "txt": "a"}]}]})",
         R"(f.json, at children/0/components/0: there is no field "txt"; the nearest is "text")"},
        {R"({"components": [{"type": "Panel", "body": "#Bdy"}], "children": [{"name": "Body"}]})",
         R"(f.json, at components/0/body: there is no object "Bdy"; the nearest is "Body")"},
        {R"({"components": [{"type": "Panel", "side": "Rigth"}]})",
         R"(f.json, at components/0/side: there is no value "Rigth"; the nearest is "Right")"},
        {R"({"components": [{"type": "Panel", "row": "raw.json"}]})",
         R"(f.json, at components/0/row: there is no SceneObject at "raw.json")"},
        {R"({"components": [{"type": "Panel", "count": "a"}]})",
         R"(f.json, at components/0/count: a value of another kind was expected)"},
    };
    for (const auto& c : cases) EXPECT_EQ(ReadTemplate("f.json", c.text, *this).Error(), c.error);
    for (const char* text : {R"({"components": {}})", R"({"children": {}})", R"({"layer": 40})"})
        EXPECT_FALSE(ReadTemplate("f.json", text, *this)) << text;
    EXPECT_EQ(ReadTemplate("f.json", "{\n\"name\": }", *this).Error().substr(0, 14), "f.json, line 2");
}

TEST_F(TemplateTest, ATemplateStandsOnAnotherAndChangesOnlyItsOwnCopy) {
    // The frame is read and kept first. On top of it, "set" changes the Title that was there,
    // while "into" puts a second Title below Body. The note's path leads to Head/Title and its
    // text must be "title", which shows that "set" was not confused by the newcomer.
    Add("frame", R"({"Label": {"text": "frame"}, "children": [
        {"name": "Head", "children": [{"name": "Title", "style": "body"}]}, {"name": "Body"}]})");
    const auto top = Read(R"({"template": "frame", "Shelf": {"note": "#Head/Title"},
        "set": {"Title": {"style": "link", "Label": {"text": "title"}}},
        "into": {"Body": [{"template": "row.json", "name": "PriceTag"}, {"name": "Title"}]}})");
    EXPECT_EQ(top->Name(), "Read");
    EXPECT_EQ(top->Get<Label>()->text, "frame");
    const Shelf& shelf = *top->Get<Shelf>();
    EXPECT_EQ(shelf._priceTag->Object().Path(), "Read/Body/PriceTag") << "by the field's own name";
    EXPECT_EQ(shelf.note->text, "title");
    // Of the two values of "sea" the second, 0000ff, is expected, and "50%" becomes an alpha of
    // 0.5.
    EXPECT_EQ(shelf.note->color, Color(0, 0, 1, 0.5f));
    EXPECT_EQ(shelf.note->size, 28);
    // The style from the frame, the new style and the Label block all have to work on one Label,
    // not add one each.
    EXPECT_EQ(shelf.note->Object().Components().size(), 1u);
    // The kept frame still has the red of "ink", so the changes went to a copy of it.
    EXPECT_EQ(_known["frame"]->ChildByPath("Head/Title")->Get<Label>()->color, Color(1, 0, 0, 1));
    const Shelf& copy = *Instantiate(shelf);
    EXPECT_TRUE(copy.note->Object().IsBelow(copy.Object()));
}

TEST_F(TemplateTest, TheBuildRefusesWhatWouldFailOnlyInTheGame) {
    // Comes before the templates are added, so these are read strictly too. "open" passes although
    // its Shelf lacks a price tag, because it says "open": true; the third case shows that a
    // template standing on it must fill the gap.
    _isStrict = true;
    Add("frame", R"({"children": [{"name": "Title"}]})");
    Add("open", R"({"open": true, "Shelf": {}})");
    const std::pair<const char*, const char*> cases[] = {
        {R"({"Shelf": {}})", R"(at Shelf: "priceTag" of Shelf on f is not set)"},
        {R"({"Shelf": {}, "children": [{"name": "PriceTag"}]})", "f/PriceTag is not of its kind"},
        {R"({"template": "open"})", R"("priceTag" of Shelf on f is not set)"},
        {R"({"template": "frame", "set": {"Titel": {}}})",
         R"(at set/Titel: there is no object "Titel"; the nearest is "Title")"},
        {R"({"template": "frame", "into": {"Bod": []}})", R"(at into/Bod: there is no object "Bod")"},
        {R"({"template": "frame", "children": [{"name": "Title"}]})", "is there already"},
        {R"({"template": "fram"})", R"(at template: there is no SceneObject at "fram")"},
        {R"({"Shelf": {"note": "#A"}, "children": [{"name": "A"}, {"name": "A"}]})",
         R"("A" may be f/A or f/A)"},
        {R"({"style": "lnik"})", R"(there is no style "lnik"; the nearest is "link")"},
        {R"({"style": "round"})", "stands on itself"},
        {R"({"Label": {"color": "#ff0000"}})", R"(at Label/color: there is no colour "#ff0000")"},
        {R"({"Label": {"size": "smal"}})", R"(there is no size "smal"; the nearest is "small")"},
        {R"({"Opening": {}})", "Deck::Opening or Platform::TemplateTests::Race::Opening"},
        {R"({"Shelf": {"calls": ["Shelf.Begin"]}, "Deck::Opening": {}})", R"(f has no call "Shelf.Begin")"},
        {R"({"children": {"name": "A"}})", "at children: a list was expected"},
        {R"({"layer": 40})", "at layer: layers go from 0 to 31"},
    };
    // Looks for a part of the message only, so each case names just the piece it is about.
    for (const auto& [text, error] : cases)
        EXPECT_THAT(ReadTemplate("f.json", text, *this).Error(), testing::HasSubstr(error)) << text;
    // The same open template reads without error once a child named PriceTag with a Label is
    // there.
    EXPECT_TRUE(Read(R"({"template": "open", "children": [{"name": "PriceTag", "Label": {}}]})"));
}

TEST_F(TemplateTest, ACallThatNamesItsClassFindsItAndReachesNoOther) {
    // The first call names a class and no target, and finds Race::Opening on the child States. The
    // second names the object and no class, so both components there run. Hence "race " and then
    // "deck race ".
    const auto top =
        Read(R"({"Shelf": {"calls": ["Race::Opening.Begin", {"target": "#States", "call": "Begin"}]},
        "children": [{"name": "States", "Deck::Opening": {}, "Race::Opening": {}}]})");
    for (const AuthoredCall& call : Instantiate(*top)->Get<Shelf>()->calls) call.Run();
    EXPECT_EQ(s_log, "race deck race ");
}

TEST_F(TemplateTest, ACopyThatKeepsItsPlaceInTheWorldKeepsItsSizeToo) {
    SceneObject& parent = *Create("Parent");
    // A child of scale 1 would have a world scale of 2 below this parent. To keep 1 in the world,
    // the copy needs a local scale of 0.5.
    parent.SetLocalScale({2, 2, 2});
    const SceneObject& copy = *Instantiate(*Read(R"({"position": [1, 2, 3]})"), &parent, Place::KeepWorld);
    EXPECT_EQ(copy.WorldPosition(), glm::vec3(1, 2, 3));
    EXPECT_EQ(copy.WorldScale(), glm::vec3(1));
}

TEST_F(TemplateTest, FieldsAreNeverLostInSilence) {
    SceneObject& original = *Create("Original");
    original.Add<Unlisted>();
    EXPECT_THROW(Instantiate(original), InvalidOperation);
}

TEST_F(TemplateTest, OperationsAreCalledByNameWithWhatTheyTake) {
    SceneObject& panel = *Instantiate(*Read(PanelText));
    // Drops the "created:" entry that Instantiate has just caused.
    s_log.clear();
    EXPECT_TRUE(CallByName(panel, "Show"));
    EXPECT_TRUE(CallByName(panel, "Count", 7));
    // An unknown name is answered with false; it neither throws nor adds to the log.
    EXPECT_FALSE(CallByName(panel, "Hide"));
    EXPECT_EQ(s_log, "show 7 ");
}

class Opener : public Component {
  public:
    AuthoredCall click;
    FIELDS(click);
};
COMPONENT(Opener);

TEST_F(TemplateTest, ACallThatItsTargetDoesNotHaveIsLoggedWhenItIsRead) {
    std::string logged;
    // The sink holds a reference to the local string, so it must be removed before the test
    // returns. Each message overwrites the last one.
    const int64_t sink = Log::AddSink([&](Log::Level, std::string_view text, auto) { logged = text; });
    const auto read = [&](const std::string& call) {
        return ReadTemplate("f.json",
                            R"({"name": "Top", "components": [{"type": "Panel"}, {"type": "Opener",
                               "click": {"target": "#", "call": ")" +
                                call + R"("}}]})",
                            *this);
    };
    EXPECT_TRUE(read("Show"));
    EXPECT_EQ(logged, "");
    // A misspelt call does not fail a read that is not strict. The template is still given, and
    // the message goes to the log with file and path.
    EXPECT_TRUE(read("Shwo"));
    EXPECT_EQ(logged, R"(f.json, at components/1/click: Top has no call "Shwo")");
    Log::RemoveSink(sink);
}

TEST_F(TemplateTest, DataHasBuiltItsIndexesWhenItIsThere) {
    // Reads through the type's entry, as code does that knows the type only at run time. The cast
    // below is right because the entry was looked up with Numbers.
    const AssetType& type = *AssetType::Of(typeid(Numbers));
    auto read = type.read("n.json", R"({"values": [1, 2, 3]})", *this);
    ASSERT_TRUE(read) << read.Error();
    // 1 + 2 + 3, added up in OnLoaded, which must therefore have run before read returned.
    EXPECT_EQ(std::static_pointer_cast<Numbers>(*read)->sum, 6);
}

}
