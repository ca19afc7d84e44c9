#pragma once

#include "assets/operations/OwnedHandle.h"
#include "world/views/ViewTypes.h"

namespace Platform {
class Sprite;
}

namespace World {

// The picture of a dish, for the skills that show what is eaten.
class FoodIcon : public Alive {
  public:
    // Ends without a picture for a food that is unknown.
    Routine<> Load(int32_t masterFoodId);
    void Release() { _spriteHandle.Release(); }

    // On the first sprite renderer of an object, once it has loaded.
    void ShowOn(const SceneObject& object) const;
    static void HideOn(const SceneObject& object);

  private:
    Foundation::OwnedHandle<Asset<Sprite>> _spriteHandle;
};

}
