/*
 * Checks the rules of deck editing on the models alone, with no screen. The fixture fills a bag
 * with one weapon of each chosen kind, gives a swordsman a saved deck and builds the editor from
 * both; Carry then goes through the steps of a drag. Slots are counted as on the deck: 0 is the
 * main weapon, 1 to 3 lead, 4 and 5 sub. Further tests run the recommendation generator for each
 * job and the sorting and filtering of the stock.
 */
#include <gmock/gmock.h>
#include <random>
#include <set>

#include "data/masterdata/MasterDataTable.h"
#include "features/equipment/RecommendDeckGenerator.h"
#include "features/equipment/deck/WeaponDeckEditSortFilterSetting.h"
#include "features/equipment/deck/WeaponDeckEditor.h"
#include "tests/ui/cards/CardTest.h"

namespace Tovanel::UI {

namespace {

using testing::ElementsAre;
using Ids = std::vector<int32_t>;
using enum DeckCard::UnequippableReason;

// A swordsman's swords are free, and a katana may be his main weapon too. A deck takes two of each.
constexpr int32_t Swordsman = 2, Sword = 101, Sabre = 102, Shield = 201, Staff = 301, Bow = 501, Katana = 601;
// An empty slot reports this as its weapon id. Passed to DeckOf it matches nothing in the bag,
// which makes the slot null.
constexpr int32_t DarkStaff = 303, Empty = -1;

// Open must be called before any helper that reaches for the editor, because the editor does not
// exist until then.
class DeckEditor : public CardTest {
  protected:
    DeckEditor() {
        // The order counts: the pricing test reaches weapons by index, with the dark staff at 4
        // and the bow at 5.
        for (const int32_t id : {Sword, Sabre, Shield, Staff, DarkStaff, Bow, Katana}) Own(id);
    }

    // The weapon's own id equals its master id, so the bag can hold one piece of a kind without
    // two ids clashing.
    void Own(int32_t id) {
        bag.push_back(
            std::make_shared<World::WeaponInfo>(*Data::Master().WeaponTable->Find(id),
                                                Types::Weapon{.Id = id, .MasterWeaponId = id, .Level = 1}));
    }

    // A weapon missing from the bag becomes a null entry. An id named twice gives two entries that
    // share one WeaponInfo.
    World::WeaponDeckInfo DeckOf(int32_t main, const Ids& leads, const Ids& subs) const {
        const auto owned = [&](int32_t id) {
            const auto found = std::ranges::find(bag, id, &World::WeaponInfo::MasterWeaponId);
            return found == bag.end() ? nullptr : *found;
        };
        World::WeaponDeckInfo deck{.MainWeapon = owned(main), .MasterJobId = Swordsman};
        std::ranges::transform(leads, std::back_inserter(deck.LeadWeapons), owned);
        std::ranges::transform(subs, std::back_inserter(deck.SubWeapons), owned);
        return deck;
    }

    // With three lead slots and two sub slots, and a bow more than it would take now.
    void Open(int32_t main = Sword, const Ids& leads = {Bow, Staff, Bow}, const Ids& subs = {Bow, Katana}) {
        // The saved deck must be in the job before the editor is built from it. Opening again
        // replaces the editor, so cards fetched earlier belong to the former one.
        job->DeckInfo = std::make_shared<World::WeaponDeckInfo>(DeckOf(main, leads, subs));
        // The set names the weapons that the stock marks as new.
        editor.emplace(job, bag, std::set{Sword});
        // No filter has run here, so the whole stock is handed over as the filtered list.
        editor->StockModel().SetFilteredWeaponCardModels(editor->StockModel().WeaponCardModels());
        // With no card in hand this works out which cards may be picked up at all; Carry asks for
        // that first.
        editor->CheckForEquippable(nullptr);
    }

    WeaponDeckModel& Deck() { return *editor->EditDeckModel(); }
    DeckCard::Ptr Slot(size_t index) { return Deck().Cards().at(index); }
    DeckCard::Ptr Stock(int32_t id) { return editor->StockModel().SearchWeapon(id); }
    static Ids IdsOf(const DeckCards& cards) {
        Ids ids;
        for (const DeckCard::Ptr& card : cards) ids.push_back(card->MasterWeaponId());
        return ids;
    }
    Ids Slots() { return IdsOf(Deck().Cards()); }

    // A card that may not be picked up returns its reason at once and the deck is left alone.
    // Otherwise the check for this very card comes before the drop, and the check without a card
    // afterwards refreshes what can be picked up next. None also comes back when a drop is let
    // pass without changing anything.
    DeckCard::UnequippableReason Carry(const DeckCard::Ptr& card, const DeckCard::Ptr& onto) {
        if (!card->IsEquippable()) return card->UnequipableReason();
        editor->CheckForEquippable(card.get());
        const auto refusal = editor->DropToDeck(card, onto);
        editor->CheckForEquippable(nullptr);
        return refusal;
    }

    std::vector<WeaponPtr> bag;
    const std::shared_ptr<World::JobInfo> job = std::make_shared<World::JobInfo>(
        Types::Job{.MasterJobId = Swordsman, .Level = 1, .LeadDeckSlotCount = 3, .SubDeckSlotCount = 2});
    std::optional<WeaponDeckEditor> editor;
};

}

// Each row starts from Sword, Bow, Staff, Bow, Empty, Bow. That deck already has three bows, one
// above the limit, so bringing in another bow is refused, while a second sword may go to slot 2.
// Moving cards between slots is no question of number, but both cards must suit the main slot if
// it takes part.
TEST_F(DeckEditor, ADropChangesTheDeckOrSaysWhyNot) {
    // Up to 5 a slot, above that a weapon of the stock.
    const struct {
        int32_t from, onto;
        DeckCard::UnequippableReason refusal;
        // The default is the deck as opened, so a row that lists no slots expects nothing to
        // change.
        Ids slots = {Sword, Bow, Staff, Bow, Empty, Bow};
        // True where a weapon has come in from the stock. Swapping two slots leaves nothing to
        // undo.
        bool canUndo = false;
    } cases[] = {
        {Sabre, 0, None, {Sabre, Bow, Staff, Bow, Empty, Bow}, true},
        {Shield, 4, None, {Sword, Bow, Staff, Bow, Shield, Bow}, true},
        {Sword, 2, None, {Sword, Bow, Sword, Bow, Empty, Bow}, true},
        {3, Shield, None, {Sword, Bow, Staff, Shield, Empty, Bow}, true},
        {0, Katana, None, {Katana, Bow, Staff, Bow, Empty, Bow}, true},
        {1, 2, None, {Sword, Staff, Bow, Bow, Empty, Bow}},
        {2, 4, None, {Sword, Bow, Empty, Bow, Staff, Bow}},
        {Shield, Staff, None},
        {Bow, 2, DuplicateLimit},
        {2, Bow, DuplicateLimit},
        {0, Bow, DuplicateLimit},
        {Shield, 0, UnequippableForMainWeapon},
        {2, 0, UnequippableForMainWeapon},
        {0, 2, UnequippableForMainWeapon},
        {0, Shield, UnequippableForMainWeapon},
        {1, 3, SameWeapon},
        {2, Staff, SameWeapon},
        {Sword, 0, SameWeapon},
        // The main weapon fills no empty slot.
        {Sword, 4, None},
        {0, 4, None},
    };
    for (const auto& [from, onto, refusal, slots, canUndo] : cases) {
        SCOPED_TRACE(testing::Message() << from << " onto " << onto);
        Open(Sword, {Bow, Staff, Bow}, {Empty, Bow});
        const Ids before = Slots();
        // Weapon ids begin at 101, so 4 means the slot at index 4 and 201 the shield in the stock.
        const auto card = [&](int32_t place) { return place < Sword ? Slot(size_t(place)) : Stock(place); };
        EXPECT_EQ(Carry(card(from), card(onto)), refusal);
        EXPECT_EQ(Slots(), slots);
        EXPECT_EQ(Deck().IsDirty(), slots != before);
        EXPECT_EQ(editor->HasOperationHistory(), canUndo);
        // Called even without a history, where it must leave the deck as it is.
        editor->UndoLastOperation();
        EXPECT_EQ(Slots(), canUndo ? before : slots);
    }
}

TEST_F(DeckEditor, RemovingEmptiesTheVerySlotAndLeavesTheUndo) {
    Open();
    // The deck goes from Sword, Bow, Staff, Bow, Bow, Katana to the same with a shield in slot 3.
    // This one step is what the undo below takes back.
    Carry(Stock(Shield), Slot(3));
    const Ids full = Slots();
    editor->RemoveWeapon(*Slot(0));
    editor->RemoveWeapon(*Stock(Bow));
    EXPECT_EQ(Slots(), full) << "neither can be removed";
    // The card itself names the slot, not its weapon: the bow in slot 1 stays, although slot 4
    // held one too.
    editor->RemoveWeapon(*Slot(4));
    EXPECT_THAT(Slots(), ElementsAre(Sword, Bow, Staff, Shield, Empty, Katana));
    EXPECT_FALSE(Deck().Validate());
    // Slot 3 gets its bow back and slot 4 stays empty, for a removal is not a step of its own in
    // the history.
    editor->UndoLastOperation();
    EXPECT_THAT(Slots(), ElementsAre(Sword, Bow, Staff, Bow, Empty, Katana));

    Carry(Stock(Shield), Slot(3));
    editor->RemoveWeapon(*Slot(3));
    EXPECT_FALSE(editor->HasOperationHistory()) << "it is out already";
}

TEST_F(DeckEditor, ADeckOfAnotherLengthHasTheJobsSlots) {
    // One lead weapon for three slots is filled up with empty ones, and of three sub weapons the
    // third is cut off. The missing main weapon leaves slot 0 empty.
    Open(Empty, {Bow}, {Bow, Staff, Shield});
    EXPECT_THAT(Slots(), ElementsAre(Empty, Bow, Empty, Empty, Bow, Staff));
    EXPECT_FALSE(Deck().IsDirty()) << "it can be left as it is";

    Open();
    editor->ApplyRecommendDeck(DeckOf(Sabre, {Shield}, {Staff, Staff, Staff}));
    EXPECT_THAT(Slots(), ElementsAre(Sabre, Shield, Empty, Empty, Staff, Staff));
    // Applying a deck changes what is equipped, so the cards must be checked again before Carry
    // relies on them.
    editor->CheckForEquippable(nullptr);
    Carry(Stock(Bow), Slot(2));
    Carry(Stock(Shield), Slot(3));
    EXPECT_TRUE(Deck().Validate());
}

// Goes through each job with each main weapon its classes allow. Every lead and sub entry is
// dereferenced, so a recommendation that left a slot null would not get through.
TEST_F(DeckEditor, EveryJobsRecommendationIsFullAndHasACureAndAGuard) {
    constexpr int32_t Mace = 402;  // a reward that heals
    const auto& tables = Data::Master();
    // The fixture's own weapons are dropped: the bag now holds the default weapons of the job
    // table and the mace.
    bag.clear();
    for (const int32_t id : tables.JobTable->defaultWeapons) Own(id);
    Own(Mace);
    for (const auto& row : tables.JobTable->items) {
        const World::JobInfo info(Types::Job{.MasterJobId = row.ID,
                                             .LeadDeckSlotCount = row.InitialLeadWeaponSlotCount,
                                             .SubDeckSlotCount = row.InitialSubWeaponSlotCount});
        for (const auto& main : bag) {
            if (!std::ranges::count(row.EquippableMainWeaponClasses, main->WeaponClass())) continue;
            SCOPED_TRACE(testing::Message() << row.Name << " with " << main->MasterWeaponId());
            World::RecommendDeckGenerator generator(
                std::make_shared<World::RecommendCandidates>(info, row, bag));
            // A result that counts as false means the main weapon was accepted. It is settled
            // first, then the sub and lead weapons are chosen around it.
            ASSERT_FALSE(generator.KeepMainWeapon(main->MasterWeaponId()));
            generator.RandomSelectSubWeapons();
            generator.RandomSelectLeadWeapons();
            const World::WeaponDeckInfo deck = generator.Complete();
            EXPECT_EQ(std::ssize(deck.LeadWeapons), info.LeadDeckSlotCount);
            EXPECT_EQ(std::ssize(deck.SubWeapons), info.SubDeckSlotCount);
            // The main weapon's category counts as well, so together with the other weapons
            // exactly three different ones must come out.
            std::set<Types::SkillCategory> skills{main->FatalSkillCategory()};
            for (const auto& cards : {deck.LeadWeapons, deck.SubWeapons}) {
                for (const auto& card : cards) skills.insert(card->FatalSkillCategory());
            }
            EXPECT_EQ(skills.size(), 3u);
        }
    }
}

TEST_F(DeckEditor, NoOrderOfMovesLosesCountOrTheWayOut) {
    Open();
    // The fixed seed gives the same moves on every run, so the move number in a failure can be
    // reached again.
    std::mt19937 random(1);
    const auto any = [&] {
        return random() % 2 ? Slot(random() % 6) : Stock(bag[random() % bag.size()]->MasterWeaponId());
    };
    for (int move = 0; move < 2000; ++move) {
        // Of ten kinds, 0 removes, 1 undoes and the other eight carry a card. Empty cards are
        // never carried, but they may be the target.
        const auto kind = random() % 10;
        if (kind == 0) editor->RemoveWeapon(*any());
        if (kind == 1) editor->UndoLastOperation();
        editor->CheckForEquippable(nullptr);
        if (const DeckCard::Ptr card = any(); kind > 1 && !card->IsEmpty()) Carry(card, any());

        // Whatever happens, the main slot holds a weapon of a class the job may use there.
        ASSERT_TRUE(Slot(0)->IsEquippableMainWeaponClasses() && !Slot(0)->IsEmpty()) << move;
        for (const DeckCard::Ptr& card : editor->StockModel().WeaponCardModels()) {
            ASSERT_EQ(card->EquippedCount(), std::ranges::count(Slots(), card->MasterWeaponId())) << move;
            // Three and not two, because the opened deck already holds three bows; no move may add
            // to that.
            ASSERT_LE(card->EquippedCount(), 3) << move;
        }
        for (const DeckCard::Ptr& card : Deck().Cards())
            ASSERT_TRUE(card->IsEmpty() ||
                        card->EquippedCount() == Stock(card->MasterWeaponId())->EquippedCount());
    }
}

TEST_F(DeckEditor, OnlyWhatDiffersFromTheSavedDeckIsAChange) {
    Open();
    // The same swap twice puts bow and staff back where they were, so being changed is judged by
    // content and not by whether anything was moved.
    Carry(Slot(1), Slot(2));
    Carry(Slot(1), Slot(2));
    EXPECT_FALSE(Deck().IsDirty());
    editor->ApplyRecommendDeck(*job->DeckInfo);
    EXPECT_FALSE(Deck().IsDirty());

    // The favourite has the same weapons but belongs to job 3: IsSameDeck looks at the weapons
    // alone, Equals at the job as well.
    World::FavoriteWeaponDeckInfo favorite(Swordsman + 1, 1, "");
    favorite.UpdateWeapons(job->MainWeapon(), job->LeadWeapons(), job->SubWeapons());
    EXPECT_TRUE(Deck().IsSameDeck(&favorite));
    EXPECT_FALSE(Deck().Equals(favorite)) << "of another job";
    favorite.UpdateJob(Swordsman);
    EXPECT_TRUE(Deck().Equals(favorite));

    Carry(Slot(5), Slot(0));
    EXPECT_FALSE(Deck().IsSameDeck(&favorite) || Deck().Equals(favorite));
    EXPECT_TRUE(Deck().IsDirty());
    // Committing makes the present deck the one that later changes are measured against.
    Deck().Commit();
    EXPECT_FALSE(Deck().IsDirty());
}

TEST_F(DeckEditor, TheStockIsPricedFilteredAndSortedForTheJob) {
    using enum Types::WeaponClass;
    const auto elementOf = [&](size_t index) { return bag[index]->Element(); };
    // Inside this test Bow and Staff are weapon classes, not the ids above, which is why the
    // expected lists spell the ids out. The table is filled before Open so that the editor is
    // built with the corrected prices.
    job->WeaponCostCorrectionTable.Update({{Bow, elementOf(5), -3}, {Staff, elementOf(4), -1}});
    Open();
    const auto& cards = editor->StockModel().WeaponCardModels();
    EXPECT_EQ(cards[1]->EpCost(), 0) << "a speciality";
    EXPECT_EQ(cards[4]->EpCost(), 4);
    EXPECT_EQ(cards[5]->EpCost(), 0) << "never below";
    // The correction is reported in full even though the cost itself stops at 0.
    EXPECT_EQ(cards[5]->CostCorrection(), -3);
    EXPECT_TRUE(cards[0]->IsUpdateView());
    EXPECT_FALSE(Slot(0)->IsUpdateView()) << "only the stock marks what is new";

    const WeaponDeckEditSortFilterSetting setting;
    // The order without any filter set. The filtered lists below keep it, as in 303 before 301.
    EXPECT_THAT(IdsOf(setting.Process(cards)), ElementsAre(102, 101, 501, 303, 601, 201, 301));

    // With nothing but this element of its group switched on.
    const struct {
        int32_t group, element;
        Ids shown;
    } cases[] = {{10, 2, {102}},
                 {20, 3, {201}},
                 {30, 3, {303, 301}},
                 {40, 6, {303}},
                 {50, 4, {}},
                 {60, 2, {303}},
                 {60, 1000, {102, 101, 501, 601, 201, 301}}};
    FilterSetting& filter = setting.SortFilterSetting->Filter;
    // Each case sets every switch of every group, so nothing is left over from the case before.
    // The other groups let everything through, and an empty list is a proper result.
    for (const auto& [group, element, shown] : cases) {
        for (const auto& [groupId, elements] : setting.FilterItemFuncs)
            for (const auto& entry : elements)
                filter.Enable(groupId, entry.first, groupId != group || entry.first == element);
        EXPECT_EQ(IdsOf(setting.Process(cards)), shown) << group << ", " << element;
    }
}

}
