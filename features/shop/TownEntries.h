#pragma once

#include <span>

#include "data/events/GameEvents.h"
#include "network/records/Quests.h"
#include "platform/scene/ComponentFields.h"
#include "ui/widgets/UIButton.h"
#include "world/ecs/components/MenuType.h"

namespace Tovanel::UI {

// A button in the field that opens the shop or the gacha. A player who is not far enough in the story hears
// from the guide instead.
class MenuEntry : public Component {
  public:
    // From this chapter on; with the mention 0 the menu opens.
    struct MentionParam {
        int32_t questGroupId = 0, mentionId = 0;
        FIELDS(questGroupId, mentionId);
    };

    // The index of the last row whose chapter is among the summaries, else 0.
    static size_t ProgressIndex(std::span<const MentionParam> table,
                                std::span<const Types::QuestGroupSummary> summaries);
    // None but for these two menus.
    static std::optional<Events::ContentType> ToContentType(World::MenuType menuType);

    virtual World::MenuType MenuType() const = 0;

    void OnCreated() override;

    FIELDS(_button, _tableMentionParam);

  private:
    Routine<> OnClick();
    // None where the servers did not tell, which the player has read then.
    Routine<std::optional<size_t>> RequestProgressIndex();
    bool IsGachable(size_t index) const;
    void Open() const;

    Ref<UIButton> _button;
    // In the order of the story.
    std::vector<MentionParam> _tableMentionParam;
};

}
