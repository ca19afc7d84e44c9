#pragma once

#include "world/views/skills/Skill.h"

namespace World {

// What a unit shows when an enchantment begins, while it lasts and when it ends. Each may be missing.
class EnchantmentVisualKit : public Component {
  public:
    bool PlayOnce = false;
    FIELDS(AS(_start.Template, "StartSkill"), AS(_loop.Template, "LoopSkill"), AS(_end.Template, "EndSkill"),
           PlayOnce);

    // Makes its own copies of the three. False when it has them already.
    bool InitializeIfNeeded();
    // Makes the kit ready for its next bearer.
    void Reset();

    Skill* StartSkill() const { return _start.Copy.Get(); }
    Skill* LoopSkill() const { return _loop.Copy.Get(); }
    Skill* EndSkill() const { return _end.Copy.Get(); }

  private:
    struct Part {
        Asset<Skill> Template;
        Ref<Skill> Copy;
    };

    Part _start, _loop, _end;
    bool _initialized = false;
};

}
