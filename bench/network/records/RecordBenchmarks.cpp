/*
 * Times weapons and decks on their way to and from two forms, the binary one in a CircularBuffer
 * and MessagePack. Each way is measured twice, through the general Pop, Push, Pack and Unpack and
 * through code that names the fields itself. Both sides of a pair start from FullDeck, and the
 * hand-written readers read what the general writers made. So a change to the fields of Weapon or
 * Deck has to be repeated here, and for the binary form in the same order.
 */
#include <benchmark/benchmark.h>

#include "network/records/Characters.h"
#include "network/records/MessagePack.h"
#include "network/records/TcpCodec.h"

using namespace Types;

// The codecs that walk the field lists, beside readers and writers written out for the same record.
namespace {

// Holds 26 weapons: 1 main, 5 lead and 20 sub. The fifth value is beyond 32 bits, so it exercises
// a full 64-bit field.
Deck FullDeck() {
    const Weapon weapon{1, 2, 300, 70000, 5'000'000'000, 6, {7, 8, 9}};
    return {1, 2, 3, {weapon}, std::vector(5, weapon), std::vector(20, weapon)};
}

// The binary form carries no field names, so the order of these calls is the format: one swapped
// or left out shifts what follows. The list comes as a 32-bit count and then that many 64-bit ids.
void PopByHand(Weapon& weapon, CircularBuffer& from) {
    from.Pop(weapon.Id);
    from.Pop(weapon.MasterWeaponId);
    from.Pop(weapon.Level);
    from.Pop(weapon.ExperiencePoint);
    from.Pop(weapon.ObtainedAt);
    from.Pop(weapon.SkillLevel);
    int32_t count;
    from.Pop(count);
    // Room is made once, so that the list doesn't grow step by step while it is filled.
    weapon.MasterPassiveIds.reserve(size_t(count));
    for (int32_t i = 0; i < count; ++i) {
        int64_t id;
        from.Pop(id);
        weapon.MasterPassiveIds.push_back(id);
    }
}

void PopByHand(std::vector<Weapon>& weapons, CircularBuffer& from) {
    int32_t count;
    from.Pop(count);
    weapons.reserve(size_t(count));
    for (int32_t i = 0; i < count; ++i) {
        Weapon weapon;
        PopByHand(weapon, from);
        // Moved, so that the weapon's list of ids isn't copied.
        weapons.push_back(std::move(weapon));
    }
}

// Mirrors PopByHand field by field. Sizes are cast to int32_t because the width pushed must be the
// one the reader pops.
void PushByHand(CircularBuffer& to, const std::vector<Weapon>& weapons) {
    to.Push(int32_t(weapons.size()));
    for (const Weapon& weapon : weapons) {
        to.Push(weapon.Id);
        to.Push(weapon.MasterWeaponId);
        to.Push(weapon.Level);
        to.Push(weapon.ExperiencePoint);
        to.Push(weapon.ObtainedAt);
        to.Push(weapon.SkillLevel);
        to.Push(int32_t(weapon.MasterPassiveIds.size()));
        for (const int64_t id : weapon.MasterPassiveIds) to.Push(id);
    }
}

void PopDeck(benchmark::State& state) {
    CircularBuffer whole(4096);
    Push(whole, FullDeck());
    for (auto _ : state) {
        // Popping uses a buffer up, so each round reads a clone. The cloning is timed, but equally
        // in the version by hand.
        CircularBuffer buffer = whole.Clone();
        Deck deck;
        Pop(deck, buffer);
        benchmark::DoNotOptimize(deck);
    }
}
BENCHMARK(PopDeck);

void PopDeckByHand(benchmark::State& state) {
    CircularBuffer whole(4096);
    Push(whole, FullDeck());
    for (auto _ : state) {
        CircularBuffer buffer = whole.Clone();
        Deck deck;
        // The deck's three ids come before its weapon lists, in the order the general Push wrote
        // them.
        buffer.Pop(deck.DeckId);
        buffer.Pop(deck.MasterJobId);
        buffer.Pop(deck.DeckContentsId);
        PopByHand(deck.MainWeapons, buffer);
        PopByHand(deck.LeadWeapons, buffer);
        PopByHand(deck.SubWeapons, buffer);
        benchmark::DoNotOptimize(deck);
    }
}
BENCHMARK(PopDeckByHand);

void PushDeck(benchmark::State& state) {
    const Deck deck = FullDeck();
    CircularBuffer buffer(4096);
    for (auto _ : state) {
        // Without this, each round would append another deck; cleared, the same buffer serves them
        // all.
        buffer.Clear();
        Push(buffer, deck);
        // Makes the compiler assume that the memory is read, so that it can't drop the pushes as
        // unused work.
        benchmark::ClobberMemory();
    }
}
BENCHMARK(PushDeck);

void PushDeckByHand(benchmark::State& state) {
    const Deck deck = FullDeck();
    CircularBuffer buffer(4096);
    for (auto _ : state) {
        buffer.Clear();
        buffer.Push(deck.DeckId);
        buffer.Push(deck.MasterJobId);
        buffer.Push(deck.DeckContentsId);
        PushByHand(buffer, deck.MainWeapons);
        PushByHand(buffer, deck.LeadWeapons);
        PushByHand(buffer, deck.SubWeapons);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(PushDeckByHand);

// The 20 sub weapons in the general writer's form, which both unpacking benchmarks read.
std::string PackedWeapons() {
    MessagePackWriter writer;
    Pack(writer, FullDeck().SubWeapons);
    return writer.Take();
}

void UnpackWeapons(benchmark::State& state) {
    const std::string bytes = PackedWeapons();
    for (auto _ : state) {
        // A new reader each round, so that it starts at the first byte again.
        MessagePackReader reader(bytes);
        std::vector<Weapon> weapons;
        Unpack(reader, weapons);
        benchmark::DoNotOptimize(weapons);
    }
}
BENCHMARK(UnpackWeapons);

void UnpackWeaponsByHand(benchmark::State& state) {
    const std::string bytes = PackedWeapons();
    for (auto _ : state) {
        MessagePackReader reader(bytes);
        std::vector<Weapon> weapons;
        const uint32_t count = reader.List();
        weapons.reserve(count);
        for (uint32_t i = 0; i < count; ++i) {
            Weapon weapon;
            // Map gives the number of pairs, and each pass uses up one key and its value. Unlike
            // the binary form, the fields may come in any order, at the price of comparing keys:
            // "master_passive_ids" is reached after six failed comparisons.
            for (uint32_t left = reader.Map(); left > 0; --left) {
                const std::string_view key = reader.Text();
                if (key == "id") {
                    weapon.Id = reader.Int();
                } else if (key == "master_weapon_id") {
                    weapon.MasterWeaponId = reader.Int();
                } else if (key == "level") {
                    weapon.Level = reader.Int();
                } else if (key == "experience_point") {
                    weapon.ExperiencePoint = reader.Int();
                } else if (key == "obtained_at") {
                    weapon.ObtainedAt = reader.Int();
                } else if (key == "skill_level") {
                    weapon.SkillLevel = reader.Int();
                } else if (key == "master_passive_ids") {
                    const uint32_t ids = reader.List();
                    weapon.MasterPassiveIds.reserve(ids);
                    for (uint32_t k = 0; k < ids; ++k) weapon.MasterPassiveIds.push_back(reader.Int());
                } else {
                    // The value of an unknown key has to be consumed too, or it would be read as
                    // the next key.
                    reader.Skip();
                }
            }
            weapons.push_back(std::move(weapon));
        }
        benchmark::DoNotOptimize(weapons);
    }
}
BENCHMARK(UnpackWeaponsByHand);

void PackWeapons(benchmark::State& state) {
    const std::vector<Weapon> weapons = FullDeck().SubWeapons;
    for (auto _ : state) {
        // Made anew each round, so that the bytes taken hold one list and not those of earlier
        // rounds.
        MessagePackWriter writer;
        Pack(writer, weapons);
        benchmark::DoNotOptimize(writer.Take());
    }
}
BENCHMARK(PackWeapons);

void PackWeaponsByHand(benchmark::State& state) {
    const std::vector<Weapon> weapons = FullDeck().SubWeapons;
    for (auto _ : state) {
        MessagePackWriter writer;
        writer.List(weapons.size());
        for (const Weapon& weapon : weapons) {
            // MessagePack puts the count before the contents, so 7 must match the pairs written
            // below. With a pair more or less, a reader would take the wrong bytes for the next
            // weapon.
            writer.Map(7);
            writer.Text("id");
            writer.Int(weapon.Id);
            writer.Text("master_weapon_id");
            writer.Int(weapon.MasterWeaponId);
            writer.Text("level");
            writer.Int(weapon.Level);
            writer.Text("experience_point");
            writer.Int(weapon.ExperiencePoint);
            writer.Text("obtained_at");
            writer.Int(weapon.ObtainedAt);
            writer.Text("skill_level");
            writer.Int(weapon.SkillLevel);
            writer.Text("master_passive_ids");
            // Here too the count goes ahead, and exactly that many ids must follow.
            writer.List(weapon.MasterPassiveIds.size());
            for (const int64_t id : weapon.MasterPassiveIds) writer.Int(id);
        }
        benchmark::DoNotOptimize(writer.Take());
    }
}
BENCHMARK(PackWeaponsByHand);

}
