/*
 * Pairs readers of outside data with a sample of well-formed bytes and a check of what must hold
 * for any input. Most readers follow one pattern: refusing the input is fine, but what was
 * accepted has to survive being written, read again or used. A broken promise leaves as a
 * std::logic_error, and an exception that a reader does not expect escapes in the same way. The
 * table at the end ties names, readers and samples together, and Targets hands it out. The bundle
 * and preferences targets work on files in the data folder, so that folder has to be one that may
 * be overwritten.
 */
#include "tests/fuzz/Targets.h"

#include <cstring>
#include <stdexcept>

#include "assets/catalog/ResourceCatalogData.h"
#include "data/masterdata/MasterDataFile.h"
#include "data/masterdata/MasterDataTable.h"
#include "foundation/bytes/ByteBuffer.h"
#include "network/engine/Checkpoints.h"
#include "network/records/MessagePack.h"
#include "network/records/Obtained.h"
#include "network/records/TcpCodec.h"
#include "platform/core/Format.h"
#include "platform/core/Text.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/frame/Workers.h"
#include "platform/scene/Template.h"
#include "platform/system/BundleFile.h"
#include "platform/system/Files.h"
#include "platform/system/Folders.h"
#include "platform/system/Json.h"
#include "platform/system/Preferences.h"
#include "platform/system/Url.h"
#include "tools/pack/CatalogWriter.h"

// A void expression, so it can stand behind return in a void function. The condition is evaluated
// in every build, unlike in assert, and some uses rely on that because the condition itself writes
// a file. Its source text becomes the message.
#define PROMISE(holds) ((holds) ? void() : throw std::logic_error(#holds))

namespace Fuzz {

namespace {

using namespace Platform;
using namespace ixengine::network::channel;
using ixengine::foundation::CircularBuffer;
using Bytes = std::string_view;

// Only a view of the same memory, so the bytes have to outlive the span.
std::span<const uint8_t> Unsigned(Bytes bytes) {
    return {reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()};
}

CircularBuffer BufferOf(Bytes bytes) {
    CircularBuffer buffer(int32_t(bytes.size()));
    buffer.Push(Unsigned(bytes));
    return buffer;
}

std::string BytesOf(CircularBuffer& buffer) {
    const auto held = buffer.HeldInOneRun();
    return {held.begin(), held.end()};
}

struct Inner {
    int64_t Number = 0;
    std::string Text;
    FIELDS(Number, Text);
};

// One record serves JSON, MessagePack and the TCP codec, with plain, optional, listed and nested
// fields, so a single sample reaches the branches for each of these shapes.
struct Record {
    bool Flag = false;
    int64_t Whole = 0;
    float Real = 0;
    Types::Race Kind{};
    std::optional<Inner> Maybe;
    std::vector<Inner> Many;
    std::optional<std::vector<int64_t>> MaybeMany;
    Types::ObtainedResult Obtained;
    FIELDS(Flag, Whole, Real, Kind, Maybe, Many, MaybeMany, Obtained);
};

Record FullRecord() {
    // The numbers need different widths: 1 fits in one byte, 300 needs two and 70000 more than
    // two. The second Inner stays empty, and the sign in the first text takes three bytes in
    // UTF-8.
    Record record{.Real = 0.5f, .Maybe = Inner{1, "剣"}, .Many = {{300, "a"}, {}}, .MaybeMany = {{1, 70000}}};
    record.Obtained.ObtainedItemSets.emplace_back().ObtainedWeapons.emplace_back();
    return record;
}

void ReadJsonRecord(Bytes text) {
    // Whole starts at 7 rather than its default, so a failed reading that clears or half fills the
    // record shows up in the comparison below. After a successful reading the record's own JSON
    // must be readable too.
    Record record{.Whole = 7};
    const std::string before = ToJson(record);
    if (!FromJson(text, record)) return PROMISE(ToJson(record) == before);
    Record again;
    PROMISE(FromJson(ToJson(record), again));
}

std::string Packed(const Record& record) {
    Types::MessagePackWriter writer;
    Types::Pack(writer, record);
    return writer.Take();
}

void ReadMessagePackRecord(Bytes bytes) {
    Record record, again;
    try {
        Types::MessagePackReader reader(bytes);
        Types::Unpack(reader, record);
    } catch (const Types::MessagePackError&) {
        return;
    }
    // The first reading may fail, but from here on an error counts as a broken promise. Packed
    // bytes are compared instead of records, so a NaN in Real, which is unequal to itself, does no
    // harm. The input is not compared, since MessagePack allows more than one encoding of the same
    // number.
    const std::string packed = Packed(record);
    Types::MessagePackReader reader(packed);
    Types::Unpack(reader, again);
    PROMISE(Packed(again) == packed);
}

std::string Pushed(const Record& record) {
    // The buffer does not grow, so a size from GetActualSize that exceeds the capacity's reach
    // would make Push throw.
    CircularBuffer buffer(Types::GetActualSize(record));
    Types::Push(buffer, record);
    return BytesOf(buffer);
}

void ReadTcpRecord(Bytes bytes) {
    CircularBuffer buffer = BufferOf(bytes);
    Record record;
    int32_t size;
    try {
        size = Types::Pop(record, buffer);
    } catch (const Error&) {
        return;
    }
    // Only the lengths are compared. The bytes may differ rightly: a flag read from the byte 2 is
    // true and is written back as 1.
    PROMISE(std::ssize(Pushed(record)) == size);
}

// Sends two batches down the stages in sending order: split by contract, compress, then frame.
// Both go through the same Packetize, so their frames are numbered as one stream. ReadFrames takes
// the stages in reverse.
std::string SampleFrames() {
    CircularBuffer wire(4096);
    checkpoint::Packetize frames;
    for (const size_t size : {size_t(10), 2 * checkpoint::Compressor::COMPRESS_TARGET_SIZE}) {
        std::vector<uint8_t> records;
        checkpoint::SplitToContract::TransferForward({1, BufferOf(std::string(size, 'x'))}, records);
        TransactionData batch(0, BufferOf(std::string(records.begin(), records.end())));
        checkpoint::Compressor().TransferForward(batch);
        frames.TransferForward(batch.Payload, wire);
    }
    // The leading byte is for ReadFrames, which turns 7 into pieces of 8 bytes.
    return "\7" + BytesOf(wire);
}

void ReadFrames(Bytes bytes) {
    if (bytes.empty()) return;
    // The first byte picks the size of the pieces, from 1 to 256 bytes, so the fuzzer also decides
    // where frames are torn apart.
    const size_t piece = 1 + uint8_t(bytes[0]);
    bytes.remove_prefix(1);
    CircularBuffer arrived(512);
    checkpoint::Packetize frames;
    TransactionData batch(0, CircularBuffer(0)), message(0, CircularBuffer(0));
    try {
        while (!bytes.empty()) {
            const Bytes next = bytes.substr(0, std::min(piece, size_t(arrived.GetRemainSize())));
            PROMISE(!next.empty());  // or the link would stand still for ever
            arrived.Push(Unsigned(next));
            bytes.remove_prefix(next.size());
            // Takes out the frames that are complete and leaves a torn one in the ring until more
            // bytes arrive. That frees the room which the next piece needs.
            while (frames.TransferBackward(arrived, batch.Payload)) {
                checkpoint::Compressor().TransferBackward(batch);
                while (checkpoint::SplitToContract::TransferBackward(batch.Payload, message)) continue;
            }
        }
    } catch (const Error&) {
    }
}

// Knows a single asset, the scene object at the address row, and gives null for anything else. The
// fuzzed text can therefore refer to another template without touching files.
struct OneOtherTemplate : AssetFinder {
    std::shared_ptr<void> Find(const std::type_info& type, const std::string& address) override {
        if (type != typeid(SceneObject) || address != "row") return nullptr;
        return *ReadTemplate(address, R"({"name": "Row", "children": [{"name": "Icon"}]})", *this);
    }
};

std::string SampleTemplate() {
    return R"({"name": "Top", "Canvas": {"mode": "Overlay"}, "StateMachine": {"startState": "#First"},
        "children": [{"template": "row", "name": "First", "size": [40, 20], "at": ["LowerRight", 4, 8]},
                     {"name": "Second", "row": 20, "align": "MiddleRight", "Image": {}, "layer": 5}]})";
}

void ReadTemplateAndCopyIt(Bytes text) {
    OneOtherTemplate assets;
    const auto read = ReadTemplate("fuzzed", text, assets);
    if (!read) return PROMISE(!read.Error().empty());
    // An accepted template must also bear being copied and destroyed. The copy begins inactive,
    // and the step of the loop gives work left for the next frame its turn before the next input.
    Destroy(Instantiate(**read, nullptr, {}, Begin::Inactive));
    Loop::Step(0.1);
}

std::string BundlePath() { return Folders::Data() + "/fuzzed.bundle"; }

std::string SampleBundle() {
    PROMISE(WriteBundle(BundlePath(), {{"a", "Text", "first", {"b"}}, {"b", "Text", "second"}}));
    return *Files::ReadAll(BundlePath());
}

void ReadBundle(Bytes bytes) {
    PROMISE(Files::WriteAll(BundlePath(), bytes));
    const auto bundle = BundleFile::Open(BundlePath());
    if (!bundle) return;
    // A bundle may refuse to open, but once it is open, each entry it lists has to be found by its
    // name and read.
    for (const BundleFile::Entry& entry : (*bundle)->Entries())
        PROMISE((*bundle)->Find(entry.Name) && (*bundle)->Read(entry));
}

// A catalog's four blobs stand one after the other, out of their Base64, where the fuzzer can get at them.
using Catalog = Foundation::ResourceCatalogData;
// This order is the order of the blobs in the fuzzed bytes. SampleBlobs and ReadCatalog both walk
// it, so they stay in step.
constexpr std::string Catalog::* Blobs[] = {&Catalog::Keys, &Catalog::ProviderData, &Catalog::Entries,
                                            &Catalog::KeyToEntries};
constexpr Bytes EndOfBlob = "\xff\xfe\xfd";

Catalog SoundCatalog() {
    Catalog catalog;
    const std::vector<Pack::CatalogEntry> entries{
        {.Key = "bundle",
         .LoadPath = "a.bundle",
         .Provider = "Bundles",
         .Data = std::vector<std::string>{"a"}},
        {.Key = "icon", .LoadPath = "icon", .Provider = "Assets", .Type = "Text", .DependenciesKey = "all"}};
    PROMISE(FromJson(Pack::WriteCatalog(entries, {{"all", {"bundle"}}}), catalog));
    return catalog;
}

std::string SampleBlobs() {
    std::string all;
    for (const auto blob : Blobs) {
        auto buffer = Foundation::ByteBuffer::FromBase64(SoundCatalog().*blob);
        while (buffer.Remaining() > 0) all += char(buffer.ReadByte());
        all += EndOfBlob;
    }
    return all;
}

void ReadCatalog(Bytes bytes) {
    static const Catalog sound = SoundCatalog();
    Catalog catalog = sound;
    for (const auto blob : Blobs) {
        // Without a mark, find gives npos and the whole rest belongs to this blob, which leaves
        // the later ones empty.
        const Bytes own = bytes.substr(0, bytes.find(EndOfBlob));
        catalog.*blob = Foundation::ByteBuffer(std::vector<uint8_t>(own.begin(), own.end())).ToBase64();
        // Without a mark, five bytes left would ask for 5 + 3 to be removed, more than
        // remove_prefix allows, hence the smaller number.
        bytes.remove_prefix(std::min(bytes.size(), own.size() + EndOfBlob.size()));
    }
    try {
        catalog.CreateLocator([](const std::string& path) { return path; });
    } catch (const Error&) {
    }
}

std::string SampleMasterData() {
    Data::MasterDataTable empty;
    return Data::WriteMasterData(empty);
}

void ReadMasterData(Bytes bytes) {
    if (const auto read = Data::ReadMasterData(bytes)) Data::WriteMasterData(*read->Master);
}

void ReadPreferences(Bytes text) {
    // No loop runs that would write the copies.
    Workers::ResetForTests();
    Preferences::ResetForTests();
    // The whole folder goes first, so that no file from the previous input can answer for this
    // one.
    PROMISE(Files::RemoveTree(Folders::Data()) &&
            Files::WriteAll(Folders::Data() + "/preferences.json", text));
    const auto token = Preferences::GetText("token");
    const int32_t volume = Preferences::GetInt("volume");
    Preferences::SetInt("new", 5);
    PROMISE(Preferences::Save());
    // Forgets what is in memory, so the values compared below have to come from the saved file.
    Preferences::ResetForTests();
    PROMISE(Preferences::GetText("token") == token && Preferences::GetInt("volume") == volume);
    PROMISE(Preferences::GetInt("new") == 5);
}

void ReadUrl(Bytes text) {
    PROMISE(PercentDecode(PercentEncode(text)) == text);
    // The input need not be in the form that Text writes, but once written that form must stay the
    // same when read again.
    const std::string query = UrlQuery(text).Text();
    PROMISE(UrlQuery(query).Text() == query);
    const auto url = Url::Parse(text);
    if (!url) return;
    const auto again = Url::Parse(url->Text());
    PROMISE(again);
    // Without a host only one thing is asked: that the written address can be parsed again.
    if (url->Host.empty()) return;
    PROMISE(again->Host == url->Host && again->Port == url->Port);
    PROMISE(again->Path == url->Path && again->Query == url->Query);
}

// Eight bytes of a number, then a text with placeholders; behind a bar, a date in the pattern before it.
void ReadText(Bytes text) {
    int64_t whole;
    if (text.size() < sizeof whole) return;
    std::memcpy(&whole, text.data(), sizeof whole);
    text.remove_prefix(sizeof whole);
    // The same eight bytes serve as whole number, fraction and time, which reaches odd values such
    // as NaN and far dates. The argument "{0}" looks like a placeholder itself.
    Format(text, whole, std::bit_cast<double>(whole), std::bit_cast<float>(int32_t(whole)), uint64_t(whole),
           "{0}", true, Clock::JapanTime(whole), Clock::UtcTime(whole));
    if (const size_t bar = text.find('|'); bar != text.npos)
        ParseDate(text.substr(0, bar), text.substr(bar + 1));
    PROMISE(Utf16Length(text) == std::ssize(ToUtf16(text)));
    // The limit is 0 to 15 units. The sample begins with the character 1, 0x31, so on a
    // little-endian machine its limit is 1.
    PROMISE(Utf16Length(CutUtf16(text, whole & 15)) <= (whole & 15));
}

constexpr Target AllTargets[] = {
    {"json", ReadJsonRecord, [] { return ToJson(FullRecord()); }},
    {"message-pack", ReadMessagePackRecord, [] { return Packed(FullRecord()); }},
    {"tcp-record", ReadTcpRecord, [] { return Pushed(FullRecord()); }},
    {"frames", ReadFrames, SampleFrames},
    {"template", ReadTemplateAndCopyIt, SampleTemplate},
    {"bundle", ReadBundle, SampleBundle},
    {"catalog", ReadCatalog, SampleBlobs},
    {"master-data", ReadMasterData, SampleMasterData},
    {"preferences", ReadPreferences, [] { return std::string("{\n\"token\": \"abc\",\n\"volume\": 3\n}"); }},
    {"url", ReadUrl, [] { return std::string("https://a.example:8080/b%20c?d=e&f=%E5%89%A3#g"); }},
    {"text", ReadText, [] { return std::string("12345678{0:N0} {1:F2} {2,8} 剣{6:yyyy/MM/dd}|2026"); }},
};

}

std::span<const Target> Targets() { return AllTargets; }

}
