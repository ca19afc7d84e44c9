#pragma once

#include <optional>

#include "world/ecs/entities/SceneFactory.h"

namespace Platform {
class Camera;
}

// What is seen in the field and is no unit: the camera, the cursors, the drops.
namespace World {

class ThirdPersonCamera;

struct IThirdPersonCameraComponent : virtual IComponent {
    Linked<World::ThirdPersonCamera> ThirdPersonCamera{*this};
    Linked<Camera> RenderCamera{*this};

    // The camera, and what moves it.
    bool IsEnabled() const;
    void SetEnabled(bool enabled);
};

// A world has one.
struct CameraNode : SceneNode {
    Ref<IThirdPersonCameraComponent> ThirdPersonCamera;
    FIELDS_AFTER(SceneNode, ThirdPersonCamera);
};

struct CameraFactory final : SceneFactory {
    using SceneFactory::SceneFactory;
    void Build();
};

using TargetCursorNode = ViewNode<class TargetCursorView>;
struct TargetCursorFactory final : SingleViewFactory<TargetCursorNode, &ContextTemplateHolder::TargetCursor> {
    using SingleViewFactory::SingleViewFactory;
};

using DestinationCursorNode = ViewNode<class DestinationCursorView>;
struct DestinationCursorFactory final
    : SingleViewFactory<DestinationCursorNode, &ContextTemplateHolder::DestinationCursor> {
    using SingleViewFactory::SingleViewFactory;
};

// The cross over a unit whose skirmish the player could not join.
struct IXMarkCursorComponent : virtual IComponent {
    std::optional<int64_t> CurrentTargetId;
};

struct XMarkCursorNode : ViewNode<class XMarkCursorView> {
    Ref<IXMarkCursorComponent> XMark;
    FIELDS_AFTER(SceneNode, XMark);
};

struct XMarkCursorFactory final : SceneFactory {
    using SceneFactory::SceneFactory;
    // Another one with every call.
    XMarkCursorNode* Build();
};

struct IDropViewScaleComponent : virtual IComponent {
    double LastScaleUpdatedTime = 0;
};

// The scale of a drop, of either kind.
struct DropViewScaleNode : Node {
    Ref<IDropViewScaleComponent> ViewScale;
    Ref<ITransformComponent> Transform;
    FIELDS(ViewScale, Transform);
};

class DropImplementer final : public SceneImplementer, public IDropViewScaleComponent {
  public:
    void OnLateUpdate() override {
        if (HasMoved()) OnTransformChanged.Raise();
    }
};

template <class N, TemplateField original>
using DropFactory =
    SceneObjectPoolFactory<N, original, 16, Descriptor<DropViewScaleNode, N>, DropImplementer>;

using ExpDropNode = ViewNode<class ExpDropView>;
struct ExpDropFactory final : DropFactory<ExpDropNode, &ContextTemplateHolder::ExpDrop> {
    using SceneObjectPoolFactory::SceneObjectPoolFactory;
};

using TreasureDropNode = ViewNode<class TreasureDropView>;
struct TreasureDropFactory final : DropFactory<TreasureDropNode, &ContextTemplateHolder::TreasureDrop> {
    using SceneObjectPoolFactory::SceneObjectPoolFactory;
};

}
