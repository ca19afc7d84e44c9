/*
 * Decides by the ending of a path what a file of the content becomes in a bundle. KindOf searches
 * a table whose rows give the ending, the part that the address drops, the registered type and,
 * where the bytes can't go in as they are, a function that converts them. Such a function gets a
 * Source and returns one or more items or a Failure; AddressOf makes the address from the path.
 */
#include "tools/pack/Kinds.h"

#include "platform/system/Files.h"
#include "platform/system/Json.h"
#include "tools/media/MediaFiles.h"
#include "tools/media/MediaLists.h"
#include "tools/media/Model.h"
#include "tools/pack/MasterRows.h"

namespace Pack {

using namespace Platform;

namespace {

// It says of which class it is: { "type": "SpriteSheet", … }
Result<std::vector<BundleItem>> ReadDataAsset(const Source& source) {
    auto text = Files::ReadAll(source.Path);
    if (!text) return Failure{text.Error()};
    const JsonText json(*text);
    if (!json.Error().empty()) return Failure{source.Address + ", " + json.Error()};
    std::string type;
    if (!json.Root().Member("type").Get(type)) return Failure{"the member \"type\" is missing"};
    // The whole text goes into the bundle, "type" included.
    return std::vector<BundleItem>{{source.Address, type, std::move(*text)}};
}

Result<std::vector<BundleItem>> ReadModel(const Source& source) {
    auto bytes = Files::ReadAll(source.Path);
    if (!bytes) return Failure{bytes.Error()};
    return Media::ConvertModel(source.Address, *bytes);
}

Result<std::vector<BundleItem>> ReadPictures(const Source& source) {
    return Media::MakePictures(source.Path, source.Address);
}
Result<std::vector<BundleItem>> ReadSounds(const Source& source) {
    return Media::MakeSounds(source.Path, source.Address);
}

// The first that fits holds.
const Kind s_kinds[] = {
    {"masterdata.asset/", "", "", &ConvertMasterData, 1, true},
    {".scene.json", ".scene.json", "Scene"},
    {".sprite.json", ".json", "Sprite"},
    {".material.json", ".json", "Material"},
    {".asset.json", ".json", "", &ReadDataAsset},
    {".pictures.json", ".pictures.json", "", &ReadPictures, 10 + Media::MediaEdition()},
    {".sounds.json", ".sounds.json", "", &ReadSounds, 30 + Media::MediaEdition()},
    {".json", ".json", "Template", {}, 2},
    {".glb", "", "", &ReadModel, 2},
    {".picture.png", ".picture.png", "Texture"},
    {".picture.jpg", ".picture.jpg", "Texture"},
    {".png", "", "Texture"},
    {".jpg", "", "Texture"},
    {".ogg", "", "SoundClip"},
    {".wav", "", "SoundClip"},
    {".mp3", "", "SoundClip"},
    {".otf", "", "Font"},
    {".ttf", "", "Font"},
    {".txt", "", "Text"},
    {".mp4", "", "UnbundledAssetResource"},
    {".webm", "", "UnbundledAssetResource"},
};

}

std::string Kind::AddressOf(std::string path) const {
    // An ending that is dropped makes "ui/Title.json" known as "ui/Title". Where Dropped is empty
    // nothing is cut off, so "ui/Title.png" keeps its ending and the two don't collide.
    if (path.ends_with(Dropped)) path.resize(path.size() - Dropped.size());
    // The game knows scenes by their bare names.
    return Type == "Scene" ? path.substr(path.rfind('/') + 1) : path;
}

const Kind* KindOf(std::string_view path) {
    // The order of the rows matters: ".scene.json" also ends with ".json" and ".picture.png" with
    // ".png", so a longer ending has to stand above the shorter one that it contains. A new row
    // below a shorter ending would never be reached.
    for (const Kind& kind : s_kinds) {
        if (path.ends_with(kind.Ending)) return &kind;
    }
    return nullptr;
}

}
