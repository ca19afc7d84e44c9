#pragma once

#include <map>
#include <string>

#include "tools/models/kit/Mesh.h"
#include "tools/models/kit/Picture.h"

namespace Models {

// The game's shaders.
enum class Shader { Scenery, Plain, Background, Unit, Hair, Eyes, Mouth, Effect };

// A material. Those of one name in a model are the same.
struct Look {
    std::string Name;
    Shader Kind = Shader::Scenery;
    SharedPicture Texture;
    float Outline = 0;
    vec3 OutlineColor{.36f, .28f, .38f};  // times the vertices' own
    bool Shadowed = false;                // scenery on which the area's shadows fall
    bool Fades = false;                   // scenery that turns see-through in front of the hero
};
// What people carry and wear, and what they pick.
inline const Look ThingLook{"Thing", Shader::Unit, nullptr, .009f, {.3f, .22f, .3f}};

struct Part {
    Mesh Shape;
    Look Surface;
};
using Parts = std::vector<Part>;

// Where a bone or a thing stands in what holds it.
struct Placement {
    vec3 Place;
    quat Turn{1, 0, 0, 0};
    vec3 Scale{1};

    glm::mat4 Matrix() const;
};
Parts Placed(Parts parts, const Placement& placement);

struct Bone {
    enum { Still = 0, Turns = 1, Shifts = 2, Grows = 4 };

    std::string Name;
    int Parent;             // comes before it; -1 for the first
    vec3 Place;             // in the model, at rest
    int Moves = Turns;      // what clips do to it
    quat Turn{1, 0, 0, 0};  // at rest; what hangs from a turned bone begins where it does
};
using Skeleton = std::vector<Bone>;
// Each bone in its parent.
using Pose = std::vector<Placement>;
Pose AtRest(const Skeleton& bones);
// Each bone in the model.
std::vector<glm::mat4> InModel(const Skeleton& bones, const Pose& pose);
Parts Posed(Parts parts, const Skeleton& bones, const Pose& pose);

// What a clip tells its unit, at this part of its length.
struct ClipEvent {
    enum {
        DrawWeapon = 1000,
        SheatheWeapon,
        ResetFace,
        Expression = 1300,
        ReleaseMissile = 10000,
        LeftStep,
        RightStep,
        WeaponSound = 10300,
        Sound = 10400
    };
    float At;
    int Number;
};

struct Clip {
    std::string Name;
    float Seconds;
    bool Loops;
    std::function<Pose(float part)> PoseAt;
    std::vector<ClipEvent> Events;
};

// What a model file holds. The game knows its meshes as ADDRESS/NAME.mesh, and likewise materials and clips.
struct Model {
    std::map<std::string, Parts> Meshes;
    // The mesh that the model's own template shows, on the bones if there are any.
    std::string Shown;
    Skeleton Bones;
    std::vector<Clip> Clips;

    // Binary glTF 2.0.
    std::string File() const;
};

}
