#pragma once

#include <memory>
#include <string>
#include <unordered_map>

#include "platform/core/Later.h"
#include "platform/system/AnyAsset.h"
#include "platform/system/BundleFile.h"

namespace Platform {

// What was read of an asset: its bytes or, where they could be decoded ahead, what makes it of them.
struct AssetContent {
    std::string bytes;
    AssetType::Maker make;
};

// A bundle in use: its assets can be loaded and its scenes are found. Assets name each other by their names,
// across all bundles that are open; the one opened last is asked first.
class Bundle : public std::enable_shared_from_this<Bundle> {
  public:
    // None, and a line in the log, when there is no bundle at the path.
    static Later<std::shared_ptr<Bundle>> Open(const std::string& path);
    // Uses a file that is open already, such as a downloaded one.
    static std::shared_ptr<Bundle> Use(std::shared_ptr<const BundleFile> file);
    ~Bundle() { Close(); }

    // None when the bundle holds no such asset, or one that cannot be read, which the log then says.
    Later<AnyAsset> Load(const std::string& name);
    // None also when it is of another class.
    template <class T>
    AssetLoad<T> Load(const std::string& name) {
        return AssetLoad<T>(Load(name));
    }

    // Forgets what was loaded from it; what an Asset<T> still holds lives on with that. Loads under way bring
    // nothing more.
    void Close();
    static void CloseAll();

  private:
    friend class AssetLoader;

    // One asset of the file, as far as it has got.
    struct Item {
        const BundleFile::Entry* entry = nullptr;
        enum { Unread, BeingRead, Read, BeingMade } step = Unread;
        AssetContent content;
        AnyAsset asset;
    };

    explicit Bundle(std::shared_ptr<const BundleFile> file) : _file(std::move(file)) {}
    Item* Find(const std::string& name);

    const std::shared_ptr<const BundleFile> _file;
    std::unordered_map<std::string, Item> _items;
    int _sceneSource = 0;
    bool _isOpen = true;
};

}
