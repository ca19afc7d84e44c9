#pragma once

#include "platform/scene/Asset.h"
#include "platform/scene/Component.h"
#include "ui/cards/ItemModel.h"

namespace Tovanel::UI {

using namespace Platform;

// A row of cards for what a quest gives.
class QuestRewardList final : public Component {
  public:
    static constexpr size_t MaxCount = 5;

    // In place of those that it has.
    void Show(int32_t masterQuestId);
    Event<const std::shared_ptr<ItemModel>&> OnClick;

    FIELDS(_cardTemplate);

  private:
    Asset<SceneObject> _cardTemplate;
};

}
