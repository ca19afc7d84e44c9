#pragma once

#include <deque>
#include <optional>
#include <vector>

#include "platform/animation/ClipAnimation.h"
#include "platform/motion/Animation.h"
#include "platform/text/TextElement.h"
#include "ui/framework/UIBehaviour.h"
#include "world/hud/panel/MpBall.h"
#include "world/mediators/hud/MpGaugeMediator.h"

namespace World {

// The player's MP as a row of balls and a number. It learns each new value at once, and shows it when it is
// told to.
class MpGaugeView final : public Tovanel::UI::UIBehaviour {
  public:
    int32_t LitBalls() const;

    void OnStart() override;
    void OnEnd() override;
    void OnDestroyed() override;

    FIELDS_AFTER(UIBehaviour, _slots, _mpBallPrefab, _droppableMpBallPrefab, _gaugeAnimation, _mpText);

  private:
    struct Change {
        Delegate<void(int32_t mp)> OnCompleted;
        std::optional<glm::vec3> DropPosition;
    };

    void Initialize();
    Routine<> Join();
    void OnReceiveMpGaugeInitializeNotify(int32_t mp, int32_t maxMp);
    void OnReceiveMpUpdatedNotify(int32_t mp, int32_t) { _mp = mp; }
    void OnReceiveMpGaugeApplyStatusToViewRequest(const Delegate<void(int32_t)>& onCompleted,
                                                  const std::optional<glm::vec3>& dropPosition);

    Routine<> ShowChanges();
    Routine<> Vanish();
    Routine<> Gain(std::optional<glm::vec3> dropPosition);
    bool Launch(int32_t slot, const glm::vec3& dropPosition);
    void OnLanded(int32_t slot, MpBallDropView& drop);
    void ShowNumber(int32_t mp);
    int32_t SlotCount() const { return int32_t(_gaugeMpBalls.size()); }

    Ref<SceneObject> _slots;
    Asset<MpBall> _mpBallPrefab;
    Asset<MpBallDropView> _droppableMpBallPrefab;
    Ref<ClipAnimation> _gaugeAnimation;
    Ref<TextElement> _mpText;

    Receiver<MpGaugeMediator> _gauge;
    RoutineSlot _joining, _showing;
    int32_t _mp = 0, _showingMpBallCount = 0;
    std::vector<Ref<MpBall>> _gaugeMpBalls;
    std::vector<Ref<MpBallDropView>> _aliveMpBallDrops;      // by the slot that they fly to
    std::vector<Ref<MpBallDropView>> _droppableMpBallCache;  // in the field; those that are off are free
    std::deque<Change> _animationQueue;
    Animation _punch;
};

}
