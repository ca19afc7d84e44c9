#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/text/TextElement.h"
#include "ui/framework/UIBehaviourHooks.h"
#include "ui/widgets/AssetImage.h"
#include "world/hud/panel/InformationWindow.h"
#include "world/mediators/hud/ActiveEnchantPanelMediator.h"

namespace World {

// In its largest whole unit; empty once the time is over.
std::string RemainingTimeText(int64_t milliseconds);

// One enchantment, with the time that it has left.
class EnchantInformationListItem final : public Component {
  public:
    void Setup(std::string enchantName, const std::string& enchantIconPath,
               std::optional<int64_t> enchantEndTime);
    void UpdateText();

    FIELDS(_icon, _text, _timeText);

  private:
    Ref<Tovanel::UI::AssetImage> _icon;
    Ref<TextElement> _text, _timeText;
    std::optional<int64_t> _enchantEndTime;
};

// Lists the player's enchantments, or what the area does to all who are in it, over the icon that is held.
class EnchantInformationView final : public InformationWindow, public Tovanel::UI::IUpdatableBehaviour {
  public:
    void SetActiveEnchants(const EnchantsByIcon& activeEnchants);
    void SetActiveAreaPassives(const AreaPassives& activeAreaPassives);
    void ShowActiveEnchants() { ShowBody(false); }
    void ShowAreaActiveEnchants() { ShowBody(true); }

    // Icons stand in several rows, so the window also moves up and down.
    void SetCursorPosition(const glm::vec3& pressed) override;
    void OnUpdate() override;

    FIELDS_AFTER(InformationWindow, AS(_itemPrefab, "enchantInformationListItemPrefab"),
                 AS(_descriptionPrefab, "enchantDescriptionListItemPrefab"), _linePrefab, _activeEnchantBody,
                 _activeAreaEnchantBody);

  private:
    void ShowBody(bool ofArea);
    void UpdateText();

    Asset<EnchantInformationListItem> _itemPrefab;
    Asset<TextElement> _descriptionPrefab;
    Asset<SceneObject> _linePrefab;
    Ref<SceneObject> _activeEnchantBody, _activeAreaEnchantBody;
    std::vector<Ref<EnchantInformationListItem>> _items;
    double _nextRefresh = 0;
};

}
