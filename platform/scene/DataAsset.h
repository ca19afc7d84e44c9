#pragma once

#include "platform/core/Identified.h"
#include "platform/core/Log.h"
#include "platform/scene/Authored.h"

namespace Platform {

// A record without a place in a scene: master data, settings, lists of sounds. Its fields are read like a
// component's, "type" names the class. In the class's .cpp file stands DATA_ASSET(SoundList);
class DataAsset : public Identified {
  public:
    virtual ~DataAsset() = default;
    // Before the load reports done: indexes are built here.
    virtual void OnLoaded() {}
};

#define DATA_ASSET(T) \
    static const ::Platform::RegisterAsset<T> s_dataAsset##T(#T, &::Platform::ReadDataAsset<T>)

template <std::derived_from<DataAsset> T>
Result<std::shared_ptr<void>> ReadDataAsset(const std::string& address, std::string_view bytes,
                                            AssetFinder& assets) {
    const JsonText json(bytes);
    if (!json.Error().empty()) return Failure{address + ", " + json.Error()};
    const auto asset = std::make_shared<T>();
    AuthoredReader reader(address, assets, nullptr);
    reader.ReadFields(json.Root(), *asset, " type ");
    if (!reader.Error().empty()) return Failure{reader.Error()};
    try {
        asset->OnLoaded();
    } catch (...) {
        Log::Exception(std::current_exception(), address);
    }
    return std::shared_ptr<void>(asset);
}

}
