/*
 * Puts the SavePlaymodeChanges mark on the three particle attractors through static objects, whose
 * construction alone does the work.
 */
#include "foundation/FieldMarks.h"

#include "world/effects/ParticleAttractors.h"

using namespace Foundation::FieldMarks;

namespace {

const Marked<World::ParticlePointAttractor> s_particlePointAttractor{SavePlaymodeChanges{}};
const Marked<World::ParticleLineAttractor> s_particleLineAttractor{SavePlaymodeChanges{}};
const Marked<World::ParticleSplineAttractor> s_particleSplineAttractor{SavePlaymodeChanges{}};

}
