#pragma once

#include <string>

#include "assets/operations/AsyncOperationHandle.h"
#include "platform/scene/OptionalRef.h"
#include "platform/ui/Image.h"

// Pictures by their address. They stay hidden while they load and when they fail, and whoever shows one gives
// it back. Each drives the graphic that it names, or else the one on its object.
namespace Tovanel::UI {

using namespace Platform;

// The latest request wins.
template <class Shows, class What>
class AssetPicture : public Component {
  public:
    static constexpr bool ComesByItself = true;
    using Load = Foundation::AsyncOperationHandle<Asset<What>>;

    // An empty address only hides; the one that is shown already is not loaded again.
    void Setup(const std::string& path, bool setNativeSize = false);
    void Setup(std::shared_ptr<What> picture, bool setNativeSize = false);
    void Release();

    // Whether a picture that is there may be seen.
    bool IsShow() const { return _isShow; }
    void SetIsShow(bool isShow);

    // The latest request, to wait for.
    const Load& Handle() const { return _currentHandle; }

    void OnCreated() override;
    void OnDestroyed() override { Release(); }

    FIELDS(_image, _isShow);

  protected:
    Shows* Shown() const { return _image ? _image.Get() : Object().template Get<Shows>(); }

  private:
    void OnLoaded(const Load& load, bool setNativeSize);
    void Take(std::shared_ptr<What> picture, bool setNativeSize);
    void UpdateShowState();

    OptionalRef<Shows> _image;
    bool _isShow = true;
    bool _isSetUp = false;
    std::string _currentPath;
    // The one before is kept, so that a list that goes back and forth finds it loaded.
    Load _currentHandle, _oldHandle;
};

class AssetImage final : public AssetPicture<Image, Sprite> {
  public:
    Platform::Image* Image() const { return Shown(); }
};

class AssetRawImage final : public AssetPicture<RawImage, Texture> {
  public:
    Platform::RawImage* RawImage() const { return Shown(); }
};

// Shows whichever request completes last.
template <class Shows, class What>
class LoadPictureView : public Component {
  public:
    using Load = Foundation::AsyncOperationHandle<Asset<What>>;

    void Show(const std::string& pathIcon);
    void Hide();

    Shows* Image() const { return _image ? _image.Get() : Object().template Get<Shows>(); }
    Rectangle& GetRectangle() const { return Image()->GetRectangle(); }
    glm::vec2 SizeDelta() const;

    void OnDestroyed() override;

    FIELDS(_image, _setNativeSize);

  private:
    void OnLoaded(Load load);

    OptionalRef<Shows> _image;
    bool _setNativeSize = true;
    Load _handle;
};

// Nothing uses it yet.
class LoadSpriteView final : public LoadPictureView<Image, Sprite> {};
// Nothing uses it yet.
class LoadTextureView final : public LoadPictureView<RawImage, Texture> {};

extern template class AssetPicture<Image, Sprite>;
extern template class AssetPicture<RawImage, Texture>;
extern template class LoadPictureView<Image, Sprite>;
extern template class LoadPictureView<RawImage, Texture>;

}
