/*
 * Declares which fields of gacha and menu components hold IDs, and from which master table. The
 * marks are constants at namespace scope, so they are built without a call from elsewhere. Field
 * and component names are strings the compiler does not check: whoever renames one has to change
 * it here too.
 */
#include "foundation/FieldMarks.h"

#include "features/shop/gacha/GachaViews.h"

using namespace Foundation::FieldMarks;

namespace {

// Only tickets have IDs among them.
const Marked<Tovanel::UI::GachaResource> s_gachaResource{{"GachaCurrencies.Id", MasterId{"TicketTable"}}};
const MarkedByName s_gachaEffectTest("GachaEffectTest", {{"effectId", MasterId{"GachaEffectSequenceTable"}},
                                                         {"masterWeaponId", MasterId{"WeaponTable"}}});

constexpr MasterId QuestGroups{"ExcelQuestGroupTable"}, Mentions{"MentionTable"};
const MarkedByName s_callMenuType("CallMenuType", {{"tableMentionParam.questGroupId", QuestGroups},
                                                   {"tableMentionParam.mentionId", Mentions}});
const MarkedByName s_callGacha("CallGacha", {{"tableMentionParam.questGroupId", QuestGroups},
                                             {"tableMentionParam.mentionId", Mentions}});

}
