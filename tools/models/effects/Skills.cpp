/*
 * Writes the JSON presentations for skills, impacts, emotes, enchantments and a few lone effects.
 * WriteSkills is the entry, handed to a Work at the end; it goes through the skill table, then has
 * the impacts and the lasting effects written. The pieces are put together by shared helpers:
 * Shown describes an effect, State wraps it with sounds and a delay, and Plain makes a whole
 * presentation of one state. Files refer to each other by address only, so a name built in
 * WriteSkill has to match one that WriteImpacts writes. The effects must be known to All before
 * any of this runs, since Shown throws for one that is missing.
 */
#include "tools/models/creatures/Clay.h"
#include "tools/models/effects/Effect.h"
#include "tools/models/kit/Templates.h"
#include "tools/models/people/Moves.h"

// The presentations of skills, hits, enchantments and emotes: which effects and sounds come when.
namespace Models::Effects {

namespace {

const std::string Folder = "skills/";

// The clips, as a skill names them.
constexpr const char *Attack = "Attack", *Cast = "Cast", *Leap = "SpecialAttack", *Spin = "SpecialAttack1",
                     *Flurry = "SpecialAttack2", *Mighty = "SpecialAttack3";

// In a name, a star stands for the element.
struct Skill {
    int Id;  // of its visual kit
    Element Kind;
    const char* Clip;
    // AtCaster and Missile name effects, while Impact names a presentation in the skills folder.
    // Shown looks up AtCaster; the other two are joined into addresses as they stand. An empty
    // Missile means that the blow lands without anything flying.
    std::string AtCaster, Impact, Missile;
    float Area = 0;  // of the ground that is marked before the blow
};

// Rows are filled by position, so one that needs an Area must also give a Missile, if only an
// empty one, as 20006 does. The Id becomes the file name and must be unique. It also decides how
// the row is treated: see the two limits below the table.
const Skill s_skills[] = {
    {1, Normal, Attack, "Swing", "Hit*"},
    {2, Normal, Attack, "Spark*", "Hit*"},
    {3, Water, Attack, "Spark*", "Hit*", "Bolt*"},
    {4, Normal, Attack, "Swing", "Hit*"},
    {5, Normal, Attack, "Spark*", "Hit*", "Arrow"},
    {6, Normal, Attack, "Swing", "Hit*"},
    {7, Wind, Attack, "Slash*", "Hit*"},
    {8, Normal, Attack, "Swing", "Hit*"},
    {9, Normal, Attack, "SparkFire", "Hit*", "Bullet"},
    {10, Normal, Attack, "SparkWater", "Hit*", "Page"},
    {11, Normal, Attack, "SparkWind", "Hit*", "Notes"},
    {12, Light, Attack, "Spark*", "Hit*", "Bolt*"},

    {10101, Fire, Leap, "Slash*", "Blast*"},
    {10102, Water, Spin, "Whirl", "Blast*"},
    {10103, Fire, Leap, "Slash*", "Blast*"},
    {10104, Dark, Flurry, "Slash*", "Blast*"},
    {10201, Normal, Cast, "Blessing", "Guard"},
    {10202, Normal, Mighty, "Spark*", "Blast*"},
    {10203, Light, Cast, "Blessing", "Guard"},
    {10301, Fire, Mighty, "Spark*", "Blast*", "Bolt*"},
    {10302, Water, Cast, "Blessing", "Blast*"},
    {10303, Dark, Mighty, "Spark*", "Blast*", "Bolt*"},
    {10401, Light, Flurry, "Slash*", "Blast*"},
    {10402, Light, Cast, "Blessing", "Heal"},
    {10403, Light, Cast, "Song", "Heal"},
    {10404, Light, Mighty, "Slash*", "Blast*"},
    {10501, Wind, Flurry, "Spark*", "Blast*", "Arrow*"},
    {10502, Wind, Mighty, "Spark*", "Blast*", "Arrow*"},
    {10503, Light, Leap, "Spark*", "Blast*", "Arrow*"},
    {10601, Water, Leap, "Slash*", "Blast*"},
    {10602, Water, Spin, "Whirl", "Blast*"},
    {10701, Wind, Spin, "Slash*", "Blast*"},
    {10702, Dark, Cast, "Blessing", "Boost"},
    {10801, Fire, Mighty, "Slash*", "Blast*"},
    {10802, Normal, Leap, "Slash*", "Blast*"},
    {10901, Fire, Mighty, "Spark*", "Blast*", "Bolt*"},
    {11001, Normal, Cast, "Blessing", "Boost"},
    {11002, Water, Cast, "Blessing", "Blast*"},
    {11101, Wind, Cast, "Song", "Boost"},
    {11102, Wind, Cast, "Song", "Heal"},
    {11201, Water, Cast, "Blessing", "Heal"},
    {11202, Dark, Mighty, "Spark*", "Blast*", "Bolt*"},

    {20001, Water, Attack, "Dust", "Struck*"},
    {20002, Normal, Attack, "Dust", "Struck*"},
    {20003, Fire, Attack, "Dust", "Struck*", "Bolt*"},
    {20004, Dark, Attack, "Dust", "Struck*"},
    {20005, Wind, Attack, "Spores", "Struck*"},
    {20006, Dark, Attack, "Dust", "Blast*", "", 3},
    {20007, Fire, Attack, "Dust", "Struck*", "Bolt*"},
    {20008, Normal, Attack, "Dust", "Blast*", "", 3},
    {20016, Dark, Attack, "Dust", "Struck*"},
    {20018, Normal, Attack, "Dust", "Struck*"},
    {20026, Dark, Cast, "Menace", "Boost"},
    {20028, Normal, Cast, "Menace", "Boost"},
    {20030, Normal, Cast, "Dust", "Boost"},
    {30001, Fire, Attack, "Dust", "Hit*", "Bolt*"},
};
// Both limits are compared with "greater than": 10001 to 20000 are great skills, and all above,
// 30001 included, belong to creatures.
constexpr int FirstGreatSkill = 10000, FirstCreatureSkill = 20000;

// Indexed by the element's value, so the order must follow Element, and a new element needs an
// entry here.
constexpr const char* BlastSounds[] = {"Quake", "Fire", "Ice", "Gale", "Thunder", "Thunder"};

// What is shown on a unit for as long as something lasts: by the name of its template, the effect.
const std::pair<const char*, const char*> s_feelings[] = {
    {"Hello", "Joy"},   {"Thanks", "Twinkle"}, {"Cheer", "Joy"},   {"Laugh", "Joy"},    {"Cry", "Tears"},
    {"Angry", "Steam"}, {"Dance", "Tune"},     {"Sleep", "Snore"}, {"Gather", "Leaves"}};
// Each name needs three effects, the name itself and the name with Begins and Ends, or
// WriteLasting stops at the exception from Shown.
constexpr const char* Enchantments[] = {"Might",  "Wisdom", "Barrier", "Mending", "Spring",
                                        "Poison", "Burn",   "Stun",    "Haste",   "Twinkle"};

// An effect at the caster's feet.
Json Shown(const std::string& effect, const Json& how = Json::object()) {
    // Meal is let through without being looked up.
    if (effect != "Meal" && !All().contains(effect)) throw std::runtime_error("there is no effect " + effect);
    Json object{{"Template", "effects/" + effect}, {"AttachmentName", "Root"}};
    // What the caller gives wins over the defaults, so the fishing rod's HandRight replaces Root.
    object.update(how);
    return object;
}
// Lasting suits what should follow a unit and vanish when the state ends; WhereItIs is used for
// impacts and other effects that are given no target to follow.
const Json Lasting{{"AttachesBy", "Following"}, {"StopsWithState", true}}, WhereItIs{{"Target", "None"}};

// Without an effect or sounds the matching key is left out altogether, so State("Idle") holds only
// its type and a delay of 0. Camera shakes and hit actions are added by the callers, beside
// SkillState and not within it.
Json State(const char* type, const Json& shown = nullptr, const std::vector<std::string>& sounds = {},
           float delay = 0) {
    Json state{{"Type", type}, {"Delay", Short(delay)}};
    if (!shown.is_null()) state["AnimatedObjects"] = ListOf(shown);
    for (const std::string& sound : sounds)
        state["AudioSources"].push_back(
            {{"SoundEntry", "sounds/" + sound + ".asset"}, {"UseOwnerPosition", true}});
    return {{"name", type}, {"SkillState", state}};
}

// The state would end with a sound that does not stop with it.
Json EmoteStart(const std::string& emote, const Json& shown) {
    // One sound is passed, so the list exists and index 0 is that sound. A second one would not
    // get the flag set below.
    Json start = State("Start", shown, {"Emote" + emote});
    start["SkillState"]["AudioSources"][0]["StopsWithState"] = true;
    return start;
}

Json Plain(const Json& state) { return {{"Skill", Json::object()}, {"children", ListOf(state)}}; }

// The size of the hit is read from the start of the name: HitInfo for a Hit or Struck goes to the
// chest with some jitter, while Blast, Heal, Boost and Guard stay at the root without it. A new
// small impact needs one of these prefixes or another test here.
Json HitInfo(const std::string& impact, float delay) {
    const bool small = impact.starts_with("Hit") || impact.starts_with("Struck");
    return {{"Enabled", true},
            {"Delay", Short(delay)},
            {"Attachment", small ? "Chest" : "Root"},
            {"SkillTemplate", Folder + impact},
            {"UseJitter", small},
            {"Jitter", vec3(.1f, .1f, 0)}};
}

Json Shake(const char* scope) {
    return {{"scope", scope},         {"shakeType", "DecayedSine"},
            {"shakeDirection", "Up"}, {"amplitude", .14},
            {"frequency", 13},        {"duration", .35},
            {"decayCoefficient", 9}};
}

void WriteSkill(const Skill& skill) {
    // Only a star at the very end is replaced. Skill 3 asks for Spark followed by the name of
    // Water, while SparkFire of skill 9 is used as written, although that skill is Normal.
    const auto named = [&](std::string name) {
        return name.ends_with('*') ? name.substr(0, name.size() - 1) + ElementNames[skill.Kind] : name;
    };
    const bool byCreature = skill.Id > FirstCreatureSkill, great = !byCreature && skill.Id > FirstGreatSkill,
               flies = !skill.Missile.empty();
    // The moment within the clip when the blow lands. It times both the hit and the effect at the
    // caster.
    const float lands = byCreature ? Creatures::AttackLands
                        : great    ? People::SkillLands
                                   : People::AttackLands;
    // A struck target reacts when the blow lands; a missile brings its own travelling time, so its
    // hit gets no delay. Allies get the same hit, which is how Heal and Boost are shown too.
    const Json hit = HitInfo(named(skill.Impact), flies ? 0 : lands);
    Json attack{{"Id", skill.Id}, {"castAnimation", skill.Clip}, {"hitInfo", hit}, {"allyHitInfo", hit}};
    if (flies)
        attack["MissileInfo"] = {
            {"Enabled", true}, {"WaitForEvent", true}, {"Template", "effects/" + named(skill.Missile)},
            {"Speed", 16},     {"Length", .3},         {"Targeting", "Chase"},
            {"From", "Chest"}, {"To", "Chest"}};
    // The effect at the caster starts .08 before the blow lands, so lands must not be less than
    // that, or the delay would turn negative.
    Json action = State("Action", Shown(named(skill.AtCaster)), {}, lands - .08f), states;
    // This compares the name as it stands in the table, star included. Heal, Guard and the small
    // hits do not shake the camera.
    if (skill.Impact == "Blast*") action["CameraShakeAction"] = Shake(byCreature ? "Everyone" : "Player");
    // A marked area takes the place of the usual warning. It is scaled along the ground only: an
    // Area of 3 gives (3, 1, 3). Without one, great skills show a charge in their element and
    // creatures a threat, while skills up to 10000 get no idle state at all.
    if (skill.Area > 0) {
        Json marked = Lasting;
        marked["Scale"] = vec3(skill.Area, 1, skill.Area);
        states.push_back(State("Idle", Shown("Danger", marked)));
    } else if (great || byCreature) {
        states.push_back(State("Idle", Shown(great ? named("Charge*") : "Threat", Lasting)));
    }
    // The action goes in last, after the idle state if there is one.
    states.push_back(action);
    WriteJson(BuiltIn + Folder + std::to_string(skill.Id),
              {{flies ? "MissileSkill" : "AttackSkill", attack}, {"children", states}});
}

void WriteImpacts() {
    struct Impact {
        const char *Name, *Effect;
        std::vector<std::string> Sounds;
    };
    // Three impacts for each of six elements. An element used in the table but left out here would
    // have skills pointing at impacts that are never written.
    for (const Element element : {Normal, Fire, Water, Wind, Light, Dark}) {
        // A creature's blow looks like any other, but one hears who was struck.
        const Impact impacts[] = {{"Hit", "Hit", {"Block"}},
                                  {"Struck", "Hit", {"Struck"}},
                                  {"Blast", "Blast", {"Block", BlastSounds[element]}}};
        const std::string kind = ElementNames[element];
        for (const auto& [name, effect, sounds] : impacts) {
            Json action = State("Action", Shown(effect + kind, WhereItIs), sounds);
            // Two sounds mark the heavy impact: Blast gets .2 and the others .12, so a second
            // sound for Hit would also lengthen its action. The tint is three tenths of the way
            // from white to the element's colour.
            action["HitAction"] = {{"duration", sounds.size() > 1 ? .2 : .12},
                                   {"hitColor", vec4(mix(vec3(1), Rgb(ElementColors[element]), .3f), .42f)},
                                   {"shake", true}};
            WriteJson(BuiltIn + Folder + name + kind, Plain(action));
        }
    }
    // The first pair is spelled out so that the list's type can be deduced; the others can then be
    // plain braces.
    for (const auto& [name, sound] : {std::pair("Heal", "Heal"), {"Boost", "Boost"}, {"Guard", "Ice"}})
        WriteJson(BuiltIn + Folder + name, Plain(State("Action", Shown(name, WhereItIs), {sound})));
}

void WriteLasting() {
    for (const auto& [name, effect] : s_feelings)
        WriteJson(BuiltIn + Folder + name, Plain(EmoteStart(name, Shown(effect, Lasting))));
    const Json inHand{{"AttachmentName", "HandRight"}, {"AttachesBy", "Sticking"}, {"StopsWithState", true}};
    WriteJson(BuiltIn + Folder + "Fish", Plain(EmoteStart("Fish", Shown("Rod", inHand))));
    for (const std::string name : Enchantments) {
        Json shown = Shown(name, Lasting);
        // Only the loop is moved up to the head. Begins and Ends call Shown anew and stay at the
        // root.
        if (name == "Stun") shown.update({{"AttachmentName", "Head"}, {"Offset", Up * .1f}});
        // The kit below finds its three parts by this address, so the endings must be the same in
        // both places.
        const std::string address = "enchantments/" + name;
        WriteJson(BuiltIn + address + "Loop", Plain(State("Start", shown)));
        // These are actions that play once, so unlike the loop they are not told to stop with the
        // state.
        for (const std::string part : {"Begins", "Ends"})
            WriteJson(BuiltIn + address + part,
                      Plain(State("Action", Shown(name + part, {{"AttachesBy", "Following"}}))));
        WriteJson(BuiltIn + address, {{"EnchantmentVisualKit",
                                       {{"StartSkill", address + "Begins"},
                                        {"LoopSkill", address + "Loop"},
                                        {"EndSkill", address + "Ends"}}}});
    }
}

void WriteSkills() {
    for (const Skill& skill : s_skills) WriteSkill(skill);
    WriteImpacts();
    WriteLasting();
    // A start leads on to the action only by way of an idle state.
    const Json healed = HitInfo("Heal", 0);
    WriteJson(
        BuiltIn + Folder + "Eat",
        {{"FoodSkill", {{"castAnimation", "None"}, {"hitInfo", healed}, {"allyHitInfo", healed}}},
         {"children", {EmoteStart("Eat", Shown("Meal", {{"AttachesBy", "Following"}})), State("Idle")}}});
    WriteJson(BuiltIn + "effects/Vanish", Plain(State("Action", Shown("Puff"))));
    // The same puff as Vanish, 2.4 times the size and with a sound.
    WriteJson(BuiltIn + "effects/GreatVanish",
              Plain(State("Action", Shown("Puff", {{"Scale", vec3(2.4f)}}), {"Quake"})));
    Json downfall = State("Action", Shown("Downfall", WhereItIs), {"Quake", "Thunder"});
    downfall["CameraShakeAction"] = Shake("Everyone");
    WriteJson(BuiltIn + "effects/GreatFall", Plain(downfall));
    WriteJson(BuiltIn + "effects/FootStep", Plain(State("Action", Shown("Dust", WhereItIs))));
}

// Standing last, it is initialised after the tables and constants above, as objects in one source
// file are set up in the order of their definition.
const Work s_presentations(&WriteSkills);

}

}
