/*
 * Opens bundle files on a worker, turns each into a bundle known to the asset loader, and passes
 * loading and closing on to that loader. The look-up at the end joins the file's list of entries
 * to the item that records how far an asset has got.
 */
#include "platform/system/Bundle.h"

#include "platform/core/Log.h"
#include "platform/frame/Workers.h"
#include "platform/system/AssetLoader.h"

namespace Platform {

Later<std::shared_ptr<Bundle>> Bundle::Open(const std::string& path) {
    const Later<std::shared_ptr<Bundle>> later;
    Workers::Run([path] { return BundleFile::Open(path); },
                 [later](auto result) {
                     auto opened = std::move(result.Value());
                     if (!opened) Log::Warning(opened.Error());
                     later.Finish(opened ? Use(std::move(*opened)) : nullptr);
                 });
    return later;
}

std::shared_ptr<Bundle> Bundle::Use(std::shared_ptr<const BundleFile> file) {
    const std::shared_ptr<Bundle> bundle(new Bundle(std::move(file)));
    AssetLoader::Get().Open(bundle);
    return bundle;
}

Later<AnyAsset> Bundle::Load(const std::string& name) {
    return AssetLoader::Get().Load(shared_from_this(), name);
}

void Bundle::Close() { AssetLoader::Get().Close(*this); }
void Bundle::CloseAll() { AssetLoader::Get().CloseAll(); }

Bundle::Item* Bundle::Find(const std::string& name) {
    if (!_isOpen) return nullptr;
    const BundleFile::Entry* const entry = _file->Find(name);
    if (!entry) return nullptr;
    // Only names that the file holds get an item. Growth of an unordered_map leaves its elements
    // where they are, so the returned pointer outlasts later insertions.
    Item& item = _items[name];
    item.entry = entry;
    return &item;
}

}
