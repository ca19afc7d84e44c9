/*
 * Creates the kit's skills from their templates below its own object, once, and aborts them on
 * reset. The copies survive a reset and serve the next bearer.
 */
#include "world/views/skills/EnchantmentVisualKit.h"

#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"

namespace World {

COMPONENT(EnchantmentVisualKit);

bool EnchantmentVisualKit::InitializeIfNeeded() {
    if (std::exchange(_initialized, true)) return false;
    for (Part* part : {&_start, &_loop, &_end}) {
        // A part without a template keeps an empty copy, which Reset skips.
        if (!part->Template) continue;
        part->Copy = Instantiate(part->Template, &Object());
        // Copies of one template know each other by it.
        part->Copy->Id = part->Template->InstanceId();
    }
    return true;
}

void EnchantmentVisualKit::Reset() {
    for (Skill* skill : {StartSkill(), LoopSkill(), EndSkill()}) {
        if (skill) skill->Abort();
    }
}

}
