#include "tools/models/creatures/Clay.h"
#include "tools/models/kit/Templates.h"

namespace Models::Creatures {

namespace {

void WriteCreatures() {
    for (const std::string& name : Names()) {
        const std::string address = "units/creatures/" + name, file = address + ".glb";
        const Model& model = ModelOf(name);
        Write(BuiltIn + file, model.File());
        WriteJson(BuiltIn + address, {{"template", file}, {"UnitController", Json::object()}});
        WriteKit(address, AnimationsOf(file, model.Clips));
    }
}

const Work s_creatures(&WriteCreatures);

}

}
