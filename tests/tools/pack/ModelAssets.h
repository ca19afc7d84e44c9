/*
 * Converts one model file in memory and hands out its parts by address. A part is made when it is
 * first asked for and then kept, and it receives this object as its finder, so parts that refer to
 * one another share the same instances.
 */
#pragma once

#include <map>
#include <memory>
#include <stdexcept>
#include <string>

#include "platform/scene/Asset.h"
#include "platform/system/Files.h"
#include "tools/pack/Model.h"

// What a model file of the content becomes, read as the game reads it from a bundle.
class ModelAssets : public Platform::AssetFinder {
  public:
    explicit ModelAssets(const std::string& address) {
        // The path is relative, so the tests have to run from the folder that holds content.
        auto items = Pack::ConvertModel(address, *Platform::Files::ReadAll("content/built-in/" + address));
        if (!items) throw std::runtime_error(items.Error());
        for (Platform::BundleItem& item : *items) _items[item.Name] = std::move(item);
    }

    template <class T>
    std::shared_ptr<T> Get(const std::string& address) {
        return std::static_pointer_cast<T>(Find(typeid(T), address));
    }

    std::shared_ptr<void> Find(const std::type_info& type, const std::string& address) override {
        const Platform::BundleItem& item = _items.at(address);
        const Platform::AssetType& made = *Platform::AssetType::ByName(item.Type);
        // Making an asset may call Find again and add entries. The reference survives that because
        // a std::map does not move its elements.
        std::shared_ptr<void>& asset = _made[address];
        if (!asset)
            asset =
                made.read ? *made.read(address, item.Bytes, *this) : (*made.decode(address, item.Bytes))(*this);
        return Platform::AssetAs(type, *made.info, asset);
    }

  private:
    std::map<std::string, Platform::BundleItem> _items;
    std::map<std::string, std::shared_ptr<void>> _made;
};
