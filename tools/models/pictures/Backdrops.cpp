/*
 * Composes small scenes and saves them as pictures. Near gives a Studio at some x of a place, Put
 * and Shine add figures and lights, and Shoot makes the picture that goes to WriteBackdrop. Scenes
 * are returned before they are shot, so that a writer can still move the eye or choose another
 * size. Along z, smaller numbers are nearer to the viewer.
 */
#include "tools/models/areas/Props.h"
#include "tools/models/effects/Effect.h"
#include "tools/models/kit/Output.h"
#include "tools/models/kit/Shapes.h"
#include "tools/models/pictures/Cast.h"
#include "tools/models/things/Things.h"

// Scenes from the world, for the title, the loading screen, menus and shops.
namespace Models::Cast {

using namespace People;
using Effects::ElementColors;

namespace {

const std::string Banners = Later + "Assets/Tovanel/UI/Icons/";

const Style& StyleOf(StyleNumber style) { return Styles()[style]; }

Studio Harbour() {
    Studio studio = Near(Place::Town, .25f, 64);
    studio.Eye = {.25f, 3.6f, -8};
    studio.Looks = {13, 0, 0};
    Put(studio, Hero, Waving(.2f), Happy, {.15f, 0, -1.1f});
    // Only the facing differs from the usual guard; hands, feet and aim stay as the style has
    // them.
    Put(studio, Armed(Mage, "Staff302"), With(StyleOf(Staff).Guard, [](Posture& p) { p.Facing = 35; }), Calm,
        {-1, 0, -.3f});
    Put(studio, Knight, Cheering(.2f), Happy, {1.35f, 0, -.5f}, Left);
    Put(studio, "Polka", "Walk", .2f, {.95f, 0, -1.9f}, .6f);
    Put(studio, "Slime", "Idle0", 0, {-.7f, 0, -2}, .6f, Right);
    return studio;
}

Studio Journey(float view) {
    // The places below are in the world and not relative to this 2.2, so whoever moves the view
    // has to move them too.
    Studio studio = Near(Place::Meadow, 2.2f, view);
    Put(studio, Hero, Running(0), Calm, {2.4f, 0, -.2f});
    // Half a run apart from the hero, so that the two are not in step.
    Put(studio, Mage, Running(.5f), Happy, {1.3f, 0, .4f});
    Put(studio, "Polka", "Walk", .25f, {3.4f, 0, -.6f}, .65f, Right);
    return studio;
}

Studio Skirmish(float view) {
    Studio studio = Near(Place::Meadow, -1, view);
    Put(studio, Armed(Hero, "Sword101"), StyleOf(Swing).Strike, Shouting, {-1.9f, 0, 0});
    Put(studio, "Slime", "DamagedBig", .25f, {-.3f, 0, 0}, .95f);
    Put(studio, "Wolf", "Roar", .5f, {.3f, 0, 2.2f}, 1.1f);
    // The crescent lies between the hero at -1.9 and the slime at -.3, and the burst on the
    // slime's near side. Both have a smaller z than the figures, which would otherwise cover them.
    Shine(studio, Effects::Crescent(0x68b0ff), {-1.6f, .9f, -.4f}, {1.3f, 1, 1});
    Shine(studio, Effects::Burst(ElementColors[Effects::Normal]), {-.5f, .6f, -.7f}, vec3(.5f));
    return studio;
}

Studio BossFight(float view) {
    Studio studio = Near(Place::Wood, 10, view);
    // Larger than the hero by 2.1 and set well behind him, so that both fit in the view.
    Put(studio, "BoneDragon", "Roar", .3f, {10.8f, 0, 2.6f}, 2.1f);
    Put(studio, Armed(Hero, "Sword103"), StyleOf(Swing).Ready, Fighting, {9.1f, 0, -.3f});
    return studio;
}

// All places are relative to x, so the same stall can be set up anywhere in town. The keeper
// stands to the right of the middle and the goods to the left.
Studio Market(const Person& keeper, float x, float view) {
    Studio studio = Near(Place::Town, x, view);
    Put(studio, keeper, Waving(.2f), Happy, {x + .5f, 0, 0}, Left);
    Put(studio, FruitCrate(0xffa630), {x - .6f, 0, -.1f}, 1, 15);
    Put(studio, Barrel().Smoothed(), {x - 1.1f, 0, .8f});
    return studio;
}

// By the light of a lamp.
Studio NightMarket(float view) {
    constexpr float x = 1;
    Studio studio = Market(Sedo, x, view);
    // Set after Market has made its studio, since these replace the daylight it came with.
    studio.Sun = Rgb(0x8a96dc);
    studio.Shade = Rgb(0x3a4488);
    Put(studio, LampPost(), {x + 1.25f, 0, .5f});
    // Behind the keeper, who stands at depth 0, so that the glow surrounds him and does not veil
    // him.
    Shine(studio, Effects::Glow(0xffc860), {x + .4f, 1.2f, .9f}, vec3(1.7f));
    return studio;
}

Studio Kitchen(float view) {
    Studio studio = Near(Place::Town, -3, view);
    Put(studio, Toto, Cheering(.02f), Happy, {-3.5f, 0, .2f});
    Put(studio, CookingPot(), {-2.4f, 0, -.3f}, 1.1f);
    // The third number is the size of the puff, not its depth: the second is .26 wide at height
    // 1.4. All are drawn at depth -.5, in front of the pot.
    for (const vec3& steam : {vec3(-2.45f, 1.1f, .2f), vec3(-2.3f, 1.4f, .26f), vec3(-2.42f, 1.75f, .2f)})
        Shine(studio, Effects::Glow(0xffffff), {steam.x, steam.y, -.5f}, vec3(steam.z));
    return studio;
}

// Prizes are seen at their best, also in a cave.
Studio Spotlit(Place place, float x, float view) {
    Studio studio = Near(place, x, view);
    studio.Sun = vec3(1);
    return studio;
}

// Weapons afloat, in a light of their own.
Studio Armoury(Place place, float x, float view, const std::vector<std::string>& weapons) {
    Studio studio = Spotlit(place, x, view);
    Shine(studio, Effects::Glow(0xffe88a), {x, 1.3f, .6f}, vec3(1.9f));
    for (int i = 0; i < int(weapons.size()); ++i) {
        // Counts from the middle: three weapons get -1, 0 and 1, and so stand .95 apart and fan
        // out by 16 degrees. A single one would get 0 and stand straight, hence its own tilt of
        // -20 below.
        const float side = float(i) - float(weapons.size() - 1) / 2;
        const Mesh weapon = Displayed(weapons[i]);
        const Extent extent = ExtentOf(weapon);
        // Centred first, so that scaling and turning leave the middle in place. Each is brought to
        // a height of 1.9, but grows at most 3.2 times: one of .5 would need 3.8 and ends at 1.6.
        const Mesh upright = weapon.Moved(-extent.Middle()).Scaled(std::min(1.9f / extent.Size().y, 3.2f));
        Put(studio, upright.Turned({0, 0, weapons.size() == 1 ? -20 : -side * 16}),
            {x + side * .95f, 1.3f, 0});
    }
    // A ring of seven around the weapons' middle. Radii alternate between 1.1 and 1.4 and sizes
    // run through .06, .085 and .11, so that it looks scattered yet comes out the same on each
    // run.
    for (int i = 0; i < 7; ++i)
        Shine(studio, Effects::Star(0xffdc40),
              {vec2(x, 1.3f) + Round(i / 7.f + .1f) * (1.1f + i % 2 * .3f), -.4f},
              vec3(.06f + i % 3 * .025f));
    return studio;
}

// One weapon in a burst of light. Short screens show only the middle half of its height.
Studio Pedestal(const std::string& weapon) {
    Studio studio = Armoury(Place::Cave, -4, 50, {weapon});
    // A lower eye shows the weapon higher in the picture.
    studio.Eye.y -= .25f;
    // Has to share the x of -4 given to Armoury. The .03 lifts it off the ground, which would
    // otherwise cut into it.
    Shine(studio, Effects::MagicCircle(0x3fb6c6), {-4, .03f, 0}, {1.3f, 1, 1.3f});
    return studio;
}

Studio Treasure(Place place, float x, float view, Rarity rarity) {
    Studio studio = Spotlit(place, x, view);
    Put(studio, TreasureBox(rarity, .8f).Smoothed(), {x, 0, 0}, 1.5f, -18);
    Shine(studio, Effects::Pillar(0xffe88a), {x, .7f, 0}, {.65f, 2.4f, .4f});
    // The stars climb from 1.1 to 2.5 in steps of .2 while the wave moves them sideways, in front
    // of both box and pillar.
    for (int i = 0; i < 8; ++i)
        Shine(studio, Effects::Star(0xffdc40), {x + Wave(i * .382f) * .9f, 1.1f + i * .2f, -.6f},
              vec3(.07f + i % 3 * .03f));
    return studio;
}

Studio Party(float x, float view) {
    Studio studio = Near(Place::Town, x, view);
    Put(studio, Armed(Garo, "Shield202"), StyleOf(Shield).Guard, Fighting, {x + .9f, 0, 1}, Left);
    Put(studio, Armed(Mage, "Staff303"), StyleOf(Staff).Guard, Calm, {x - .85f, 0, .7f});
    // The hero is nearest and in the middle, with the other two behind at either side, so nobody
    // is hidden.
    Put(studio, Armed(Hero, "Bow502"), StyleOf(People::Bow).Guard, Calm, {x, 0, -.2f});
    return studio;
}

Studio Posing(Place place, float x, Person who, const Posture& posture, Expression face) {
    Studio studio = Near(place, x, 34);
    Put(studio, who, posture, face, {x, 0, -.4f});
    return studio;
}

Studio Collection() {
    Studio studio = Near(Place::Wood, 3, 44);
    Put(studio, "Mushroom", "Idle0", 0, {2.2f, 0, .8f}, 1, Right);
    Put(studio, "Goblin", "Idle0", 0, {3.9f, 0, 1}, 1);
    // The only one off the ground, above the reader and between the two other beasts.
    Put(studio, "Bat", "Idle0", 0, {3, 1.1f, 1}, .9f);
    Put(studio, Armed(Leene, "Book1001"), StyleOf(Charm).Guard, Happy, {3, 0, -.5f});
    return studio;
}

void WriteTitle() {
    WriteBackdrop(BuiltIn + "backdrops/Title", Harbour().Shoot(1080, 2400));
    constexpr int size = 920;
    // The view is a parameter of the scene because each use has its own shape and size of picture.
    WriteBackdrop(BuiltIn + "ui/menus/LoadingPicture", Journey(42).Shoot(size, size));
    WriteBackdrop(BuiltIn + "icons/loading/Meadow", Skirmish(38).Shoot(size, size));
    WriteBackdrop(BuiltIn + "icons/loading/Market", Market(Meifa, 2, 40).Shoot(size, size));
    WriteBackdrop(BuiltIn + "icons/loading/Wood", BossFight(44).Shoot(size, size));
}

// The middle 540 × 960 of each is seen. In the stack, only a strip at the top of those behind.
void WriteMenuCards() {
    // The picture is larger than what is seen, leaving 90 pixels spare at each side and 80 above
    // and below. Nothing that matters should reach into those margins.
    const auto write = [](const char* menu, const Studio& studio) {
        WriteBackdrop(BuiltIn + "ui/menus/cards/" + menu, studio.Shoot(720, 1120));
    };
    write("QuestBoard", Skirmish(62));
    write("WeaponDeckEdit", Armoury(Place::Valley, -2, 54, {"Staff303", "Sword103", "Bow502"}));
    write("DeckEdit", Armoury(Place::Meadow, 6, 54, {"Hammer801", "Katana602", "Mace403"}));
    write("Cook", Kitchen(48));
    write("CollectionBonus", Collection());
    write("Job", Party(-12, 52));
    // A copy, so the Mage of the other scenes keeps her clothes.
    Person dressed = Mage;
    dressed.Clothes = Outfit::Dragon;
    // The hat comes first because Figure looks only there when it decides which hair to leave out.
    dressed.Wears = {"SunHat", "FairyWings"};
    write("AvatarChange", Posing(Place::Meadow, 5, dressed, Cheering(.1f), Happy));
    write("CharacterProfile", Posing(Place::Town, 2.6f, Hero, Waving(.2f), Calm));
    Studio evening = Near(Place::Valley, 8, 40);
    Put(evening, "Polka", "Idle0", .2f, {8, 0, -.3f}, 1.1f);
    write("SubMenu", evening);
    write("Gacha", Treasure(Place::Cave, -4, 46, Rarity::Rainbow));
    write("Shop", Market(Meifa, 6, 48));
}

void WriteAreaPictures() {
    // The names become file names; the last number is where along the place the picture is taken.
    const std::tuple<const char*, Place, float> areas[] = {{"Lulka", Place::Town, .5f},
                                                           {"Meadow", Place::Meadow, 2},
                                                           {"DragonboneWood", Place::Wood, 10},
                                                           {"TideCave", Place::Cave, -3},
                                                           {"DragonValley", Place::Valley, 10}};
    for (const auto& [name, place, x] : areas) {
        Studio studio = Near(place, x, 40);
        // The same tilt for all the areas, whatever their place.
        studio.Looks.x = 1;
        WriteBackdrop(BuiltIn + "icons/areas/" + name, studio.Shoot(512, 512));
    }
}

// Short screens show only the middle two fifths of their height.
void WriteJobPortraits() {
    // A row's position is its number in the file name, from Portrait1 for Jin to Portrait7 for
    // Knight, so a row put in between renames those after it. The style is how the weapon is held:
    // mace and katana share Swing with the swords.
    const std::tuple<Person, StyleNumber, Place, float> jobs[] = {
        {Armed(Jin, "Sword101"), Swing, Place::Town, 2.6f},
        {Armed(Hero, "Sword103"), Swing, Place::Meadow, 2},
        {Armed(Garo, "Shield202"), Shield, Place::Town, -12},
        {Armed(Mage, "Staff303"), Staff, Place::Cave, -4},
        {Armed(Leene, "Mace403"), Swing, Place::Town, 1},
        {Armed(Olga, "Bow502"), People::Bow, Place::Wood, 3},
        {Armed(Knight, "Katana602"), Swing, Place::Valley, 8}};
    for (int id = 0; const auto& [who, style, place, x] : jobs) {
        Studio studio = Spotlit(place, x, 48);
        Put(studio, who, StyleOf(style).Guard, Fighting, {x - .15f, 0, -.4f});
        // Of the 800 rows, short screens keep 240 to 560, so the tilt has to bring the figure's
        // important part into that band.
        studio.Looks.x = 10.3f;
        WriteBackdrop(BuiltIn + "icons/jobs/Portrait" + std::to_string(++id), studio.Shoot(1016, 800));
    }
}

// What it is about stands to the right: the screen writes on the left.
Picture Banner(Studio studio) {
    // Moving the eye left moves the scene right. The studio came by value, so the caller's own is
    // not changed.
    studio.Eye += vec3(-1.5f, -.2f, 0);
    Picture banner = studio.Shoot(1016, 400);
    // Darkens from the left to give the writing a calm ground: up to column 120 the tone covers
    // .7, at 400 it covers .35, and from 680 on the picture is untouched.
    for (int y = 0; y < banner.Height; ++y)
        for (int x = 0; x < banner.Width; ++x)
            banner(x, y) =
                mix(banner(x, y), Tone(0x12293a).Value, .7f * (1 - smoothstep(120.f, 680.f, float(x))));
    return banner;
}

void WriteBanners() {
    // Narrower than the same scenes have elsewhere, as a banner is only 400 high.
    constexpr float view = 25;
    WriteBackdrop(Banners + "Gacha/Weapons",
                  Banner(Armoury(Place::Cave, 2, view, {"Orb1202", "Sword104", "Bow503"})));
    WriteBackdrop(Banners + "Gacha/Dragon", Banner(Treasure(Place::Valley, 8, view, Rarity::Rainbow)));
    WriteBackdrop(Banners + "Gacha/Guild", Banner(Treasure(Place::Town, -11, view, Rarity::Silver)));
    WriteBackdrop(Banners + "Gacha/Tickets", Banner(Treasure(Place::Meadow, 5, view, Rarity::Gold)));
    // The first pair is spelt out to give the list its type, which the bare braces after it then
    // take. At 1500 high, the half that short screens show is rows 375 to 1125.
    for (const auto& [row, weapon] : {std::pair("503", "Bow503"), {"1202", "Orb1202"}, {"103", "Sword103"}})
        WriteBackdrop(Banners + "Gacha/Pickup" + row + ".png", Pedestal(weapon).Shoot(1016, 1500));
    WriteBackdrop(Banners + "Shop/Banner/Meifa", Banner(Market(Meifa, 6, view)));
    WriteBackdrop(Banners + "Shop/Banner/Toto", Banner(Kitchen(view)));
    WriteBackdrop(Banners + "Shop/Banner/Guild", Banner(Market(Olga, -11, view)));
    WriteBackdrop(Banners + "Shop/Banner/Sedo", Banner(NightMarket(view)));
    const auto thumbnail = [](const char* name, const Studio& studio) {
        WriteBackdrop(Banners + "Shop/Thumbnail/" + name, studio.Shoot(336, 336));
    };
    thumbnail("StarterSet", Treasure(Place::Meadow, 5, 28, Rarity::Gold));
    Studio knight = Posing(Place::Town, 6, Knight, Waving(.2f), Happy);
    // The point is where Posing has put the knight, raised by .85; it has to follow if the 6 above
    // changes.
    knight.Frame({6, .85f, -.4f}, 1);
    thumbnail("KnightSet", knight);
    thumbnail("KitchenSet", Kitchen(28));
    Studio welcome = Near(Place::Town, 2, 50);
    Put(welcome, Olga, Waving(.2f), Happy, {1.3f, 0, 0});
    Put(welcome, TreasureBox(Rarity::Gold, 0).Smoothed(), {2.6f, 0, -.2f}, 1, 20);
    WriteBackdrop(Banners + "LoginBonus/Welcome", welcome.Shoot(920, 1200));
}

// Nothing outside can name these functions, so a new writer needs an entry here to be run.
const Work s_title(&WriteTitle), s_cards(&WriteMenuCards), s_areas(&WriteAreaPictures),
    s_jobs(&WriteJobPortraits), s_banners(&WriteBanners);

}

}
