/*
 * Takes small pictures of screens, keeps them in memory and in files, and hands them out again.
 * Take renders the screen's camera and shrinks the result; Keep puts that in the map and queues
 * the writing of its files. GetThumbnail looks in the map first and reads the files only if
 * nothing is there. Reading and writing use the same ordered worker queue, so a read does not run
 * in the middle of a write.
 */
#include "features/menus/contents/ThumbnailCache.h"

#include <cmath>

#include "app/session/AccountAgent.h"
#include "foundation/bytes/Hashing.h"
#include "platform/core/GiveBack.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/Graphics.h"
#include "platform/drawing/materials/Shader.h"
#include "platform/frame/Workers.h"
#include "platform/system/Device.h"
#include "platform/system/Files.h"
#include "platform/system/Folders.h"
#include "platform/system/Json.h"
#include "platform/ui/Canvas.h"

namespace Tovanel::UI {

COMPONENT(ThumbnailCache);

namespace {

constexpr float ThumbnailScale = 0.4f;
constexpr const char* ShaderName = "Hidden/Tovanel/Internal-BlitColorOnly";

struct ThumbnailInformation {
    int32_t width = 0, height = 0;
    // The number of a PixelFormat.
    int32_t textureFormat = 0;
    std::string hash;
    FIELDS(width, height, textureFormat, hash);
};

// The two files of one picture. They are read and written on a worker.
struct ThumbnailFiles {
    // The paths are made here, on the caller's side, because they depend on the current account.
    // The worker then needs nothing but the two strings.
    explicit ThumbnailFiles(World::MenuType menuType)
        : Pixels(ThumbnailCache::MakeThumbnailPath(menuType, ".dat")),
          Information(ThumbnailCache::MakeThumbnailPath(menuType, ".json")) {}

    // What can't be saved is only missed at the next start.
    void Write(const Picture& picture) const {
        const std::string_view bytes(reinterpret_cast<const char*>(picture.Bytes.data()),
                                     picture.Bytes.size());
        // The pixels go first and the information with their hash second. If the second write
        // fails, the old hash does not match the new pixels, and Read turns them down.
        if (!Files::WriteAll(Pixels, bytes)) return;
        const ThumbnailInformation known{picture.Width, picture.Height, int32_t(picture.Format),
                                         Foundation::Md5(bytes)};
        std::ignore = Files::WriteAll(Information, ToJson(known));
    }

    std::optional<Picture> Read(glm::ivec2 size) const {
        ThumbnailInformation known;
        const auto text = Files::ReadAll(Information);
        // The small file is checked first, so a picture of another size is refused without reading
        // its pixels.
        if (!text || !FromJson(*text, known) || glm::ivec2(known.width, known.height) != size) return {};
        const auto bytes = Files::ReadAll(Pixels);
        // Rgb has three bytes to a pixel: 547 by 308 needs 505428. The factors are widened before
        // they are multiplied, so a large size can't overflow an int.
        const bool isWhole = bytes && PixelFormat(known.textureFormat) == PixelFormat::Rgb &&
                             bytes->size() == size_t(size.x) * size_t(size.y) * 3;
        if (!isWhole || Foundation::Md5(*bytes) != known.hash) return {};
        return Picture{size.x, size.y, PixelFormat::Rgb, {bytes->begin(), bytes->end()}};
    }

    std::string Pixels, Information;
};

// In the screen's own size, so that nothing on it is laid out anew. That is too much to keep for the next
// time.
std::shared_ptr<RenderTexture> Draw(Camera& camera) {
    const auto seen = std::make_shared<RenderTexture>(camera.PixelWidth(), camera.PixelHeight(), 24);
    {
        const Graphics::UseTarget use(seen.get());
        Graphics::Clear(camera.background);
    }
    // The capture itself swaps the camera's target, so from here on the camera draws into the new
    // texture. The former target returns when the function is left, after RenderOnce.
    const GiveBack target([&, former = std::exchange(camera.target, seen)] { camera.target = former; });
    camera.RenderOnce();
    return seen;
}

}

glm::ivec2 ThumbnailCache::DefaultThumbnailSize() {
    // Rounded up: a screen of 1366 by 768 gives 546.4 and 307.2, and so a picture of 547 by 308.
    return {std::ceil(float(Device::ScreenWidth()) * ThumbnailScale),
            std::ceil(float(Device::ScreenHeight()) * ThumbnailScale)};
}

std::string ThumbnailCache::MakeThumbnailPath(World::MenuType menuType, std::string_view extension) {
    using App::AccountAgent;
    // Two servers may give two characters the same id.
    const std::string owner = AccountAgent::HasCharacterInfo() ? AccountAgent::CurrentSearchCode() : "";
    return Folders::Cache() + "/Contents/MainMenu/Thumbnail/" + NameOf(menuType) + Foundation::Md5(owner) +
           std::string(extension);
}

std::shared_ptr<RenderTexture> ThumbnailCache::Take() {
    const Canvas& own = GetUIParent().Canvas().Root();
    Camera* const camera = own.TouchCamera();
    if (!camera) return nullptr;
    // Other root canvases on the same camera would be drawn into the picture too. They are
    // switched off for the rendering, and only those found here are switched on again.
    std::vector<Ref<Canvas>> others;
    for (Canvas* canvas : Canvas::Shown())
        if (canvas != &own && canvas->IsRoot() && canvas->TouchCamera() == camera)
            others.emplace_back(canvas);
    const auto show = [&others](bool isShown) {
        for (const Ref<Canvas>& canvas : others)
            if (canvas) canvas->SetEnabled(isShown);
    };
    show(false);
    const GiveBack shown([&] { show(true); });

    const glm::ivec2 size = DefaultThumbnailSize();
    const auto thumbnail = std::make_shared<RenderTexture>(size.x, size.y);
    if (!_effectMaterial) _effectMaterial = std::make_unique<Material>(Shader::Find(ShaderName));
    // The full-size texture lives only until the end of this statement; just the small copy is
    // kept.
    Graphics::Copy(*Draw(*camera), thumbnail.get(), *_effectMaterial);
    return thumbnail;
}

void ThumbnailCache::Keep(World::MenuType menuType, std::shared_ptr<RenderTexture> thumbnail) {
    if (!thumbnail) return;
    // ReadPixels reads from the target in use. It runs while the task is being built, on this
    // thread, so the worker gets finished pixels. The map holds the texture from the next line on,
    // which keeps it alive as the target.
    const Graphics::UseTarget use(thumbnail.get());
    _cache[menuType] = std::move(thumbnail);
    Workers::InOrder().Run([files = ThumbnailFiles(menuType),
                            picture = Graphics::ReadPixels(PixelFormat::Rgb)] { files.Write(picture); },
                           [](WorkResult<void>) {});
}

Routine<std::shared_ptr<Texture>> ThumbnailCache::GetThumbnail(World::MenuType menuType) {
    const glm::ivec2 size = DefaultThumbnailSize();
    if (!_cache[menuType]) {
        const std::optional<Picture> stored = co_await OnWorker(
            [files = ThumbnailFiles(menuType), size] { return files.Read(size); }, Workers::InOrder());
        // One that was taken meanwhile is newer.
        if (stored && !_cache[menuType]) {
            const auto picture = std::make_shared<Texture>(*stored);
            picture->DropPixels();
            _cache[menuType] = picture;
        }
    }
    const std::shared_ptr<Texture>& known = _cache[menuType];
    // A picture in memory can date from before a change of the screen's size. It then counts as
    // none, though it stays in the map until a new one replaces it or the cache ends.
    const bool fits = known && glm::ivec2(known->Width(), known->Height()) == size;
    co_return fits ? known : nullptr;
}

}
