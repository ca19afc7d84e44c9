/*
 * Plays the field's music on two levels: a default track, from the quest or else from the area,
 * and a battle track while the player fights. Teleport steps and quest states renew the default
 * track. Skirmish events renew the battle track, until the player leaves the fight or the player's
 * combat node goes. _defaultTrack and _playingBattleTrack hold what was chosen last, and a new
 * choice is compared with them so that a track already heard is not started again.
 */
#include "data/masterdata/Areas.h"
#include "data/masterdata/Creatures.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Sounds.h"
#include "data/sound/SoundManager.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/QuestEntities.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/SkirmishSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"

namespace World {

namespace {

using Tovanel::Sound::SoundCategory, Tovanel::Sound::SoundManager;
using Track = Data::MusicTrackTable::MusicTrack;

constexpr float UsualFade = -1;

// A negative id stands for no track and is not looked up.
const Track* TrackOf(int32_t id) { return id < 0 ? nullptr : Data::Master().MusicTrackTable->Find(id); }

// Chooses the music of the field: the area's or the quest's, and in a fight that of the strongest creature.
class BgmUpdateEngine : public Engine,
                        public Follows<BattleStatusCombatNode, QuestInProgressNode>,
                        public Steps<TeleportInformation, SkirmishEventInfo> {
  public:
    using Engine::Engine;

    void AddNode(BattleStatusCombatNode& node) override {
        if (node.ID == PlayerId()) _playerCombatNode = node;
    }
    void RemoveNode(BattleStatusCombatNode& node) override {
        if (node.ID == PlayerId()) StopBattleTrack();
    }
    void AddNode(QuestInProgressNode& node) override {
        _inProgressQuestNode = node;
        node.Keep(node.QuestState->OnStateChanged.Add(Bind<&BgmUpdateEngine::OnQuestStateChanged>(this)));
    }

    void Step(TeleportInformation& teleport, int step) override {
        using enum Types::QuestState;
        // The tracks of the new area are picked at LoadAreaCompleted, and this step starts them.
        if (step == TeleportStep::TeleportCompleted) UpdateDefaultBgm();
        if (step != TeleportStep::LoadAreaCompleted) return;
        const auto* const area = Data::Master().ExcelAreaTable->Find(teleport.NextMasterAreaId);
        _currentAreaTrack = area ? TrackOf(area->MusicId) : nullptr;
        _currentAreaBattleTrack = area ? TrackOf(area->BattleMusicId) : nullptr;
        if (!_inProgressQuestNode) return;
        const Types::QuestState state = _inProgressQuestNode->QuestState->CurrentState;
        // With a quest in a state other than Start and FirstSkit, the music changes as soon as the
        // area is loaded. Otherwise it waits for TeleportCompleted or for the quest to reach Play.
        if (state != Start && state != FirstSkit) UpdateDefaultBgm();
    }

    void Step(SkirmishEventInfo& event, int condition) override {
        if (!_playerCombatNode || !_playerCombatNode->Combat->IsInCombat) return;
        const int64_t own = _playerCombatNode->Combat->SkirmishId;
        if (own == SkirmishEventInfo::DefaultSkirmishId) return;
        // Both ids are compared, so that a unit that goes out of the player's skirmish counts as
        // well as one that comes in.
        if (own != event.CurrentSkirmishId && own != event.PreviousSkirmishId) return;
        if (condition == SkirmishCondition::Leave && event.UnitId == PlayerId()) return StopBattleTrack();
        // The default track has to be known first, because the battle track is compared with it to
        // decide what to stop and start.
        if (!_defaultTrack) UpdateDefaultBgm();
        UpdateBattleMusicTrack(own);
    }

  private:
    struct Choice {
        const Track* track;
        // Empty when the area's own battle track was chosen.
        std::optional<int64_t> owner;
        // Lets a track of lower priority follow, once the creature whose track plays is dead or no
        // longer among the fighters.
        bool formerOwnerIsGone;
    };

    // It can be null, so callers ask first. Stop and Play rely on their callers having done so.
    static SoundManager* Sounds() { return SoundManager::Get(false); }

    void OnQuestStateChanged(Types::QuestState state) {
        const bool isSkit = _inProgressQuestNode->AcceptedQuest->GetQuestKind() == Types::QuestKind::Skit;
        if (state == Types::QuestState::Play || (state == Types::QuestState::Success && isSkit))
            UpdateDefaultBgm();
    }

    void UpdateDefaultBgm() {
        const auto* const quest =
            _inProgressQuestNode ? _inProgressQuestNode->AcceptedQuest->QuestData : nullptr;
        const Track* const questTrack = quest ? TrackOf(quest->MusicId) : nullptr;
        _defaultTrack = questTrack ? questTrack : _currentAreaTrack;
        if (!Sounds()) return;
        // This ends the battle track too, which is why it is started again below, after the
        // default one.
        Sounds()->StopMusic(UsualFade);
        if (_defaultTrack) Sounds()->PlayMusic(_defaultTrack, UsualFade);
        if (_playingBattleTrack) Sounds()->PlayMusic(_playingBattleTrack, UsualFade);
    }

    Choice ChooseBattleTrack(int64_t skirmishId) const {
        // The area's track is the one to beat. It must not be null, as its priority is read below;
        // UpdateBattleMusicTrack sees to that.
        Choice choice{_currentAreaBattleTrack, {}, true};
        const auto* const skirmish = nodesDB.TryQueryNode<SkirmishNode>(skirmishId);
        if (!skirmish) return choice;
        // A set, so that an owner who is also a member is looked at once.
        std::set<int64_t> fighters = skirmish->Skirmish->MemberIds;
        if (skirmish->Skirmish->HasOwner()) fighters.insert(*skirmish->Skirmish->OwnerUnitId);
        bool hasCreatures = false;
        for (const int64_t id : fighters) {
            const auto* const creature = nodesDB.TryQueryNode<CreatureInformationNode>(id);
            const auto* const death = nodesDB.TryQueryNode<BattleStatusDeathNode>(id);
            if (!creature || !death) continue;
            hasCreatures = true;
            // An empty owner equals no id, so when the area's own track plays, the flag stays true
            // and a creature's track can take over.
            if (id == _battleMusicTrackOwnerUnitId) choice.formerOwnerIsGone = death->Death->IsDead;
            const auto* const row = creature->Information->CreatureMasterData;
            const Track* const track = row && !death->Death->IsDead ? TrackOf(row->MusicId) : nullptr;
            // A track must have a strictly higher priority to win. With the area's at 1 and
            // creatures 10 and 12 both at 5, creature 10 gives the music, since the set goes by
            // rising id.
            if (!track || track->Priority <= choice.track->Priority) continue;
            choice.track = track;
            choice.owner = id;
        }
        // If no creature can be found at all, the former owner does not count as gone, and the
        // playing track stays unless the area's has a higher priority.
        choice.formerOwnerIsGone &= hasCreatures;
        return choice;
    }

    void UpdateBattleMusicTrack(int64_t skirmishId) {
        if (!Sounds() || !_currentAreaBattleTrack) return;
        const Choice choice = ChooseBattleTrack(skirmishId);
        const Track* const former = _playingBattleTrack;
        // With a track of priority 5 playing and its owner alive, a newcomer at 5 changes nothing
        // and one at 7 takes over. Once the owner is dead, even the area's track at 1 may follow.
        if (former && !choice.formerOwnerIsGone && choice.track->Priority <= former->Priority) return;
        // Stored even if the track stays the same. When one of two creatures with the same track
        // dies, the other becomes its owner and the music goes on without a break.
        _battleMusicTrackOwnerUnitId = choice.owner;
        if (choice.track == former) return;
        _playingBattleTrack = choice.track;
        // Heard at the start of a fight, not when one battle track follows another.
        if (!former) Sounds()->PlayUISound("BattleStart");
        if (former && !IsDefault(*former)) Stop(*former);
        // The field's own track is heard already, unless it has given way to the former one.
        if (IsDefault(*choice.track) && !(former && DefaultTrackGivesWay())) return;
        if (DefaultTrackGivesWay()) Stop(*_defaultTrack);
        Play(*choice.track);
    }

    void StopBattleTrack() {
        // Cleared first, so that a second call, as when the combat node goes after the player has
        // left, finds nothing to stop.
        const Track* const playing = std::exchange(_playingBattleTrack, nullptr);
        _battleMusicTrackOwnerUnitId.reset();
        // A battle track that is also the default one plays on as the field's music.
        if (!playing || !Sounds() || IsDefault(*playing)) return;
        Stop(*playing);
        if (DefaultTrackGivesWay()) Play(*_defaultTrack);
    }

    // Plain music goes on below a battle's, ducked.
    bool DefaultTrackGivesWay() const {
        return _defaultTrack && _defaultTrack->Category != SoundCategory::Music;
    }

    bool IsDefault(const Track& track) const { return _defaultTrack && _defaultTrack->ID == track.ID; }

    // It may have been stopped before, or could not be fetched.
    static void Stop(const Track& track) {
        if (Sounds()->IsPlayingMusicTrack(track)) Sounds()->StopMusic(track, UsualFade);
    }

    // One that is still fading out from the fight before comes back.
    static void Play(const Track& track) { Sounds()->PlayMusic(&track, UsualFade); }

    const Track *_currentAreaTrack = nullptr, *_currentAreaBattleTrack = nullptr;
    const Track *_defaultTrack = nullptr, *_playingBattleTrack = nullptr;
    std::optional<int64_t> _battleMusicTrackOwnerUnitId;
    Ref<BattleStatusCombatNode> _playerCombatNode;
    Ref<QuestInProgressNode> _inProgressQuestNode;
};

ENGINE(BgmUpdateEngine);

}

}
