/*
 * Loads pictures by path into a graphic and holds the handles of those loads. In AssetPicture the
 * latest request counts: Setup starts a load, OnLoaded drops whatever is no longer current, Take
 * puts the picture in, and UpdateShowState turns the graphic on or off. LoadPictureView is
 * simpler: each load that succeeds replaces the picture, and only the handle of that one is held.
 */
#include "ui/widgets/AssetImage.h"

#include "assets/AssetSystem.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/Rectangle.h"

namespace Tovanel::UI {

using Foundation::AsyncOperationStatus;

namespace {

void Put(Image& image, std::shared_ptr<Sprite> sprite) { image.SetSprite(std::move(sprite)); }
void Put(RawImage& image, std::shared_ptr<Texture> texture) { image.SetTexture(std::move(texture)); }
bool HasPicture(const Image& image) { return image.GetSprite() != nullptr; }
bool HasPicture(const RawImage& image) { return image.GetTexture() != nullptr; }

void LetGo(Foundation::OperationHandle& handle) {
    if (handle.IsValid()) handle.Release();
}

}

template <class Shows, class What>
void AssetPicture<Shows, What>::Setup(const std::string& path, bool setNativeSize) {
    _isSetUp = true;
    // An empty path leaves _currentPath alone if its picture is loaded and in place. Asking for
    // that path again then only turns the graphic back on.
    if (path.empty()) {
        if (Shows* const image = Shown()) image->SetEnabled(false);
        // What is still on its way is no longer wanted.
        if (!_currentHandle.IsCompleted() || !Shown() || !HasPicture(*Shown())) _currentPath.clear();
        return;
    }
    if (path == _currentPath) return UpdateShowState();
    // Empties the graphic, which also hides it until the new picture is there.
    Take(nullptr, false);
    // Asked for before the older one goes, which may be the same picture.
    Load load = Foundation::AssetSystem::LoadAssetAsync<What>(path);
    // Moves the handles one step back. After A and then B, B is current and A is old; a request
    // for C releases A and keeps B.
    if (_currentHandle.IsValid()) {
        LetGo(_oldHandle);
        _oldHandle = _currentHandle;
    }
    _currentPath = path;
    _currentHandle = load;
    // A list that is sorted anew must not blink.
    if (load.IsCompleted()) return OnLoaded(load, setNativeSize);
    load.CompletedT(WhileAlive(*this, [this, setNativeSize](Load done) { OnLoaded(done, setNativeSize); }));
}

template <class Shows, class What>
void AssetPicture<Shows, What>::OnLoaded(const Load& load, bool setNativeSize) {
    // The path is empty here if an empty Setup came while the load was under way. The handle is
    // still the current one then, so comparing handles alone would let the picture through.
    if (load != _currentHandle || !load.IsValid() || _currentPath.empty()) return;
    if (load.Status() == AsyncOperationStatus::Succeeded) return Take(load.Result().Shared(), setNativeSize);
    // So that the next request tries again.
    _currentPath.clear();
}

// A picture that is handed over has no path and needs no handle, so both are released. The cleared
// path also makes OnLoaded drop a load that is still under way.
template <class Shows, class What>
void AssetPicture<Shows, What>::Setup(std::shared_ptr<What> picture, bool setNativeSize) {
    _isSetUp = true;
    _currentPath.clear();
    LetGo(_currentHandle);
    LetGo(_oldHandle);
    Take(std::move(picture), setNativeSize);
}

// Setting up no picture releases both handles, and empties and hides the graphic.
template <class Shows, class What>
void AssetPicture<Shows, What>::Release() {
    Setup(std::shared_ptr<What>());
}

template <class Shows, class What>
void AssetPicture<Shows, What>::Take(std::shared_ptr<What> picture, bool setNativeSize) {
    Shows* const image = Shown();
    if (!image) return;
    Put(*image, std::move(picture));
    // After the picture is in, since the native size comes from it.
    if (setNativeSize) image->SetNativeSize();
    UpdateShowState();
}

template <class Shows, class What>
void AssetPicture<Shows, What>::SetIsShow(bool isShow) {
    if (std::exchange(_isShow, isShow) != isShow) UpdateShowState();
}

template <class Shows, class What>
void AssetPicture<Shows, What>::UpdateShowState() {
    // Both must hold: SetIsShow(true) doesn't reveal an empty graphic, and a picture that comes
    // while _isShow is false stays hidden until it is true.
    if (Shows* const image = Shown()) image->SetEnabled(_isShow && HasPicture(*image));
}

// A row of a list is filled before it is first shown.
template <class Shows, class What>
void AssetPicture<Shows, What>::OnCreated() {
    // Only for the graphic on its own object, and only if no Setup came before; one that was named
    // stays as it is.
    if (!_image && !_isSetUp && Shown()) Shown()->SetEnabled(false);
}

template <class Shows, class What>
void LoadPictureView<Shows, What>::Show(const std::string& pathIcon) {
    Hide();
    if (pathIcon.empty()) return;
    // The last function releases a load that has no view left to take it.
    Foundation::AssetSystem::LoadAssetAsync<What>(pathIcon).CompletedT(
        WhileAlive(Ref(this), [this](Load load) { OnLoaded(load); }, [](Load load) { LetGo(load); }));
}

template <class Shows, class What>
void LoadPictureView<Shows, What>::OnLoaded(Load load) {
    Shows* const image = Image();
    // No member holds this load yet, so it must be released here. The picture before it keeps its
    // handle.
    if (!image || !load.IsValid() || load.Status() == AsyncOperationStatus::Failed) return LetGo(load);
    LetGo(_handle);
    _handle = load;
    Put(*image, load.Result().Shared());
    if (_setNativeSize) image->SetNativeSize();
    image->SetEnabled(true);
}

// Only turns the graphic off. The picture and its handle stay until another load succeeds or the
// view is destroyed.
template <class Shows, class What>
void LoadPictureView<Shows, What>::Hide() {
    if (Shows* const image = Image()) image->SetEnabled(false);
}

template <class Shows, class What>
glm::vec2 LoadPictureView<Shows, What>::SizeDelta() const {
    return GetRectangle().SizeDelta();
}

template <class Shows, class What>
void LoadPictureView<Shows, What>::OnDestroyed() {
    LetGo(_handle);
}

// The members of both templates are defined in this .cpp, so other code can link only to the pairs
// named here. A new pair needs a line here and its extern line in the header.
template class AssetPicture<Image, Sprite>;
template class AssetPicture<RawImage, Texture>;
template class LoadPictureView<Image, Sprite>;
template class LoadPictureView<RawImage, Texture>;

COMPONENT(AssetImage);
COMPONENT(AssetRawImage);
COMPONENT(LoadSpriteView);
COMPONENT(LoadTextureView);

}
