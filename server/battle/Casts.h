#pragma once

#include "server/field/Unit.h"

// A skill from its charge to its result, whoever casts it. A servant's is cast by its owner.
namespace Server {

void BeginCharge(Unit& caster, const Cast& cast, double seconds);
void Execute(Unit& caster, const Cast& cast);

// Gives back what was paid. Does nothing where there is no charge.
void CancelCharge(Unit& caster);
// Its own, and those that are aimed at it.
void CancelChargesAround(Unit& unit);

}
