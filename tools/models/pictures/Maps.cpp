#include "tools/models/areas/Props.h"
#include "tools/models/kit/Output.h"
#include "tools/models/pictures/Cast.h"
#include "tools/models/things/Things.h"

// Behind a quest map lies endless parchment, and on it three sheets of faint drawings side by side.
namespace Models::Cast {

namespace {

constexpr int Width = 405, Height = 720;

vec4 PaintParchment(vec2 at) {
    const float stains = .5f * Cells(at, 3, 1).x + .3f * Cells(at, 9, 1).x + .2f * Cells(at, 40, 1).z;
    return {mix(Rgb(0xf3e2b4), Rgb(0xe6cc94), stains), 1};
}

// About one unit high.
Parts Drawing(const Mesh& mesh, float height) {
    return {{mesh.Scaled(1 / height).Turned({0, -20, 0}), {"Lit"}}};
}

Parts Beast(const std::string& name) {
    Studio studio;
    Put(studio, name, "Idle0", 0, Up * .001f, .75f, Right);
    return studio.Shown;
}

// In brown ink.
Picture Sheet(const std::vector<Parts>& drawings, int first) {
    Studio studio{.View = 4};
    studio.Frame({}, 5, 15);
    for (int i = 0; i < 5; ++i) {
        // Left and right of where the quests run.
        const vec3 place((i % 2 ? 1 : -1) * Among(.9f, 1.9f), -4.6f + i * 1.9f + Among(-.2f, .2f), 0);
        studio.Add(drawings[(first + i) % drawings.size()],
                   {.Place = Turn(studio.Looks) * place, .Scale = vec3(Among(1.25f, 1.6f))});
    }
    Picture sheet = studio.Shoot(Width, Height);
    for (vec4& pixel : sheet.Pixels)
        pixel = {Rgb(0x9a7440), pixel.a * (.72f - .6f * dot(vec3(pixel), vec3(.3f, .55f, .15f)))};
    return sheet;
}

void WriteMaps() {
    Seed(9);
    const Leaves green{0x2f7f52, 0x9ad84e};
    const Parts tree = Drawing(Tree(green, Seen::Near), 4), house = Drawing(House({}), 4),
                ship = Drawing(Ship(), 5.5f);
    const Parts autumn = Drawing(Tree({0xa8483c, 0xffb050}, Seen::Near, 1.2f), 4.6f);
    const Parts rock = Drawing(Rock({1, 1, 1}, 0xb9bcc8, 0xffffff), 1.6f), ribs = Drawing(Ribs(), 5.5f);
    const Parts box = Drawing(TreasureBox(Rarity::Common, 0), 1.3f),
                toadstool = Drawing(Toadstool(0xee5140), .75f);
    const std::pair<std::string, std::vector<Parts>> maps[] = {
        {"Beginning",
         {tree, Drawing(Windmill() + WindmillSails().Moved(WindmillAxle), 7), Beast("Slime"), house, rock,
          tree, Drawing(Signpost(), 2.4f)}},
        {"Harbor",
         {ship, house, Drawing(Lighthouse(), 8), tree, Drawing(Tower(0x3f7fc0), 6.5f), Beast("Wolf"), ship}},
        {"Forest", {tree, toadstool, ribs, tree, Beast("Goblin"), tree, Beast("Mushroom")}},
        {"Valley", {autumn, Beast("Dragonet"), ribs, Drawing(CookingPot(), 1), Beast("Bat"), rock, autumn}},
        {"Hunt", {Beast("Boar"), tree, rock, Beast("Wolf"), box, tree, Beast("Dragonet")}},
        {"Feast",
         {Drawing(Stall(0xea5a4c, 0xffa630), 2.8f), Drawing(Barrel(), 1.1f), box, Drawing(Fountain(), 2.6f),
          house, Beast("Polka")}}};
    for (const auto& [name, drawings] : maps) {
        int first = 0;
        for (const char* side : {"Left", "Center", "Right"})
            WritePicture(BuiltIn + "maps/" + name + side, Sheet(drawings, first += 2));
    }
    WritePicture(BuiltIn + "maps/Parchment", Paint(512, 512, &PaintParchment));
}

const Work s_maps(&WriteMaps);

}

}
