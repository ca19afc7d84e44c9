/*
 * Plays the full-screen reveal of rewards, one item at a time. DoGetAll awaits a reveal for each
 * item; in DoGet, Prepare turns the record into a Display, the picture is loaded, the template is
 * instantiated, AddLines and Fill set its contents, and Play runs the animations. A tap, the skip
 * event or the end of the idle phase sets _alreadyToEnd through ToEndState, and Play waits for
 * that flag before the closing animation.
 */
#include "features/rewards/RewardEffect.h"

#include "assets/AssetSystem.h"
#include "assets/operations/OwnedHandle.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/records/RecordConverters.h"
#include "features/rewards/Gain.h"
#include "features/rewards/RewardFace.h"
#include "platform/animation/ParticleSystem.h"
#include "platform/core/GiveBack.h"
#include "platform/core/Waits.h"
#include "platform/frame/Clock.h"
#include "platform/scene/Template.h"
#include "platform/text/TextElement.h"
#include "ui/cards/CardModelBuilder.h"
#include "ui/cards/UiCommonText.h"
#include "ui/cards/UiItem.h"
#include "ui/framework/UISound.h"
#include "ui/widgets/Gauge.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/UIButton.h"

namespace Tovanel::UI {

COMPONENT(RewardEffect);
COMPONENT(RewardSupplementView);

using Category = Types::ItemCategory;

namespace {

enum TextId : int32_t {
    Level = 10000051,
    NewJob = 10060000,
    Replaced = 10061000,
    Added = 10061001,
    Lost = 10061002,
    NoGrowth = 10061003,
    KnownRecipe = 10061004,
    AmountSuffix = 10062000,
    ExperienceSuffix = 10062001,
    Recipe = 10063008,
};

constexpr double FullBarSeconds = 0.5;

// None for what has no bar.
std::optional<std::string> GrowthTypeOf(const Gain& gain) {
    const Data::MasterDataTable& data = Data::Master();
    const auto of = [&](const auto& table) { return table->FindOrDefault(gain.MasterId).GrowthType; };
    switch (gain.Category) {
        case Category::Weapon:
            return of(data.WeaponTable);
        case Category::Armor:
            return of(data.ExcelArmorTable);
        case Category::Accessory:
            return of(data.ExcelAccessoryTable);
        case Category::FoodMaterial:
            return of(data.ExcelFoodMaterialTable);
        default:
            return std::nullopt;
    }
}

}

std::vector<ExperienceGaugeAnimation::Run> ExperienceGaugeAnimation::Runs() const {
    std::vector<Run> runs;
    for (int32_t level = BeforeLevel; level <= AfterLevel; ++level) {
        const auto required = float(GetRequiredExp(level));
        if (required < 1) break;
        runs.push_back({level, level == BeforeLevel ? float(BeforeExperiencePoint) / required : 0,
                        level == AfterLevel ? float(AfterExperiencePoint) / required : 1});
    }
    return runs;
}

struct RewardEffect::Display {
    RewardFace Face;
    UI::Gain Gain;
    std::string Suffix = {};
    std::optional<ExperienceGaugeAnimation> Gauge = {};
    std::vector<Types::DistributableObject> ReplaceItems = {};

    bool IsRecipe() const { return Face.Category == Category::FoodRecipe; }
};

std::string RewardEffect::LevelToString(int32_t level) { return UiCommonText::Format(Level, level); }

std::optional<RewardEffect::Display> RewardEffect::Prepare(const RewardItem& item) {
    const Gain gain = Gain::Of(item.ObtainedItem);
    // Experience comes as a job's record too, so an Exp item has to match a gain of category Job,
    // while other items must match their own category. A mismatch is passed over.
    const bool isExp = item.ItemCategory == Category::Exp;
    if (gain.Category == Category::None || gain.Category != (isExp ? Category::Job : item.ItemCategory))
        return std::nullopt;
    // Experience is looked up with -1 instead of the job's id; RewardFace::Of accepts a missing
    // card for that category and goes on with a blank one.
    std::optional<RewardFace> face =
        RewardFace::Of(item.ItemCategory, isExp ? -1 : gain.MasterId, RewardFace::Asker::Reveal);
    if (!face) return std::nullopt;

    Display display{std::move(*face), gain};
    std::string& name = display.Face.Name;
    if (gain.Amount) display.Suffix = UiCommonText::Format(AmountSuffix, *gain.Amount);
    if (isExp) {
        display.Suffix =
            UiCommonText::Format(ExperienceSuffix, Data::CalulateGainedExp(*item.As<Types::ObtainedJob>()));
    } else if (gain.Category == Category::Job) {
        const std::optional<std::string> format = UiText::Reference(UiTextType::UiJobText, NewJob);
        if (!format) {
            Log::Error(Format("UiJobText<{0}>を取得できませんでした。", int32_t(NewJob)));
            return std::nullopt;
        }
        name = Format(*format, name);
    } else if (gain.Category == Category::Ticket) {
        // Tickets take the rarity of the guild coin's sprite; Shine and the rarity badge both go
        // by this value.
        display.Face.Rarity = Need(CardModelBuilder::Get()).GetItemCategorySprite(Category::GuildCoin).Rarity;
    } else if (display.IsRecipe()) {
        name = UiCommonText::Format(Recipe, name);
    }
    // The delegate holds its own copy of the growth type because the gauge is used after this
    // function has returned.
    if (const std::optional<std::string> growthType = GrowthTypeOf(gain))
        display.Gauge = {gain.BeforeOrAfterLevel(), gain.AfterLevel, gain.BeforeExperiencePoint,
                         gain.AfterExperiencePoint, [type = *growthType](int32_t level) {
                             return Data::Master().ItemGrowthTypeTable->RequiredExperience(type, level);
                         }};
    if (const auto* weapon = item.As<Types::ObtainedWeapon>()) display.ReplaceItems = weapon->ReplacedItems;
    return display;
}

Routine<> RewardEffect::DoGet(Param param, RewardItem item) {
    std::optional<Display> display = Prepare(item);
    if (!display) co_return;
    // Subscribed before the picture loads: a skip during the load sets only isSkipped and no
    // effect is made, while a later one reaches the effect through ToEndState.
    bool isSkipped = false;
    Ref<RewardEffect> effect;
    Subscription skip;
    if (param.SkipEvent)
        skip = param.SkipEvent->Add([&] {
            isSkipped = true;
            if (effect) effect->ToEndState();
        });

    // What was gained is shown even where its picture can't be had.
    Foundation::OwnedHandle<Asset<Sprite>> icon;
    // The path is taken out of the face, so the card receives the loaded picture or none, and no
    // path in either case.
    if (const std::string path = std::exchange(display->Face.IconPath, {}); !path.empty()) {
        icon = Foundation::AssetSystem::LoadAssetAsync<Sprite>(path);
        co_await *icon;
        if (icon.HasSucceeded()) display->Face.Icon = icon->Result().Shared();
    }
    if (isSkipped || !param.Parent) co_return;

    effect = Instantiate(param.Template, param.Parent.Get());
    // Declared after icon, so it goes first when the routine is left: the object is destroyed
    // before the picture's handle is let go.
    const GiveBack remove([object = Ref(&effect->Object())] { Destroy(object); });
    // The item's own lines come before whatever OnInstantiate adds. Play takes the Display over,
    // so it has to come last.
    effect->AddLines(*display);
    param.OnInstantiate(*effect);
    effect->Fill(*display);
    const RoutineHandle playing = effect->Start(effect->Play(std::move(*display)));
    co_await Until([&] { return !playing.Running(); });
}

// The button is read only between two items. For a press to cut short the running reveal as well,
// reveal has to pass the click on as its skip event, as RewardViewModel does.
Routine<> RewardEffect::DoGetAll(std::vector<RewardItem> items, Ref<UIButton> skipButton,
                                 Delegate<Routine<>(RewardItem)> reveal) {
    skipButton->ResetTrigger();
    skipButton->Object().SetActive(items.size() > 1);
    for (RewardItem& item : items) {
        if (skipButton->IsTriggered()) break;
        co_await reveal(std::move(item));
    }
    skipButton->Object().SetActive(false);
}

void RewardEffect::OnCreated() { _beginning = Clock::RealTime(); }

void RewardEffect::Hurry() {
    if (Clock::RealTime() >= _beginning + _firstTapSecond) ToEndState();
}

// After the replaced items at most one more line follows, and the order of the tests decides
// which. A loss comes first; a recipe had before reads as known if its gain has grown, otherwise
// as one lost. The line for no growth is left for an item with a bar and nothing else to tell.
void RewardEffect::AddLines(const Display& display) {
    const Gain& gain = display.Gain;
    for (const Types::DistributableObject& item : display.ReplaceItems)
        AddSupplemntItem(item.Category, int32_t(item.MasterId.value_or(-1)), item.Amount,
                         SupplementType::Replace);
    if (gain.LostAmount > 0) {
        AddLostItemView(display.Face.Name, gain.LostAmount);
    } else if (display.IsRecipe() && !gain.IsFirst && gain.HasGrown()) {
        AddTextView(UiCommonText::Reference(KnownRecipe));
    } else if (display.IsRecipe() && !gain.IsFirst) {
        AddLostItemView(display.Face.Name, 1);
    } else if (display.Gauge && display.Gauge->IsNoGrowth() && display.ReplaceItems.empty() &&
               !gain.IsFirst && !gain.Amount) {
        AddTextView(UiCommonText::Format(NoGrowth, display.Face.Name));
    }
}

void RewardEffect::AddSupplemntItem(Category category, int32_t masterId, int64_t amount,
                                    SupplementType type) {
    Instantiate(_supplementViewTemplate, _supplementViewNode.Get())->Setup(category, masterId, amount, type);
}

void RewardEffect::AddLostItemView(const std::string& itemName, int64_t amount) {
    AddTextView(UiCommonText::Format(Lost, itemName, amount));
}

void RewardEffect::AddTextView(const std::string& text) {
    Instantiate(_supplementViewTemplate, _supplementViewNode.Get())->Setup(text);
}

// Sets the state before the first animation. The bar stands at the start of its first run, from
// where DoStartAnimation carries on without a jump; a gauge without runs still shows its bar, at
// 0.
void RewardEffect::Fill(const Display& display) {
    _card->SetFace(display.Face);
    _itemNameText->SetText(display.Face.Name + display.Suffix);
    _rarityBadgeObject->SetActive(display.Face.IsRare());
    _newBadgeObject->SetActive(display.Gain.IsFirst);
    const auto runs = display.Gauge ? display.Gauge->Runs() : std::vector<ExperienceGaugeAnimation::Run>();
    _expBar->Object().SetActive(display.Gauge.has_value());
    _expBar->Set(runs.empty() ? 0 : runs.front().From);
    const int32_t level = display.Gain.BeforeOrAfterLevel();
    _itemLevelText->Object().SetActive(level > 0);
    _itemLevelText->SetText(LevelToString(level));
}

// Searching from the back finds the highest step reached, provided _splendors is sorted by rising
// rarity. With steps at 2, 4 and 6, a rarity of 5 gets step 4 and a rarity of 1 gets nothing.
// Lower steps' shows are not switched on along with it.
void RewardEffect::Shine(Types::Rarity rarity) {
    const auto reached = std::find_if(_splendors.rbegin(), _splendors.rend(),
                                      [&](const Splendor& splendor) { return splendor.rarity <= rarity; });
    if (reached == _splendors.rend()) return;
    for (const Ref<SceneObject>& shown : reached->shows) shown->SetActive(true);
    for (const Ref<Graphic>& light : _lights) light->SetTint(reached->color);
    _sparks->color = reached->color;
    _sparks->Play();
    _sparks->Emit(reached->sparks);
    PlayUISound(reached->sound);
}

// A skip during Start does not cut that animation short. The flag is looked at only after Idle has
// begun and OnEnterIdleState was raised; then the effect goes on to End.
Routine<> RewardEffect::Play(Display display) {
    const std::string prefix = display.IsRecipe() ? "Recipe_" : "";
    Shine(display.Face.Rarity);
    _animator->Play(prefix + "Start");
    co_await _animator->Played();

    _animator->Play(prefix + "Idle");
    OnEnterIdleState.RaiseSafely();
    const RoutineHandle idle = Start(DoStartAnimation(std::move(display.Gauge)));
    co_await Until([this] { return _alreadyToEnd; });

    // A tap can come while the bar is still filling. Without this the bar and the level would go
    // on changing during End.
    idle.Stop();
    _animator->Play(prefix + "End");
    co_await _animator->Played();
}

Routine<> RewardEffect::DoStartAnimation(std::optional<ExperienceGaugeAnimation> gauge) {
    const auto runs = gauge ? gauge->Runs() : std::vector<ExperienceGaugeAnimation::Run>();
    for (const auto& [level, from, to] : runs) {
        // Time in proportion to length, with linear easing, keeps one speed through all the runs:
        // 0.5 to 1, 0 to 1 and 0 to 0.1 take 0.25, 0.5 and 0.05 seconds.
        const Animation run = Animate([from] { return from; }, [this](float part) { _expBar->Set(part); }, to,
                                      (to - from) * FullBarSeconds)
                                  .Ease(Ease::Linear)
                                  .Target(this);
        co_await run;
        // A bar that is full at the highest level leads to no further one.
        if (level < gauge->AfterLevel) OnLevelUp(level + 1);
    }
    // Reached at once by an item without a gauge, which has no runs. An unset HasMoreToTell holds
    // up nothing.
    co_await Seconds(_waitSecond);
    co_await Until([this] { return !HasMoreToTell || !HasMoreToTell(); });
    ToEndState();
}

void RewardEffect::OnLevelUp(int32_t level) {
    _itemLevelText->SetText(LevelToString(level));
    Need(_itemLevelText->Object().Get<UIAnimation>()).Play("LevelUp", PlayMode::Replay);
    PlayUISound("ExperienceGet");
}

// Appendix and Omake share the text for added items, but only Omake shows a caption. The overload
// for plain text leaves icon and captions as the template has them.
void RewardSupplementView::Setup(Category category, int32_t id, int64_t amount, SupplementType type) {
    const bool isReplace = type == SupplementType::Replace;
    Setup(UiCommonText::Format(isReplace ? Replaced : Added, UiItem::ToName(category, id), amount));
    _textOmake->SetActive(type == SupplementType::Omake);
    _textReplace->SetActive(isReplace);
    const Asset<Sprite>& icon = category == Category::ExperienceMaterial ? _spriteExMaterial
                                : category == Category::GuildCoin        ? _spriteGuildCoin
                                                                         : _spriteItem;
    _imageIcon->SetSprite(icon.Shared());
    _imageIcon->Object().SetActive(true);
}

void RewardSupplementView::Setup(const std::string& text) { _textText->SetText(text); }

}
