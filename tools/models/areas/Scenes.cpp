/*
 * Turns an Area into the files the game loads: a model, pictures for light and footsteps, and JSON
 * for the objects. WriteArea drives it all, and the other functions return pieces of JSON or a
 * picture without writing anything. The main scene pulls in the Light and Scenery files as
 * templates by their addresses, so the names written and the names referred to must stay the same.
 * The terrain scene holds no visible meshes, just floors and a jump link. The Work objects at the
 * end tie the areas to WriteArea.
 */
#include "tools/models/areas/Area.h"
#include "tools/models/kit/Templates.h"

// An area is two scenes: NAME with all that is seen, and NAMETerrain with the ground that is walked on.
namespace Models {

namespace {

// The agents keep this far from the ground's edge.
constexpr float BodyRadius = .5f;
// The camera stops before the way does, and follows less far in depth than the hero walks.
constexpr float RailsEnd = 13, RailsFront = -1.5f, RailsBack = 3;

// Rolling on the waves, or round and round.
Json MotionOf(const Area::Thing& thing) {
    // Every key repeats the thing's Turn, because the curve's value is the whole rotation and
    // would otherwise swing the thing back to face 0.
    const auto key = [&](float time, float roll, const char* ease) {
        return Json{{"time", time}, {"value", vec3(0, thing.Turn, roll)}, {"ease", ease}};
    };
    // The first and last keys show the same pose, -2 and -2 degrees or 0 and -360, so the loop has
    // no jump. ObjectOf asks for motion only if the thing doesn't stand still, so whatever doesn't
    // float spins.
    const Json keys = thing.Moves == Area::Thing::Floats
                          ? Json{key(0, -2, "InOutSine"), key(2.5f, 2, "InOutSine"), key(5, -2, "InOutSine")}
                          : Json{key(0, 0, "Linear"), key(16, -360, "Linear")};
    return {{"clip", {{"loop", true}, {"curves", ListOf({{"property", "rotation"}, {"keys", keys}})}}}};
}

// Place, turn, size and motion are written only where they differ from the defaults. The thing's
// name is also the key of its mesh, so that mesh must be defined in the model.
Json ObjectOf(const Area::Thing& thing, const std::string& address, const Model& model) {
    Json object{
        {"name", thing.Name}, {"layer", "Terrain"}, {"MeshRenderer", RendererOf(address, model, thing.Name)}};
    if (thing.Place != vec3()) object["position"] = thing.Place;
    if (thing.Turn != 0) object["rotation"] = Up * thing.Turn;
    if (thing.Size != 1) object["scale"] = vec3(thing.Size);
    if (thing.Moves != Area::Thing::Stands) object["ClipAnimation"] = MotionOf(thing);
    // The first part of the mesh decides the layer for the whole object.
    const Look& look = model.Meshes.at(thing.Name)[0].Surface;
    if (look.Kind == Shader::Background) object["layer"] = "Background";
    // Comes after the background test, so fading wins if both hold. The box is centred at half its
    // height and thus stands on the ground, from 0 to 2.8.
    if (look.Fades) {
        object["layer"] = "TerrainObstacle";
        object["BoxCollider"] = {{"center", vec3(0, 1.4f, 0)}, {"size", vec3(1.2f, 2.8f, .8f)}};
    }
    return object;
}

Json SceneryOf(const Area& area, const std::string& address) {
    Json things, clouds;
    for (const Area::Thing& thing : area.Things) things.push_back(ObjectOf(thing, address, area.Scenery));
    for (const Area::Thing& cloud : area.Clouds) clouds.push_back(ObjectOf(cloud, address, area.Scenery));
    const Json drift{{"ScrollBounds", {{"Extents", vec2(114, 16)}}}, {"ScrollSpeed", .5}};
    // Clouds hang under one parent, which carries the drift for them all. An area without clouds
    // gets no such parent.
    if (!clouds.empty())
        things.push_back({{"name", "Clouds"}, {"BackgroundManager", drift}, {"children", clouds}});
    things.push_back({{"template", "effects/" + area.Air}});
    return {{"children", things}};
}

// Black, the first of the effects, where a step raises dust.
Picture FootStepMap(const Area& area) {
    return Paint(96, 72, [&](vec2 at) {
        // Blue is 1 on paved ground or more than 1.1 from the way, and 0 elsewhere. A paved area
        // such as the town is therefore blue throughout.
        return vec4(0, 0, area.Paved || area.FromWay(MapFrom + at * MapSize) > 1.1f, 1);
    });
}

Json LightOf(const Area& area, const std::string& folder) {
    const Mood& colors = area.Colors;
    // The same MapFrom and MapSize lay out the footstep picture, so both must change together.
    // Extents are half the size, measured from the centre.
    Json settings{{"bounds", {{"Center", MapFrom + MapSize / 2.f}, {"Extents", MapSize / 2.f}}},
                  {"customLightmap0", folder + "sun.png"},
                  {"ambientColor", vec4(Rgb(colors.Sun) * .5f, 1)},
                  {"shadowColor", Tone(colors.Shade).Value},
                  {"sunLight", "#Sun"},
                  {"sunIntensity", .53},
                  {"footStepMap", folder + "steps.png"},
                  {"footStepEffects", ListOf("effects/FootStep")},
                  {"fogColorStart", Tone(colors.Horizon).Value},
                  {"fogColorEnd", Tone(colors.Horizon, colors.FogMost).Value},
                  {"fogStart", colors.FogStart},
                  {"fogEnd", colors.FogEnd}};
    // WriteArea writes lamps.png under the same condition, so the settings don't name a picture
    // that isn't there.
    if (!area.Lamps.empty()) settings["customLightmap1"] = folder + "lamps.png";
    return {{"SceneSettings", settings},
            {"children", ListOf({{"name", "Sun"}, {"Light", {{"color", Tone(colors.Sun).Value}}}})}};
}

Json Rails() {
    Json nodes;
    // The two nodes lie at x = -13 and 13 from the camera's offset and name each other as
    // neighbours: 1 - 0 = 1 and 1 - 1 = 0. Their width is 3 - -1.5 = 4.5.
    for (const int end : {0, 1})
        nodes.push_back({{"position", CameraOffset + vec3(end ? RailsEnd : -RailsEnd, 0, RailsFront)},
                         {"width", RailsBack - RailsFront},
                         {"neighborNodeIndices", ListOf(1 - end)}});
    return {{"name", "Rails"}, {"CameraRails", {{"nodeContainer", {{"nodes", nodes}}}}}};
}

// A slab with its top here.
Json Floor(const char* name, vec3 top, vec2 size) {
    return {{"name", name},
            {"layer", "TerrainCollision"},
            {"position", top},
            {"BoxCollider", {{"center", Up * -.1f}, {"size", OnGround(size, .2f)}}}};
}

Json TerrainOf(const Area& area) {
    const auto& [top, size] = area.Terrace;
    // The jump must land where an agent can stand, so its end keeps BodyRadius and .3 more from
    // the terrace's front edge. A terrace 3 deep gives 1.5 - .8 = .7 from its middle towards the
    // viewer.
    const Json jump{{"start", vec3(top.x, 0, WalkableTo.y - .2f)},
                    {"end", top + ToViewer * (size.y / 2 - BodyRadius - .3f)}};
    const Json ground{Floor("Way", OnGround((WalkableFrom + WalkableTo) / 2.f),
                            WalkableTo - WalkableFrom + 2 * BodyRadius + .4f),
                      Floor("Terrace", top, size),
                      {{"name", "Jump"}, {"NavigationLink", jump}}};
    return {{"children",
             ListOf({{"name", "Ground"}, {"NavigationSurface", Json::object()}, {"children", ground}})}};
}

Json SoundOf(const Area& area) {
    return {{"name", "Surroundings"},
            {"SoundSource", {{"Clip", "sounds/surroundings/" + area.Sound}, {"Loop", true}}},
            {"SoundDef", {{"Category", "Ambient"}, {"Volume", .12}}},
            {"SoundObject", {{"playOnAwake", true}}}};
}

// Guests are templates of the game's own that stand in it.
void WriteArea(const Area& area, const std::vector<std::string>& guests = {}) {
    // Addresses inside the JSON leave out BuiltIn, which is put in front only when a file is
    // written.
    const std::string folder = "areas/" + area.Name + '/', model = folder + "scenery.glb";
    Write(BuiltIn + model, area.Scenery.File());
    Write(BuiltIn + folder + "sun.png", area.SunMap().Png());
    Write(BuiltIn + folder + "steps.png", FootStepMap(area).Png());
    if (!area.Lamps.empty()) Write(BuiltIn + folder + "lamps.png", area.LampMap().Png());
    WriteJson(BuiltIn + folder + "Scenery", SceneryOf(area, model));
    WriteJson(BuiltIn + folder + "Light", LightOf(area, folder));
    const Json steps{{"name", "FootSteps"}, {"FootStepsManager", Json::object()}};
    Json children{
        {{"template", folder + "Light"}}, {{"template", folder + "Scenery"}}, Rails(), steps, SoundOf(area)};
    for (const std::string& guest : guests) children.push_back({{"template", guest}});
    WriteJson(BuiltIn + folder + area.Name + ".scene", {{"children", children}});
    WriteJson(BuiltIn + folder + area.Name + "Terrain.scene", TerrainOf(area));
}

// The town alone passes guests, which become extra templates in its main scene. The Area is built
// inside the lambda, not when the program sets up this constant.
const Work s_town([] {
    WriteArea(Town(), {"ui/quest/TownBoard", "ui/shop/parts/TownSign", "ui/shop/gacha/TownSign"});
});
const Work s_meadow([] { WriteArea(Meadow()); }), s_wood([] { WriteArea(Wood()); }),
    s_cave([] { WriteArea(Cave()); }), s_valley([] { WriteArea(Valley()); });

}

}
