#pragma once

#include "platform/scene/OptionalRef.h"
#include "platform/ui/Image.h"

namespace Types {
struct Avatar;
}

namespace Tovanel::UI {

using namespace Platform;

// With none where the icon can't be built.
using FaceIconBuildCallback = Delegate<void(std::shared_ptr<Texture>)>;

// The service that takes pictures of faces, while there is a world.
class IFaceIconManager {
  public:
    // Gives a token to cancel by. An icon that it has comes inside the call.
    virtual int32_t RequestIcon(const Types::Avatar& avatar, FaceIconBuildCallback callback) = 0;
    virtual void CancelRequest(int32_t cancellationToken) = 0;

  protected:
    ~IFaceIconManager() = default;
};

// A player's face, in the image that it names or else the one on its object.
class FaceIconView final : public Component {
  public:
    void Setup(const Types::Avatar& avatar);
    void Unsetup();
    // It is waiting for its icon.
    bool IsWork() const { return _isWork; }

    void OnDestroyed() override { Unsetup(); }

    FIELDS(_image);

  private:
    RawImage* Shown() const { return _image ? _image.Get() : Object().Get<RawImage>(); }

    OptionalRef<RawImage> _image;
    bool _isWork = false;
    int32_t _requestToken = 0;
    int32_t _requests = 0;
};

}
