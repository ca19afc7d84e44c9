/*
 * Measures how a player fares in one fight, given his job, level, finds and style of play, over a
 * number of seeded rounds. The test reads a Bout from the environment and hands it to a fresh
 * Arena in each round. Play first furnishes the player with what the quests before would have
 * given him, then starts the quest or sets down the creature, and moves the game on in small
 * steps. After each step Look gathers figures for the Outcome, and at longer intervals Act decides
 * what the player does, with the card or meal under way remembered in _asked. At the end the
 * counts and means go out as one line.
 */
#include <cstdio>
#include <numeric>

#include "features/equipment/RecommendDeckGenerator.h"
#include "foundation/Reset.h"
#include "platform/frame/Random.h"
#include "server/battle/Creature.h"
#include "server/battle/Death.h"
#include "server/battle/Enchantments.h"
#include "server/battle/Hand.h"
#include "server/battle/Rules.h"
#include "server/belongings/Decks.h"
#include "server/belongings/Status.h"
#include "server/field/Realm.h"
#include "server/field/Teleport.h"
#include "server/quests/Board.h"
#include "tests/world/player/PlayerTest.h"
#include "world/ecs/components/ActivatableFood.h"
#include "world/ecs/components/ActivatableWeapon.h"
#include "world/mediators/hud/ActiveWeaponPanelMediator.h"
#include "world/mediators/hud/AutoCombatPanelMediator.h"

namespace World {

namespace {

using namespace Server;
using Data::SkillTable;

// Each also does what those before it do, but for Aside. Together is Sense with two friends of level 1, who
// only strike.
ENUM(Style, (Auto, 0), (Aside, 1), (Random, 2), (Sense, 3), (Together, 4));

// What he lets the deck's editor choose.
ENUM(Advice, (None, 0), (Cards, 1), (MainWeaponToo, 2));

// One fight: a quest that has some, or a creature alone in the meadow.
struct Bout {
    int32_t Id = 0;
    Style Play{};
    int64_t Job = 0, Level = 0;  // 0 for the level at which it is met
    int Finds = 0;               // weapons of any kind that luck has given before
    int64_t Main = 0;            // the weapon in his hand; 0 for the best
    bool IsUnprepared = false;   // he has put on nothing that he has won
    Advice Taken{};              // by the deck's editor
    uint64_t Seed = 0;

    // Ids up to 100 are read as creatures: 101 is a quest, 100 is not.
    bool IsQuest() const { return Id > 100; }
};

struct Outcome {
    bool IsWon = false;
    double Seconds = 0;  // without the ways between the fights
    // Health is the share of MaxHp at the last look with a living foe, so 0.25 is a quarter. Whole
    // counts are doubles too, so that the test can sum and divide all of them alike.
    double Health = 0, Level = 0, Kills = 0, Revivals = 0, Cards = 0;
};

// The quests that are won before, in the board's order.
constexpr int32_t Course[] = {101, 102, 202, 203, 204,  205,  206, 1001, 302,
                              303, 304, 305, 306, 1002, 2002, 402, 403,  404};
// The next fall after the third revival ends the round, since Act then returns false.
constexpr int MostRevivals = 3;

// The test makes it by hand, which is why TestBody is empty. Its members gather the figures of one
// round and are not cleared by Play, so each round needs an object of its own.
class Arena : public PlayerTest {
  public:
    Outcome Play(const Bout& bout) {
        _style = bout.Play;
        Enter();
        // Comes before Furnish, whose Find already draws from it. Seed 1 becomes 7920 and Seed 2
        // becomes 15839, and the same Seed repeats the same finds.
        Platform::Random::Seed(bout.Seed * 7919 + 1);
        Furnish(bout);
        // Read after Furnish, which marks quests as cleared, so that only a win in this round can
        // raise the count.
        const int64_t clears = Kept().Clears.Of(bout.Id);
        if (bout.IsQuest()) {
            servers->Stage.StartQuest(Player(), bout.Id);
            Me().Quest->SkipsFirstSkit = true;
            HurryUntil([&] { return Me().Area && Me().Quest && Me().Quest->IsInPlay(); }, "the quest", 60);
        } else {
            servers->Stage.SendTo(Player(), Meadow);
            WaitForArea(Meadow);
            // By the time that others come back, it has been chosen.
            for (const int64_t other : servers->Stage.CreaturesAround(Player()))
                servers->Stage.SetHp(other, 0);
            servers->Stage.SpawnNear(Player(), bout.Id, PositionAt({-8, 0, 0}));
        }
        // The level at the start of the fight; experience won in it no longer counts.
        _out.Level = double(Kept().CurrentJob().Level);
        CallFriends();
        // A quest can vanish from the hero, so it is asked for before its state is. A lone
        // creature's round goes on until Look has counted the kill.
        const auto goesOn = [&] {
            return bout.IsQuest() ? Me().Quest && Me().Quest->IsInPlay() : _out.Kills == 0;
        };
        constexpr double step = 0.05;
        // The game moves by 0.05 s a turn, while Act runs only when 0.2 s have gone by, about
        // every fourth turn. After 900 s of play the round ends as it stands.
        for (double next = 0, now = 0; goesOn() && now < 900; now += step) {
            Step(step);
            Look(step);
            if (now < next) continue;
            next = now + 0.2;
            if (!Act(now)) break;
        }
        // With a step of 0 this adds no time and only brings kills and health up to date.
        Look(0);
        Pass(4);
        // A quest counts as won when its clears have risen, or when it still waits in the skit
        // that follows success.
        _out.IsWon = !bout.IsQuest()
                         ? _out.Kills > 0
                         : Kept().Clears.Of(bout.Id) > clears ||
                               (Me().Quest && Me().Quest->Record.State == QuestState::SuccessSkit);
        return _out;
    }

  private:
    void TestBody() override {}
    const Character& Kept() const { return servers->Stage.Of(Player()); }
    Hero& Me() const { return *servers->Realm.Find(Player()); }

    // With the rewards of all quests before, and the experience of those who had to be beaten for them.
    void Furnish(const Bout& bout) {
        Stage& stage = servers->Stage;
        // The first two quests of the course are fought in the novice's job, whatever job the bout
        // names.
        const bool isTutorial = bout.Id == Course[0] || bout.Id == Course[1];
        stage.SetJob(Player(), isTutorial ? Parameters().NoviceJobId() : bout.Job);
        // These three are not in Course, so they are marked as cleared for every bout.
        Ids before{201, 301, 401};
        // Stops at the bout's own quest: for 203, what 101, 102 and 202 give is handed out. A
        // creature's id is not in the course, so such a bout gets the rewards of the whole course.
        for (const int32_t id : Course) {
            if (id == bout.Id) break;
            before.push_back(id);
            const QuestRow& quest = *RowOf(Rows().QuestTable, id);
            for (const Item& item : RewardsOf(quest, 1))
                stage.Give(Player(), item.Category, item.Id, item.Amount);
            for (const int32_t event : quest.SuccessQuestEventIds) {
                const auto& goal = Rows().ExcelQuestEventTable->FindOrDefault(event);
                // For a goal that is no kill, TargetId need not name a creature and this may be
                // null. That is why Need is asked only inside the condition below.
                const auto* foe =
                    FirstWith(Plan().Creatures, &Server::WorldPlan::Creature::Id, int64_t(goal.TargetId));
                // A goal of 5 kills at 20 Exp gives 100. When the bout names a level, this is left
                // out, and RaiseToLevel brings him there instead.
                if (goal.TriggerKind == QuestEventTriggerKind::KillCreature && bout.Level == 0)
                    stage.Give(Player(), ItemCategory::Exp, 0,
                               Platform::Need(foe).Exp * goal.NecessaryProgress);
            }
        }
        stage.MarkCleared(Player(), before);
        // Only ever raises: if the rewards have already brought him beyond the bout's level, he
        // keeps what he has.
        if (bout.Level > Kept().CurrentJob().Level) stage.RaiseToLevel(Player(), bout.Level);
        for (int i = 0; i < bout.Finds; ++i) Find();
        if (bout.IsUnprepared) return;
        // The order counts: the recommendation may keep the main weapon, and it is the one chosen
        // here that it then keeps.
        ChooseCards(bout.Main);
        if (bout.Taken != Advice::None) TakeRecommendation(bout.Taken == Advice::MainWeaponToo);
        PackFood();
    }

    // As the weapons' gacha gives them, by rarity.
    void Find() {
        // The steps are sums: of 100 draws, 2 fall to Rainbow, 6 to Platinum, 12 to Gold, 30 to
        // Silver and the other 50 to Common. The end of the range is not drawn, as its use as an
        // index below needs.
        const int32_t luck = Platform::Random::Range(0, 100);
        const Rarity rarity = luck < 2    ? Rarity::Rainbow
                              : luck < 8  ? Rarity::Platinum
                              : luck < 20 ? Rarity::Gold
                              : luck < 50 ? Rarity::Silver
                                          : Rarity::Common;
        Ids all;
        for (const auto& row : Rows().WeaponTable->items) {
            if (row.Rarity == rarity) all.push_back(row.ID);
        }
        servers->Stage.Give(Player(), ItemCategory::Weapon,
                            all[size_t(Platform::Random::Range(0, int32_t(all.size())))]);
    }

    static const SkillTable::Skill& SkillOf(int64_t weaponId) {
        return *RowOf(Rows().SkillTable, RowOf(Rows().WeaponTable, weaponId)->FatalSkillId);
    }
    static bool Gives(int64_t weaponId, EnchantEffect effect) {
        return std::ranges::any_of(SkillOf(weaponId).EnchantIds, [&](int32_t id) {
            return Rows().EnchantTable->TryFind(id)->EnchantEffect == effect;
        });
    }
    static bool Stuns(int64_t id) { return Gives(id, EnchantEffect::Stun); }
    static bool Guards(int64_t id) { return Gives(id, EnchantEffect::DamageReduction); }
    static bool Heals(int64_t id) { return SkillOf(id).Category == SkillCategory::Healing; }

    // The status is worked out as if the given weapon were in his hand, so weapons can be compared
    // without putting them on.
    double Blow(const SkillTable::Skill& skill, int64_t weaponId) const {
        return double(
            EffectOf(skill, StatusOf(Kept(), Kept().JobId, weaponId).CappedUnitStatus, {}).EffectAmount);
    }
    // A song wins no fight, however strong it is.
    double WorthOf(int64_t weaponId) const {
        const auto& skill = SkillOf(weaponId);
        return skill.Category == SkillCategory::Attack ? Blow(skill, weaponId) : 0;
    }
    double PlainBlow(int64_t weaponId) const {
        return Blow(*RowOf(Rows().SkillTable, RowOf(Rows().WeaponTable, weaponId)->NormalSkillId), weaponId);
    }

    // The job's speciality costs nothing.
    int32_t CostOf(int64_t weaponId) const {
        return Contains(Kept().CurrentJob().SpecialityWeapons,
                        RowOf(Rows().WeaponTable, weaponId)->WeaponClass)
                   ? 0
                   : SkillOf(weaponId).Cost;
    }
    // In the time of its skill.
    double WorthAsMain(int64_t weaponId) const {
        // Counts one plain blow every 1.5 s. A skill that is ready every 15000 ms spreads its
        // worth over 10 blows: a plain blow of 100 and a skill of 600 make 160. A skill that costs
        // MP adds nothing here.
        const double blows = SkillOf(weaponId).DefaultCooldownMilliSeconds / 1500.0;
        return PlainBlow(weaponId) + (CostOf(weaponId) == 0 ? WorthOf(weaponId) / blows : 0);
    }

    // The weapon that does most, a cure, a guard, and else the best attacks.
    void ChooseCards(int64_t main) {
        // The deck is changed in place, in the record that Kept shows, without a request from the
        // client.
        auto& character = const_cast<Character&>(Kept());
        WeaponDeck& deck = character.DeckOf(character.JobId);
        Ids attacks, others;
        for (const Weapon& weapon : character.Weapons) {
            const int64_t id = weapon.MasterWeaponId;
            if (MayHold(character, character.JobId, RowOf(Rows().WeaponTable, id)->WeaponClass) &&
                WorthAsMain(id) > WorthAsMain(deck.Main))
                deck.Main = id;
        }
        // Must be settled before the cards are gathered, because the main weapon takes no place
        // among them.
        if (main) deck.Main = main;
        for (const Weapon& weapon : character.Weapons) {
            const int64_t id = weapon.MasterWeaponId;
            if (id == deck.Main) continue;
            // An attack that needs animas is left out, unless it also guards; then it goes to the
            // others.
            if (SkillOf(id).Category == SkillCategory::Attack && SkillOf(id).RequireAnimas.empty()) {
                attacks.push_back(id);
            } else if (Heals(id) || Guards(id)) {
                others.push_back(id);
            }
        }
        std::ranges::stable_sort(attacks, std::greater(), [&](int64_t id) { return WorthOf(id); });
        // Sorts by a bool, so cures come before guards, and the stable sort keeps the bag's order
        // within each. Only two are kept: with two cures in the bag, no guard is taken.
        std::ranges::stable_sort(others, std::greater(), Heals);
        others.resize(std::min<size_t>(others.size(), 2));
        // Attacks A, B, C and a cure H become A, H, B, C, so that the cure gets an early place.
        // Without any attack beside the main weapon, at(0) throws.
        Ids cards{attacks.at(0)};
        cards.insert(cards.end(), others.begin(), others.end());
        cards.insert(cards.end(), attacks.begin() + 1, attacks.end());
        const size_t lead = deck.Lead.size(), sub = deck.Sub.size();
        cards.resize(std::min(cards.size(), lead + sub));
        // Lead is filled first and Sub gets the rest, which may be fewer than before. There must
        // be at least as many cards as Lead has places, since the split steps that far into them.
        deck.Lead = Ids(cards.begin(), cards.begin() + int64_t(lead));
        deck.Sub = Ids(cards.begin() + int64_t(lead), cards.end());
    }

    // Who can't feed the weapon in his hand needs another.
    void TakeRecommendation(bool changesMain) {
        auto& character = const_cast<Character&>(Kept());
        WeaponDeck& deck = character.DeckOf(character.JobId);
        RecommendCandidates::Weapons bag;
        for (const Weapon& weapon : character.Weapons)
            bag.push_back(
                std::make_shared<WeaponInfo>(*RowOf(Rows().WeaponTable, weapon.MasterWeaponId), weapon));
        RecommendDeckGenerator generator(std::make_shared<RecommendCandidates>(
            JobInfo(character.CurrentJob()), *RowOf(Rows().JobTable, character.JobId), bag));
        // With changesMain the generator never hears of the weapon in his hand. Otherwise
        // KeepMainWeapon is tried first, and a new one is chosen only if its answer counts as
        // true.
        if (changesMain || generator.KeepMainWeapon(int32_t(deck.Main)))
            ASSERT_EQ(generator.RandomSelectMainWeapon(), std::nullopt);
        generator.RandomSelectSubWeapons();
        generator.RandomSelectLeadWeapons();
        const WeaponDeckInfo recommended = generator.Complete();
        const auto idsOf = [](const WeaponSlots& slots) {
            Ids ids;
            for (const auto& weapon : slots) ids.push_back(weapon->MasterWeaponId());
            return ids;
        };
        const WeaponDeck chosen{deck.Job, recommended.MainWeapon->MasterWeaponId(),
                                idsOf(recommended.LeadWeapons), idsOf(recommended.SubWeapons)};
        // A failed ASSERT leaves just this method: the deck stays as ChooseCards made it, and Play
        // goes on.
        ASSERT_TRUE(IsAllowed(character, chosen));
        deck = chosen;
    }

    void PackFood() {
        auto& character = const_cast<Character&>(Kept());
        for (const Food& food : character.Foods) {
            // A slot that holds 0 is free. It is sought anew for each food, and once none is left
            // the rest stays in the bag.
            const auto free = std::ranges::find(character.FoodSlots, 0);
            if (free != character.FoodSlots.end() && !Contains(character.FoodSlots, food.MasterFoodId))
                *free = food.MasterFoodId;
        }
    }

    // Needs the player to be in his area already, since the friends are added there and moved to
    // where he stands.
    void CallFriends() {
        for (int i = 0; i < 2 && _style == Style::Together; ++i) {
            _friends.push_back(servers->Stage.AddPlayer("友だち", Me().Whereabouts->Plan.Id));
            Teleport(*servers->Realm.Find(_friends.back()), {Me().Whereabouts, Me().Position()});
        }
    }

    void Look(double step) {
        const Hero& me = Me();
        const Creature* const foe = me.Foe && me.Foe->IsAlive() ? me.Foe : nullptr;
        // Losing sight of a foe or turning to another is no kill as long as the old one is still
        // among the creatures around. The bool adds 0 or 1.
        if (_foe && (!foe || foe->Id != _foe))
            _out.Kills += !Contains(servers->Stage.CreaturesAround(Player()), _foe);
        for (const int64_t id : _friends) {
            const Hero& one = *servers->Realm.Find(id);
            // A friend turns to the player's foe whenever he has a different one or none, provided
            // that he is alive and in the same area.
            if (foe && one.Area == me.Area && one.IsAlive() && one.Foe != foe)
                servers->Stage.Fight(id, foe->Id);
        }
        // Set only after the comparison above, which needs the foe of the look before.
        _foe = foe ? foe->Id : 0;
        // Without a foe neither time nor health is taken, so walking adds no seconds and the
        // health of the last fight stays.
        if (!foe) return;
        _out.Seconds += step;
        _out.Health = double(me.Hp) / double(me.MaxHp);
    }

    // False when it is lost for good.
    bool Act(double now) {
        Hero& me = Me();
        if (!me.IsAlive()) {
            // A feather, and the time to touch it.
            if (_fellAt == 0) _fellAt = now;
            // Fallen at 10.0, he gets up at the first call from 13.0 on. A _fellAt of 0 means that
            // he was standing, so it is reset below to give the next fall its own wait.
            if (now < _fellAt + 3) return true;
            if (_out.Revivals == MostRevivals) return false;
            ++_out.Revivals;
            _fellAt = 0;
            Revive(me);
            return true;
        }
        const Creature* const foe = me.Foe;
        // The eye needs a moment to see a blow coming.
        _threatenedAt = !foe || !foe->Charge ? 0 : _threatenedAt > 0 ? _threatenedAt : now;
        // _threatenedAt holds the moment at which the charge was first seen, or 0 if there is
        // none: seen at 5.0, it is a threat only after 5.4.
        const bool isThreatened = _threatenedAt > 0 && now > _threatenedAt + 0.4;
        // Once aside he stays there until the blow is over. Otherwise auto combat would be asked
        // for again below while it is still coming.
        if (_isAside && isThreatened) return true;
        _isAside = false;
        if (NodesDB().TryGetSingletonNode<PlayerAINode>()->AI->AIType != PlayerAIType::AutoCombat)
            TheWorld().Get<AutoCombatPanelMediator>().RequestPlayerStartAutoCombat();
        // Auto ends here and leaves all to the game. In every style, no card is played without a
        // living foe or while he is charging himself.
        if (_style == Style::Auto || !foe || !foe->IsAlive() || me.Charge) return true;
        // The charge can be read without asking, because _threatenedAt has just been set to 0 for
        // a foe that has none.
        const bool isAnnounced = isThreatened && foe->Charge->Skill->Scope == SkillTargetScope::Range;
        if (_style == Style::Aside) {
            if (isAnnounced) StepAside(*foe);
            return true;
        }
        // One card or meal at a time. That it has struck shows in its skill cooling down; if this
        // has not happened within 4 seconds, it is given up and he chooses again.
        if (_asked) {
            // Until it has struck, or something has come between.
            if (me.Hand.ReadyAt[_asked] > Now()) {
                // Eat leaves its skill in _asked too. Such ids begin at FirstFoodSkillId, so a
                // meal is not counted as a card.
                _out.Cards += _asked < FirstFoodSkillId;
            } else if (now < _askedAt + 4) {
                return true;
            }
            _asked = 0;
        }
        PlayCards(*foe, now, isThreatened, isAnnounced);
        return true;
    }

    void PlayCards(const Creature& foe, double now, bool isThreatened, bool isAnnounced) {
        Hero& me = Me();
        std::vector<Hand::Card> cards;
        int32_t empty = -1;
        // Takes a card only if the client can activate it, its skill has cooled down, and the
        // animas and MP that the hero has on the servers are enough for it.
        const auto add = [&](const Hand::Card& card) {
            const auto weapon = Field().TryGetActivatableWeapon(int32_t(card.WeaponId), card.SkillId);
            const auto lacks = [&](const Data::Anima& anima) {
                return me.Animas[anima.Element] < anima.Count;
            };
            if (!weapon || me.Hand.ReadyAt[card.SkillId] > Now() ||
                std::ranges::any_of(SkillOf(card.WeaponId).RequireAnimas, lacks))
                return;
            if (CostOf(card.WeaponId) <= me.Mp) cards.push_back(card);
        };
        add(me.Hand.Main);
        for (size_t i = 0; i < me.Hand.Slots.size(); ++i) {
            if (me.Hand.Slots[i]) {
                add(*me.Hand.Slots[i]);
            } else {
                // Any empty slot will do, so the last one found stays. -1 means that the hand is
                // full.
                empty = int32_t(i);
            }
        }
        const bool canDraw = empty >= 0 && me.Mp >= Parameters().DrawCost() && !me.Hand.Stock.empty();

        const double health = double(me.Hp) / double(me.MaxHp), plain = PlainBlow(me.Hand.Main.WeaponId);
        if (_style == Style::Random) {
            // Nobody cures himself unhurt.
            if (health > 0.8) std::erase_if(cards, [](const auto& card) { return Heals(card.WeaponId); });
            // Drawing is one choice more: with 3 cards the range is 0 to 3, and 3 means to draw.
            // With neither a card nor a draw, he lets the turn pass.
            const size_t choice = size_t(Platform::Random::Range(0, int32_t(cards.size()) + canDraw));
            if (choice < cards.size()) return Use(cards[choice], now);
            if (canDraw) Draw(empty);
            return;
        }
        // Plays the first card that fits, the main one being looked at first, and tells whether
        // there was one. The comma makes this true even if the client refuses the card, so nothing
        // else is tried in the same turn.
        const auto use = [&](auto fits) {
            const auto card = std::ranges::find_if(cards, [&](const auto& it) { return fits(it.WeaponId); });
            return card != cards.end() && (Use(*card, now), true);
        };
        const auto hitsWeakness = [&](int64_t id) {
            return SkillOf(id).Category == SkillCategory::Attack &&
                   Beats(SkillOf(id).Element, foe.Row.Element);
        };
        // Tries a stun, then an attack on the foe's weakness, then a guard, and walks away only if
        // the hand holds none of them.
        if (isAnnounced) {
            if (use(Stuns) || use(hitsWeakness) || use(Guards)) return;
            return StepAside(foe);
        }
        if (health < 0.5 && (use(Heals) || Eat(now))) return;

        // Against one that lasts, what answers its blows is kept for them, and so is the MP for it.
        const auto isKept = [&](int64_t id) {
            // A cure is kept only below 0.8 of his health; above that it does not hold back any
            // MP.
            return foe.Kind.Heavy &&
                   (Stuns(id) || Guards(id) || hitsWeakness(id) || (Heals(id) && health < 0.8));
        };
        const bool keeps =
            std::ranges::any_of(me.Hand.Slots, [&](const auto& it) { return it && isKept(it->WeaponId); });
        // With 5 MP and such a card in a slot, 2 are free, so a side card that costs 3 has to
        // wait.
        const int32_t spare = me.Mp - (keeps ? 3 : 0);
        const auto worth = [&](const Hand::Card& card) {
            const bool isMain = card.SkillId == MainSkillId;
            // The main card is exempt from both checks, so it is played even if it would be of use
            // later.
            if (!isMain && (isKept(card.WeaponId) || CostOf(card.WeaponId) > spare)) return 0.0;
            return WorthOf(card.WeaponId) * (hitsWeakness(card.WeaponId) ? 1.5 : 1);
        };
        // With no playable card this is end(), which is checked before worth is asked. If a plain
        // blow does 100, the best card must be worth more than 140, where a hit on the weakness
        // counts one and a half times.
        const auto best = std::ranges::max_element(cards, {}, worth);
        // It must be worth more than the plain blows in its time.
        if (best != cards.end() && worth(*best) > 1.4 * plain) return Use(*best, now);
        if (canDraw && spare >= Parameters().DrawCost() && !isThreatened) Draw(empty);
    }

    void StepAside(const Creature& foe) {
        // The foe must be charging. He goes 0.4 beyond the blow's reach, on the side where he
        // already is: with the foe at 10, a reach of 3 and himself at 9, to 6.6. If the ground
        // ends before that, the point is mirrored to 13.4.
        const float reach = foe.Charge->Skill->AOE.x + 0.4f, there = foe.Position().X;
        float x = there + (Me().Position().X < there ? -reach : reach);
        // The way out of the area would end his fight.
        if (x < Plan().Ground.Min().x || x > Plan().Ground.Max().x) x = 2 * there - x;
        _isAside = true;
        ReserveCommand(NodesDB(), std::make_shared<PlayerMoveToDestinationCommand>(
                                      glm::vec3(x, 0, Me().Position().Z), true));
    }
    void Use(const Hand::Card& card, double now) {
        const auto weapon = Field().TryGetActivatableWeapon(int32_t(card.WeaponId), card.SkillId);
        // A refused card leaves _asked at 0, so that the next call of Act is free to choose again.
        if (!TheWorld().Get<ActiveWeaponPanelMediator>().RequestSelectWeaponCard(weapon)) return;
        _asked = card.SkillId;
        _askedAt = now;
    }
    // The answer is not waited for, hence the empty callbacks: a later turn finds the slot filled,
    // or tries again.
    void Draw(int32_t slot) {
        TheWorld().Get<ActiveWeaponPanelMediator>().RequestPlayerDrawWeaponCard(
            slot, [](const auto&, const auto&) {}, [](auto&&...) {});
    }
    bool Eat(double now) {
        for (size_t i = 0; i < Kept().FoodSlots.size(); ++i) {
            // The skill of a meal follows from its slot: the third slot has FirstFoodSkillId + 2.
            // The first food is eaten that heals at least 20, is in stock and has cooled down.
            const int64_t id = Kept().FoodSlots[i], skill = FirstFoodSkillId + int64_t(i);
            const auto food = Field().TryGetActivatableFood(int32_t(id));
            if (!food || food->Food->HealAmount < 20 || food->AvailableAmount < 1 ||
                Me().Hand.ReadyAt[skill] > Now())
                continue;
            ReserveCommand(NodesDB(),
                           std::make_shared<PlayerUseFoodCommand>(std::nullopt, int32_t(id), skill));
            _asked = skill;
            _askedAt = now;
            return true;
        }
        return false;
    }

    Style _style{};
    Outcome _out;
    int64_t _asked = 0, _foe = 0;
    Ids _friends;
    // Times on Play's clock. _askedAt has a meaning only while _asked is not 0; for the other two,
    // 0 itself means that nothing is going on.
    double _askedAt = 0, _fellAt = 0, _threatenedAt = 0;
    bool _isAside = false;
};

// An unset variable counts as 0, which stands for the plainest choice in each field, and for no
// rounds at all in DRAVIK_ROUNDS.
double Setting(const char* name) { return std::atof(std::getenv(name) ? std::getenv(name) : "0"); }

}

// tools/fights runs it, and explains what it prints.
TEST(Fights, DISABLED_AreMeasured) {
    Bout bout{.Id = int32_t(Setting("DRAVIK_FIGHT")),
              .Play = Style(int32_t(Setting("DRAVIK_STYLE"))),
              .Job = int64_t(Setting("DRAVIK_JOB")),
              .Level = int64_t(Setting("DRAVIK_LEVEL")),
              .Finds = int(Setting("DRAVIK_FINDS")),
              .Main = int64_t(Setting("DRAVIK_MAIN")),
              .IsUnprepared = Setting("DRAVIK_UNPREPARED") > 0,
              .Taken = Advice(int32_t(Setting("DRAVIK_RECOMMENDED")))};
    std::vector<Outcome> all;
    // The seed rises before each round, so the rounds use 1, 2, 3 and so on, and bouts with
    // different settings are compared on the same seeds.
    for (int rounds = int(Setting("DRAVIK_ROUNDS")); rounds > 0; --rounds) {
        ++bout.Seed;
        all.push_back(Arena().Play(bout));
        // The Arena is a temporary that is gone after the line above, so the reset finds no
        // fixture still in use.
        Foundation::ResetForTests();
    }
    const auto sum = [&](auto part) {
        return std::accumulate(all.begin(), all.end(), 0.0,
                               [&](double sum, const Outcome& it) { return sum + double(part(it)); });
    };
    const auto mean = [&](auto part) { return sum(part) / double(all.size()); };
    // Won and unhurt are counts, where unhurt means won without a revival; the rest are means. The
    // time for a foe divides by at least 1, so a round of 90 s without a kill counts as 90.
    std::printf(
        "fight %4d  job %d  level %2.0f  %-8s  won %2.0f  unhurt %2.0f of %zu  %4.0f s a foe  %4.0f s  "
        "%3.0f %% HP left  %3.1f revivals  %4.1f cards\n",
        bout.Id, int(bout.Job), mean([](auto& it) { return it.Level; }),
        std::string(Platform::NameOf(bout.Play)).c_str(), sum([](auto& it) { return it.IsWon; }),
        sum([](auto& it) { return it.IsWon && it.Revivals == 0; }), all.size(),
        mean([](auto& it) { return it.Seconds / std::max(1.0, it.Kills); }),
        mean([](auto& it) { return it.Seconds; }), mean([](auto& it) { return 100 * it.Health; }),
        mean([](auto& it) { return it.Revivals; }), mean([](auto& it) { return it.Cards; }));
}

}
