#pragma once

#include "assets/operations/OwnedHandle.h"
#include "features/shop/gacha/MoviePlayers.h"
#include "ui/cards/CardModels.h"

namespace Tovanel::UI {

class GachaEffectTimeline;

// What is shown before a prize: movies, then a timeline in which its card, still without a face, rises from
// the rarity below to its own. Whatever of it can't be had is passed over.
class GachaEffectMoviePart final : public Component {
  public:
    CardVisualData CardVisualBefore, CardVisualAfter;
    void SetCardVisuals(const Data::WeaponTable::Weapon& weapon);

    Routine<> PlayRoutine(float rtVolume, int32_t effectId);
    // Skips the rest.
    void OnClick() { _isSkip = true; }

    FIELDS(_moviePlayer, _movieSounds, _stage);
    CALLS(OnClick);

  private:
    Routine<> PlayMovies(std::vector<std::string> keys, float rtVolume);
    Routine<> PlayTimeline(float rtVolume);

    Ref<SequentialMoviePlayer> _moviePlayer;
    // They begin with the first movie.
    std::vector<Ref<SoundSource>> _movieSounds;
    Ref<SceneObject> _stage;

    Foundation::OwnedHandle<Asset<SceneObject>> _gachaEffectHandle;
    Ref<GachaEffectTimeline> _instanceRarityTimeline;
    bool _isSkip = false;
};

}
