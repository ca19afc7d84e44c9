#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>

#include "platform/core/Error.h"
#include "platform/core/Result.h"

namespace Platform {

// A field that names a picture, sound, material, template or data: an address in the authored text, a shared
// pointer in memory. What holds it has loaded when all that it names has. Of a component class it names a
// template by the component at its top.
template <class T>
class Asset {
  public:
    Asset() = default;
    Asset(std::shared_ptr<T> asset, std::string address = {})
        : _asset(std::move(asset)), _address(std::move(address)) {}

    explicit operator bool() const { return _asset != nullptr; }
    T* Get() const { return _asset.get(); }
    T& operator*() const {
        if (!_asset) throw NullReference("No " + ShortTypeName(typeid(T)) + " is set");
        return *_asset;
    }
    T* operator->() const { return &**this; }

    const std::shared_ptr<T>& Shared() const { return _asset; }
    const std::string& Address() const { return _address; }
    bool operator==(const Asset& other) const { return _asset == other._asset; }

  private:
    std::shared_ptr<T> _asset;
    std::string _address;
};

// Gives what an authored text names by its address: whoever loads a text has loaded that before.
class AssetFinder {
  public:
    virtual ~AssetFinder() = default;
    // Null where there is none of this type.
    virtual std::shared_ptr<void> Find(const std::type_info& type, const std::string& address) = 0;
    // The build is: it refuses what a game could only stumble over later, such as a reference left empty.
    virtual bool IsStrict() const { return false; }
};

// How assets of one class are made from their bytes.
struct AssetType {
    // For what is quick to read; on the main thread.
    using Reader = std::function<Result<std::shared_ptr<void>>(const std::string& address,
                                                               std::string_view bytes, AssetFinder&)>;
    // For pictures, sounds and the like: decodes on any thread, and gives what then makes the asset on the
    // main thread.
    using Maker = std::function<std::shared_ptr<void>(AssetFinder&)>;
    using Decoder = std::function<Result<Maker>(const std::string& address, std::string bytes)>;

    std::string name;
    const std::type_info* info;
    // One of the two.
    Reader read;
    Decoder decode;

    // Only the last part of "Some.Where.Name" counts.
    static const AssetType* ByName(std::string_view name);
    static const AssetType* Of(const std::type_info& info);
};

// static const RegisterAsset<Texture> s_texture("Texture", &DecodeTexture); in the class's .cpp file, with a
// reader or a decoder.
template <class T>
class RegisterAsset {
  public:
    template <class F>
    RegisterAsset(std::string name, F f) {
        using Decoded = Result<AssetType::Maker>;
        AssetType type{std::move(name), &typeid(T), {}, {}};
        if constexpr (std::is_invocable_r_v<Decoded, F&, const std::string&, std::string>) {
            type.decode = std::move(f);
        } else {
            type.read = std::move(f);
        }
        Add(std::move(type));
    }

  private:
    static void Add(AssetType type);
};

// What an asset of one class can be asked for as well: a picture as the sprite that shows all of it.
// static const AlsoAsset<Texture, Sprite> s_whole(&Sprite::Whole);
template <class From, class To>
class AlsoAsset {
  public:
    explicit AlsoAsset(std::shared_ptr<To> (*make)(const std::shared_ptr<From>&));
};

// Whether all assets of a class can be had as the wanted one.
bool IsAssetAs(const std::type_info& wanted, const std::type_info& type);
// The asset as one of the wanted class, or null.
std::shared_ptr<void> AssetAs(const std::type_info& wanted, const std::type_info& type,
                              const std::shared_ptr<void>& asset);

namespace Details {
using MakeOther = std::function<std::shared_ptr<void>(const std::shared_ptr<void>&)>;
void AddAssetType(AssetType type);
void AddOtherAsset(const std::type_info& from, const std::type_info& to, MakeOther make);
}
template <class From, class To>
AlsoAsset<From, To>::AlsoAsset(std::shared_ptr<To> (*make)(const std::shared_ptr<From>&)) {
    Details::AddOtherAsset(typeid(From), typeid(To), [make](const std::shared_ptr<void>& from) {
        return make(std::static_pointer_cast<From>(from));
    });
}
template <class T>
void RegisterAsset<T>::Add(AssetType type) {
    Details::AddAssetType(std::move(type));
}

}
