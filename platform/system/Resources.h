#pragma once

#include <string>

#include "platform/core/Later.h"
#include "platform/system/AnyAsset.h"

// What is built into the game and always there: the bundle Resources.bundle in the content folder.
namespace Platform::Resources {

// At once. Empty when there is none of this class.
AnyAsset LoadAny(const std::string& path);
template <class T>
Asset<T> Load(const std::string& path) {
    return LoadAny(path).As<T>();
}

Later<AnyAsset> LoadAnyLater(const std::string& path);
template <class T>
AssetLoad<T> LoadLater(const std::string& path) {
    return AssetLoad<T>(LoadAnyLater(path));
}

// Forgets it, so that the next load reads it anew. Templates are left alone.
void Unload(const AnyAsset& asset);
// Frees what nobody holds any more, of the opened bundles too.
Later<bool> UnloadUnused();

void ResetForTests();

}
