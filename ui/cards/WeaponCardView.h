#pragma once

#include <span>

#include "platform/text/RichText.h"
#include "ui/cards/CardViewBase.h"

namespace Tovanel::UI {

// The symbol of one anima.
class AnimaView final : public Component {
  public:
    // Shows one for each anima, reusing `views` and making more below `root`; `created` hears of these.
    static void ShowAll(SceneObject& root, std::span<const Data::Anima> animas,
                        std::vector<Ref<AnimaView>>& views, const Delegate<void(AnimaView&)>& created = {});

    void Setup(Types::Element element);
    Types::Element Element() const { return _element; }
    Image& AnimaImage() const { return *_animaImage; }
    bool IsEnable() const { return Object().IsActiveInHierarchy(); }
    void SetIsEnable(bool isEnable) { Object().SetActive(isEnable); }

    FIELDS(_animaImage);

  private:
    Ref<Image> _animaImage;
    Types::Element _element{};
};

// A weapon with the cost of its fatal skill and the anima that it needs. Its parts: ui/cards/WeaponFace.
class WeaponCardViewBase : public CardViewBase {
  public:
    const std::shared_ptr<WeaponCardModel>& CardModel() const { return _cardModel; }
    int32_t MasterWeaponId() const { return Need(_cardModel).MasterWeaponId(); }

    // Without a model the card stays as it was.
    void SetupCardModel(int32_t masterWeaponId);
    void SetupCardModel(std::shared_ptr<WeaponCardModel> model);
    void ShowIcon();

    virtual void UpdateView();
    virtual void UpdateCost();

    FIELDS_AFTER(CardViewBase, _costFrame, _costText, _requireAnimaFrame, _requireAnimaParent,
                 _requireAnimaRoot);

  protected:
    virtual void OnCreateAnimaView(AnimaView&) {}
    // A corrected cost is green.
    void ShowCost(int32_t cost, bool isCorrected);
    void UpdateAnima(SceneObject& root, std::span<const Data::Anima> animas,
                     std::vector<Ref<AnimaView>>& views);

    std::shared_ptr<WeaponCardModel> _cardModel;
    Ref<Image> _costFrame, _requireAnimaFrame;
    Ref<RichText> _costText;
    Ref<SceneObject> _requireAnimaParent, _requireAnimaRoot;
    std::vector<Ref<AnimaView>> _requireAnimaInstances;
};

// A weapon's card with a level; ui/cards/WeaponCard is one.
class WeaponCardView : public WeaponCardViewBase {
  public:
    void SetupCard(int32_t masterWeaponId);
    void SetupCard(std::shared_ptr<WeaponCardModel> model);
    // One that is not owned is a silhouette.
    void SetupCard(std::shared_ptr<WeaponCardModel> model, int32_t level, bool isOwned);
    // With the cost that it has in a deck.
    void SetupCard(std::shared_ptr<WeaponCardModel> model, int32_t level, bool isSpecialityWeapon,
                   int32_t costCorrection);
    // None is shown below 1.
    void SetupLevel(int32_t level);

    void UpdateCost() override;

    FIELDS_AFTER(WeaponCardViewBase, _unknownMark, _levelParent, _levelText);

  protected:
    Ref<Graphic> _unknownMark;
    Ref<SceneObject> _levelParent;
    Ref<TextElement> _levelText;

  private:
    void ShowOwned(bool isOwned);

    bool _showReduceEpCost = false, _isSpecialityWeapon = false;
    int32_t _costCorrection = 0;
};

}
