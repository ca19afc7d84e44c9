#pragma once

#include "platform/text/TextElement.h"
#include "ui/widgets/UIAnimation.h"

namespace Tovanel::UI {

// Lists the statuses that have risen. The animation beside it has the state "Notify".
class StatusUpNotificationView : public Component {
  public:
    enum UpdateFlag : int32_t {
        None = 0,
        Hp = 1,
        PhysicalAttack = 2,
        MagicAttack = 4,
        Critical = 8,
        DamageLimit = 16,
        HealLimit = 32,
        WeaponDuplicationLimit = 64
    };

    // What has risen gathers until it is shown.
    void UpdateFlags(bool hpUp, bool physicalAttackUp, bool magicAttackUp, bool criticalUp,
                     bool damageLimitUp, bool healLimitUp);
    void SetUpdateFlag(UpdateFlag flag, bool isUpdate) { _updateFlags |= isUpdate ? flag : None; }
    void SetUpdateFlags(int32_t flags) { _updateFlags = flags; }
    void ClearFlags() { _updateFlags = None; }
    bool AnyStatusUp() const { return _updateFlags != None; }

    // Shows what has risen, with a sound.
    virtual void Show();
    // With the collection as its reason; nothing where none has risen. One that is hidden forgets them.
    void ShowAsCollectionLevelUp();
    static std::string CollectionStatusUpText();

    FIELDS(_reasonText, _statusUpTexts);

  protected:
    void SetupStatusUpTexts();
    UIAnimation& Animator() const { return Need(Object().Get<UIAnimation>()); }

    Ref<TextElement> _reasonText;

  private:
    std::vector<Ref<TextElement>> _statusUpTexts;
    int32_t _updateFlags = None;
};

}
