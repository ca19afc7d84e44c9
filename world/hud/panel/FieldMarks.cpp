/*
 * Marks the deck, food and weapon panels with entries under Battle in the UI behaviour menu. The
 * constants are not read here; defining them is all that is done.
 */
#include "foundation/FieldMarks.h"

#include "world/hud/panel/ActiveDeckPanelController.h"
#include "world/hud/panel/ActiveFoodPanelView.h"
#include "world/hud/panel/ActiveWeaponPanelView.h"

using namespace Foundation::FieldMarks;

namespace {

const Marked<World::ActiveDeckPanelController> s_activeDeckPanelController{
    AddUIBehaviourMenu{{"Battle/Deck"}}};
const Marked<World::ActiveFoodPanelView> s_activeFoodPanelView{AddUIBehaviourMenu{{"Battle/Food"}}};
const Marked<World::ActiveWeaponPanelView> s_activeWeaponPanelView{AddUIBehaviourMenu{{"Battle/Weapons"}}};

}
