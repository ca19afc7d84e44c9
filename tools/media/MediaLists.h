#pragma once

#include <string>
#include <vector>

#include "platform/core/Result.h"
#include "platform/system/BundleFile.h"

// Lists of pictures and sounds that are made when the content is packed.
namespace Media {

// { "size": 192, "pictures": {
//     "Sword": "broadsword e8eef4 4a6a90",        an icon, its colour, and that of its plate if it has one
//     "Hello": "hand ffd0a0 :やあ！",              a sticker, with these words below its icon
//     "Down": "M0,0H10L5,9Z",                     a shape of its own, as a path of SVG without spaces
//     "Rumble": ":ゴゴゴ ffd867"                   a word alone, as large as fits
// }}
// With "flat": true icons have no light, outline or plate: for screens to colour.
Platform::Result<std::vector<Platform::BundleItem>> MakePictures(const std::string& file,
                                                                 const std::string& address);

// { "Tap": { "notes": "drop 0.1 A5" },            see Tune.h
//   "Coins": { "file": "soundfx/inventory/inventory_coins.ogg", "notes": "for where the file is missing" },
//   "Town": { "file": "music/town.ogg", "notes": "…", "length": 202.6 } }
// The length of music is where it begins anew: on a beat, before its last notes have died away.
//   "Drops": { "file": "soundfx/environment/cave_droplets_loop.ogg", "notes": "…", "loops": true }
// What surrounds the player runs on without a seam.
Platform::Result<std::vector<Platform::BundleItem>> MakeSounds(const std::string& file,
                                                               const std::string& address);

}
