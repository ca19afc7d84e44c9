#pragma once

#include <map>

#include "platform/drawing/materials/Material.h"
#include "platform/drawing/pictures/RenderTexture.h"
#include "ui/framework/UIBehaviour.h"
#include "world/ecs/components/MenuType.h"

namespace Tovanel::UI {

// A small picture of each content as the player last left it, in memory and in the cache folder. Games on one
// machine share that folder, so each character's pictures have names of their own.
class ThumbnailCache final : public UIBehaviour {
  public:
    // The size for the screen as it is now.
    static glm::ivec2 DefaultThumbnailSize();
    // The character's own: with ".dat" for the pixels, ".json" for what is known of them.
    static std::string MakeThumbnailPath(World::MenuType menuType, std::string_view extension);

    // What the camera of its screen sees, without what other screens lay over it. Null without a camera.
    std::shared_ptr<RenderTexture> Take();
    void Keep(World::MenuType menuType, std::shared_ptr<RenderTexture> thumbnail);
    void Capture(World::MenuType menuType) { Keep(menuType, Take()); }
    // Null where there is none, or where it is damaged or of another screen's size.
    Routine<std::shared_ptr<Texture>> GetThumbnail(World::MenuType menuType);

    void OnEnd() override { _cache.clear(); }

  private:
    std::map<World::MenuType, std::shared_ptr<Texture>> _cache;
    std::unique_ptr<Material> _effectMaterial;
};

}
