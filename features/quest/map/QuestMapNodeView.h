#pragma once

#include "features/quest/map/QuestMapNode.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Plate.h"
#include "platform/ui/Rectangle.h"
#include "ui/widgets/AssetImage.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

class QuestMapViewModel;

// Whether a picture has come, has failed, or was never asked for.
template <class Picture>
bool HasSettled(const Ref<Picture>& picture) {
    return !picture->Handle().IsValid() || picture->Handle().IsCompleted();
}

// What answers a tap into its rectangle on the map. The map's camera finds it, so that a drag is no tap.
class QuestMapTapObjectBase : public Component {
  public:
    virtual bool CanTap() const = 0;
    virtual void OnSingleTap() = 0;
    // Not by a finger that came down before the map stood still: it was after what lay there before.
    virtual bool NeedsAim() const { return false; }
    // What stands for it beside its own rectangle, if anything.
    virtual Rectangle* Label() const { return nullptr; }
};

// The one button that sets out, at the selected node. It is as calm as a node where nothing new waits.
class QuestStartButton final : public QuestMapTapObjectBase {
  public:
    // Hidden for none, and for a node that has nothing to start.
    void Attach(const QuestMapNodeController* node);
    bool CanTap() const override { return Object().IsActive(); }
    void OnSingleTap() override;
    bool NeedsAim() const override { return true; }

    Event<> Clicked;
    FIELDS(_plate, _caption, _questStartText, _questAgainText, _rewardStartText, _skitStartText,
           _skitAgainText, _generalStartText);

  private:
    std::string LabelFor(const QuestMapNodeController& node) const;

    Ref<Plate> _plate;
    Ref<UITextReference> _caption;
    std::string _questStartText, _questAgainText, _rewardStartText, _skitStartText, _skitAgainText,
        _generalStartText;
};

// A place on the map as it is drawn: gold where there is something to do, sea green where that is done, grey
// where the player can't go yet.
class QuestMapNodeView final : public QuestMapTapObjectBase {
  public:
    void Setup(QuestMapNodeController& controller, QuestMapViewModel& questMapController);
    void UpdateView();
    // No picture is on its way.
    bool IsReady() const;
    bool IsViewActive() const { return _drawControl->IsActive(); }
    // Closed, until the road to it has been drawn.
    bool IsUnknown() const { return _controller->IsClose() && !_isOpened; }

    // A node that is selected already sets out, if the player has asked for that.
    void Select(bool acceptQuest);
    void ResetScale();
    void CreateEntryWanted();

    Routine<> PlayClearStampAnimation();
    Routine<> PlayAppearAnimation();
    Routine<> PlayUnlockAnimation();
    void PlayOpenAnimation();

    bool CanTap() const override { return _controller->IsVisible() && IsViewActive(); }
    void OnSingleTap() override;
    Rectangle* Label() const override;
    Event<> OnSingleTapped;

    FIELDS(_stampAnimationMaxScale, _stampAnimationSpeed, _drawControl, _face, _disc, _glow, _backgroundImage,
           _bright00Image, _bright01Image, _areaImage, _symbolAnimationNode, _symbolImage, _npcSymbolImage,
           _lock, _ribbon, _ribbonText, _questNameText, _clearStamp, _strongEnemy, _battleMemberInvited);

  private:
    void SetUpPictures();
    void ShowFace(bool isLocked);
    void ShowSymbols(bool isLocked);
    void StartBreathing();
    const Data::QuestMapIconLockTable::QuestMapIconLock* LockInfo() const;

    float _stampAnimationMaxScale = 5, _stampAnimationSpeed = 0.3f;
    Ref<SceneObject> _drawControl, _glow, _symbolAnimationNode, _clearStamp, _strongEnemy,
        _battleMemberInvited;
    Ref<CanvasGroup> _face;
    Ref<Plate> _disc, _ribbon;
    Ref<AssetImage> _backgroundImage, _bright00Image, _bright01Image, _areaImage, _symbolImage,
        _npcSymbolImage;
    Ref<UIAnimation> _lock;
    Ref<UITextReference> _ribbonText, _questNameText;

    QuestMapNodeController* _controller = nullptr;
    Ref<QuestMapViewModel> _questMapController;
    Animation _scaling;
    bool _isOpened = false;
};

}
