/*
 * Declares the reel for choosing a job and the icon it repeats. The reel is both an operator,
 * which raises ChangeJob for the player's moves, and a viewer, which follows choices made
 * elsewhere through SetInformation. Initialize has to come first; it makes the icons only after
 * the end of the frame, and until then input has nothing to move.
 */
#pragma once

#include "features/equipment/jobs/JobModel.h"
#include "platform/motion/Animation.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/Image.h"
#include "platform/ui/Rectangle.h"
#include "platform/ui/touch/PointerEvent.h"

namespace Tovanel::UI {

using namespace Platform;

class JobReelIcon final : public Component {
  public:
    void SetJobInformation(const JobModel& model);
    void SetPlacement(const glm::vec2& position, float scale);
    bool IsTapTarget(const glm::vec2& tap) const;
    float X() const { return _rectArea->AnchoredPosition().x; }

    int32_t JobId = 0;

    FIELDS(_image, _rectArea);

  private:
    Ref<Image> _image;
    Ref<Rectangle> _rectArea;
};

// An endless ring of job icons to drag, flick or tap. The one in the middle is chosen.
class JobReelController final : public Component,
                                public IJobChangeOperator,
                                public IJobChangeViewer,
                                public TakesBeginDrag,
                                public TakesDrag,
                                public TakesEndDrag,
                                public TakesPointerClick,
                                public TakesWheel {
  public:
    void Initialize(int32_t currentJobId, std::vector<JobModel> models);
    void SetInformation(IJobChangeOperator* cause, const JobModel& model, bool fromLeft) override;

    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnWheel(float notches) override;

    FIELDS(_iconInterval, _iconTemplate, _iconScale, _iconsViewport, _inertialDistanceRate,
           _inertialTimeRate);

  private:
    // The pointer that drags, and where it last was within the viewport.
    struct DragInfo {
        int64_t Id = 0;
        glm::vec2 Position{};
    };

    Routine<> CreateIcons(int32_t currentJobId, std::vector<JobModel> models);
    void ScrollTo(float position);
    void GlideTo(float position, double seconds, bool choosesOnTheWay);
    void MoveTo(int32_t jobId, bool fromLeft);
    void ChooseSelected();
    int SelectedIndex() const;
    glm::vec2 LocalPlace(const PointerEvent& event) const;

    // An interval of 0 or less makes no icons, and a rate of 0 or less turns off its part of the
    // inertia.
    float _iconInterval = 200, _iconScale = 1, _inertialDistanceRate = 4, _inertialTimeRate = 100;
    Asset<JobReelIcon> _iconTemplate;
    Ref<Rectangle> _iconsViewport;

    // Whole sets of the jobs in order, so one JobId can stand here several times.
    std::vector<Ref<JobReelIcon>> _icons;
    std::optional<DragInfo> _dragInfo;
    // The delta is the last drag step or the wheel's notches; above 0, the new job comes from the
    // left. The position is the first icon's place before it wraps, from 0 up to the ring's
    // length.
    float _scrollDelta = 0, _scrollPosition = 0;
    Animation _inertialAnimation;
    RoutineSlot _creation;
};

}
