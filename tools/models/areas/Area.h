#pragma once

#include "tools/models/kit/Model.h"

namespace Models {

// The light and the colours of an area.
struct Mood {
    int SkyTop, Horizon, Shade, Sun;
    int GroundDark, GroundLight, Way;
    int LeafDark, LeafLight, Stone, Moss;
    float FogStart, FogEnd, FogMost;
};

// Every area is walked on between these corners, at height 0. The servers count on it.
const vec2 WalkableFrom(-15, -3), WalkableTo(15, 3.5f);
// From the hero to the camera, and how it looks: as in the template field/Camera. It leaves more room on
// the right, where the way leads and foes come from.
const vec3 CameraOffset(.45f, 2.9f, -9.6f);
constexpr float CameraTilt = 9, CameraView = 49;
// What the maps of light and of foot steps cover.
const vec2 MapFrom(-24, -12), MapSize(48, 36);

// An area while it is laid out: low things in front, the clear way, props behind it, landmarks and the sky.
class Area {
  public:
    // One of the scenery's meshes where it stands.
    struct Thing {
        std::string Name;
        vec3 Place;
        float Turn = 0, Size = 1;
        enum { Stands, Floats, Spins } Moves = Stands;
    };
    struct Lamp {
        vec3 Place, Color;
    };
    // A raised place behind the way, which is reached by a jump.
    struct Ledge {
        vec3 Top;
        vec2 Size;
    };

    std::string Name;
    Mood Colors;
    std::function<float(vec2)> Height = [](vec2) { return 0.f; };
    // The effect that drifts through the air, and what is heard all around.
    std::string Air, Sound;
    bool Paved = false;
    bool Dappled = false;  // the sun comes through in patches only

    Model Scenery;
    std::vector<Thing> Things, Clouds;
    std::vector<Lamp> Lamps;
    Ledge Terrace;

    vec3 At(float x, float z) const { return {x, Height({x, z}), z}; }
    vec3 GroundColor(vec2 place) const;
    // From the middle of the trodden path.
    float FromWay(vec2 place) const;

    // A mesh that is put in several places, lit by the area and with parts that shine by themselves.
    void Define(const std::string& name, const Mesh& lit, const Mesh& shining = {});
    void Put(const std::string& name, float x, float z, float size = 1, float turn = 0);
    // A mesh that is there once, as it stands.
    void Add(const std::string& name, Parts parts);
    // Tall enough to hide the hero from the camera, before which it then fades. It does not for his foes, so
    // it belongs where nobody fights.
    void DefineFading(const std::string& name, const Mesh& lit);

    void AddGround(float depth);
    void AddWater(float level, float from, int near, int far);
    void AddSky();
    void AddClouds();
    // Two ridges, of this share of their height at each x.
    void AddMountains(int far, int near, const std::function<float(float x)>& share);
    void AddGrass(int tufts, int flowers, const std::vector<int>& petals);

    // All of it, in the world.
    Parts Whole() const;
    // Where the sun gets to the ground, and what the lamps add.
    Picture SunMap() const;
    Picture LampMap() const;

  private:
    // In pieces, of which a camera draws only those that it sees.
    void AddPieces(const std::string& name, const Mesh& mesh, const Look& look);
};

Area Town();
Area Meadow();
Area Wood();
Area Cave();
Area Valley();

}
