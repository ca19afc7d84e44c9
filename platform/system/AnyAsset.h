#pragma once

#include <memory>
#include <string>
#include <typeinfo>

#include "platform/core/Later.h"
#include "platform/scene/Asset.h"
#include "platform/scene/Authored.h"

namespace Platform {

// An asset of a class that is known only while the game runs.
struct AnyAsset {
    const AssetType* Type = nullptr;
    std::shared_ptr<void> Held;
    std::string Address;

    explicit operator bool() const { return Held != nullptr; }

    // The asset as one of this class, or an empty one. A component class takes a template that has it at its
    // top.
    template <class T>
    Asset<T> As() const;
};

// An asset of this class on its way.
template <class T>
class AssetLoad {
  public:
    explicit AssetLoad(Later<AnyAsset> load) : _load(std::move(load)) {}
    bool Done() const { return _load.Done(); }
    bool Ready() const { return Done(); }
    float Progress() const { return _load.Progress(); }
    Asset<T> Result() const { return _load.Result().template As<T>(); }

  private:
    Later<AnyAsset> _load;
};

template <class T>
Asset<T> AnyAsset::As() const {
    if constexpr (Details::IsInScene<T>) {
        if (!Held || *Type->info != typeid(SceneObject)) return {};
        const auto top = Details::TopOfTemplate(Held);
        if constexpr (std::is_same_v<T, SceneObject>) {
            return {top, Address};
        } else {
            T* const named = top->template Get<T>();
            return named ? Asset<T>(std::shared_ptr<T>(top, named), Address) : Asset<T>();
        }
    } else {
        auto asset = Held ? AssetAs(typeid(T), *Type->info, Held) : nullptr;
        return asset ? Asset<T>(std::static_pointer_cast<T>(std::move(asset)), Address) : Asset<T>();
    }
}

}
