/*
 * Packs all tables of the master data into one string of bytes and reads them back. Both ways walk
 * the list from TablesOf and let RowType tell where each field lies, so no table needs code of its
 * own here. The bytes start with a number for the shape of the tables; bare values without names
 * follow, which make sense only to a reader with the same shape. Assets are stored as addresses:
 * reading queues their fetches, and the registered loader runs them once the tables are filled.
 */
#include "data/masterdata/MasterDataFile.h"

#include <algorithm>
#include <cstring>

#include "data/masterdata/RowType.h"
#include "platform/scene/Asset.h"

namespace Data {

using namespace Platform;

namespace {

// Any size but 8 is taken as four bytes, so a smaller field must not be described as Whole.
int64_t GetWhole(const RowType& type, const void* value) {
    if (type.Size == 8) return *static_cast<const int64_t*>(value);
    return type.IsSigned ? *static_cast<const int32_t*>(value) : *static_cast<const uint32_t*>(value);
}
void SetWhole(const RowType& type, void* value, int64_t to) {
    if (type.Size == 8) {
        *static_cast<int64_t*>(value) = to;
    } else {
        *static_cast<int32_t*>(value) = int32_t(to);
    }
}

// A number for the names and kinds of all fields: files that were made for others are refused.
void MixShape(uint64_t& hash, const RowType& type) {
    // The step of FNV-1a, fed with whole values as well as bytes. Multiplying after each XOR makes
    // the order count, so two swapped fields give another number.
    const auto mix = [&](uint64_t value) { hash = (hash ^ value) * 1099511628211u; };
    mix(type.Holds);
    mix(type.Fields.size());
    // These are copied as raw bytes, so another size would shift all that follows. Whole numbers
    // take as many bytes as their value needs, whatever the size of the field.
    if (type.Holds == RowType::Float) mix(type.Size);
    if (type.Element) MixShape(hash, *type.Element);
    for (const RowType::Field& field : type.Fields) {
        for (const char* c = field.Name; *c; ++c) mix(uint8_t(*c));
        MixShape(hash, *field.Type);
    }
}

// Only types go in, no content: empty tables give the same number as filled ones, which
// ReadMasterData relies on.
uint64_t ShapeOf(const std::vector<TableOf>& tables) {
    uint64_t hash = 14695981039346656037u;
    for (const TableOf& table : tables) MixShape(hash, *table.Type);
    return hash;
}

// Reader has to take the same steps in the same order, since nothing in the bytes marks where a
// field begins.
class Writer {
  public:
    void Write(const RowType& type, const void* value) {
        switch (type.Holds) {
            case RowType::Flag:
                return WriteWhole(*static_cast<const bool*>(value));
            case RowType::Whole:
                return WriteWhole(GetWhole(type, value));
            case RowType::Float:
            case RowType::Double:
            case RowType::Rotation:
                // The bytes go out as they lie in memory, so the reading machine needs the same
                // byte order.
                Bytes.append(static_cast<const char*>(value), type.Size);
                return;
            case RowType::Text:
                return WriteText(*static_cast<const std::string*>(value));
            case RowType::Named:
                return WriteText(type.Address(value));
            case RowType::Record:
                for (const RowType::Field& field : type.Fields) {
                    Write(*field.Type, static_cast<const char*>(value) + field.Offset);
                }
                return;
            case RowType::List: {
                const size_t count = type.Count(value);
                WriteWhole(int64_t(count));
                // An empty list has no first element to ask for.
                const char* const first = count ? static_cast<const char*>(type.First(value)) : nullptr;
                for (size_t i = 0; i < count; ++i) Write(*type.Element, first + i * type.Element->Size);
            }
        }
    }

    std::string Bytes;

  private:
    // Seven bits a byte, the lowest first; small negative numbers are short too.
    void WriteWhole(int64_t value) {
        // Zigzag: 0, -1, 1, -2 become 0, 1, 2, 3. So 150 becomes 300, which goes out as the two
        // bytes 0xAC and 0x02.
        uint64_t rest = uint64_t(value) << 1 ^ uint64_t(value >> 63);
        for (; rest >= 0x80; rest >>= 7) Bytes += char(rest | 0x80);
        Bytes += char(rest);
    }
    void WriteText(const std::string& text) {
        WriteWhole(int64_t(text.size()));
        Bytes += text;
    }
};

// After a failure it stands at the end for good: numbers then come out as 0, texts and lists as
// empty. So no step checks for errors, and IsComplete tells once at the close.
class Reader {
  public:
    Reader(std::string_view bytes, MasterDataFile& file)
        : _at(bytes.data()), _end(bytes.data() + bytes.size()), _file(file) {}

    // Everything was there, and nothing else.
    bool IsComplete() const { return _good && _at == _end; }

    void Read(const RowType& type, void* to) {
        switch (type.Holds) {
            case RowType::Flag:
                *static_cast<bool*>(to) = ReadWhole() != 0;
                return;
            case RowType::Whole:
                return SetWhole(type, to, ReadWhole());
            case RowType::Float:
            case RowType::Double:
            case RowType::Rotation:
                if (const char* const from = Take(type.Size)) std::memcpy(to, from, type.Size);
                return;
            case RowType::Text:
                return ReadText(*static_cast<std::string*>(to));
            case RowType::Named: {
                std::string address;
                ReadText(address);
                if (address.empty()) return;
                // Rows stay where they are: the lists around them have their size.
                _file.Assets.push_back([&type, to, address = std::move(address)](AssetFinder& assets) {
                    // Runs after reading and writes into the row itself, so the tables must still
                    // be alive. The Master in the same MasterDataFile keeps them.
                    type.Fetch(to, address, &assets);
                });
                return;
            }
            case RowType::Record:
                for (const RowType::Field& field : type.Fields) {
                    Read(*field.Type, static_cast<char*>(to) + field.Offset);
                }
                return;
            case RowType::List: {
                // Each field of an element takes at least a byte: with 100 bytes left, a row of
                // five fields can occur 20 times at most. Elements without fields count as one
                // byte.
                size_t count = ReadCount(std::max<size_t>(type.Element->Fields.size(), 1));
                if (type.IsOptional) count = std::min<size_t>(count, 1);
                char* const first = static_cast<char*>(type.Resize(to, count));
                for (size_t i = 0; i < count; ++i) Read(*type.Element, first + i * type.Element->Size);
            }
        }
    }

  private:
    int64_t ReadWhole() {
        uint64_t value = 0;
        // Ends after ten bytes, with shift 63. A number that hasn't had its last byte by then
        // counts as damage.
        for (int shift = 0; shift < 64 && _at < _end; shift += 7) {
            const auto byte = uint8_t(*_at++);
            value |= uint64_t(byte & 0x7F) << shift;
            // Undoes the zigzag: 3 is odd, so 1 is XORed with all ones, which gives -2.
            if (byte < 0x80) return int64_t(value >> 1 ^ (0 - (value & 1)));
        }
        Fail();
        return 0;
    }
    // Never more elements than the rest can hold.
    size_t ReadCount(size_t shortest) {
        // A negative count becomes a huge one here and fails the comparison below.
        const auto count = uint64_t(ReadWhole());
        if (count <= size_t(_end - _at) / shortest) return size_t(count);
        Fail();
        return 0;
    }
    void ReadText(std::string& to) {
        const size_t size = ReadCount(1);
        if (const char* const from = Take(size)) to.assign(from, size);
    }
    const char* Take(size_t size) {
        if (size > size_t(_end - _at)) return Fail();
        return std::exchange(_at, _at + size);
    }
    const char* Fail() {
        _good = false;
        _at = _end;
        return nullptr;
    }

    const char* _at;
    const char* const _end;
    MasterDataFile& _file;
    bool _good = true;
};

// Read beside the frame, so that a big game loads without a hitch.
const RegisterAsset<MasterDataTable> s_masterData(
    "MasterData", [](const std::string& address, std::string bytes) -> Result<AssetType::Maker> {
        const auto file = ReadMasterData(bytes);
        if (!file) return Failure{address + ": " + file.Error()};
        return AssetType::Maker([file = *file](AssetFinder& assets) {
            for (const auto& fetch : file.Assets) fetch(assets);
            return file.Master;
        });
    });

}

std::string WriteMasterData(MasterDataTable& master) {
    const std::vector<TableOf> tables = TablesOf(master);
    const uint64_t shape = ShapeOf(tables);
    Writer writer;
    writer.Bytes.assign(reinterpret_cast<const char*>(&shape), sizeof shape);
    for (const TableOf& table : tables) writer.Write(*table.Type, table.Content);
    return std::move(writer.Bytes);
}

Result<MasterDataFile> ReadMasterData(std::string_view bytes) {
    // The tables exist before anything is read: their types give the expected shape, and Reader
    // fills them in place.
    MasterDataFile file{std::make_shared<MasterDataTable>(), {}};
    const std::vector<TableOf> tables = TablesOf(*file.Master);
    uint64_t shape = 0;
    if (bytes.size() < sizeof shape) return Failure{"the master data is cut short"};
    std::memcpy(&shape, bytes.data(), sizeof shape);
    // Has to come before reading, since values of another shape could be taken for the wrong
    // fields without any error.
    if (shape != ShapeOf(tables)) return Failure{"the master data was made for another version of the game"};

    Reader reader(bytes.substr(sizeof shape), file);
    for (const TableOf& table : tables) reader.Read(*table.Type, table.Content);
    // Checked before OnLoaded, so that no table prepares itself from half of its rows.
    if (!reader.IsComplete()) return Failure{"the master data is damaged"};
    file.Master->OnLoaded();
    return file;
}

}
