#pragma once

#include "features/quest/map/QuestMapPerformance.h"
#include "platform/motion/Animation.h"
#include "platform/ui/Rectangle.h"
#include "platform/ui/touch/Gestures.h"

namespace Tovanel::UI {

class QuestMapBackgroundController;

// What fingers can do to the view of the map.
struct IQuestMapCamera {
    // Units of the map for a pixel that is dragged, or flicked.
    virtual float DragSensitive() const = 0;
    virtual float FlickSensitive() const = 0;
    virtual float MaxFlickSpeed() const = 0;
    // Above 1 it comes nearer.
    virtual void AdjustZoom(float scale) = 0;
    // The map moves this far under it.
    virtual void UpdateLookAtPosition(glm::vec2 velocity) = 0;
    // Whatever lies at this place of the screen.
    virtual void Tap(glm::vec2 screenPosition) = 0;
};

// Turns gestures into movement of the camera, unless something is being performed.
class QuestMapMotionMaster {
  public:
    // A flick stops when no more than this is left of it.
    static constexpr float BrakingDistance = 0.5f;

    QuestMapMotionMaster(IQuestMapCamera& camera, QuestMapPerformanceSectionPtr performanceSection)
        : _camera(camera), _performanceSection(std::move(performanceSection)) {}

    void OnPointerDown();
    void OnDrag(glm::vec2 delta);
    void OnEndDrag() { _currentState = State::None; }
    void OnFlick(glm::vec2 flick);
    void OnPinch(float scale);
    void OnSingleTap(glm::vec2 position);
    void OnLateUpdate(float deltaTime);
    void OnReachMapWidthLimt() { _velocity.x = 0; }
    void OnReachMapHeightLimt() { _velocity.y = 0; }

  private:
    enum class State { None, Dragging, Flicked };
    // The part of the flick that this frame takes.
    float Brake(float deltaTime);

    IQuestMapCamera& _camera;
    QuestMapPerformanceSectionPtr _performanceSection;
    glm::vec2 _velocity{0};
    float _flickVelocity = 0;
    State _currentState = State::None;
};

// The view of the map: it stands on the window's rectangle, and moves and scales all that lies on the map.
class QuestMapCamera final : public Component, public IQuestMapCamera {
  public:
    void Startup(QuestMapPerformanceSectionPtr performanceSection);
    void Shutdown();

    // Roads and nodes go into the first, the player's figure stands in the second.
    SceneObject& Map2DNodeParent() const { return *_root2d; }
    // Nothing uses it yet.
    SceneObject& Map3DNodeParent() const { return *_root3d; }

    // Glides just so far that this place is clear of what lies over the map, unless it is dragged.
    void Reveal(glm::vec2 place);

    // How many units of the map are as high as a screen of the usual shape.
    float Zoom = 0;
    // Of a pinch. Nothing uses these yet.
    float MinZoom() const { return _zoomRange.x; }
    float MaxZoom() const { return _zoomRange.y; }
    // Is brought back within the margins around the limit in every frame.
    glm::vec2 LookAtPosition{0};
    Rect LookAtLimitRect;

    float DragSensitive() const override;
    float FlickSensitive() const override { return _flickSensitive; }
    float MaxFlickSpeed() const override { return _maxFlickSpeed; }
    void AdjustZoom(float scale) override;
    void UpdateLookAtPosition(glm::vec2 velocity) override;
    void Tap(glm::vec2 screenPosition) override;

    void OnCreated() override {
        Zoom = _initialZoom;
        LookAtPosition = _initialCameraPosition;
    }
    void OnLateUpdate() override;

    FIELDS(_content, _root2d, _root3d, _backgroundController, _singleTapGesture, _dragGesture, _flickGesture,
           _pinchGesture, _flickSensitive, _maxFlickSpeed, _initialZoom, _initialCameraPosition,
           _zoomSensitive, _zoomRange, _leftMargin, _rightMargin, _topMargin, _bottomMargin, _coveredBelow,
           _coveredAbove, _nodeReach);

  private:
    // In units of the map.
    glm::vec2 VisibleSize() const;
    void UpdateCameraPosition();

    Ref<Rectangle> _content;
    Ref<SceneObject> _root2d, _root3d;
    Ref<QuestMapBackgroundController> _backgroundController;
    Ref<TapGesture> _singleTapGesture;
    Ref<DragGesture> _dragGesture;
    Ref<FlickGesture> _flickGesture;
    Ref<PinchGesture> _pinchGesture;
    float _flickSensitive = 0.02f, _maxFlickSpeed = 5, _initialZoom = 9.708f, _zoomSensitive = 10;
    glm::vec2 _initialCameraPosition{0}, _zoomRange{12, 20};
    float _leftMargin = 3, _rightMargin = 3, _topMargin = 6, _bottomMargin = 6;
    // How much of the screen the panel and the header cover, and how far a node and its button reach.
    float _coveredBelow = 0, _coveredAbove = 0;
    glm::vec2 _nodeReach{0};

    std::optional<QuestMapMotionMaster> _motionMaster;
    std::vector<Subscription> _gestures;
    Animation _glide;
    // Place and zoom of the last frame, and when they last changed.
    glm::vec3 _view{0};
    double _movedAt = 0;
    bool _isAimed = false;
};

}
