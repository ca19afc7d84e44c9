/*
 * Shows a talk button over an NPC and has the NPC say its request lines one after another. The
 * button stays hidden until the guide is registered; a touch then starts a routine that calls
 * Speak until it returns true.
 */
#include "world/hud/balloons/TalkSign.h"

#include <vector>

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Missions.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "ui/widgets/Wire.h"
#include "world/camera/HudCamera.h"
#include "world/ecs/entities/UnitComponents.h"

namespace World {

COMPONENT(TalkSign);

void TalkSign::OnCreated() {
    _button->Object().SetActive(false);
    Wire(_button, [this] { _turn.Start(*this, SpeakInTurn()); });
}

void TalkSign::OnStart() {
    Start(UseHudCamera(_canvas));
    Start(Appear());
}

Routine<> TalkSign::Appear() {
    co_await _guide.Registered();
    _button->Object().SetActive(true);
}

Routine<> TalkSign::SpeakInTurn() {
    co_await Until([this] { return Speak(); });
}

bool TalkSign::Speak() {
    const int32_t person = Need(Object().GetAbove<INpcViewComponent>()).NpcVisualKitId;
    std::vector<int32_t> lines;
    for (const auto& row : Data::Master().MentionTable->items) {
        if (row.TriggerKind == Types::MentionTriggerKind::Request && row.TargetId == person)
            lines.push_back(row.ID);
    }
    // True ends the wait in SpeakInTurn, which would otherwise go on without end for somebody who
    // has no lines.
    if (lines.empty()) return true;
    // The remainder goes round the lines again: with 3 lines and _said at 4, index 1 is asked for.
    // No answer counts as a refusal, and _said moves on only after a line was accepted, so a
    // refused line is not skipped.
    const bool speaks = _guide->RequestMentionInvokeShowHandler(lines[_said % lines.size()]).value_or(false);
    if (speaks) ++_said;
    return speaks;
}

}
