/*
 * Makes components of the workbench and its page, whose code is inline.
 */
#include "features/items/cooking/RecipeDevelopState.h"

#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(RecipeWorkbench);
COMPONENT(RecipeDevelopState);

}
