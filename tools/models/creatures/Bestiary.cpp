/*
 * Shapes creatures from soft blobs and small hard parts, and turns each kind into a finished model
 * the first time it is asked for. A maker places the joints, adds the blobs that melt into one
 * skin, and then sets eyes, marks and other details. Eyes and marks are found by walking out
 * through the skin, so they must come after the last blob. A table holds each kind's maker and,
 * once made, its model, which later callers share by reference. Creatures look towards negative z,
 * with their left at positive x.
 */
#include <mutex>

#include "tools/models/creatures/Clay.h"
#include "tools/models/kit/Shapes.h"

namespace Models::Creatures {

namespace {

constexpr int Ivory = 0xfff3d6;

// Overwrites Moves and Facing. The legs go front left, front right, back left, back right, so the
// joints from FrontLeft on must keep that order. A paw's middle is .8 radii up and its half height
// is 1.1 * .75 = .825 radii, so the sole meets the ground at 0.
void AddLegs(Creature& creature, float x, vec2 frontAndBack, float y, float radius, int fur, int paw) {
    creature.Moves = Gait::FourLegs;
    creature.Facing = 50;
    for (int i = 0; i < 4; ++i) {
        const vec3 top(i % 2 ? -x : x, y, frontAndBack[i / 2]);
        const int bone = FrontLeft + i;
        creature.Places[bone] = top;
        creature.Add(
            {{top, {top.x, radius, top.z + .02f}, vec2(i < 2 ? 1.35f : 1.7f, .85f) * radius, fur, bone},
             Lump({top.x, radius * .8f, top.z - .03f}, radius * 1.1f, paw, bone, {1, .75f, 1.25f}, .03f)});
    }
}

// The flat skirt at the foot has a melt of .12, so it flows into the body instead of meeting it in
// a crease.
Creature Slime() {
    Creature slime{.Moves = Gait::Hops, .Facing = 25, .Cell = .04f, .Triangles = 700};
    const vec3 middle(0, .3f, 0);
    slime.Places[Trunk] = middle;
    slime.Places[Chest] = {0, .45f, 0};
    slime.Places[Skull] = {0, .62f, 0};
    slime.Add({Lump(middle, .42f, 0x4cc6f2, Trunk, {1.08f, .82f, 1.05f}),
               Lump({0, .1f, 0}, .5f, 0x35a5e8, Trunk, {1, .26f, 1}, .12f),
               Lump({.47f, .07f, -.2f}, .1f, 0x35a5e8), Lump({-.5f, .06f, -.1f}, .09f, 0x35a5e8)});
    slime.Stains = {Lump({0, .72f, -.05f}, .26f, 0x8fe4ff)};
    slime.AddEyes(middle, {.42f, .12f, -1}, .068f, 0x23508f, false, Trunk);
    slime.AddMark(middle, {0, -.08f, -1}, {.04f, .026f}, 0x7a2a4a, Trunk);
    for (const float side : {-1, 1})
        slime.AddMark(middle, {side * .75f, -.13f, -1}, {.055f, .03f}, 0xffa9c6, Trunk);
    slime.AddMark(middle, {-.55f, .85f, -.75f}, {.085f, .045f}, 0xffffff, Trunk);
    // The leaf is mirrored while it is still at the middle, and the pair is then moved to the
    // stalk's end. Mirrored after the move, the two would lie about the body's middle and not the
    // stalk's.
    const Mesh leaves =
        Ball({.09f, 0, 0}, {.1f, .04f, .05f}, 0x86d655, 8).Turned({0, 0, 25}).WithMirrorImage();
    slime.Hard = (Horn({0, .6f, 0}, {0, .74f, 0}, {.04f, .8f, 0}, {.018f, .014f}, 0x5fb04a, 5, 3) +
                  leaves.Moved({.04f, .8f, 0}))
                     .On(Skull);
    return slime;
}

// A wolf, or a tame one with hanging ears and a scarf.
Creature Hound(int fur, int dark, bool tame) {
    // Tame also enlarges the head from .25 to .28 and the eyes from .052 to .06, and drops the
    // angry brows, the fangs and the pale tufts at the cheeks.
    constexpr int pale = 0xf6f0e6;
    Creature hound{.Triangles = 1200};
    const vec3 head(0, .8f, -.42f);
    hound.Places[Trunk] = hound.Places[Chest] = {0, .5f, 0};
    hound.Places[Skull] = {0, .65f, -.3f};
    hound.Places[Tail] = {0, .56f, .42f};
    hound.Places[TailJoint] = {0, .72f, .62f};
    // Setting TailEnd is what makes Finished add the joints behind Tail. The last blob below is
    // bound to TailTip and needs them.
    hound.TailEnd = {0, 1.02f, .72f};
    hound.Add({{{0, .52f, -.15f}, {0, .5f, .3f}, {.23f, .17f}, fur},
               Lump({0, .56f, -.28f}, .24f, pale),
               Lump(head, tame ? .28f : .25f, fur, Skull, {1.1f, .92f, 1}),
               {{0, .73f, -.58f}, {0, .71f, -.77f}, {.115f, .07f}, pale, Skull},
               {{0, .56f, .42f}, {0, .76f, .66f}, {.05f, .13f}, fur, Tail},
               {{0, .76f, .66f}, {0, 1.02f, .72f}, {.13f, .025f}, pale, TailTip}});
    AddLegs(hound, .13f, {-.2f, .3f}, .42f, .07f, fur, pale);
    hound.Stains = {{{0, .8f, -.05f}, {0, .7f, .35f}, {.15f, .1f}, dark},
                    Lump({0, .6f, -.52f}, .17f, pale, 0, {1.7f, 1, 1})};
    for (const float side : {-1, 1}) {
        const vec3 mirror(side, 1, 1);
        // These ears run from y .98 down to .74; the wild ones further on stand, from .97 up to
        // 1.2.
        if (tame) {
            hound.Add({{mirror * vec3(.24f, .98f, -.4f),
                        mirror * vec3(.37f, .74f, -.42f),
                        {.07f, .09f},
                        dark,
                        Skull,
                        vec3(1),
                        .02f}});
            continue;
        }
        hound.Add(
            {{mirror * vec3(.15f, .97f, -.38f),
              mirror * vec3(.22f, 1.2f, -.36f),
              {.1f, .03f},
              dark,
              Skull,
              {1, 1, .7f},
              .03f},
             {mirror * vec3(.2f, .72f, -.4f), mirror * vec3(.35f, .66f, -.32f), {.09f, .025f}, pale, Skull}});
        hound.Hard +=
            Spike(mirror * vec3(.05f, .67f, -.76f), mirror * vec3(.05f, .59f, -.77f), .02f, 0xffffff)
                .On(Skull);
    }
    hound.AddEyes(head, {.55f, .25f, -1}, tame ? .06f : .052f, tame ? 0x7a4a2c : 0xffc53a, !tame);
    hound.Hard += Ball({0, .75f, -.83f}, {.045f, .034f, .034f}, 0x2a2230, 6).On(Skull);
    if (tame)
        hound.Hard += Ball({0, .63f, -.74f}, {.035f, .045f, .025f}, 0xff8fa0, 6).On(Skull) +
                      Hoop(.25f, .045f, 0xf0604a).Turned({-35, 0, 0}).Moved({0, .6f, -.29f}).On(Trunk);
    return hound;
}

Creature Goblin() {
    constexpr int skin = 0x8cc653, cap = 0xe2503f;
    Creature goblin{.Cell = .026f, .Triangles = 1300};
    const vec3 head(0, .8f, -.02f);
    goblin.Places[Trunk] = {0, .3f, 0};
    goblin.Places[Chest] = {0, .5f, 0};
    goblin.Places[Skull] = {0, .6f, 0};
    // The order of the blobs counts, since each melts into what came before it. The cap's small
    // melt of .01 leaves a clear rim.
    goblin.Add({Lump(head, .26f, skin, Skull, {1.15f, .92f, 1}),
                {{0, .5f, 0}, {0, .34f, -.01f}, {.13f, .17f}, 0xa9683c},
                {{0, .77f, -.25f}, {0, .73f, -.35f}, {.05f, .04f}, 0x9fd062, Skull, vec3(1), .03f},
                Lump({0, .96f, .03f}, .25f, cap, Skull, {1.08f, .55f, 1}, .01f),
                {{0, 1.02f, .06f}, {-.14f, 1.22f, .2f}, {.16f, .03f}, cap, Skull}});
    for (const float side : {-1, 1}) {
        // Adding 2 to an arm's joint gives the leg on the same side, which holds only while the
        // joints keep their order.
        const int arm = side > 0 ? FrontLeft : FrontRight, leg = arm + 2;
        const vec3 mirror(side, 1, 1);
        goblin.Places[arm] = mirror * vec3(.14f, .53f, 0);
        goblin.Places[leg] = mirror * vec3(.09f, .25f, 0);
        goblin.Add(
            {{mirror * vec3(.27f, .82f, 0),
              mirror * vec3(.56f, .95f, .05f),
              {.1f, .028f},
              skin,
              Skull,
              {1, 1, .6f},
              .03f},
             {goblin.Places[arm], mirror * vec3(.28f, .4f, -.08f), {.05f, .045f}, skin, arm, vec3(1), .03f},
             Lump(mirror * vec3(.3f, .38f, -.11f), .068f, skin, arm, vec3(1), .02f),
             {goblin.Places[leg], mirror * vec3(.11f, .07f, 0), {.06f, .045f}, skin, leg, vec3(1), .02f},
             Lump(mirror * vec3(.12f, .05f, -.05f), .075f, 0x6b4530, leg, {1, .7f, 1.5f}, .02f)});
    }
    goblin.AddEyes(head, {.5f, .02f, -1}, .055f, 0xffd23e, true);
    goblin.AddMark(head, {0, -.58f, -1}, {.1f, .032f}, 0x5a1f2c);
    // The lift of .012 holds this spot in front of the mouth, which it overlaps.
    goblin.AddMark(head, {.2f, -.52f, -1}, {.018f, .024f}, 0xffffff, Skull, .012f);
    // Shaded before it is moved, since the colour comes from the flame's own height: orange at 0,
    // yellow at .25. After the move its y would be above .6, and the mix would shoot far past
    // yellow.
    const Mesh flame = Lathe({{0, -.04f}, {.09f, .03f}, {.06f, .13f}, {0, .26f}}, 0, 7)
                           .Smoothed()
                           .Shaded([](const Vertex& vertex) {
                               return mix(Rgb(0xff6a2a), Rgb(0xffe860), vertex.Place.y * 4);
                           });
    goblin.Hard =
        Horn({.3f, .3f, -.08f}, {.33f, .48f, -.2f}, {.38f, .66f, -.33f}, {.025f, .055f}, 0xb98550, 6, 3)
            .On(FrontLeft);
    goblin.Flat += flame.Moved({.38f, .67f, -.33f}).On(FrontLeft);
    return goblin;
}

Creature Bat() {
    constexpr int fur = 0x7a5cb8, dark = 0x4a3578;
    Creature bat{.Moves = Gait::Flies, .Facing = 22, .Cell = .025f, .Triangles = 800};
    // Head and body are one ball, so the three middle joints share its centre and the face is
    // bound to Trunk. The wings take the joints that are arms elsewhere.
    const vec3 head(0, .85f, 0);
    bat.Places[Trunk] = bat.Places[Chest] = bat.Places[Skull] = head;
    bat.Add({Lump(head, .24f, fur, Trunk, {1.05f, .95f, 1})});
    bat.Stains = {Lump({0, .62f, -.14f}, .15f, 0xcdb6ee)};
    for (const float side : {-1, 1}) {
        const vec3 mirror(side, 1, 1);
        bat.Add({{mirror * vec3(.13f, 1.02f, 0),
                  mirror * vec3(.22f, 1.3f, 0),
                  {.1f, .028f},
                  fur,
                  Trunk,
                  {1, 1, .65f},
                  .03f},
                 Lump(mirror * vec3(.09f, .6f, 0), .045f, dark)});
        bat.Stains.push_back(Lump(mirror * vec3(.17f, 1.13f, -.06f), .05f, 0xff9fc0, 0, {.8f, 1.7f, 1}));
        // The tips go from the outermost to the one nearest the body, because the web is spanned
        // between neighbours in this order.
        bat.AddWing(mirror * vec3(.2f, .87f, .04f), mirror * vec3(.48f, 1.16f, .06f),
                    {{side * .88f, 1.02f, 0}, {side * .72f, .74f, 0}, {side * .45f, .66f, 0}}, 0xc06ab8, dark,
                    side > 0 ? FrontLeft : FrontRight);
        bat.Hard +=
            Spike(mirror * vec3(.045f, .775f, -.225f), mirror * vec3(.045f, .7f, -.23f), .018f, 0xffffff)
                .On(Trunk);
    }
    bat.AddEyes(head, {.45f, .12f, -1}, .055f, 0xff5d6c, true, Trunk);
    bat.AddMark(head, {0, -.3f, -1}, {.07f, .018f}, 0x2a1c2c, Trunk);
    return bat;
}

Creature Mushroom() {
    constexpr int stem = 0xfbe9c8;
    Creature mushroom{.Facing = 25, .Cell = .035f};
    mushroom.Places[Trunk] = {0, .2f, 0};
    mushroom.Places[Chest] = {0, .5f, 0};
    mushroom.Places[Skull] = {0, .6f, 0};
    // The flat brim comes first, and the dome melts into it with .16, which rounds the cap without
    // a crease.
    mushroom.Add({{{0, .3f, 0}, {0, .6f, 0}, {.25f, .2f}, stem},
                  Lump({0, .82f, .04f}, .5f, 0xee5140, Skull, {1, .42f, 1}, .03f),
                  Lump({0, .92f, .04f}, .32f, 0xf4694a, Skull, {1, .8f, 1}, .16f)});
    for (const float side : {-1, 1}) {
        const int arm = side > 0 ? FrontLeft : FrontRight;
        mushroom.Places[arm] = {side * .22f, .4f, 0};
        mushroom.Places[arm + 2] = {side * .15f, .2f, 0};
        mushroom.Add(
            {Lump({side * .15f, .06f, -.06f}, .1f, 0xd9b488, arm + 2, {1, .7f, 1.3f}, .03f),
             {mushroom.Places[arm], {side * .38f, .33f, -.1f}, {.05f, .06f}, stem, arm, vec3(1), .03f}});
    }
    // Two rings of five spots. Their offsets .25 and .35 differ by half the step of .2, so the
    // spots of one ring sit between those of the other. The second ring points more steeply
    // upwards and has the larger spots.
    for (int i = 0; i < 10; ++i)
        mushroom.AddMark({0, .82f, .04f}, OnGround(Round(i / 5.f + (i < 5 ? .25f : .35f)), i < 5 ? .24f : 1),
                         vec2(i < 5 ? .055f : .085f), Ivory);
    mushroom.AddEyes({0, .39f, 0}, {.48f, 0, -1}, .05f, 0xb5532e, true, Trunk);
    mushroom.AddMark({0, .26f, 0}, {0, 0, -1}, {.055f, .04f}, 0x6a2434, Trunk);
    return mushroom;
}

// In the flesh, or only its bones around a dark core.
Creature Dragon(int skin, int belly, int wing, bool bones) {
    // With bones set, skull, limbs and tail keep the skin colour, while trunk and neck become the
    // dark core. The head moves up and forward, and belly colours the horns instead of the stains
    // underneath. Triangles limits the soft skin only; ribs and teeth come on top of it.
    Creature dragon{.Facing = 42, .Triangles = bones ? 2000u : 1600u};
    const vec3 head = bones ? vec3(0, 1.12f, -.24f) : vec3(0, .92f, -.1f);
    const float skull = bones ? .2f : .27f, span = bones ? 1.35f : 1;
    const int core = bones ? 0x40335c : skin;
    dragon.Places[Trunk] = {0, .3f, 0};
    dragon.Places[Chest] = {0, .55f, 0};
    dragon.Places[Skull] = {0, .68f, 0};
    dragon.Places[Tail] = {0, .25f, .2f};
    dragon.Places[TailJoint] = {-.08f, .15f, .48f};
    dragon.TailEnd = {-.26f, .34f, .74f};
    dragon.Add({{{0, .58f, 0}, {0, .34f, 0}, {.16f, .25f}, core},
                {{0, .6f, 0}, head, {.11f, .08f}, core, Skull},
                Lump(head, skull, skin, Skull, {1.08f, .92f, 1}),
                {head + vec3(0, -.08f, -.16f),
                 head + vec3(0, -.09f, bones ? -.4f : -.28f),
                 bones ? vec2(.11f, .07f) : vec2(.14f, .115f),
                 skin,
                 Skull,
                 {1.2f, .85f, 1}},
                {{0, .25f, .15f}, {-.1f, .13f, .52f}, {.15f, .08f}, skin, Tail},
                {{-.1f, .13f, .52f}, {-.26f, .34f, .74f}, {.08f, .028f}, skin, TailTip}});
    if (!bones)
        dragon.Stains = {Lump({0, .38f, -.2f}, .19f, belly, 0, {1, 1.35f, 1}),
                         Lump(head + vec3(0, -.23f, -.22f), .14f, belly, 0, {1.4f, .8f, 1.5f})};
    for (const float side : {-1, 1}) {
        const int arm = side > 0 ? FrontLeft : FrontRight, leg = arm + 2;
        // The span scales height and depth as well as width: a wing tip at {.8, .9, .36} goes to
        // {1.08, 1.215, .486} on a bony dragon.
        const vec3 mirror(side, 1, 1), wide = mirror * span;
        dragon.Places[leg] = mirror * vec3(.18f, .24f, 0);
        dragon.Add({Lump(mirror * vec3(.19f, .2f, 0), .135f, skin, leg, vec3(1), .03f),
                    Lump(mirror * vec3(.21f, .055f, -.1f), .085f, skin, leg, {1, .7f, 1.5f}, .03f),
                    {mirror * vec3(.16f, .55f, -.06f),
                     mirror * vec3(.22f, .46f, -.24f),
                     {.055f, .045f},
                     skin,
                     Trunk,
                     vec3(1),
                     .03f}});
        dragon.AddWing(
            mirror * vec3(.1f, .62f, .13f), wide * vec3(.42f, .95f, .3f),
            {wide * vec3(.8f, .9f, .36f), wide * vec3(.68f, .58f, .32f), wide * vec3(.42f, .46f, .25f)}, wing,
            skin, arm);
        for (const float claw : {-1, 0, 1})
            dragon.Hard += Spike({side * .21f + claw * .045f, .04f, -.19f},
                                 {side * .21f + claw * .06f, .01f, -.28f}, .022f, Ivory)
                               .On(leg);
    }
    // Only the positive side is built here, and the mirror image after the loop gives the other.
    // That works because these parts are bound to Skull and Trunk, joints in the middle, and not
    // to a limb.
    Mesh half = Horn(head + vec3(.12f, skull * .7f, .04f), head + vec3(.2f, .34f, .08f) * span,
                     head + vec3(.17f, .42f, .24f) * span, {.06f, .003f}, bones ? belly : Ivory, 6, 4)
                    .On(Skull);
    // From the first rib to the fourth, y falls from .62 to .335 and the width grows from .19 to
    // .262. Each rib starts behind the core and bends round almost to the middle in front. Each
    // pass also sets a tooth farther along the snout.
    for (int i = 0; bones && i < 4; ++i) {
        const float y = .62f - i * .095f, wide = .19f + i * .024f;
        const vec3 tooth = head + vec3(.11f - i * .015f, -.13f, -.2f - i * .07f);
        half += Horn({wide * .85f, y + .03f, .1f}, {wide * 1.35f, y, -wide * .9f},
                     {.03f, y - .04f, -wide - .01f}, {.03f, .018f}, skin, 5, 4)
                    .On(Trunk);
        half += Spike(tooth, tooth - Up * .12f, .022f, 0xffffff).On(Skull);
    }
    dragon.Hard += half.WithMirrorImage();
    // Two spikes go on the back and three along the tail. Surface walks outwards from its starting
    // point, so these points must stay inside the blobs if the tail is ever moved. Each spike is
    // rooted .02 below the skin, to leave no gap.
    for (int i = 0; i < 5; ++i) {
        const vec3 root = i < 2 ? dragon.Surface({0, .55f - i * .2f, 0}, {0, 1, 3})
                                : dragon.Surface({.03f - .03f * i, .2f, .12f * i + .06f}, {0, 1, .4f});
        dragon.Hard +=
            Spike(root - dragon.Normal(root) * .02f, root + dragon.Normal(root) * .12f, .05f, belly)
                .On(i < 2 ? Trunk : Tail);
    }
    dragon.AddEyes(head, {.62f, .22f, -1}, bones ? .052f : .066f, bones ? 0x6dffe8 : 0x4fd68a, bones);
    for (const float side : {-1, 1})
        dragon.AddMark(head + vec3(0, -.08f, -.25f), {side * .35f, .35f, -1}, vec2(.014f), 0x3a1c2c);
    return dragon;
}

// A player's friend, which nobody must take for a wild one.
Creature TameDragon() {
    // The hoop is a hard part and may come after the eyes. A new blob here would leave eyes and
    // spikes where the old skin was.
    Creature dragon = Dragon(0x8fe3c0, 0xfff4c8, 0x4fb7d8, false);
    dragon.Hard += Hoop(.17f, .05f, 0xf0604a).Turned({-12, 0, 0}).Moved({0, .66f, -.03f}).On(Trunk);
    return dragon;
}

Creature Boar() {
    constexpr int fur = 0x9a6644;
    Creature boar{.Cell = .035f, .Triangles = 1200};
    const vec3 head(0, .55f, -.42f);
    boar.Places[Trunk] = boar.Places[Chest] = {0, .55f, 0};
    boar.Places[Skull] = {0, .55f, -.25f};
    boar.Places[Tail] = {0, .58f, .57f};
    boar.Add({{{0, .62f, -.1f}, {0, .5f, .3f}, {.4f, .3f}, fur},
              Lump(head, .3f, 0xb07a50, Skull),
              {{0, .48f, -.6f}, {0, .45f, -.76f}, {.15f, .125f}, 0xc89468, Skull}});
    AddLegs(boar, .22f, {-.18f, .34f}, .32f, .085f, fur, 0x4a3434);
    boar.Stains = {{{0, 1.05f, -.15f}, {0, .85f, .35f}, {.3f, .2f}, 0x6aa844}};
    for (const float side : {-1, 1})
        boar.Add({{{side * .22f, .76f, -.42f},
                   {side * .38f, .92f, -.42f},
                   {.09f, .035f},
                   0x7a4c34,
                   Skull,
                   {1, 1, .65f},
                   .03f}});
    // The mirror image belongs to the tusk alone; the tail after the plus lies in the middle. With
    // no TailEnd set, the boar has a single tail joint.
    boar.Hard = Horn({.12f, .4f, -.68f}, {.34f, .38f, -.86f}, {.28f, .72f, -.9f}, {.055f, .003f}, Ivory, 6)
                    .WithMirrorImage()
                    .On(Skull) +
                Horn(boar.Places[Tail], {0, .6f, .74f}, {0, .76f, .72f}, {.035f, .01f}, fur, 5, 3).On(Tail);
    boar.AddEyes(head, {.6f, .42f, -1}, .045f, 0xff6a3a, true);
    boar.AddMark({0, .45f, -.7f}, {0, 0, -1}, {.1f, .08f}, 0xf0a09a);
    for (const float side : {-1, 1})
        boar.AddMark({side * .04f, .45f, -.7f}, {0, 0, -1}, {.02f, .034f}, 0x5a2c34, Skull, .025f);
    // Seeded right before the draws, so that the tufts come out the same whatever was drawn
    // earlier.
    Seed(8);
    for (int i = 0; i < 16; ++i) {
        // The sixteen roots run from z -.35 to .325, each where a line straight up leaves the
        // back. The blades lean outwards by .4 of the root's x.
        const vec3 root = boar.Surface({Among(-.16f, .16f), .6f, -.35f + i * .045f}, Up);
        const vec3 grass = mix(Rgb(0x5a9c40), Rgb(0x9fd456), Among(0, 1));
        boar.Hard +=
            Spike(root - Up * .03f, root + vec3(root.x * .4f, Among(.12f, .22f), .1f), .07f, grass).On(Trunk);
    }
    return boar;
}

// Made stays empty until ModelOf first asks for the kind. The flag can be neither copied nor
// moved, so entries are created in place in the map.
struct Kind {
    Creature (*Make)();
    std::once_flag Once;
    Model Made;
};

// Filled once, on the first call; no entry is added or removed afterwards, so references into it
// stay valid. Make is a plain function pointer, so the lambdas here must capture nothing.
std::map<std::string, Kind>& Kinds() {
    static std::map<std::string, Kind> kinds = [] {
        std::map<std::string, Kind> all;
        all["Slime"].Make = &Slime;
        all["Wolf"].Make = [] { return Hound(0x7d8bb0, 0x56618a, false); };
        all["Goblin"].Make = &Goblin;
        all["Bat"].Make = &Bat;
        all["Mushroom"].Make = &Mushroom;
        all["BoneDragon"].Make = [] { return Dragon(0xece2cc, 0x6c5a8c, 0x6a48a8, true); };
        all["Dragonet"].Make = [] { return Dragon(0xf2683e, 0xffdf9a, 0xffb648, false); };
        all["Soyo"].Make = &TameDragon;
        all["Nightmare"].Make = [] { return Dragon(0x6a4aa0, 0xc8a8f0, 0x38246a, false); };
        all["Boar"].Make = &Boar;
        all["Polka"].Make = [] { return Hound(0xf0b868, 0xa8683c, true); };
        return all;
    }();
    return kinds;
}

}

// An unknown name throws std::out_of_range. Threads that ask for the same kind wait until the
// first has made it, while other kinds have flags of their own. If making it throws, the flag
// stays unset and the next call tries again.
const Model& ModelOf(const std::string& name) {
    Kind& kind = Kinds().at(name);
    std::call_once(kind.Once, [&] { kind.Made = kind.Make().Finished(); });
    return kind.Made;
}

// Comes out in alphabetical order, as the map keeps its keys, and makes no model.
std::vector<std::string> Names() {
    std::vector<std::string> names;
    for (const auto& [name, kind] : Kinds()) names.push_back(name);
    return names;
}

}
