#include <vector>

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Missions.h"
#include "platform/scene/ComponentFields.h"
#include "ui/widgets/UIButton.h"
#include "ui/widgets/Wire.h"
#include "world/camera/HudCamera.h"
#include "world/ecs/entities/UnitComponents.h"
#include "world/mediators/menus/MentionInvokeMediator.h"

namespace World {

namespace {

// Over the head of somebody who lives here: a touch, and they say the next of their lines.
class TalkSign final : public Component {
  public:
    void OnCreated() override { Wire(_button, Bind<&TalkSign::Speak>(this)); }
    void OnStart() override { Start(UseHudCamera(_canvas)); }

    FIELDS(_canvas, _button);

  private:
    void Speak() {
        const int32_t person = Need(Object().GetAbove<INpcViewComponent>()).NpcVisualKitId;
        std::vector<int32_t> lines;
        for (const auto& row : Data::Master().MentionTable->items) {
            if (row.TriggerKind == Types::MentionTriggerKind::Request && row.TargetId == person)
                lines.push_back(row.ID);
        }
        if (lines.empty()) return;
        Receiver<MentionInvokeMediator> guide;
        guide.Register();
        if (guide->RequestMentionInvokeShowHandler(lines[_said % lines.size()]).value_or(false)) ++_said;
    }

    Ref<Canvas> _canvas;
    Ref<Tovanel::UI::UIButton> _button;
    size_t _said = 0;
};
COMPONENT(TalkSign);

}

}
