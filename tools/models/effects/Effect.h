#pragma once

#include "tools/models/kit/Model.h"

namespace Models::Effects {

enum Element { Normal, Fire, Water, Wind, Light, Dark };
constexpr const char* ElementNames[] = {"Normal", "Fire", "Water", "Wind", "Light", "Dark"};
constexpr int ElementColors[] = {0xffb848, 0xff5a28, 0x38a8ff, 0x48d878, 0xffdc40, 0xa858f0};

// Shapes about one unit in radius, white at their core and of this colour at their edge.
Mesh Crescent(int color);
Mesh Burst(int color);
Mesh Glow(int color);
Mesh Bubble(int color);
Mesh Star(int color);
// These lie on the ground, or stand on it.
Mesh Ring(int color);
Mesh MagicCircle(int color);
Mesh Zone(int color);
Mesh Pillar(int color);
Mesh Whirlwind(int color);
Mesh Shards(int color);
// These fly to the right.
Mesh Comet(int color);
Mesh Arrow(int color);

// A shape that appears, moves and fades. In an effect that loops it stays unless it `Fades`.
struct Layer {
    Mesh Shape;
    float Start = 0, Seconds = .3f;
    vec3 Size{1}, EndSize = Size;
    vec3 Place, EndPlace = Place;
    vec3 Turn, EndTurn = Turn;  // degrees
    bool Fades = true;
    Shader Kind = Shader::Effect;
};

// The pictures of particles.
enum class Mote { Dot, Star, Puff, Flame, Drop, Leaf, Bubble, Note, Cross, Rise, Snore, Gull };
constexpr const char* MoteNames[] = {"Dot",    "Star", "Puff",  "Flame", "Drop",  "Leaf",
                                     "Bubble", "Note", "Cross", "Rise",  "Snore", "Gull"};
Picture PaintMote(Mote mote);

// Particles: all at once, or so many a second in an effect that loops.
struct Spray {
    Mote Picture;
    int Color;
    int Count;
    float Size = .2f, Life = .45f;
    float Speed = 3, Spread = 180, Gravity = 0;
    vec3 Place, Area;
    float Start = 0;
    bool Trails = false;  // they stay behind when the effect moves
};

// Made for a unit that looks to the right.
struct Effect {
    std::vector<Layer> Layers;
    std::vector<Spray> Sprays;
    bool Loops = false;
};

// The game knows each as effects/NAME.
const std::map<std::string, Effect>& All();

}
