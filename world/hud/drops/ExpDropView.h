#pragma once

#include "platform/motion/Animation.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "world/hud/drops/DropView.h"
#include "world/hud/drops/ExpText.h"

namespace World {

// The experience that a creature leaves: a rising number, or a ball that turns into one.
class ExpDropView final : public DropView {
  public:
    using Callback = Delegate<void()>;

    struct Drop {
        Types::DropExperienceBallRarity Rarity{};
        Types::DropExperienceAmountRarity TextRarity{};
        int64_t ExpAmount = 0;
        Ref<SceneObject> Owner;
        glm::vec3 OwnerScale{1}, Position{0};
    };

    Curve idleAnimation;
    Ref<Canvas> canvas;
    Ref<Graphic> effect1, effect2, effect3, effect4;
    Ref<Image> expBallImage;
    // Blue, green, red, silver, gold, rainbow.
    std::vector<Asset<Sprite>> expBallSprites;
    Ref<ExpText> expText;
    FIELDS_AFTER(DropView, idleAnimation, canvas, effect1, effect2, effect3, effect4, expBallImage,
                 expBallSprites, expText);

    // The balls need it.
    static void CacheAnimationInfo();

    // Two seconds, whatever becomes of the owner.
    void SimpleDropText(const Drop& drop, Callback onShowCompleted, Callback onAnimationCompleted);
    // A ball whose owner goes stops where it is, and never calls back. Nothing uses these yet.
    void DropAndConsume(const Drop& drop, Callback onAnimationCompleted);
    void DropAndStay(const Drop& drop, Callback onAnimationCompleted);

    // For one that has stayed. Nothing uses these yet.
    void Consume(Callback onAnimationCompleted);
    void MergeExp(Types::DropExperienceBallRarity rarity, Types::DropExperienceAmountRarity textRarity,
                  int64_t expAmount, Callback onAnimationCompleted);
    void FadeOutText() { expText->FadeOut(); }

    int64_t ExpAmount() const { return _drop.ExpAmount; }
    Types::DropExperienceBallRarity Rarity() const { return _drop.Rarity; }
    Types::DropExperienceAmountRarity TextRarity() const { return _drop.TextRarity; }

  private:
    void Begin(const Drop& drop, bool asBall);
    void ShowText() { expText->Show(_drop.Rarity, _drop.TextRarity, _drop.ExpAmount); }
    void SetGlow(bool on);
    bool IsValidActor() const;

    Routine<> PopAndBob();
    Routine<> TurnIntoTextAndFly(Callback completed);
    Routine<> TurnIntoTextAndStay(Callback completed);
    Routine<> Fly(Callback completed);

    Drop _drop;
    RoutineSlot _routine;
    Animation _merge;
};

}
