#pragma once

#include "data/masterdata/Quests.h"
#include "platform/scene/Asset.h"
#include "platform/scene/Component.h"
#include "ui/cards/ItemModel.h"

namespace Tovanel::UI {

using namespace Platform;

// A row of cards for what a quest gives.
class QuestRewardList final : public Component {
  public:
    // In place of those that it has. They may come later, once it is known which.
    void Show(int32_t masterQuestId);
    Event<const std::shared_ptr<ItemModel>&> OnClick;

    FIELDS(_cardTemplate, _maxCount);

  private:
    Routine<> ShowOnceKnown(int32_t masterQuestId);
    void Fill(std::vector<Data::QuestRewardTable::Reward> rewards);

    Asset<SceneObject> _cardTemplate;
    int32_t _maxCount = 0;  // for which there is room; 0 for any
    RoutineSlot _waiting;
};

}
