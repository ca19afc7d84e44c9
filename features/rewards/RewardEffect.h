#pragma once

#include "features/rewards/RewardItem.h"
#include "platform/core/Event.h"
#include "platform/scene/Asset.h"
#include "platform/scene/Component.h"
#include "platform/ui/Image.h"
#include "platform/ui/touch/PointerEvent.h"

namespace Platform {
class ParticleSystem;
class TextElement;
}

namespace Tovanel::UI {

using namespace Platform;

class CardViewBase;
class Gauge;
class RewardSupplementView;
class UIAnimation;
class UIButton;

// Why an item came with the one that is revealed: in addition, as a bonus, or in its place.
enum class SupplementType { Appendix, Omake, Replace };

// The bar of an item's experience, through all the levels that it has gained.
struct ExperienceGaugeAnimation {
    // One level's stretch, from 0 to 1. At 1 the next level is reached.
    struct Run {
        int32_t Level;
        float From, To;
        bool operator==(const Run&) const = default;
    };

    int32_t BeforeLevel = 0, AfterLevel = 0;
    int64_t BeforeExperiencePoint = 0, AfterExperiencePoint = 0;
    Delegate<int64_t(int32_t level)> GetRequiredExp;

    bool IsNoGrowth() const {
        return BeforeLevel == AfterLevel && BeforeExperiencePoint == AfterExperiencePoint;
    }
    // They end before a level that requires nothing.
    std::vector<Run> Runs() const;
};

// Reveals one item over the whole screen, with more light and sound the rarer it is: ui/rewards/RewardEffect.
// It ends after a while, by a tap or by the skip event.
class RewardEffect final : public Component, public TakesPointerClick {
  public:
    struct Param {
        Asset<RewardEffect> Template;
        Ref<SceneObject> Parent;
        // It must outlive the routine.
        Event<>* SkipEvent = nullptr;
        // Comes before the reveal begins, and not at all where there is none.
        Delegate<void(RewardEffect&)> OnInstantiate = {};
    };

    // An item that lacks its card is passed over.
    static Routine<> DoGet(Param param, RewardItem item);
    // One after the other, until the button is pressed. It is shown while there are several.
    static Routine<> DoGetAll(std::vector<RewardItem> items, Ref<UIButton> skipButton,
                              Delegate<Routine<>(RewardItem)> reveal);

    // Lines below the card.
    void AddSupplemntItem(Types::ItemCategory category, int32_t masterId, int64_t amount,
                          SupplementType type);
    void AddLostItemView(const std::string& itemName, int64_t amount);

    // The card has arrived.
    Event<> OnEnterIdleState;
    // While this is true only the player ends the effect.
    Delegate<bool()> HasMoreToTell;
    void ToEndState() { _alreadyToEnd = true; }
    // As a tap does.
    void Hurry();
    bool AlreadyToEnd() const { return _alreadyToEnd; }

    static std::string LevelToString(int32_t level);

    void OnCreated() override;
    void OnPointerClick(PointerEvent&) override { Hurry(); }

    // From this rarity up, until the next.
    struct Splendor {
        Types::Rarity rarity{};
        Color color{1, 1, 1, 1};
        std::string sound;
        int32_t sparks = 0;
        std::vector<Ref<SceneObject>> shows;
        FIELDS(rarity, color, sound, sparks, shows);
    };

    FIELDS(_animator, _waitSecond, _firstTapSecond, _card, _newBadgeObject, _rarityBadgeObject, _itemNameText,
           _itemLevelText, _expBar, _supplementViewNode, _supplementViewTemplate, _splendors, _lights,
           _sparks);

  private:
    struct Display;

    static std::optional<Display> Prepare(const RewardItem& item);
    void AddTextView(const std::string& text);
    void AddLines(const Display& display);
    void Fill(const Display& display);
    void Shine(Types::Rarity rarity);
    Routine<> Play(Display display);
    Routine<> DoStartAnimation(std::optional<ExperienceGaugeAnimation> gauge);
    void OnLevelUp(int32_t level);

    // Its states are Start, Idle and End, each also with "Recipe_" in front.
    Ref<UIAnimation> _animator;
    float _waitSecond = 1.5f;
    // However quickly the player taps, each can be seen for so long.
    float _firstTapSecond = 0;
    Ref<CardViewBase> _card;
    Ref<SceneObject> _newBadgeObject, _rarityBadgeObject;
    Ref<TextElement> _itemNameText, _itemLevelText;
    Ref<Gauge> _expBar;
    Ref<SceneObject> _supplementViewNode;
    Asset<RewardSupplementView> _supplementViewTemplate;
    std::vector<Splendor> _splendors;
    // They take the rarity's colour.
    std::vector<Ref<Graphic>> _lights;
    Ref<ParticleSystem> _sparks;

    double _beginning = 0;
    bool _alreadyToEnd = false;
};

// One of the lines below a revealed card.
class RewardSupplementView final : public Component {
  public:
    void Setup(Types::ItemCategory category, int32_t id, int64_t amount, SupplementType type);
    // Without icon and caption.
    void Setup(const std::string& text);

    FIELDS(_imageIcon, _textOmake, _textReplace, _textText, _spriteItem, _spriteGuildCoin, _spriteExMaterial);

  private:
    Ref<Image> _imageIcon;
    Ref<SceneObject> _textOmake, _textReplace;
    Ref<TextElement> _textText;
    Asset<Sprite> _spriteItem, _spriteGuildCoin, _spriteExMaterial;
};

}
