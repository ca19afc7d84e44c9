#pragma once

#include <string>
#include <vector>

#include "assets/AssetSystem.h"
#include "platform/drawing/Camera.h"
#include "world/views/LegacyUnit.h"
#include "world/views/builder/AsyncBuilder.h"

namespace Sheets {

using namespace Platform;
using World::LegacyUnit;

// The first of everything.
World::CharacterConfig PlainHero(int32_t weapon = -1);

// What has come of a skill so far.
struct CastReport {
    int Impacts = 0;
    bool Finished = false;
};

// The game's art without the game: the built-in content, loaded as the field loads it, before one camera. It
// takes the whole process while it lasts, and steps the loop by hand. What cannot be loaded throws.
class Showroom {
  public:
    Showroom();
    ~Showroom();

    template <class T>
    Asset<T> Load(const std::string& address) {
        return Finished(Foundation::AssetSystem::LoadAssetAsync<T>(address)).Result();
    }
    // A row of AreaTable, in place of the one before.
    void EnterArea(int32_t id);

    // They stay until Clear. Creatures look to the left.
    LegacyUnit& AddCharacter(const World::CharacterConfig& config, const glm::vec3& place = {});
    LegacyUnit& AddCreature(int32_t id, const glm::vec3& place = {});
    LegacyUnit& AddNpc(int32_t id, const glm::vec3& place = {});
    SceneObject& Add(const std::string& address, const glm::vec3& place = {});
    void Clear();

    void Arm(LegacyUnit& unit, int32_t weapon);
    // The skill that it has just begun.
    std::shared_ptr<const CastReport> Aim(LegacyUnit& caster, LegacyUnit& target);
    // By a unit that is in combat, as the battle has it done: a charged skill is channelled first.
    std::shared_ptr<const CastReport> Cast(LegacyUnit& caster, int32_t skill, LegacyUnit& target,
                                           bool charged);
    // A row of EmotionTable's kits, and one of EnchantmentVisualKitTable.
    void Emote(LegacyUnit& unit, int32_t kit);
    void Enchant(LegacyUnit& unit, int32_t kit);

    void Pass(double seconds);

    // As the field's camera does when the hero stands here.
    void Follow(const glm::vec3& hero, bool zoomedOut = false);
    // Near enough for this much of the world to fill the picture's height.
    void CloseUp(const glm::vec3& middle, float height);
    Picture Shoot(int width, int height);
    // Of all meshes that a camera of the game's shape would draw from here.
    size_t TrianglesInView();

  private:
    template <class Handle>
    Handle Finished(Handle handle) {
        Finish(handle);
        return handle;
    }
    void Finish(const Foundation::OperationHandle& operation);

    template <class View>
    LegacyUnit& AddView(const glm::vec3& place);

    std::vector<Ref<SceneObject>> _shown;
    std::vector<World::AsyncBuilder::UnitHandle> _builds;
    Ref<Camera> _camera;
    Asset<SceneObject> _fieldCamera;
    Foundation::AssetSystem::SceneListHandle _area;
};

}
