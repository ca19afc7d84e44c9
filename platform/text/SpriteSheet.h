#pragma once

#include <string>
#include <vector>

#include "platform/core/Fields.h"
#include "platform/drawing/pictures/Sprite.h"
#include "platform/scene/DataAsset.h"

namespace Platform {

// Pictures that a rich text shows among its letters: <sprite=0> is the first.
class SpriteSheet : public DataAsset {
  public:
    std::string Name;
    std::vector<Asset<Sprite>> Sprites;
    FIELDS(Name, Sprites);

    // Null where there is none of that number.
    const Sprite* Find(int number) const {
        return number >= 0 && number < int(Sprites.size()) ? Sprites[size_t(number)].Get() : nullptr;
    }
    // Width to height; one that is missing takes as much room as a character.
    static float Proportion(const SpriteSheet* sheet, int number) {
        const Sprite* found = sheet ? sheet->Find(number) : nullptr;
        return found && found->Rectangle().Height > 0 ? found->Rectangle().Width / found->Rectangle().Height
                                                      : 1;
    }
};

}
