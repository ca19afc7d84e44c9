#pragma once

#include "tools/models/people/Moves.h"
#include "tools/models/people/Person.h"
#include "tools/models/pictures/Studio.h"

// Who and what appears in the game's pictures.
namespace Models::Cast {

using People::Person;

// Three adventurers, as players might make them.
extern const Person Hero, Mage, Knight;
// The people of the town, as their rows have them.
extern const Person Olga, Toto, Leene, Jin, Garo, Meifa, Sedo;

enum class Place { Town, Meadow, Wood, Cave, Valley };
// Nearer and lower than the field's camera, for a picture that is about those who stand at the hero's place.
Studio Near(Place place, float x, float view);

enum Side { Right = 1, Left = -1 };
// With their shadows.
void Put(Studio& studio, const Person& who, const People::Posture& posture, People::Expression face, vec3 at,
         Side looks = Right);
void Put(Studio& studio, const std::string& creature, const std::string& clip, float part, vec3 at,
         float size, Side looks = Left);
void Put(Studio& studio, const Mesh& thing, vec3 at, float size = 1, float turn = 0);
// The shape of an effect.
void Shine(Studio& studio, const Mesh& shape, vec3 at, vec3 size);

// Whatever the studio shows fills the picture.
Picture Fitted(Studio studio, int size, float tilt);

Person Armed(Person who, std::string weapon);
// Upright, with its best side to the viewer.
Mesh Displayed(const std::string& weapon);

struct Extent {
    vec3 Low{9}, High{-9};
    vec3 Size() const { return High - Low; }
    vec3 Middle() const { return (Low + High) / 2.f; }
};
Extent ExtentOf(const Mesh& mesh);

// The game knows them by their path alone.
void WritePicture(const std::string& path, const Picture& picture);
void WriteBackdrop(const std::string& path, const Picture& picture);

}
