#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/animation/Clip.h"
#include "platform/core/Ref.h"

namespace Platform {

class Material;

// A clip together with what it moves on one object and below.
class BoundClip {
  public:
    // What the object lacks is left out. The log tells it, once for each curve.
    BoundClip(std::shared_ptr<const Clip> clip, SceneObject& top);

    const Clip& What() const { return *_clip; }
    // Everything as it is at this moment of the clip.
    void Show(float time);

  private:
    enum class Kind { Position, Rotation, Scale, Active, Enabled, Numbers, Whole, Switch, Picture, Look };

    struct Target {
        const ClipCurve* Curve;
        Kind What = Kind::Numbers;
        Ref<SceneObject> Of;
        Ref<Component> On;
        void* Field = nullptr;
        int32_t Property = 0;
        // Which of its numbers the curve gives.
        int First = 0, Count = 4;

        bool Find(SceneObject& top);
        bool FindProperty(std::string_view name);
        bool FindField(std::string_view name);
        // Whether anything is new.
        bool Show(float time) const;
        bool Put(const ClipKey& key, const glm::vec4& numbers, int count) const;
        void PutLook(const std::function<void(Material&)>& put) const;
    };

    void ShowBones(float time);

    std::shared_ptr<const Clip> _clip;
    // Those of one component stand together.
    std::vector<Target> _targets;
    std::vector<Ref<SceneObject>> _bones;
};

}
