/*
 * Decides when the player's character needs a mark to be found among other units. Movements near
 * the player and the removal of units only set _needUpdate; Update does the counting, at most once
 * per UpdateTimeStep and only while the player is visible. The result goes to the cursor view,
 * together with the bone it should follow.
 */
#include "platform/frame/Clock.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/player/cursors/CursorViews.h"
#include "world/views/LegacyUnit.h"
#include "world/views/skeleton/LegacySkeleton.h"

namespace World {

namespace {

// So many units within this distance are a crowd.
constexpr int MaxNearUnit = 3;
// Compared squared and strictly: others at 2, 5 and 7.9 make a crowd, others at 2, 5 and 8 do not.
constexpr float NearDistance = 8;
// Who moves farther to the side than this is no reason to count again.
constexpr float NearDistanceX = 5;
constexpr double UpdateTimeStep = 1;

// Points out the player's own character in a crowd.
class PlayerCursorEngine : public Engine, public Follows<VisibleUnitNode, PlayerCursorNode> {
  public:
    using Engine::Engine;

    void AddNode(PlayerCursorNode& node) override { _player = node; }

    void AddNode(VisibleUnitNode& node) override {
        node.Keep(node.Transform->OnTransformChanged.Add([this, unit = node.Transform] {
            // Once a count is due, further movements need no test. For the player's own unit the
            // difference is 0, so its movements ask for a count too.
            if (_needUpdate || !_player) return;
            _needUpdate = std::abs(unit->Position().x - _player->Transform->Position().x) <= NearDistanceX;
        }));
    }

    void RemoveNode(VisibleUnitNode&) override { _needUpdate = true; }

    void Update() override {
        // The request stays set while the player is unseen or the step has not passed, so a change
        // in between is counted later and not lost.
        if (!_needUpdate || !_player || !_player->Visible->IsVisible || Clock::GameTime() < _nextUpdateTime)
            return;
        PlayerCursorView& cursor = *_player->PlayerCursor->PlayerCursor;
        if (IsCrowded()) {
            cursor.Show(Hips());
        } else {
            cursor.Hide();
        }
        _needUpdate = false;
        _nextUpdateTime = Clock::GameTime() + UpdateTimeStep;
    }

  private:
    bool IsCrowded() const {
        const glm::vec3 player = _player->Transform->Position();
        int near = 0;
        for (const VisibleUnitNode& unit : nodesDB.QueryNodes<VisibleUnitNode>()) {
            const glm::vec3 way = unit.Transform->Position() - player;
            // The player is left out of the count, and the search stops at the third near unit.
            if (unit.ID != _player->ID && glm::dot(way, way) < NearDistance * NearDistance &&
                ++near == MaxNearUnit)
                return true;
        }
        return false;
    }

    // Null while the model or skeleton is not there; the cursor then rests at its template
    // position. A later count that still finds a crowd asks again and passes on the bone.
    SceneObject* Hips() const {
        const auto* const player = nodesDB.TryQueryNode<CharacterViewNode>(_player->ID);
        if (!player || !player->View->CharacterView->IsActiveModel()) return nullptr;
        const LegacySkeleton* const skeleton = player->View->CharacterView->GetSkeleton();
        return skeleton ? skeleton->GetBoneOrRoot("Hips").Transform.Get() : nullptr;
    }

    Ref<PlayerCursorNode> _player;
    bool _needUpdate = false;
    double _nextUpdateTime = 0;
};
ENGINE(PlayerCursorEngine);

}

}
