#include <algorithm>

#include "tools/models/creatures/Clay.h"
#include "tools/models/kit/Output.h"
#include "tools/models/kit/Shapes.h"
#include "tools/models/pictures/Cast.h"
#include "tools/models/things/Things.h"

// The small pictures of whoever and whatever has a model.
namespace Models::Cast {

using namespace People;

namespace {

const std::string Icons = BuiltIn + "icons/";

// Lighter behind the face.
Picture OnColor(Picture picture, int color) {
    for (int y = 0; y < picture.Height; ++y)
        for (int x = 0; x < picture.Width; ++x) {
            const float out = distance(vec2(x, y) / float(picture.Width), vec2(.5f, .55f));
            vec4& pixel = picture(x, y);
            pixel = {mix(mix(vec3(1), Rgb(color), std::min(.35f + out * 1.2f, 1.f)), vec3(pixel), pixel.a),
                     1};
        }
    return picture;
}

// With the whole hat, which else might pass for ears.
Picture Portrait(const Person& who, Expression face, int size = 256) {
    const Pose pose = who.PoseIn({.Facing = 18});
    Studio studio;
    studio.Add(who.Figure(pose, face));
    const vec3 middle = who.FaceAt(pose);
    const float near = .5f * who.Build.HeadSize * who.Build.BodySize.y;
    float top = 0;
    for (const Part& part : studio.Shown)
        for (const Vertex& vertex : part.Shape.Vertices) top = std::max(top, vertex.Place.y);
    const float radius = std::max(near, (top + .04f - middle.y + near) / 2);
    studio.Frame(middle + Up * (radius - near), radius, 2);
    return studio.Shoot(size, size);
}

Studio WithCreature(const std::string& name) {
    Studio studio;
    Put(studio, name, "Idle0", 0, Up * .001f, 1, Right);
    return studio;
}

void WritePeople() {
    const std::tuple<const char*, const Person&, Expression, int> people[] = {
        {"Olga", Olga, Calm, 0x6aa8e8},     {"Toto", Toto, Happy, 0xffb060},
        {"Leene", Leene, Calm, 0x90d890},   {"Jin", Jin, Shouting, 0x58c8d8},
        {"Garo", Garo, Fighting, 0x98a4c0}, {"Meifa", Meifa, Calm, 0xffd060},
        {"Sedo", Sedo, Asleep, 0xb898e0}};
    for (const auto& [name, who, face, color] : people)
        WritePicture(Icons + "people/" + name, OnColor(Portrait(who, face), color));
    Studio polka = WithCreature("Polka");
    polka.Shown = Placed(polka.Shown, {.Turn = Turn({0, 28, 0})});
    polka.Frame({.18f, .8f, -.45f}, .48f, 2);
    WritePicture(Icons + "people/Polka", OnColor(polka.Shoot(256, 256), 0x78d0e8));

    for (const Person& who : {Hero, Mage, Person{Big, Hair::Wild, 0x40343c, 0x9a5c30, 0xf2c096, Face::Keen},
                              Person{Small, Hair::Braids, 0xd0583c, 0x9a58c0}})
        WritePicture(Icons + "races/" + who.Build.Name, OnColor(Portrait(who, Calm), 0x78c8d8));
    for (int i = 0; i < int(std::size(HairNames)); ++i)
        WritePicture(Icons + "looks/Hair" + HairNames[i], Portrait({Woman, Hair(i)}, Calm, 160));
}

void WriteEmotes() {
    const std::pair<std::string, Expression> shown[] = {
        {"Hello", Happy}, {"Thanks", Happy},   {"Cheer", Happy}, {"Laugh", Happy},
        {"Cry", Sad},     {"Angry", Shouting}, {"Dance", Happy}, {"Sleep", Asleep}};
    const std::vector<Emote> emotes = Emotes();
    for (const auto& [name, face] : shown) {
        Studio studio;
        studio.Add(
            Hero.Figure(std::ranges::find(emotes, name, &Emote::Name)->Clips.back().PoseAt(.2f), face));
        WritePicture(Icons + "emotes/Emote" + name, Fitted(studio, 160, 5));
    }
}

void WriteCreatures() {
    int row = 0;
    for (const char* name :
         {"Slime", "Wolf", "Goblin", "Bat", "Mushroom", "BoneDragon", "Dragonet", "Boar", "Nightmare"})
        WritePicture(Icons + "creatures/Creature" + std::to_string(++row),
                     Fitted(WithCreature(name), 192, 8));
    // The slime is the game's own sign.
    Write("resources/app/WindowIcon.png", Fitted(WithCreature("Slime"), 128, 8).Png());
}

void WriteTreasureBoxes() {
    for (int i = 0; i < int(std::size(RarityNames)); ++i)
        for (const bool open : {false, true}) {
            // Both stand in the same place, as one follows the other.
            Studio studio;
            Put(studio, TreasureBox(Rarity(i), open).Smoothed(), {}, 1, -22);
            studio.Frame({0, .56f, 0}, .8f, 20);
            WritePicture(Icons + (open ? "drops/Open" : "drops/Closed") + RarityNames[i],
                         studio.Shoot(192, 192));
        }
}

const Work s_people(&WritePeople), s_emotes(&WriteEmotes), s_creatures(&WriteCreatures),
    s_boxes(&WriteTreasureBoxes);

}

}
