#include "world/hud/balloons/TalkSign.h"

#include <vector>

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Missions.h"
#include "platform/scene/ComponentFields.h"
#include "ui/widgets/Wire.h"
#include "world/camera/HudCamera.h"
#include "world/ecs/entities/UnitComponents.h"
#include "world/mediators/menus/MentionInvokeMediator.h"

namespace World {

COMPONENT(TalkSign);

void TalkSign::OnCreated() {
    Wire(_button, [this] { Speak(); });
}
void TalkSign::OnStart() { Start(UseHudCamera(_canvas)); }

bool TalkSign::Speak() {
    const int32_t person = Need(Object().GetAbove<INpcViewComponent>()).NpcVisualKitId;
    std::vector<int32_t> lines;
    for (const auto& row : Data::Master().MentionTable->items) {
        if (row.TriggerKind == Types::MentionTriggerKind::Request && row.TargetId == person)
            lines.push_back(row.ID);
    }
    if (lines.empty()) return false;
    Receiver<MentionInvokeMediator> guide;
    guide.Register();
    const bool speaks = guide->RequestMentionInvokeShowHandler(lines[_said % lines.size()]).value_or(false);
    if (speaks) ++_said;
    return speaks;
}

}
