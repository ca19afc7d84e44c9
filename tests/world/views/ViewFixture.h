/*
 * Gives view tests a scene with a pool, templates held in memory and units that are just large
 * enough to act. Authored text is parsed at once and kept by address, and the fixture is itself
 * the finder that the parser asks, so later templates can refer to earlier ones. Units and skills
 * are built from such templates and then changed by the tests.
 */
#pragma once

#include <map>

#include "platform/scene/InstancePool.h"
#include "platform/scene/Template.h"
#include "tests/data/LogLines.h"
#include "tests/platform/scene/SceneFixture.h"
#include "world/views/LegacyUnit.h"
#include "world/views/animation/AnimationKit.h"
#include "world/views/skeleton/LegacySkeleton.h"
#include "world/views/skills/Skill.h"

namespace World {

// Units of bare bones, whose clips last half a second, and templates written in the test. A step is a tenth
// of a second.
class ViewTest : public SceneTest, private AssetFinder {
  protected:
    ViewTest() { Create("Pool")->Add<InstancePool>(); }

    // Others can name it by this address from now on.
    Asset<SceneObject> Author(const std::string& address, std::string_view text) {
        // Passes the fixture as the finder, so an address used in the text must have been authored
        // before. Text that does not parse throws here, at its source, instead of failing later as
        // a missing object.
        const auto read = ReadTemplate(address, text, *this);
        if (!read) throw std::runtime_error(read.Error());
        // An address used again gets the new template. AddUnit and GiveSkill depend on this, as
        // they author under the same address on every call.
        return _templates[address] = *read;
    }

    static Asset<AnimationKit> KitOf(std::initializer_list<AnimationName> names, float length = 0.5f) {
        const auto kit = std::make_shared<AnimationKit>();
        for (const AnimationName name : names) {
            const auto clip = std::make_shared<Clip>();
            // The length is all that is set, so a clip moves no bone and only takes up time. Tests
            // also tell kits apart by it.
            clip->length = length;
            kit->Animations.push_back({name, clip});
        }
        return kit;
    }

    template <class View = LegacyCreature>
    LegacyUnit& AddUnit(float x = 0) {
        SceneObject& object = *Create("Unit");
        object.SetLocalPosition({x, 0, 0});
        LegacyUnit& unit = *object.Add<View>();
        unit.unitViewHolder = Create("Holder", &object);
        SceneObject& model = *Instantiate(*Author("model", R"({"children": [
            {"name": "Body", "SkinnedMeshRenderer": {}},
            {"name": "Root", "children": [
                {"name": "Chest", "position": [0, 1, 0]}, {"name": "L_Weapon"}, {"name": "R_Weapon"}]}]})"));
        unit.SetModelObject(&model, LegacySkeleton::OfModel(model));
        using enum AnimationName;
        // Names left out here, such as Idle1 or the emotes, are missing on purpose. Tests add them
        // in other kits and can then be sure where a clip came from.
        unit.SetAnimations(KitOf({Idle0, Walk, CombatIdle0, Attack, Channel, RaiseWeapon, Dead, StunLoop}),
                           true);
        return unit;
    }

    template <class T = Skill>
    T& GiveSkill(LegacyUnit& unit, std::string_view text) {
        // The skill hangs below its unit and is destroyed with it, so the returned reference is
        // good for no longer than that.
        T& skill = *Instantiate(*Author("skill", text), &unit.Object())->Get<T>();
        unit.Skills.emplace_back(&skill);
        return skill;
    }

    LogLines log;

  private:
    std::shared_ptr<void> Find(const std::type_info&, const std::string& address) override {
        // Looks first, because the index operator alone would add an empty entry for an unknown
        // address. The wanted type is not checked.
        return _templates.contains(address) ? _templates[address] : nullptr;
    }

    std::map<std::string, std::shared_ptr<SceneObject>> _templates;
};

}
