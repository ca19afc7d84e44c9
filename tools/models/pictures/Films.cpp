/*
 * Makes three short films, one frame at a time. A frame function gets the elapsed part of its
 * film, from 0 to 1, builds a new studio from Night and AddStars, adds its own subject and whitens
 * the shot. Nothing is carried from frame to frame, so all movement has to follow from that part
 * alone.
 */
#include "tools/models/effects/Effect.h"
#include "tools/models/kit/Film.h"
#include "tools/models/kit/Output.h"
#include "tools/models/kit/Shapes.h"
#include "tools/models/pictures/Cast.h"
#include "tools/models/things/Things.h"

// What is shown before a draw's prize. Each film ends in white, out of which the next may come.
namespace Models::Cast {

namespace {

constexpr int Width = 432, Height = 768, Gold = 0xffdc40;

Studio Night(int sky, int glow) {
    Studio studio{.View = 40, .Background = Tone(sky).Value};
    studio.Frame({0, 1.1f, 0}, 2.5f, 12);
    // The disc fades from the glow to the same colour without alpha, and stands at z 3, behind the
    // rest.
    Shine(studio, Disc(vec2(1), glow, Tone(glow, 0), 20), {0, .6f, 3}, vec3(3.6f));
    return studio;
}

// Stars that drift up, or rush past on a slant.
void AddStars(Studio& studio, int count, vec2 travelled, int color) {
    // The same seed in each frame gives a star the same start, pace and size; only the way
    // travelled changes. Without it the stars would flicker at random.
    Seed(10);
    for (int i = 0; i < count; ++i) {
        // What leaves on one side returns on the other: a start of .9 moved by .25 becomes 1.15
        // and wraps to .15. The field is 4 by 7 around the middle.
        const vec2 place =
            (fract(vec2(Among(0, 1), Among(0, 1)) + travelled * Among(.5f, 1)) - .5f) * vec2(4, 7);
        Shine(studio, Effects::Star(color).Turned({0, 0, i * 40 + travelled.y * 300}),
              {place + vec2(0, 1), Among(-1, 2)}, vec3(Among(.03f, .09f)));
    }
}

Picture Whitened(const Studio& studio, float white) {
    Picture frame = studio.Shoot(Width, Height);
    for (vec4& pixel : frame.Pixels) pixel = mix(pixel, vec4(1), white);
    return frame;
}

// White at the start and the end, clear from .15 to .82.
float BetweenWhites(float part) { return 1 - Swell(part, 0, .15f, .82f, 1); }

// A box falls onto a magic circle, shakes, and bursts open.
Picture Opening(float part) {
    Studio studio = Night(0x12293a, 0x2f7f96);
    AddStars(studio, 30, {0, part * .25f}, 0x9fe8ff);
    Shine(studio, Effects::MagicCircle(0x3fb6c6).Turned({0, part * 120, 0}), Up * -.06f, {1.35f, 1, 1.35f});
    const float falling = 1 - std::min(part / .16f, 1.f), open = smoothstep(.6f, .72f, part);
    // When the box lands the height sinks to .78, and the width grows to 2 - .78 = 1.22, as if its
    // bulk were kept. A second, weaker squeeze comes just before it opens.
    const float squash =
        1 - .22f * Swell(part, .15f, .2f, .2f, .3f) - .15f * Swell(part, .5f, .58f, .58f, .64f);
    const Mesh box = TreasureBox(Rarity::Gold, open).Smoothed().Scaled({2 - squash, squash, 1});
    Put(studio, box.Turned({0, 0, 7 * Wave(part * 14) * Swell(part, .3f, .36f, .5f, .56f)}),
        Up * (4 * falling * (2 - falling)), 1.3f, -18);
    if (open > 0) {
        const float grown = smoothstep(.6f, 1.f, part);
        Shine(studio, Effects::Pillar(Gold), Up * .62f, {.55f + grown, 6 * open, .35f});
        Shine(studio, Effects::Burst(Gold).Turned({0, 0, part * 90}), {0, 1, -1},
              vec3(.1f + 3 * grown * grown));
    }
    return Whitened(studio, smoothstep(.84f, 1.f, part));
}

Picture Dragon(float part) {
    Studio studio = Night(0x4a1830, 0xff8a3a);
    AddStars(studio, 40, {0, part * .7f}, Gold);
    Shine(studio, Effects::Burst(Gold).Turned({0, 0, part * 70}), {0, 1.3f, 2}, vec3(1 + 2.2f * part));
    // The roar plays once over the whole film, while the dragon rises and grows from 1.2 to 1.9,
    // as if it came closer.
    Put(studio, "Dragonet", "Roar", part, {.15f, .1f + .2f * part, 0}, 1.2f + .7f * part, Right);
    return Whitened(studio, BetweenWhites(part));
}

Picture ShootingStar(float part) {
    Studio studio = Night(0x1a1848, 0x8a58e0);
    AddStars(studio, 60, vec2(.9f, 1.4f) * part, 0xffb8f0);
    // The curve begins at -.5, so the star is already over a third of its way along in the first
    // frame. It arrives at .7 and from then on only grows.
    const vec3 place = mix(vec3(1.6f, 4, 0), vec3(0, 1.1f, -1), smoothstep(-.5f, .7f, part));
    const float size = .25f + part * part * 1.2f;
    Shine(studio, Effects::Comet(Gold).Turned({0, 0, 241}), place, vec3(size * 1.2f));
    Shine(studio, Effects::Star(Gold).Turned({0, 0, part * 400}), place + ToViewer * .1f, vec3(size));
    return Whitened(studio, BetweenWhites(part));
}

void WriteFilm(const char* name, float seconds, Picture (*frame)(float)) {
    Write(Later + "films/" + name + ".webm", Film(Width, Height, seconds, frame));
}

const Work s_calm([] { WriteFilm("gacha_calm", 2.2f, &Opening); }),
    s_dragon([] { WriteFilm("gacha_dragon", 1.4f, &Dragon); }),
    s_star([] { WriteFilm("gacha_star", 1.4f, &ShootingStar); });

}

}
