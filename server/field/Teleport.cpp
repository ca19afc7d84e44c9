/*
 * Moves characters from one area to another and shows each side to the other on arrival. The
 * request handlers check what a player asks for and leave the move itself until after the answer.
 * Teleport takes the character out of the old area, sets Whereabouts to the new one and sends the
 * three teleport notices. While Whereabouts is set and Area is null he is on his way, and what
 * comes in that time depends on this pair. EndLoading, or Teleport itself for a character without
 * a game link, then calls Arrive, which sets Area again.
 */
#include "server/field/Teleport.h"

#include <algorithm>
#include <utility>

#include "network/tcp/BattleFamilies.h"
#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/FieldFamilies.h"
#include "server/Subjects.h"
#include "server/battle/Casts.h"
#include "server/battle/Creature.h"
#include "server/battle/Death.h"
#include "server/battle/Enchantments.h"
#include "server/battle/Hand.h"
#include "server/battle/Servants.h"
#include "server/battle/Skirmishes.h"
#include "server/belongings/Looks.h"
#include "server/field/Harvest.h"
#include "server/field/Movement.h"
#include "server/field/Realm.h"
#include "server/people/Residents.h"
#include "server/quests/Deeds.h"
#include "server/quests/Missions.h"
#include "server/quests/Quests.h"

// The game waits for each of these messages without a time limit, and drops those that come too early.
namespace Server {

namespace {

constexpr int64_t CharactersGroup = 1;

GmclAppearPlayer AppearanceOf(const Hero& hero) {
    const Job& job = hero.Character.CurrentJob();
    return {{hero.Id, hero.Character.Name, int32_t(job.Level), hero.Position(), CharactersGroup},
            job.MasterJobId,
            AvatarOf(hero.Character)};
}

void Show(const Hero& shown, Hero& to) {
    if (!to.GameLink) return;
    GameGate& game = to.Game;
    // The appearance goes out first, since the lines after it speak of a unit that the reader's
    // game must already have.
    to.Tell(game.Teleport->OnAppearPlayerNotification, shown.Area->Id, AppearanceOf(shown));
    to.Tell(game.Battle->OnStatusUpdateNotification, shown.Id, shown.Status());
    ShowEnchantments(shown, to);
    ShowServants(shown, to);
    if (shown.EmotionId)
        to.Tell(game.Emotion->OnExecutingEmotionNotification, shown.Id,
                Emotion{shown.EmotionId, shown.EmotionId});
    // The appearance gives just the place where he is now. If he is walking, the rest of his leg
    // must follow, or he would seem to stand still until his next leg.
    shown.TellWalk(to);
}

void ShowFixtures(const Area& area, Hero& to) {
    auto& teleport = *to.Game.Teleport;
    // The tutorial's world knows neither harvests nor warps.
    if (!to.Character.IsInTutorial()) {
        for (const GmclAppearCollectObject& point : area.Points)
            to.Tell(teleport.OnAppearCollectObjectNotification, area.Id, point);
        // By value, because Enable depends on who looks at it. The area's own list is shared and
        // must stay as it is.
        for (GmclAreaWarpPoint warp : area.Warps) {
            warp.Variable.Enable = MayEnter(to.Character, warp.DestinationMasterAreaId);
            to.Tell(teleport.OnAppearAreaWarpPointNotification, area.Id, warp);
        }
    }
    for (const GmclAppearNpc& npc : area.Npcs) to.Tell(teleport.OnAppearNpcNotification, area.Id, npc);
}

void ShowArea(const Area& area, Hero& to) {
    for (const Hero* other : area.Heroes) {
        if (other != &to) Show(*other, to);
    }
    for (const auto& creature : area.Creatures) {
        if (creature->IsAlive()) creature->Show(to);
    }
    // Before the harvests below, which refer to collect points by their id.
    ShowFixtures(area, to);
    for (const Hero* other : area.Heroes) {
        if (other->HarvestPointId)
            to.Tell(to.Game.Collect->OnCollectBeginNotification, other->Id, other->HarvestPointId);
    }
    ShowSkirmishes(area, to);
}

// Two who come by the same way, or one after the other, would stand in each other. In a crowd they do.
void StepAside(Hero& hero, const Area& area) {
    constexpr float Room = 0.8f;
    const GmclPosition wanted = hero.Position();
    // Towards the middle at X = 0. A character at X = 3 is tried at 3, 2.2 and 1.4, one at X = -3
    // at -3, -2.2 and -1.4.
    const float inwards = wanted.X > 0 ? -Room : Room;
    for (const float steps : {0, 1, 2}) {
        GmclPosition place = wanted;
        place.X += steps * inwards;
        // Taken means nearer than 0.4, half a step, so two who stand a whole step apart do not
        // hinder each other.
        const auto standsThere = [&](const Hero* other) {
            return Distance(other->Position(), place) < Room / 2;
        };
        // The first free place wins. If all three are taken, he stays where Teleport put him.
        if (std::ranges::none_of(area.Heroes, standsThere)) return hero.Place(place);
    }
}

void Arrive(Hero& hero) {
    Area& area = *hero.Whereabouts;
    GameGate& game = hero.Game;
    Populate(area);
    // Before he joins Heroes below, or he would find his own place taken by himself.
    if (hero.GameLink) StepAside(hero, area);
    hero.FitHp(true);
    hero.Mp = 0;
    hero.Animas.clear();
    hero.Eaten = {};
    hero.Area = &area;
    // Teleport listed him there if he left this area only to come back to it.
    std::erase(area.Returning, &hero);

    hero.Tell(game.Teleport->OnBeginAppearNotification, hero.TeleportId, AppearanceOf(hero));
    hero.Tell(game.Battle->OnStatusUpdateNotification, hero.Id, hero.Status());
    hero.Tell(game.Character->OnDeckReloadNotification, Deal(hero));
    TellAnimas(hero);
    TellFoodDeck(hero);
    for (Hero* other : area.Watchers()) Show(hero, *other);
    area.Heroes.push_back(&hero);
    ShowArea(area, hero);
    hero.Tell(game.Teleport->OnEndAppearNotification, hero.TeleportId);

    TellMissionGroups(hero);
    Watch(hero);
    // A teleport asked for on the way was kept until now, because the game must first get its end
    // of this one. The exchange empties the slot, or the next arrival would send him off again.
    // The rest of the arrival is left to the place where he ends up.
    if (auto next = std::exchange(hero.NextTeleport, std::nullopt)) return Teleport(hero, std::move(*next));
    PlayOnArrival(hero);
    if (hero.Character.HasFallen && hero.Quest && hero.Quest->IsInPlay()) LieDown(hero);
    Count(hero, {{QuestEventTriggerKind::EnterArea, area.Plan.Id}});
    Greet(hero);
}

// The game's word that it has loaded the area. It counts once for each teleport: one who is
// already there, or who names another id than the present one, is refused. The result is written
// on refusal alone.
void EndLoading(Hero& hero, int64_t teleportId, TeleportResultCode& result) {
    if (hero.Area || teleportId != hero.TeleportId) {
        result = TeleportResultCode::FAILURE;
        return;
    }
    // With another teleport waiting he will not stay here, so nothing is started for this area.
    if (!hero.NextTeleport) StartOnLoading(hero);
    AfterAnswer([&hero] { Arrive(hero); });
}

// The lambda holds its own shared pointer. Realm keeps shared areas by weak pointer, so without it
// an empty area could be gone before the move begins.
void TeleportAfterAnswer(Hero& hero, const std::shared_ptr<Area>& area) {
    AfterAnswer([&hero, area] { Teleport(hero, area); });
}

// Goes to the shared copy in his present channel. The order of the checks decides the answer: an
// unknown area is NotFound even on the way, and Busy comes before the look at quest and cleared
// quests.
void GoToArea(Hero& hero, int64_t masterAreaId, std::optional<int64_t>, TeleportToAreaResultCode& result) {
    const std::shared_ptr<Area> area = hero.Servers.Realm.SharedArea(masterAreaId, hero.Channel);
    if (!area) {
        result = TeleportToAreaResultCode::NotFound;
    } else if (!hero.Area) {
        result = TeleportToAreaResultCode::Busy;
    } else if (hero.Quest || !MayEnter(hero.Character, masterAreaId)) {
        result = TeleportToAreaResultCode::BadRequest;
    } else {
        TeleportAfterAnswer(hero, area);
    }
}

// A quest goes on in the area where it is, and nobody gets up for nothing.
bool MaySwitchTo(const Hero& hero, int64_t masterAreaId) {
    if (!hero.Area) return false;
    if (!hero.Quest) return MayEnter(hero.Character, masterAreaId);
    return hero.Quest->IsInPlay() && hero.IsAlive() && masterAreaId == hero.Area->Plan.Id;
}

void SwitchChannel(Hero& hero, int64_t masterAreaId, int32_t channel, SwitchChannelResultCode& result) {
    Collect(hero);
    Realm& realm = hero.Servers.Realm;
    // The channel comes from the request, so its range, 1 to 3, is checked before an area is asked
    // for.
    const auto area =
        channel >= 1 && channel <= Realm::Channels ? realm.SharedArea(masterAreaId, channel) : nullptr;
    if (!area || !MaySwitchTo(hero, masterAreaId)) {
        result = SwitchChannelResultCode::BadRequest;
    } else if (!realm.HasRoom(hero, area->Row().FieldId, channel)) {
        result = SwitchChannelResultCode::Full;
    } else {
        // A quest keeps its progress, and gets new copies of its areas there.
        hero.Channel = channel;
        if (hero.Quest) {
            hero.Quest->Areas = std::make_shared<QuestAreas>();
            (void)hero.Change([&] { hero.Character.QuestCompany = Now(); });
        }
        // Only after Channel and the quest's Areas are renewed, as AreaFor chooses the copy from
        // the hero's state and would otherwise lead him back to the old one.
        TeleportAfterAnswer(hero, realm.AreaFor(hero, masterAreaId));
    }
}

void UseWarp(Hero& hero, int64_t id, TeleportByWarpPointResultCode& result) {
    Collect(hero);
    const GmclAreaWarpPoint* point =
        hero.Area ? FirstWith(hero.Area->Warps, &GmclAreaWarpPoint::Id, id) : nullptr;
    // MayEnter is asked again here, though ShowFixtures told the game which warps are open, since
    // the request can name any warp of the area.
    if (!point || !hero.IsAlive() || hero.IsInvincible || hero.IsDeparting() ||
        !MayEnter(hero.Character, point->DestinationMasterAreaId)) {
        result = TeleportByWarpPointResultCode::Failure;
        return;
    }
    // Warps and Plan.Warps must have the same order: the third warp of the area, index 2, takes
    // its target from the third of the plan.
    const WorldPlan::Warp& warp = hero.Area->Plan.Warps[size_t(point - hero.Area->Warps.data())];
    // He faces the middle on arrival: left where x is above 0, right elsewhere.
    const Destination destination{hero.Servers.Realm.AreaFor(hero, warp.To),
                                  PositionAt(warp.Arrival, warp.Arrival.x > 0 ? Angle::Left : Angle::Right)};
    AfterAnswer([&hero, destination] { Teleport(hero, destination); });
}

}

void Teleport(Hero& hero, Destination destination) {
    if (hero.Whereabouts && !hero.Area) {
        // He hasn't arrived yet, so the wish waits for Arrive. A later one replaces it, and only
        // the last is carried out.
        hero.NextTeleport = std::move(destination);
        return;
    }
    if (!hero.IsAlive()) Revive(hero);
    LeaveArea(hero);
    // LeaveArea clears Area but not Whereabouts, which still names the old area here. This must
    // come before the next line, which moves the pointer out of destination.
    if (destination.Area == hero.Whereabouts) destination.Area->Returning.push_back(&hero);
    // May let go of the last hold on the old area, so he must have left it by now.
    const Area& area = *(hero.Whereabouts = std::move(destination.Area));
    hero.Channel = area.Channel;
    hero.Place(destination.Position);
    // A new id for each journey, by which EndLoading tells this load from an earlier one.
    hero.TeleportId = hero.Servers.Realm.NewId();

    auto& teleport = *hero.Game.Teleport;
    hero.Tell(teleport.OnTeleportNotification, hero.TeleportId, area.Plan.Id);
    hero.Tell(teleport.OnBeginTeleportNotification, hero.TeleportId, area.Id, area.Plan.Id, area.Channel);
    hero.Tell(teleport.OnEndTeleportNotification, hero.TeleportId);
    // With a game link, the rest waits for EndLoading. Without one nobody will report a load, so
    // he arrives within this call.
    if (hero.GameLink) return;
    StartOnLoading(hero);
    Arrive(hero);
}

void Teleport(Hero& hero, const std::shared_ptr<Area>& area) {
    Teleport(hero, {area, PositionAt(Platform::Need(area).Plan.Arrival)});
}

void TeleportToTown(Hero& hero) {
    Realm& realm = hero.Servers.Realm;
    const int64_t town = Parameters().DefaultMasterAreaId();
    if (!hero.Character.IsInTutorial()) return Teleport(hero, realm.AreaFor(hero, town));
    // Counts for this step of the tutorial and all that are ordered after it.
    if (hero.Character.Tutorial >= TutorialProgress::TutorialQuestV2)
        return Teleport(hero, realm.AreaFor(hero, Parameters().DownloadWaitingMasterAreaId()));
    // Who is still choosing a name and a face is not yet to be seen.
    Teleport(hero, realm.AreaOfOnesOwn(town, hero.Channel));
}

void LeaveArea(Hero& hero) {
    Area* area = hero.Area;
    if (!area) {
        // On his way he is in nobody's sight, and there is only the note of his return to take
        // back.
        if (hero.Whereabouts) std::erase(hero.Whereabouts->Returning, &hero);
        return;
    }
    Collect(hero);
    CancelChargesAround(hero);
    LeaveSkirmish(hero);
    EndHarvest(hero);
    EndEnchantments(hero);
    DismissServants(hero);
    hero.EmotionId = 0;
    hero.NextLook.Stop();
    hero.NextRest.Stop();
    // Stops the walk at the spot he has reached, without telling anybody. A leg timer left running
    // would fire with Area null, and BeginLeg uses Area unchecked.
    hero.Place(hero.Position());
    hero.Area = nullptr;
    std::erase(area->Heroes, &hero);
    // Through the local pointer, as hero.Area is already null.
    area->Tell(hero.Game.Teleport->OnDisappearNotification, area->Id, hero.Id);
}

bool MayEnter(const Character& character, int64_t masterAreaId) {
    // An area without a row is closed to everybody.
    const auto* row = RowOf(Rows().ExcelAreaTable, masterAreaId);
    return row && character.HasCleared(row->PreconditionQuestIds);
}

void AnswerTeleport(Servers& servers) {
    auto& teleport = *servers.Game.Teleport;
    teleport.SendLoadEndRequest.Serve(EndLoading);
    teleport.SendTeleportToAreaRequest.Serve(GoToArea);
    teleport.SendSwitchChannelRequest.Serve(SwitchChannel);
    teleport.SendTeleportByWarpPointRequest.Serve(UseWarp);
}

}
