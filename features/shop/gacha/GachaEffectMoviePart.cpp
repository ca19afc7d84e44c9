/*
 * Plays what comes before a prize: a list of movies and then a timeline with the card in it.
 * SetCardVisuals has to run first, as it prepares the card's looks before and after the rise.
 * PlayRoutine gets its programme from GachaEffectSequence, loads the timeline, plays the movies
 * and then the timeline. OnClick sets _isSkip, which ends a step that is playing and keeps the
 * next from starting; nothing here clears that flag, so one instance serves one presentation.
 */
#include "features/shop/gacha/GachaEffectMoviePart.h"

#include "assets/AssetSystem.h"
#include "assets/providers/UnbundledAssetProvider.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/sound/SoundManager.h"
#include "features/shop/gacha/GachaEffectSequence.h"
#include "platform/animation/TimelinePlayer.h"
#include "platform/core/Request.h"
#include "platform/core/Waits.h"
#include "platform/scene/Template.h"
#include "ui/cards/CardModelBuilder.h"

namespace Tovanel::UI {

namespace {

// The limit grows with the list: three movies give 12.
constexpr int32_t PrepareErrorsPerMovie = 4;

// A movie plays straight from its file. One that is damaged there is fetched anew, for the next draw.
void Mend(const std::vector<std::string>& keys) {
    for (const std::string& key : keys) {
        // Nothing waits for this load, and its handle is released as soon as it is done.
        Foundation::AssetSystem::LoadAssetAsync<Foundation::UnbundledAssetResource>(key).Completed(
            [](Foundation::AsyncOperationHandle<> checked) { checked.Release(); });
    }
}

Types::Rarity RarityBelow(Types::Rarity rarity) {
    using enum Types::Rarity;
    // Tried from the top down, so the first lower one is the nearest: Gold gives Silver. Common
    // has nothing below it and stays Common, so its card keeps the same frame.
    for (const Types::Rarity lower : {Platinum, Gold, Silver})
        if (lower < rarity) return lower;
    return Common;
}

}

// A card of the timeline.
class GachaEffectCard final : public Component {
  public:
    ENUM(Target, (None, 0), (Before, 1), (After, 2));

    Target RarityTarget = Target::None;
    std::vector<Ref<Image>> frames, categories, backgrounds;
    FIELDS(AS(RarityTarget, "rarityTarget"), frames, categories, backgrounds);

    void SetVisual(const CardVisualData& visual) const {
        for (const Ref<Image>& image : frames) image->SetSprite(visual.Frame);
        for (const Ref<Image>& image : categories) image->SetSprite(visual.Category);
        for (const Ref<Image>& image : backgrounds) image->SetSprite(visual.Background);
    }
};

// At the top of a timeline's template.
class GachaEffectTimeline final : public Component {
  public:
    Ref<TimelinePlayer> director;
    std::vector<Ref<GachaEffectCard>> cards;
    std::vector<Ref<SoundSource>> audios;
    FIELDS(director, cards, audios);

    void Play(float rtVolume) const {
        // Scales the volume that the template has set: 0.8 at 0.5 gives 0.4. A second call would
        // scale it again, so an instance is to be played once.
        for (const Ref<SoundSource>& audio : audios) audio->Volume *= rtVolume;
        Object().SetActive(true);
        director->Play();
    }
    // Also true before Play, so it means something only afterwards.
    bool IsPlayed() const { return !director->IsPlaying(); }
};

// Goes on ringing when its timeline has given way to the card.
class GachaEffectFanfare final : public Component {
  public:
    Asset<SoundClip> clip;
    float volume = 1;
    FIELDS(clip, volume);

    void OnCreated() override {
        Sound::SoundArgs args;
        args.Category = Sound::SoundCategory::UI;
        args.Clip = clip;
        args.Volume = volume;
        if (auto* const sounds = Sound::SoundManager::Get(false)) sounds->PlayAudioClip(args);
    }
};

COMPONENT(GachaEffectCard);
COMPONENT(GachaEffectFanfare);
COMPONENT(GachaEffectTimeline);
COMPONENT(GachaEffectMoviePart);

void GachaEffectMoviePart::SetCardVisuals(const Data::WeaponTable::Weapon& weapon) {
    const CardModelBuilder& cards = Need(CardModelBuilder::Get());
    // The skill may be missing from the table; the card then has no category sprite.
    const auto* const skill = Data::Master().SkillTable->Find(weapon.FatalSkillId);
    CardVisualAfter = {.Background = cards.GetElementVisualInfo(weapon.Element).CardBackground.Shared(),
                       .Frame = cards.GetCardRaritySprite(weapon.Rarity).CardFrame.Shared(),
                       .Category = skill ? cards.GetSkillCategorySprite(skill->Category) : nullptr};
    CardVisualBefore = CardVisualAfter;
    // Only the frame differs between the two, so the rise shows as a change of frame.
    CardVisualBefore.Frame = cards.GetCardRaritySprite(RarityBelow(weapon.Rarity)).CardFrame.Shared();
}

Routine<> GachaEffectMoviePart::PlayRoutine(float rtVolume, int32_t effectId) {
    const auto [movies, rarity] = GachaEffectSequence::BuildPlaylist(effectId);
    if (!rarity.empty()) {
        // Loaded before the movies, so that the timeline can follow them at once. The handle is a
        // member and keeps the template loaded while its instance is in use.
        _gachaEffectHandle = Foundation::AssetSystem::LoadAssetAsync<SceneObject>(rarity);
        co_await *_gachaEffectHandle;
        if (!_gachaEffectHandle.HasSucceeded()) co_return _gachaEffectHandle.Release();
        // Inactive until Play, so that it doesn't show during the movies.
        _instanceRarityTimeline =
            Instantiate(*_gachaEffectHandle->Result(), _stage.Get(), {}, Begin::Inactive)
                ->Get<GachaEffectTimeline>();
    }
    if (!movies.empty() && !_isSkip) co_await PlayMovies(movies, rtVolume);
    if (_instanceRarityTimeline && !_isSkip) co_await PlayTimeline(rtVolume);
}

Routine<> GachaEffectMoviePart::PlayMovies(std::vector<std::string> keys, float rtVolume) {
    std::vector<SequentialMoviePlayer::Movie> table;
    for (const std::string& key : keys)
        table.push_back({Foundation::AssetSystem::GetCachedAssetPath(key), key});
    SequentialMoviePlayer& player = *_moviePlayer;
    player.Setup(table, PrepareErrorsPerMovie * int32_t(table.size()));
    co_await Until([&] { return player.IsPrepared() || player.IsFailedPrepare(); });
    // Only the movies are given up here; PlayRoutine goes on to the timeline.
    if (!player.IsPrepared()) co_return Mend(keys);

    Reply<SequentialMoviePlayer::Finish> end;
    player.Play(rtVolume, end.Callback());
    for (const Ref<SoundSource>& sound : _movieSounds) {
        sound->Volume *= rtVolume;
        sound->Play();
    }
    co_await Until([&] { return end.Ready() || _isSkip || player.PlayErrorCount() > 0; });
    // The count doesn't tell which movie failed, so all of them are checked.
    if (player.PlayErrorCount() > 0) Mend(keys);
}

Routine<> GachaEffectMoviePart::PlayTimeline(float rtVolume) {
    _moviePlayer->Object().SetActive(false);
    // Done before Play, so that the timeline starts with the right sprites. Cards with the target
    // None are left as they are.
    for (const Ref<GachaEffectCard>& card : _instanceRarityTimeline->cards) {
        if (card->RarityTarget == GachaEffectCard::Target::Before) card->SetVisual(CardVisualBefore);
        if (card->RarityTarget == GachaEffectCard::Target::After) card->SetVisual(CardVisualAfter);
    }
    _instanceRarityTimeline->Play(rtVolume);
    co_await Until([this] { return _isSkip || _instanceRarityTimeline->IsPlayed(); });
}

}
