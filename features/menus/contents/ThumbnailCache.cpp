#include "features/menus/contents/ThumbnailCache.h"

#include <cmath>

#include "app/session/AccountAgent.h"
#include "foundation/bytes/Hashing.h"
#include "platform/core/Format.h"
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
#include "world/mediators/Asking.h"
#include "world/mediators/social/DetailStatusMediator.h"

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
    std::string player;
    FIELDS(width, height, textureFormat, hash, player);
};

// The two files of one picture. They are read and written on a worker.
struct ThumbnailFiles {
    explicit ThumbnailFiles(World::MenuType menuType)
        : Pixels(ThumbnailCache::MakeThumbnailPath(menuType, ".dat")),
          Information(ThumbnailCache::MakeThumbnailPath(menuType, ".json")) {}

    // What can't be saved is only missed at the next start.
    void Write(const Picture& picture, const std::string& player) const {
        const std::string_view bytes(reinterpret_cast<const char*>(picture.Bytes.data()),
                                     picture.Bytes.size());
        if (!Files::WriteAll(Pixels, bytes)) return;
        const ThumbnailInformation known{picture.Width, picture.Height, int32_t(picture.Format),
                                         Foundation::Md5(bytes), player};
        std::ignore = Files::WriteAll(Information, ToJson(known));
    }

    // Tells also what it says of the player.
    std::optional<std::pair<Picture, std::string>> Read(glm::ivec2 size) const {
        ThumbnailInformation known;
        const auto text = Files::ReadAll(Information);
        if (!text || !FromJson(*text, known) || glm::ivec2(known.width, known.height) != size) return {};
        const auto bytes = Files::ReadAll(Pixels);
        const bool isWhole = bytes && PixelFormat(known.textureFormat) == PixelFormat::Rgb &&
                             bytes->size() == size_t(size.x) * size_t(size.y) * 3;
        if (!isWhole || Foundation::Md5(*bytes) != known.hash) return {};
        return {{Picture{size.x, size.y, PixelFormat::Rgb, {bytes->begin(), bytes->end()}}, known.player}};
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
    const GiveBack target([&, former = std::exchange(camera.target, seen)] { camera.target = former; });
    camera.RenderOnce();
    return seen;
}

// Whether its screen tells what changes without it, and is not known here: how much food there is, how far
// the quests are, what is on offer and until when.
bool ChangesByItself(World::MenuType menuType) {
    using enum World::MenuType;
    return menuType == Cook || menuType == CollectionBonus || menuType == QuestBoard || menuType == Gacha ||
           menuType == Shop;
}

// What that content's screen says of the player as he is now. What the others tell of him changes on their
// own screens, as clothes do.
std::string PlayerOn(World::MenuType menuType) {
    World::Receiver<World::DetailStatusMediator> status;
    status.Register();
    const auto player = World::AskNow(status->RequestPlayerStatus);
    if (!player) return "";
    using enum World::MenuType;
    // The collection's level grows with each weapon.
    const std::string job =
        Format("{0} {1} {2}", player->MasterJobId, player->JobLevel, player->CollectionLevel);
    if (menuType == WeaponDeckEdit) return job;
    if (menuType == Job) return Format("{0} {1} {2}", job, player->JobExperience, player->MasterMainWeaponId);
    if (menuType == CharacterProfile)
        return Format("{0} {1} {2}", job, player->OverallPower, player->AvatarDigest);
    return "";
}

}

glm::ivec2 ThumbnailCache::DefaultThumbnailSize() {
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
    std::vector<Ref<Canvas>> others;
    for (Canvas* canvas : Canvas::Shown())
        if (canvas != &own && canvas->IsRoot() && canvas->TouchCamera() == camera)
            others.emplace_back(canvas);
    // A mark of what is new would outlast it.
    std::vector<Ref<SceneObject>> marks;
    for (SceneObject* object : own.Object().Children(true))
        if (object->Tag() == "NewMark" && object->IsActive()) marks.emplace_back(object);
    const auto show = [&](bool isShown) {
        for (const Ref<Canvas>& canvas : others)
            if (canvas) canvas->SetEnabled(isShown);
        for (const Ref<SceneObject>& mark : marks)
            if (mark) mark->SetActive(isShown);
    };
    show(false);
    const GiveBack shown([&] { show(true); });

    const glm::ivec2 size = DefaultThumbnailSize();
    const auto thumbnail = std::make_shared<RenderTexture>(size.x, size.y);
    if (!_effectMaterial) _effectMaterial = std::make_unique<Material>(Shader::Find(ShaderName));
    Graphics::Copy(*Draw(*camera), thumbnail.get(), *_effectMaterial);
    return thumbnail;
}

void ThumbnailCache::Keep(World::MenuType menuType, std::shared_ptr<RenderTexture> thumbnail) {
    if (!thumbnail) return;
    const Graphics::UseTarget use(thumbnail.get());
    const std::string player = PlayerOn(menuType);
    _cache[menuType] = {std::move(thumbnail), player};
    if (ChangesByItself(menuType)) return;
    Workers::InOrder().Run(
        [files = ThumbnailFiles(menuType), player, picture = Graphics::ReadPixels(PixelFormat::Rgb)] {
            files.Write(picture, player);
        },
        [](WorkResult<void>) {});
}

Routine<std::shared_ptr<Texture>> ThumbnailCache::GetThumbnail(World::MenuType menuType, bool isBeingLeft) {
    if (ChangesByItself(menuType)) {
        // The next time it may be left without a new one.
        const std::shared_ptr<Texture> asLeft = std::exchange(_cache[menuType], {}).Picture;
        co_return isBeingLeft ? asLeft : nullptr;
    }
    if (!_cache[menuType].Picture) {
        const auto stored = co_await OnWorker(
            [files = ThumbnailFiles(menuType), size = DefaultThumbnailSize()] { return files.Read(size); },
            Workers::InOrder());
        // One that was taken meanwhile is newer.
        if (stored && !_cache[menuType].Picture) {
            const auto picture = std::make_shared<Texture>(stored->first);
            picture->DropPixels();
            _cache[menuType] = {picture, stored->second};
        }
    }
    const Thumbnail& known = _cache[menuType];
    co_return known.Player == PlayerOn(menuType) ? known.Picture : nullptr;
}

}
