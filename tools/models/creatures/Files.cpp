/*
 * Writes for each named creature its model, its unit and its animation kit under units/creatures;
 * s_creatures hands the job to Work.
 */
#include "tools/models/creatures/Clay.h"
#include "tools/models/kit/Templates.h"

namespace Models::Creatures {

namespace {

void WriteCreatures() {
    for (const std::string& name : Names()) {
        const std::string address = "units/creatures/" + name, file = address + ".glb";
        const Model& model = ModelOf(name);
        Write(BuiltIn + file, model.File());
        Json unit{{"template", file}, {"UnitController", Json::object()}};
        // Only a skeleton that reaches the index TailTip has this bone to jiggle.
        if (model.Bones.size() > TailTip) unit["set"]["TailTip"]["BoneJiggler"] = Swaying;
        WriteJson(BuiltIn + address, unit);
        WriteKit(address, AnimationsOf(file, model.Clips));
    }
}

const Work s_creatures(&WriteCreatures);

}

}
