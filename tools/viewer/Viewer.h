#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/drawing/pictures/Picture.h"
#include "platform/scene/Asset.h"
#include "platform/system/Bundle.h"

namespace Viewer {

using namespace Platform;

// All that is packed, whenever the game would get it, with the master data loaded.
class Content : public AssetFinder {
  public:
    Content();
    ~Content() override;

    // By its address, or the path of a file that ends in .json.
    Result<std::shared_ptr<SceneObject>> Template(const std::string& name);

  private:
    std::shared_ptr<void> Find(const std::type_info& type, const std::string& address) override;
    bool IsStrict() const override { return true; }

    std::vector<std::shared_ptr<Bundle>> _bundles;
};

// A copy on a canvas of its own, over the ground of menus, without what would need the game around it. Its
// lists have rows, and objects of these names are switched on. Gives the canvas.
SceneObject& Show(const SceneObject& original, const std::vector<std::string>& shown = {});

// At half their size, four in a row.
Picture SheetOf(const std::vector<Picture>& pictures);

}
