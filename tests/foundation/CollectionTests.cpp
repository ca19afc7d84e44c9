/*
 * Pins down how the containers and pools behave where a caller could be surprised: the order after
 * a removal, what counts as use, what happens on empty or missing items, and which misuse throws.
 * Each test builds its own small container and follows it through a few calls, so the order of the
 * lines matters within a test.
 */
#include <gtest/gtest.h>
#include <string>

#include "foundation/collections/EnumerableExtensions.h"
#include "foundation/collections/FastCollection.h"
#include "foundation/collections/IntDictionary.h"
#include "foundation/collections/KDTree.h"
#include "foundation/collections/LRUCache.h"
#include "foundation/collections/Pools.h"
#include "foundation/collections/PriorityQueue.h"
#include "foundation/collections/TypeDictionary.h"
#include "foundation/collections/UnsafeList.h"

using namespace Foundation;

namespace {

template <class List>
std::string Text(const List& list) {
    std::string text;
    for (const char item : list) text += item;
    return text;
}

}

TEST(FastCollection, FillsAGapWithTheLastItem) {
    FastCollection<char> list;
    for (const char item : std::string("abcb")) list.Add(item);
    // The search runs from the end, so it finds the later of the two.
    EXPECT_EQ(list.IndexOf('b'), 3);
    EXPECT_TRUE(list.Remove('b'));
    // The last item moves into the gap: "abc" becomes "cb", and the order is not kept.
    list.RemoveAt(0);
    EXPECT_EQ(Text(list), "cb");
    EXPECT_EQ(list.Take(), 'b');
    EXPECT_FALSE(list.Remove('b'));
    EXPECT_THROW(list[1], Platform::ArgumentOutOfRange);
    EXPECT_THROW(list.RemoveAt(-1), Platform::ArgumentOutOfRange);
    list.Clear();
    EXPECT_THROW(list.Take(), Platform::InvalidOperation);
}

TEST(FastCollection, RefusesToBeWalkedWhileItChanges) {
    FastCollection<char> list;
    list.Add('a');
    // Adding inside the loop makes the walk throw instead of going on over changed storage.
    EXPECT_THROW(for (const char item : list) list.Add(item), Platform::InvalidOperation);
}

TEST(PriorityQueue, GivesTheGreatestFirst) {
    PriorityQueue<int> queue;
    for (const int item : {3, 9, 1, 7}) queue.Enqueue(item);
    EXPECT_EQ(queue.Peek(), 9);
    for (const int item : {9, 7, 3, 1}) EXPECT_EQ(queue.Dequeue(), item);
    EXPECT_THROW(queue.Dequeue(), Platform::InvalidOperation);
}

TEST(IntDictionary, KeepsItsKeysApartAlsoInUsedNodes) {
    IntDictionary<std::string> names;
    names.Add(-1, "a");
    names.Add(7, "b");
    EXPECT_THROW(names.Add(7, "c"), Platform::ArgumentError);
    EXPECT_EQ(names.TryRemove(-1), "a");
    EXPECT_FALSE(names.Remove(-1));
    // A missing key reads as an empty string here, whereas TryGetValue tells that it is missing.
    EXPECT_EQ(names[8], "");
    names[7] = "d";
    EXPECT_EQ(*names.TryGetValue(7), "d");
    EXPECT_FALSE(names.TryGetValue(-1));
}

TEST(TypeDictionary, KnowsExactTypes) {
    TypeDictionary<int> order;
    order.Add(typeid(int), 1);
    EXPECT_THROW(order.Add(typeid(int), 2), Platform::ArgumentError);
    EXPECT_EQ(*order.TryGetValue(typeid(int)), 1);
    // Exact types count, even on platforms where long and int have the same size.
    EXPECT_FALSE(order.TryGetValue(typeid(long)));
    EXPECT_TRUE(order.Remove(typeid(int)));
}

TEST(UnsafeStack, GivesTheLastFirst) {
    // Starts without room, so the first Push has to make some.
    UnsafeStack<int> stack(0);
    stack.Push(1);
    stack.Push(2);
    int item = 0;
    EXPECT_EQ(stack.Pop(), 2);
    EXPECT_TRUE(stack.TryPop(item));
    EXPECT_EQ(item, 1);
    EXPECT_FALSE(stack.TryPop(item));
}

TEST(LRUCache, DropsWhatWasUsedLongestAgo) {
    LRUCache<std::string, int> cache(2);
    cache.Add("a", 1);
    cache.Add("b", 2);
    // Reading "a" makes it the latest used, while ContainsKey leaves the order alone. Therefore
    // "c" pushes out "b".
    EXPECT_EQ(*cache.TryGetValue("a"), 1);
    EXPECT_TRUE(cache.ContainsKey("b"));
    EXPECT_TRUE(cache.TryAdd("c", 3));
    EXPECT_FALSE(cache.ContainsKey("b"));
    // False means that the key was there, yet the value becomes 4 and "a" counts as used again, so
    // "d" pushes out "c".
    EXPECT_FALSE(cache.TryAdd("a", 4));
    cache.Add("d", 5);
    EXPECT_EQ(*cache.TryGetValue("a"), 4);
    EXPECT_FALSE(cache.ContainsKey("c"));
}

TEST(KDTree, FindsTheNearestPointAlsoAcrossASplit) {
    const auto tree = KDTree<int>::FromData({{0.99f, 0}, {1, 1}, {2.05f, 0}}, {10, 20, 30});
    EXPECT_EQ(tree.Root->Value, 20);
    EXPECT_EQ(tree.Leaves(), 2);
    // The point lies right of the split at x = 1, but the nearest is on the left: 0.51 away,
    // against 0.55 on its own side.
    EXPECT_EQ(tree.CalculateNearestNode(std::vector{1.5f, 0.f})->Value, 10);
    // Coordinates beyond the tree's two are ignored, while too few, as in the next line, find
    // nothing.
    EXPECT_EQ(tree.CalculateNearestNode(std::vector{2.05f, 0.f, 9.f})->Value, 30);
    EXPECT_FALSE(tree.CalculateNearestNode(std::vector{1.f}));
    EXPECT_THROW(KDTree<int>::FromData({}, {}), Platform::ArgumentError);

    std::vector<int> order;
    for (const auto& node : tree) order.push_back(node.Value);
    // The walk gives the root first, then its right side before its left.
    EXPECT_EQ(order, (std::vector{20, 30, 10}));
}

TEST(ObjectPool, HandsOutWhatCameBackAndTellsTheItem) {
    struct Item : BasePoolable {
        std::string told;
        void OnAcquired() override { told += "a"; }
        void OnReleased() override { told += "r"; }
    };
    ObjectPool<Item> pool;
    Item* item = pool.Acquire();
    EXPECT_NE(pool.Acquire(), item);
    EXPECT_TRUE(pool.Release(item));
    // A second release is refused without telling the item again, so "ara" has a single "r".
    EXPECT_FALSE(pool.Release(item));
    EXPECT_EQ(pool.Acquire(), item);
    EXPECT_EQ(item->told, "ara");
}

TEST(ListPool, GivesAnEmptyListThatComesBackByItself) {
    const void* used;
    {
        const auto list = ListPool<int>::Acquire();
        list->assign(1000, 1);
        used = list.get();
    }
    const auto list = ListPool<int>::Acquire();
    // Just the address is compared; the list itself went back to the pool at the end of the block.
    EXPECT_EQ(list.get(), used);
    EXPECT_TRUE(list->empty());
    // The thousand items were dropped on the way back, and the room was cut down with them.
    EXPECT_LE(list->capacity(), 256u);
}

TEST(ListPool, CutsALargeListDown) {
    // The temporary goes back to the pool at the end of this statement, ready for the next
    // Acquire.
    ListPool<short>::Acquire()->resize(1000);
    EXPECT_EQ(ListPool<short>::Acquire()->capacity(), 256u);
}

TEST(UnsafeList, TakesAnyListAndCopiesItselfOnlyWhereItFits) {
    FastCollection<char> fast;
    fast.Add('a');
    UnsafeList<char> list;
    list.AddRange(fast);
    list.AddRange(std::string("b"));
    // Adding the list to itself must copy just the two items it had before, although it grows
    // meanwhile.
    list.AddRange(list);
    std::string room = ".....";
    list.CopyTo(room, 1);
    EXPECT_EQ(room, ".abab");
    // Four items from index 2 would need six places, and there are five.
    EXPECT_THROW(list.CopyTo(room, 2), Platform::ArgumentError);
    EXPECT_TRUE(list.ToString().ends_with("[items=<length=4>]"));
    EXPECT_EQ(*EnumerableExtensions::Find(room, [](char c) { return c > 'a'; }), 'b');
    EXPECT_EQ(EnumerableExtensions::FirstOrDefault(std::vector<int>()), 0);
    const auto made = ArrayUtil::Create<std::shared_ptr<int>>(2, true);
    // Each place gets an object of its own, not one shared by both.
    EXPECT_TRUE(made[0] && made[0] != made[1]);
}

TEST(LRUCache, TellsWhatItDrops) {
    std::string dropped;
    LRUCache<int, char> cache(1, [&](char& value) { dropped += value; });
    cache.Add(1, 'a');
    cache.Add(2, 'b');
    cache.Clear();
    // "a" falls out when the second item needs its place, "b" when the cache is cleared.
    EXPECT_EQ(dropped, "ab");
}

TEST(KDTree, OfEquallyNearPointsTheSameOneAlwaysWins) {
    auto tree = KDTree<char>::FromData({{1, 0}, {1, 2}, {1, 4}, {1, 6}, {0, 9}}, {'a', 'b', 'c', 'd', 'e'});
    EXPECT_EQ(tree.Root->ToString(), "(1,4)");
    // (1,2) and (1,4) are both exactly 1 away; the root wins.
    EXPECT_EQ(tree.CalculateNearestNode(std::array{1.f, 3.f})->Value, 'c');
    // The new tree takes over the nodes and has to work out both counts from the root alone.
    const KDTree<char> again(2, std::move(tree.Root));
    EXPECT_EQ(again.Count(), 5);
    EXPECT_EQ(again.Leaves(), 2);
}
