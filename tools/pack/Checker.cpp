#include "tools/pack/Checker.h"

#include <algorithm>

#include "data/masterdata/MasterDataFile.h"
#include "platform/core/GiveBack.h"
#include "platform/drawing/Mesh.h"
#include "platform/drawing/Texture.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Files.h"
#include "tools/pack/JsonLine.h"
#include "tools/pack/Screens.h"

namespace Pack {

using namespace Platform;

namespace {

// A reader's "name, at children/0/icon: …" or "name, line 7: …" as "file:7: …", on which editors can jump.
std::string WithLine(const Item& item, std::string error) {
    if (!error.starts_with(item.Name + ", ")) return item.Path + ": " + error;
    error.erase(0, item.Name.size() + 2);
    const size_t end = std::min(error.find(": "), error.size());
    std::string place = error.substr(0, end);
    if (place.starts_with("line ")) return item.Path + ':' + place.substr(5) + error.substr(end);
    place.erase(0, 3);
    return item.Path + ':' + std::to_string(LineOf(item.Bytes(), place == "the top" ? "" : place)) + ": " +
           error;
}

}

void Checker::Add(Item& item) {
    auto& known = item.In->When == Group::Resources ? _resources : _others;
    const auto [other, isNew] = known.emplace(item.Name, &item);
    if (!isNew) Report(item, "its address \"" + item.Name + "\" is that of " + other->second->Path + " too");
}

// Its rows only, without what they name.
std::shared_ptr<const Data::MasterDataTable> Checker::ReadMaster() const {
    const auto item = _others.find(Data::MasterDataTable::AssetName);
    if (item == _others.end()) return nullptr;
    const auto read = Data::ReadMasterData(item->second->Bytes());
    return read ? read->Master : nullptr;
}

void Checker::CheckAll() {
    // Templates name texts by their ids.
    Data::MasterDataTable::Set(ReadMaster());
    const GiveBack forget([] { Data::MasterDataTable::Set(nullptr); });
    Screens screens;
    for (const auto* items : {&_resources, &_others}) {
        for (const auto& [address, item] : *items) {
            const AssetType* const type = AssetType::ByName(item->Type);
            if (!type) {
                Report(*item, "there is no class of assets \"" + item->Type + "\"");
            } else if (!item->In->IsRaw && (type->read || item->make || !item->Uses.empty())) {
                const std::shared_ptr<void> asset = Read(*item);
                if (*type->info == typeid(SceneObject))
                    screens.Add(*item, static_cast<SceneObject*>(asset.get()));
            }
        }
    }
    std::ranges::move(screens.CheckAll(), std::back_inserter(_errors));
}

Item* Checker::Find(const Item& from, const std::string& address) const {
    const auto resource = _resources.find(address);
    if (from.In->When == Group::Resources) return resource == _resources.end() ? nullptr : resource->second;
    const auto other = _others.find(address);
    if (other == _others.end()) return resource == _resources.end() ? nullptr : resource->second;
    const bool isThere = from.In->When != Group::BuiltIn || other->second->In->When == Group::BuiltIn;
    return isThere ? other->second : nullptr;
}

std::shared_ptr<void> Checker::Find(const std::type_info& type, const std::string& address) {
    Item& from = *_beingRead.back();
    Item* const item = Find(from, address);
    if (!item) return nullptr;
    if (std::ranges::find(from.Uses, address) == from.Uses.end()) from.Uses.push_back(address);
    const std::shared_ptr<void> asset = Read(*item);
    if (!asset) _spoiled.insert(&from);
    return AssetAs(type, *AssetType::ByName(item->Type)->info, asset);
}

std::shared_ptr<void> Checker::Read(Item& item) {
    const auto known = _read.find(&item);
    if (known != _read.end()) return known->second;
    if (std::ranges::find(_beingRead, &item) != _beingRead.end()) {
        Report(item, "it names itself, by way of " + _beingRead.back()->Path);
        _spoiled.insert(&item);
        return nullptr;
    }
    const AssetType* const type = AssetType::ByName(item.Type);
    if (!type) return nullptr;
    // Nobody looks at pictures and meshes here.
    if (*type->info == typeid(Texture)) return _read[&item] = Texture::Missing();
    if (*type->info == typeid(Mesh)) return _read[&item] = std::make_shared<Mesh>();

    _beingRead.push_back(&item);
    std::shared_ptr<void> asset;
    try {
        item.Uses.clear();
        if (type->read) {
            auto read = type->read(item.Name, item.Bytes(), *this);
            read ? void(asset = std::move(*read)) : Report(item, read.Error());
        } else if (item.make) {
            asset = item.make(*this);
        } else {
            auto decoded = type->decode(item.Name, item.Bytes());
            decoded ? void(asset = (*decoded)(*this)) : Report(item, decoded.Error());
        }
    } catch (...) {
        Report(item, Describe(std::current_exception()));
    }
    _beingRead.pop_back();
    return _read[&item] = asset;
}

void Checker::Report(const Item& item, const std::string& error) {
    if (!_spoiled.contains(&item)) _errors.push_back(WithLine(item, error));
}

}
