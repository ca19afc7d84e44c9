#pragma once

#include "foundation/ManagedBehaviour.h"
#include "platform/scene/ComponentFields.h"
#include "ui/cards/CardModels.h"
#include "ui/widgets/AssetImage.h"

namespace Tovanel::UI {

// All that a plain card shows. The icon is an address, or a picture that is loaded already.
struct CardFace {
    // For an item of any category; the race chooses the icon of what is worn. None if it has no card.
    static std::optional<CardFace> Of(Types::ItemCategory category, int32_t masterId,
                                      Types::Race race = Types::Race::Man);

    CardVisualData Visual;
    std::string IconPath;
    SpritePtr Icon = {};
    Types::Rarity Rarity = {};
};

// A background, a frame, a mark and an icon. The template ui/cards/Face has these parts for any class that
// derives from it; the background takes the finger.
class CardViewBase : public Foundation::ManagedBehaviour {
  public:
    void SetFace(const CardFace& face);
    void SetVisual(const CardVisualData& visual);

    void SetBackground(SpritePtr sprite) { _background->SetSprite(std::move(sprite)); }
    void SetCategory(SpritePtr sprite) { _category->SetSprite(std::move(sprite)); }
    void SetFrame(SpritePtr sprite) { _frame->SetSprite(std::move(sprite)); }
    void SetIcon(SpritePtr sprite, bool setNativeSize = false);
    // The load is to wait for.
    const AssetImage::Load& SetIcon(const std::string& iconPath, bool setNativeSize = false);
    void HideIcon() { _icon->Release(); }

    // Draws the icon as a dark shape, for what the player has yet to find, or in its colours again.
    void SetSilhouette(bool isSilhouette);

    FIELDS(_background, _category, _frame, _icon);

  protected:
    Ref<Image> _background, _category, _frame;
    Ref<AssetImage> _icon;
};

}
