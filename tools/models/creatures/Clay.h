#pragma once

#include "tools/models/kit/Model.h"

// Creatures are modelled looking at the viewer, out of blobs that melt into each other.
namespace Models::Creatures {

enum Joint {
    Root,
    Stance,
    Trunk,
    Chest,
    Skull,
    Tail,
    FrontLeft,
    FrontRight,
    BackLeft,
    BackRight,
    TailJoint,
    TailTip,
    Joints
};

// A cone with round ends.
struct Blob {
    vec3 From, To;
    vec2 Radii;
    int Color, Bone = Trunk;
    vec3 Squash{1};
    float Melt = .07f;

    float Distance(vec3 place) const;
};
inline Blob Lump(vec3 at, float radius, int color, int bone = Trunk, vec3 squash = vec3(1),
                 float melt = .07f) {
    return {at, at, vec2(radius), color, bone, squash, melt};
}

enum class Gait { Hops, FourLegs, TwoLegs, Flies };

struct Creature {
    Gait Moves = Gait::TwoLegs;
    bool Winged = false;
    float Facing = 30;  // degrees from the viewer to the right
    float Cell = .03f;  // what is thinner comes out ragged
    size_t Triangles = 1500;
    vec3 Places[Joints];
    vec3 TailEnd;  // of a tail that sways behind its joint

    std::vector<Blob> Blobs;
    // They colour the skin where they touch it.
    std::vector<Blob> Stains;
    // Horns and teeth, and what has no outline.
    Mesh Hard, Flat;

    void Add(std::initializer_list<Blob> blobs) { Blobs.insert(Blobs.end(), blobs); }

    // These lie on the skin, where a way from inside comes out: all blobs come first.
    vec3 Surface(vec3 inside, vec3 way) const;
    vec3 Normal(vec3 place) const;
    void AddEyes(vec3 inside, vec3 way, float radius, int iris, bool angry, int bone = Skull);
    void AddMark(vec3 inside, vec3 way, vec2 size, int color, int bone = Skull, float lift = 0);
    void AddWing(vec3 root, vec3 wrist, std::vector<vec3> tips, int skin, int bones, int bone);

    // With its skeleton and all clips.
    Model Finished() const;

  private:
    float Distance(vec3 place) const;
    void AddSpot(vec3 at, vec2 shift, vec2 size, float lift, int color, int bone, float roll = 0);
    Vertex SkinAt(vec3 near) const;
    Mesh Skin() const;
};

// Seconds from the start of a clip to its blow.
constexpr float AttackLands = .4f;
std::vector<Clip> ClipsOf(const Creature& creature, const Skeleton& bones, const Mesh& skin);

// By name; each is made when it is first asked for.
const Model& ModelOf(const std::string& name);
std::vector<std::string> Names();

}
