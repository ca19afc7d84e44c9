/*
 * Writes the effects as templates, with one model file for their shapes and one picture for each
 * mote. TemplateOf makes a child object of each layer and spray: layers put their mesh into the
 * shared Model and are driven by the curves of AddCurves, sprays become the particle systems of
 * SystemOf. The model can only be written after the templates, because these fill it.
 */
#include "tools/models/effects/Effect.h"
#include "tools/models/kit/Templates.h"

namespace Models::Effects {

namespace {

const std::string Folder = "effects/", ShapesFile = Folder + "shapes.glb";

Json Key(float time, Json value) { return {{"time", Short(time)}, {"value", std::move(value)}}; }

// Scale always gets a curve, because TemplateOf starts each child at size 0. Place and turn get
// one only if they change.
void AddCurves(Json& curves, const std::string& path, const Layer& layer, bool loops) {
    const float start = layer.Start, end = start + layer.Seconds;
    const auto add = [&](const char* property, Json keys) {
        curves.push_back({{"path", path}, {"property", property}, {"keys", std::move(keys)}});
    };
    const auto move = [&](const char* property, vec3 from, vec3 to) {
        Json last = Key(end, to);
        // Single effects shoot out and slow down; a loop gets no such ease, which would show as a
        // jerk in each round.
        if (!loops) last["ease"] = "OutCubic";
        add(property, {Key(start, from), last});
    };
    move("scale", layer.Size, layer.EndSize);
    if (layer.Place != layer.EndPlace) move("position", layer.Place, layer.EndPlace);
    if (layer.Turn != layer.EndTurn) move("rotation", layer.Turn, layer.EndTurn);
    if (!layer.Fades) return;
    const auto alpha = [&](float part, float value) {
        return Key(mix(start, end, part), vec4(1, 1, 1, value));
    };
    // A single effect is opaque after 6% of its time, a loop only after 30%. For a loop of 1.6 s
    // that means full from .48 to .88 s and gone at 1.6.
    add("MeshRenderer._Color", {alpha(0, 0), alpha(loops ? .3f : .06f, 1), alpha(.55f, 1), alpha(1, 0)});
}

Json SystemOf(const Spray& spray, bool loops) {
    const auto faded = [](float time, float alpha) {
        return Json{{"Time", Short(time)}, {"Value", vec4(1, 1, 1, alpha)}};
    };
    // Sizes, lives and speeds are given as ranges below or around the spray's value. Emission is 0
    // without a loop, since the burst below then supplies the particles.
    Json system{{"loop", loops},
                {"sprite", Folder + MoteNames[int(spray.Picture)] + ".png"},
                {"color", Tone(spray.Color).Value},
                {"size", vec2(.7f, 1.2f) * spray.Size},
                {"life", vec2(.7f, 1) * spray.Life},
                {"speed", vec2(.5f, 1) * spray.Speed},
                {"spread", spray.Spread},
                {"gravity", spray.Gravity},
                {"area", spray.Area},
                {"emission", loops ? spray.Count : 0},
                {"colorOverLife",
                 {{"Keys", {faded(0, loops ? 0 : 1), faded(.15f, 1), faded(.65f, 1), faded(1, 0)}}}}};
    if (spray.Trails) system["space"] = "World";
    if (loops) return system;
    // Lasts .05 s beyond the burst, so that the burst falls within it.
    system["duration"] = Short(spray.Start + .05f);
    system["bursts"] = ListOf({{"time", Short(spray.Start)}, {"count", spray.Count}});
    return system;
}

Json TemplateOf(const std::string& name, const Effect& effect, Model& shapes) {
    Json top, children, curves;
    for (const Layer& layer : effect.Layers) {
        // The effect's name and the child's index keep meshes of different effects apart in the
        // shared model. The curves find the child by this same name.
        const std::string mesh = name + std::to_string(children.size());
        shapes.Meshes[mesh] = {
            {layer.Shape, layer.Kind == Shader::Unit ? ThingLook : Look{"Effect", layer.Kind}}};
        // Nothing shows before the clip has said how.
        children.push_back({{"name", mesh},
                            {"position", layer.Place},
                            {"scale", vec3(0)},
                            {"MeshRenderer", RendererOf(ShapesFile, shapes, mesh)}});
        AddCurves(curves, mesh, layer, effect.Loops);
    }
    for (const Spray& spray : effect.Sprays)
        children.push_back({{"name", MoteNames[int(spray.Picture)] + std::to_string(children.size())},
                            {"position", spray.Place},
                            {"ParticleSystem", SystemOf(spray, effect.Loops)}});
    if (!curves.empty()) top["ClipAnimation"] = {{"clip", {{"loop", effect.Loops}, {"curves", curves}}}};
    top["children"] = children;
    return top;
}

// The dish comes up to the mouth, and gets smaller bite by bite.
Json Meal() {
    // Two keys of equal size hold it: .26 from .15 to .4 s, then a bite down to .2 within .05 s.
    const auto size = [](float time, float scale) { return Key(time, vec3(scale)); };
    const Json bites{{"path", "Dish"},
                     {"property", "scale"},
                     {"keys",
                      {size(0, 0), size(.15f, .26f), size(.4f, .26f), size(.45f, .2f), size(.7f, .2f),
                       size(.75f, .13f), size(.9f, 0)}}};
    return {{"ClipAnimation", {{"clip", {{"curves", ListOf(bites)}}}}},
            {"children", ListOf({{"name", "Dish"},
                                 {"position", vec3(.16f, 1, -.6f)},
                                 {"SpriteRenderer", {{"enabled", false}}}})}};
}

void WriteEffects() {
    Model shapes;
    for (const auto& [name, effect] : All())
        WriteJson(BuiltIn + Folder + name, TemplateOf(name, effect, shapes));
    WriteJson(BuiltIn + Folder + "Meal", Meal());
    Write(BuiltIn + ShapesFile, shapes.File());
    // The index serves as the Mote, so MoteNames must keep the order of the enum.
    for (int i = 0; i < int(std::size(MoteNames)); ++i)
        Write(BuiltIn + Folder + MoteNames[i] + ".png", PaintMote(Mote(i)).Png());
}

const Work s_effects(&WriteEffects);

}

}
