/*
 * Builds the table of named effects from a few reusable layers and sprays. Small makers such as
 * Flash, Shockwave and Rising give single pieces, others such as Slash, Hit and Blast give whole
 * effects, and the Add functions store them by name in the one map that MakeAll fills and All
 * keeps. An Add function may read what an earlier one stored, so the order in MakeAll matters.
 * Loops changes what a spray's count means: a single burst without it, a number per second with
 * it.
 */
#include "tools/models/effects/Effect.h"
#include "tools/models/kit/Shapes.h"
#include "tools/models/things/Things.h"

namespace Models::Effects {

namespace {

constexpr int White = 0xffffff, Healing = 0x6af090, Dust = 0xf4e4c4, Warning = 0xff4838;
// Indexed by Element, so the order must be that of the enum, as in ElementNames and ElementColors.
// A new element needs an entry in each.
constexpr Mote MoteOf[] = {Mote::Star, Mote::Flame, Mote::Drop, Mote::Leaf, Mote::Star, Mote::Bubble};

// Before the body that it is shown on.
const vec3 InFront(0, 0, -.6f);

// Size is the final one: with 1.5 the burst opens from .6 to 1.5 while it turns by 20 degrees.
Layer Flash(int color, float size, vec3 place, float start = 0) {
    return {.Shape = Burst(color),
            .Start = start,
            .Seconds = .24f,
            .Size = vec3(size * .4f),
            .EndSize = vec3(size),
            .Place = place,
            .EndTurn = {0, 0, 20}};
}

// Starts .3 wide whatever the final size, so a larger ring also runs faster. The height stays at
// 1, as the ring only spreads over the ground.
Layer Shockwave(int color, float size, float start = 0) {
    return {.Shape = Ring(color),
            .Start = start,
            .Seconds = .45f,
            .Size = {.3f, 1, .3f},
            .EndSize = {size, 1, size}};
}

// Shoots up more than it widens: .6 by 2.2 starts at .42 by .44.
Layer Column(int color, float wide, float high, float seconds) {
    return {.Shape = Pillar(color),
            .Seconds = seconds,
            .Size = {wide * .7f, high * .2f, wide * .7f},
            .EndSize = {wide, high, wide}};
}

// EndSize is left out and so takes the value of Size: the circle only turns. Loops pass false for
// fades to keep it lit from one round to the next.
Layer Circle(int color, float size, float seconds, bool fades) {
    return {.Shape = MagicCircle(color),
            .Seconds = seconds,
            .Size = {size, 1, size},
            .EndTurn = {0, 60, 0},
            .Fades = fades};
}

// From all around a body that stands at the origin.
Spray Rising(Mote mote, int color, int count, float size = .22f) {
    // After the size come life, speed, spread, gravity, place and area. The other sprays without
    // field names follow the same order, so a new field in the middle of Spray would shift their
    // values.
    return {mote, color, count, size, .8f, 1.1f, 8, 0, {0, .5f, -.35f}, {.55f, .45f, .1f}};
}

// Sweeps from 55 down to -22 degrees, 77 in all, while it grows a little. It is flatter than wide,
// and the depth stays at 1.
Effect Slash(int color, float size) {
    return {{{.Shape = Crescent(color),
              .Seconds = .28f,
              .Size = vec3(size * .9f, size * .75f, 1),
              .EndSize = vec3(size * 1.15f, size * .85f, 1),
              .Place = {.25f, .85f, -.5f},
              .Turn = {0, 0, 55},
              .EndTurn = {0, 0, -22}}}};
}

Effect Whirl(int color) {
    // Tipped by 90 degrees about x, the blades lie level, so the turn about y below sweeps them
    // around the body.
    const Mesh blades = Crescent(color).Turned({90, 0, 0}).Circled(2);
    return {{{.Shape = blades,
              .Seconds = .42f,
              .Size = vec3(1),
              .EndSize = vec3(1.9f),
              .Place = Up * .7f,
              .EndTurn = {0, 400, 0}},
             Shockwave(color, 1.8f, .1f)}};
}

// The light version of Blast: half the flash, 7 motes instead of 16, and no ring on the ground.
Effect Hit(Element element) {
    const int color = ElementColors[element];
    return {{Flash(color, .75f, InFront)}, {{MoteOf[element], color, 7, .2f, .4f, 3.5f, 180, 4, InFront}}};
}

// What a great skill does at its target's feet.
Effect Blast(Element element) {
    const int color = ElementColors[element];
    const vec3 middle = InFront + Up * .6f;
    // Grows out of the ground, from almost no height to 1.3 times its size: 1.35 starts .945 wide
    // and ends 1.35 wide and 1.755 high.
    const auto erupting = [](Mesh shape, float size) {
        return Layer{.Shape = std::move(shape),
                     .Seconds = .6f,
                     .Size = {size * .7f, .1f, 1},
                     .EndSize = {size, size * 1.3f, 1},
                     .Place = InFront};
    };
    // Each element starts with this ring, flash and spray, and the switch then adds its own. The
    // spray must come first, since Fire replaces Sprays[0].
    Effect blast{{Shockwave(color, 2), Flash(color, 1.5f, middle + InFront * .2f)},
                 {{MoteOf[element], color, 16, .3f, .7f, 5.5f, 55, 9, middle}}};
    std::vector<Layer>& layers = blast.Layers;
    switch (element) {
        case Normal:
            layers.push_back(erupting(Shards(0xb08050), 1));
            blast.Sprays.push_back({Mote::Puff, Dust, 9, .6f, .6f, 2, 85, 0, InFront + Up * .2f});
            break;
        case Fire:
            layers.push_back(Column(color, .75f, 3, .6f));
            // Replaces the common spray instead of joining it: a narrow spread of 16 and no
            // gravity let the flames climb, where the motes of the others fly wide and fall.
            blast.Sprays[0] = {Mote::Flame, color, 16, .7f, .6f, 3.2f, 16, 0, middle, {.55f, .3f, .1f}};
            blast.Sprays.push_back(
                {Mote::Flame, 0xffd040, 10, .45f, .55f, 2.4f, 16, 0, middle + InFront * .1f, {.4f, .3f, 0}});
            break;
        case Water:
            layers.insert(layers.end(), {erupting(Shards(color), 1.35f), Shockwave(color, 1.4f, .18f)});
            break;
        case Wind:
            layers.push_back({.Shape = Whirlwind(color),
                              .Seconds = .75f,
                              .Size = {.6f, 1, .6f},
                              .EndSize = {1.3f, 2.8f, 1.3f},
                              .EndTurn = {0, 900, 0}});
            break;
        case Light:
            layers.push_back(Column(color, .7f, 6, .6f));
            // The stars fall one after another, each from 1.2 further left: their starts are 0,
            // .12 and .225 s. The last lands at .575 s, just before the column is gone at .6.
            for (const float x : {-.7f, .1f, .8f})
                layers.push_back({.Shape = Star(color),
                                  .Start = (x + .7f) * .15f,
                                  .Seconds = .35f,
                                  .Size = vec3(.4f),
                                  .Place = {x - 1.2f, 3.6f, -.7f},
                                  .EndPlace = {x, .3f, -.7f},
                                  .EndTurn = {0, 0, -200}});
            break;
        case Dark:
            // The bubble is scaled to 1.12 so that its coloured edge shows around the dark disc.
            layers.push_back(
                {.Shape = Disc(vec2(1), 0x180828, Tone(0x582898, .85f), 24) + Bubble(color).Scaled(1.12f),
                 .Seconds = .6f,
                 .Size = vec3(.3f),
                 .EndSize = vec3(1.1f),
                 .Place = middle});
            break;
    }
    return blast;
}

// Names are the kind followed by the element, such as HitFire or BoltDark, so a new element gets
// its whole set from here.
void AddElemental(std::map<std::string, Effect>& all, Element element) {
    const int color = ElementColors[element];
    const std::string name = ElementNames[element];
    all["Hit" + name] = Hit(element);
    all["Blast" + name] = Blast(element);
    all["Slash" + name] = Slash(color, 1.6f);
    all["Spark" + name] = {{{.Shape = Glow(color),
                             .Seconds = .3f,
                             .Size = vec3(.2f),
                             .EndSize = vec3(.55f),
                             .Place = {.75f, .85f, -.5f}}}};
    all["Charge" + name] = {{Circle(color, 1, .7f, false)}, {Rising(Mote::Dot, color, 22, .16f)}, true};
    // The comet stays lit and the motes are left behind along its path. With 36 a second that live
    // .3 s at most, no more than about 11 trail it at once.
    all["Bolt" + name] = {
        {{.Shape = Comet(color), .Size = vec3(.22f), .Place = InFront * .5f, .Fades = false}},
        {{.Picture = MoteOf[element],
          .Color = color,
          .Count = 36,
          .Size = .17f,
          .Life = .3f,
          .Speed = .7f,
          .Trails = true}},
        true};
}

// It neither moves nor grows by itself; whoever fires it has to move it. With spin 0 both turns
// are equal, and no rotation curve is written.
Effect Flying(Mesh shape, float size, float spin = 0) {
    return {{{.Shape = std::move(shape),
              .Size = vec3(size),
              .Place = InFront * .5f,
              .EndTurn = {0, 0, -spin},
              .Fades = false}},
            {},
            true};
}

void AddWeaponEffects(std::map<std::string, Effect>& all) {
    all["Swing"] = Slash(0x68b0ff, 1.2f);
    all["Whirl"] = Whirl(ElementColors[Water]);
    all["Arrow"] = Flying(Arrow(0xf2604e), .5f);
    all["ArrowWind"] = Flying(Arrow(ElementColors[Wind]), .8f);
    all["ArrowLight"] = Flying(Arrow(ElementColors[Light]), .9f);
    all["Bullet"] = Flying(Comet(0xffb848).Scaled({1.5f, .6f, 1}), .12f);
    // A full turn in each round of .3 s, so the page is back at its first angle when the loop
    // starts again.
    all["Page"] = Flying(Glow(0x68b0ff) + Fan(StarEdge(2, .8f, .65f), White, 0xfff3d6), .3f, 360);
    all["Notes"] = {{},
                    {{.Picture = Mote::Note,
                      .Color = 0xff7fc0,
                      .Count = 24,
                      .Size = .34f,
                      .Life = .3f,
                      .Speed = 1,
                      .Trails = true}},
                    true};
    all["Song"] = {{Shockwave(Healing, 2.4f)},
                   {{Mote::Note, 0xff7fc0, 5, .36f, .8f, 1.6f, 60, 0, {0, 1, -.5f}},
                    {Mote::Note, 0x48d8c8, 5, .3f, .8f, 1.6f, 60, 0, {0, 1, -.5f}}}};
    all["Spores"] = {{}, {{Mote::Puff, 0xd8e860, 12, .45f, .6f, 1.8f, 100, 0, {.7f, .8f, -.5f}}}};
    all["Blessing"] = {{Circle(0xfff0a0, 1.5f, .6f, true), Shockwave(0xfff0a0, 3)}};
    all["Heal"] = {{Shockwave(Healing, 1), Column(Healing, .6f, 2.2f, .7f)},
                   {Rising(Mote::Cross, Healing, 8, .26f), Rising(Mote::Star, White, 6)}};
    all["Boost"] = {{Shockwave(0xffa040, 1), Column(0xffa040, .6f, 2.2f, .6f)},
                    {Rising(Mote::Rise, 0xffa040, 8, .32f)}};
    all["Guard"] = {{{.Shape = Bubble(0x68c8ff),
                      .Seconds = .6f,
                      .Size = vec3(.4f),
                      .EndSize = vec3(1.15f),
                      .Place = InFront + Up * .85f},
                     Shockwave(0x68c8ff, 1.2f)}};
    // The smaller ring follows .15 s later, so the two read as waves from one centre.
    all["Menace"] = {{Shockwave(Warning, 3), Shockwave(Warning, 2, .15f)}};
    // A unit wide, for the ground that a heavy blow will strike.
    all["Danger"] = {{{.Shape = Zone(Warning), .Seconds = .7f, .Fades = false},
                      {.Shape = Ring(Warning), .Seconds = .7f, .Size = {1, 1, 1}, .EndSize = {.1f, 1, .1f}}},
                     {},
                     true};
    // Closes from 1.2 to .5. As it fades at both ends of the round, the jump back to the wide ring
    // is not seen.
    all["Threat"] = {
        {{.Shape = Ring(Warning), .Seconds = .5f, .Size = {1.2f, 1, 1.2f}, .EndSize = {.5f, 1, .5f}}},
        {},
        true};
}

// Each has a flash with which it begins, and a ring that closes as it ends.
void AddEnchantments(std::map<std::string, Effect>& all) {
    // Stores three effects for each name: the lasting one, and NAMEBegins and NAMEEnds, which play
    // once. Loops is set here, so callers pass only layers and sprays.
    const auto add = [&](const std::string& name, int color, Effect lasting) {
        lasting.Loops = true;
        all[name] = std::move(lasting);
        all[name + "Begins"] = {{Flash(color, 1.3f, InFront + Up * .7f), Shockwave(color, 1.3f)}};
        // Shrinks from 1 to .15 while it climbs to .9, as if it were drawn up off the body.
        all[name + "Ends"] = {{{.Shape = Ring(color),
                                .Seconds = .4f,
                                .Size = {1, 1, 1},
                                .EndSize = {.15f, 1, .15f},
                                .EndPlace = Up * .9f}}};
    };
    const auto rising = [&](const char* name, Mote mote, int color, int count, float size) {
        add(name, color, {{}, {Rising(mote, color, count, size)}});
    };
    rising("Might", Mote::Rise, 0xff7048, 4, .32f);
    rising("Wisdom", Mote::Rise, 0xb078ff, 4, .32f);
    rising("Mending", Mote::Cross, Healing, 4, .24f);
    rising("Spring", Mote::Drop, 0x58c0ff, 4, .24f);
    rising("Poison", Mote::Bubble, 0xb858e0, 6, .22f);
    rising("Burn", Mote::Flame, ElementColors[Fire], 9, .32f);
    add("Haste", ElementColors[Wind],
        {{},
         {{Mote::Leaf,
           ElementColors[Wind],
           7,
           .16f,
           .5f,
           .8f,
           60,
           0,
           {0, .15f, -.2f},
           {.3f, 0, .1f},
           0,
           true}}});
    add("Twinkle", 0xfff0a0,
        {{}, {{Mote::Star, 0xfff0a0, 3, .24f, .7f, .25f, 20, 0, {0, .6f, -.5f}, {.5f, .35f, 0}}}});
    // Fades is left on although this loops, so the bubble pulses: it is invisible whenever its
    // size jumps from 1.08 back to 1.
    add("Barrier", 0x68c8ff,
        {{{.Shape = Bubble(0x68c8ff),
           .Seconds = 1.6f,
           .Size = vec3(1),
           .EndSize = vec3(1.08f),
           .Place = InFront + Up * .85f}}});
    Effect stun;
    // The stars stand 120 degrees apart and make one full turn a second, so each round ends where
    // it began. The star is moved after it is scaled; the other way round, .42 would shrink to
    // about .055 and the stars would crowd together.
    for (const float round : {0, 120, 240})
        stun.Layers.push_back({.Shape = Star(ElementColors[Light]).Scaled(.13f).Moved({0, 0, -.42f}),
                               .Seconds = 1,
                               .Turn = {0, round, 0},
                               .EndTurn = {0, round + 360, 0},
                               .Fades = false});
    add("Stun", ElementColors[Light], std::move(stun));
}

// What stays on a unit that shows a feeling.
void AddFeelings(std::map<std::string, Effect>& all) {
    // Counts are per second here: one Snore a second that lives up to 1.8 s shows one or two at a
    // time.
    const auto lasting = [&](const char* name, Spray spray) { all[name] = {{}, {spray}, true}; };
    const vec3 face(.05f, 1.2f, -.4f);
    lasting("Joy", {Mote::Star, 0xffdc40, 6, .3f, .6f, .9f, 70, 0, face + Up * .4f, {.55f, .1f, 0}});
    lasting("Tune", {Mote::Note, 0xff7fc0, 3, .26f, 1, .6f, 40, 0, face + Up * .3f, {.55f, .1f, 0}});
    lasting("Tears", {Mote::Drop, 0x78d0ff, 12, .11f, .55f, 1.7f, 65, 7, face, {.2f, 0, 0}});
    lasting("Steam", {Mote::Puff, 0xffb0a0, 7, .24f, .5f, 1.2f, 50, 0, face + Up * .35f, {.25f, 0, 0}});
    lasting("Snore", {Mote::Snore, 0x9ac0ff, 1, .3f, 1.8f, .35f, 15, 0, {.45f, 1.1f, -.4f}});
    lasting("Leaves", {Mote::Leaf, 0x8fd060, 6, .14f, .55f, 1.8f, 40, 6, {.45f, .3f, -.4f}});
    // What sticks to a character is flattened as the character is.
    all["Rod"] = {
        {{.Shape = FishingRod(), .Size = {1, 1, 2}, .Fades = false, .Kind = Shader::Unit}}, {}, true};
    // Borrows the spray of Twinkle, so AddEnchantments must have run. Otherwise the lookup would
    // add an empty Twinkle, and the ripples would lack their glitter.
    all["Ripples"] = {
        {{.Shape = Ring(0xc8f6ff), .Seconds = 1.8f, .Size = {.1f, 1, .1f}, .EndSize = {.75f, 1, .62f}}},
        {all["Twinkle"].Sprays},
        true};
}

// What drifts through a whole area.
void AddAir(std::map<std::string, Effect>& all) {
    // Eight a second that live up to 6 s make at most about 48 in the air, scattered over an area
    // 19 wide.
    const auto drifting = [&](const char* name, Mote mote, int color, float size, float gravity,
                              float height) {
        all[name] = {
            {}, {{mote, color, 8, size, 6, .35f, 180, gravity, {0, height, 3}, {19, 1.4f, 7}}}, true};
    };
    drifting("Petals", Mote::Leaf, 0xffc8dc, .13f, .12f, 3.2f);
    drifting("FallingLeaves", Mote::Leaf, 0xff9a40, .17f, .12f, 3.2f);
    drifting("Fireflies", Mote::Dot, 0xe8ff90, .13f, 0, 1.6f);
    // The slightly negative gravity lets these float upwards.
    drifting("Glimmer", Mote::Star, 0x9fe8ff, .16f, -.03f, 1.6f);
    all["Gulls"] = {{}, {{Mote::Gull, White, 1, 1.1f, 12, .5f, 180, 0, {6, 9, 38}, {22, 3, 6}}}, true};
}

std::map<std::string, Effect> MakeAll() {
    std::map<std::string, Effect> all;
    // Written out by hand, so a new Element has to be added here as well.
    for (const Element element : {Normal, Fire, Water, Wind, Light, Dark}) AddElemental(all, element);
    AddWeaponEffects(all);
    AddEnchantments(all);
    AddFeelings(all);
    AddAir(all);
    all["Dust"] = {{}, {{Mote::Puff, Dust, 2, .2f, .35f, .5f, 60, 0, Up * .05f}}};
    all["Puff"] = {{Shockwave(White, 1.1f)},
                   {{Mote::Puff, White, 11, .6f, .5f, 1.7f, 110, 0, {0, .35f, -.3f}, vec3(.25f)},
                    {Mote::Star, 0xffdc40, 5, .24f, .6f, 3.5f, 50, 7, {0, .5f, -.6f}}}};
    // A boss has fallen.
    all["Downfall"] = {{Column(0xfff0a0, 1.3f, 6, 1.1f), Shockwave(0xfff0a0, 3.4f),
                        Shockwave(White, 2.4f, .2f), Flash(White, 2.6f, InFront * 2.f + Up)},
                       {{Mote::Star, 0xffdc40, 26, .38f, 1.1f, 6, 60, 7, InFront * 2.f + Up * .8f},
                        {Mote::Puff, Dust, 14, .9f, .8f, 3, 95, 0, InFront + Up * .2f, vec3(.6f, 0, .2f)}}};
    return all;
}

}

const std::map<std::string, Effect>& All() {
    // Made on the first call and then kept, so references into it stay valid until the program
    // ends.
    static const std::map<std::string, Effect> all = MakeAll();
    return all;
}

}
