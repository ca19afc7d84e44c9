#pragma once

#include <span>

#include "data/masterdata/Enchantments.h"
#include "platform/text/TextElement.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/Plate.h"

// The parts that rows of bonuses are made of.
namespace Tovanel::UI {

using namespace Platform;

// In the order in which the bonuses of one level are listed.
enum class BonusKind { Collection, Skill, AvatarPassive, DuplicateLimit, Main, Draw };
BonusKind KindOf(const Data::ExcelPassiveTable::Passive& passive);

// Says in its colour what kind a bonus is of.
class BonusLabel final : public Component {
  public:
    void Setup(BonusKind kind);

    FIELDS(_plate, _caption);

  private:
    Ref<Plate> _plate;
    Ref<TextElement> _caption;
};

class BonusJobIconView final : public Component {
  public:
    // One that is not released is grey and says so.
    void Set(int32_t masterJobId, bool released);
    void Set(std::shared_ptr<Sprite> jobIcon, bool released);
    void SetGrayScale(bool isGrayScale) { _iconGroup->SetGrey(isGrayScale); }
    // Nothing uses it yet.
    Image& Icon() const { return *_icon; }

    FIELDS(_icon, _iconGroup, _notReleaseMark);

  private:
    Ref<Image> _icon;
    Ref<CanvasGroup> _iconGroup;
    Ref<SceneObject> _notReleaseMark;
};

// The icons of some jobs behind a caption. Without any, all of it is hidden.
class JobIconList final : public Component {
  public:
    struct Job {
        int32_t MasterJobId;
        bool Released = true;
    };
    void Show(std::span<const Job> jobs);
    void Show(std::span<const int32_t> masterJobIds);

    FIELDS(_jobIconTemplate, _icons);

  private:
    Asset<BonusJobIconView> _jobIconTemplate;
    Ref<SceneObject> _icons;
    std::vector<Ref<BonusJobIconView>> _jobIcons;
};

// Writes a text and hides `holder` while that is empty.
void ShowIfAny(TextElement& text, std::string words, SceneObject* holder = nullptr);

}
