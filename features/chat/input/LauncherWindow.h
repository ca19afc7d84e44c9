#pragma once

#include <string>
#include <vector>

#include "platform/core/Event.h"
#include "platform/scene/Asset.h"
#include "platform/ui/controls/ScrollView.h"
#include "ui/widgets/Toggles.h"

namespace Tovanel::UI {

class LauncherPageView;

// The stamps or the emotes to choose from: a page and an icon for each category of the master data. It is
// built when it is first needed.
class LauncherWindow final : public Component {
  public:
    ENUM(SourceType, (Stamp, 0), (Emotion, 1));

    // With the id of the stamp or emote.
    Event<int32_t> OnInputCallback;

    // An id that it lacks changes nothing.
    void EnableSlot(int32_t id, bool enable);

    void OnEnabled() override { Initialize(); }
    void OnUpdate() override;
    FIELDS(_source, _preenabledSlot, _pagingView, _pagination, _categoryIconTemplate, _pageTemplate);

  private:
    void Initialize();

    SourceType _source = SourceType::Stamp;
    bool _preenabledSlot = true;
    Ref<PageView> _pagingView;
    Ref<ToggleGroup> _pagination;
    Asset<ClickableToggle> _categoryIconTemplate;
    Asset<SceneObject> _pageTemplate;
    std::vector<Ref<ClickableToggle>> _categoryToggles;
    std::vector<Ref<LauncherPageView>> _viewPages;
    bool _isInitialized = false;
};

}
