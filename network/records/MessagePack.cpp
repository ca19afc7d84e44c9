/*
 * Decodes MessagePack from bytes that the caller keeps, one value at a time, and encodes values by
 * appending them to a string. On the way in, a typed method asks TakeHead for the kind and number
 * of the next value, checks the kind, and takes the body if there is one. Take guards the end of
 * the data and moves the position; TakeNil alone looks at a byte without it. On the way out,
 * msgpack::packer picks the encoding. KeyOf makes the map keys for both directions.
 */
#include "network/records/MessagePack.h"

#include <bit>
#include <limits>
#include <msgpack.hpp>

namespace Types {

namespace {

// Unsigned is kept apart from Int so that a number above the range of int64_t can be told from a
// negative one; both may have the same 64 bits.
enum class Kind { Nil, Bool, Int, Unsigned, Real, Text, List, Map, Other };

}

// The first byte of a value with the number that belongs to it: the value itself, or a length.
struct MessagePackReader::Head {
    Kind kind;
    // For Int the sign-extended bits, for Real the bits of a double, and for Text and Other the
    // bytes still to be taken. For List it counts elements, for Map pairs.
    uint64_t number;
};

// Only pointers are kept, so the bytes must outlive the reader and also the views that Text
// returns.
MessagePackReader::MessagePackReader(std::string_view bytes)
    : _at(reinterpret_cast<const uint8_t*>(bytes.data())), _end(_at + bytes.size()) {}

// Compares the size with what is left instead of moving the pointer first, because a length from
// the data may be close to 4 GiB. The position stays where it was if this throws.
const uint8_t* MessagePackReader::Take(uint64_t size) {
    if (size > uint64_t(_end - _at)) throw MessagePackError("The data ends inside a value");
    const uint8_t* taken = _at;
    _at += size;
    return taken;
}

// The most significant byte comes first: 01 02 gives 1 * 256 + 2 = 258. Up to eight bytes fit.
uint64_t MessagePackReader::TakeNumber(size_t size) {
    const uint8_t* bytes = Take(size);
    uint64_t number = 0;
    for (size_t i = 0; i < size; ++i) number = number << 8 | bytes[i];
    return number;
}

// Takes the first byte and any length or number bytes after it, but not the body of a text. Small
// values have everything in the first byte: 0x93 is a list of 3, 0xA5 a text of 5 bytes. The order
// of the tests matters, as each one relies on the lower ranges being gone.
MessagePackReader::Head MessagePackReader::TakeHead() {
    const uint8_t first = *Take(1);
    if (first < 0x80) return {Kind::Unsigned, first};
    if (first < 0x90) return {Kind::Map, first & 0x0Fu};
    if (first < 0xA0) return {Kind::List, first & 0x0Fu};
    if (first < 0xC0) return {Kind::Text, first & 0x1Fu};
    // The byte is itself a signed number from -32 to -1: 0xFF is -1 and 0xE0 is -32. The cast
    // through int8_t extends the sign to 64 bits.
    if (first >= 0xE0) return {Kind::Int, uint64_t(int64_t(int8_t(first)))};
    switch (first) {
        case 0xC0:
            return {Kind::Nil, 0};
        case 0xC2:
            return {Kind::Bool, 0};
        case 0xC3:
            return {Kind::Bool, 1};
        case 0xC4:
        // Binary data and text differ only in the first byte, so both are read as Text.
        case 0xD9:
            return {Kind::Text, TakeNumber(1)};
        case 0xC5:
        case 0xDA:
            return {Kind::Text, TakeNumber(2)};
        case 0xC6:
        case 0xDB:
            return {Kind::Text, TakeNumber(4)};
        case 0xCA:
            // Widened to double at once, so that Real has one form of bits to turn back.
            return {Kind::Real,
                    std::bit_cast<uint64_t>(double(std::bit_cast<float>(uint32_t(TakeNumber(4)))))};
        case 0xCB:
            return {Kind::Real, TakeNumber(8)};
        case 0xCC:
            return {Kind::Unsigned, TakeNumber(1)};
        case 0xCD:
            return {Kind::Unsigned, TakeNumber(2)};
        case 0xCE:
            return {Kind::Unsigned, TakeNumber(4)};
        case 0xCF:
            return {Kind::Unsigned, TakeNumber(8)};
        case 0xD0:
            return {Kind::Int, uint64_t(int64_t(int8_t(TakeNumber(1))))};
        case 0xD1:
            return {Kind::Int, uint64_t(int64_t(int16_t(TakeNumber(2))))};
        case 0xD2:
            return {Kind::Int, uint64_t(int64_t(int32_t(TakeNumber(4))))};
        case 0xD3:
            return {Kind::Int, TakeNumber(8)};
        case 0xDC:
            return {Kind::List, TakeNumber(2)};
        case 0xDD:
            return {Kind::List, TakeNumber(4)};
        case 0xDE:
            return {Kind::Map, TakeNumber(2)};
        case 0xDF:
            return {Kind::Map, TakeNumber(4)};
        // Values of the sender's own kinds: a byte names the kind.
        case 0xC7:
            // The length leaves out the byte that names the kind, so one is added: a length of 12
            // means 13 bytes to take.
            return {Kind::Other, TakeNumber(1) + 1};
        case 0xC8:
            return {Kind::Other, TakeNumber(2) + 1};
        case 0xC9:
            return {Kind::Other, TakeNumber(4) + 1};
        case 0xD4:
            // The fixed sizes 1, 2, 4, 8 and 16, each with the byte for the kind: 1 + 1 = 2 here
            // and 16 + 1 = 17 at the end.
            return {Kind::Other, 2};
        case 0xD5:
            return {Kind::Other, 3};
        case 0xD6:
            return {Kind::Other, 5};
        case 0xD7:
            return {Kind::Other, 9};
        case 0xD8:
            return {Kind::Other, 17};
        default:
            // Only 0xC1 gets here, which MessagePack leaves unused.
            throw MessagePackError("No value begins like this");
    }
}

// Leaves anything but a nil in place for the next call. At the end of the data it returns false,
// and the read that follows then throws.
bool MessagePackReader::TakeNil() {
    if (_at == _end || *_at != 0xC0) return false;
    ++_at;
    return true;
}

bool MessagePackReader::Bool() {
    const Head head = TakeHead();
    if (head.kind != Kind::Bool) throw MessagePackError("A flag was expected");
    return head.number != 0;
}

int64_t MessagePackReader::Int() {
    const Head head = TakeHead();
    // Only asked of Unsigned. A negative Int such as -1 has its top bit set and would fail this
    // test although it is valid.
    const bool fits = head.number <= uint64_t(std::numeric_limits<int64_t>::max());
    if (head.kind != Kind::Int && !(head.kind == Kind::Unsigned && fits)) {
        throw MessagePackError("A whole number was expected");
    }
    return int64_t(head.number);
}

// Accepts whole numbers too, so a 3 sent as an integer is read as 3.0. Beyond 2^53 an integer may
// be rounded.
double MessagePackReader::Real() {
    const Head head = TakeHead();
    if (head.kind == Kind::Real) return std::bit_cast<double>(head.number);
    if (head.kind == Kind::Unsigned) return double(head.number);
    if (head.kind == Kind::Int) return double(int64_t(head.number));
    throw MessagePackError("A number was expected");
}

// Returns a view into the data and not a copy, so it must not be used after the bytes are gone.
std::string_view MessagePackReader::Text() {
    const Head head = TakeHead();
    if (head.kind != Kind::Text) throw MessagePackError("Text was expected");
    return {reinterpret_cast<const char*>(Take(head.number)), size_t(head.number)};
}

uint32_t MessagePackReader::List() {
    const Head head = TakeHead();
    if (head.kind != Kind::List) throw MessagePackError("A list was expected");
    // The cast loses nothing, as a count has at most four bytes in the data.
    return uint32_t(head.number);
}

uint32_t MessagePackReader::Map() {
    const Head head = TakeHead();
    if (head.kind != Kind::Map) throw MessagePackError("A map was expected");
    return uint32_t(head.number);
}

// Counts the values still to pass. For a map of one key to the list [1, 2], left goes from 1 to 3
// at the map, then 2, and 1 after the key. The list adds 2, and its two elements bring the count
// to 0.
void MessagePackReader::Skip() {
    // Counted, not nested: the sender decides how deep it goes.
    for (uint64_t left = 1; left > 0; --left) {
        const Head head = TakeHead();
        // Only these two have a body after the head. For numbers TakeHead has already taken
        // everything, and head.number is then a value and not a size.
        if (head.kind == Kind::Text || head.kind == Kind::Other) Take(head.number);
        if (head.kind == Kind::List) left += head.number;
        if (head.kind == Kind::Map) left += head.number * 2;
    }
}

namespace {

// The least that msgpack::packer asks of its target: a write that appends.
struct Stream {
    std::string& bytes;
    void write(const char* data, size_t size) { bytes.append(data, size); }
};

// Makes a packer for each value. Nothing but the bytes carries over from call to call, so the
// caller has to put lists and maps together in the right order.
template <class Action>
void Write(std::string& bytes, Action action) {
    Stream stream{bytes};
    msgpack::packer<Stream> packer(stream);
    action(packer);
}

}

void MessagePackWriter::Nil() {
    Write(_bytes, [](auto& packer) { packer.pack_nil(); });
}
void MessagePackWriter::Bool(bool value) {
    Write(_bytes, [=](auto& packer) { packer.pack(value); });
}
void MessagePackWriter::Int(int64_t value) {
    Write(_bytes, [=](auto& packer) { packer.pack(value); });
}
void MessagePackWriter::Real(float value) {
    Write(_bytes, [=](auto& packer) { packer.pack(value); });
}
void MessagePackWriter::Text(std::string_view value) {
    Write(_bytes, [=](auto& packer) {
        packer.pack_str(uint32_t(value.size())).pack_str_body(value.data(), uint32_t(value.size()));
    });
}
// Writes the count alone. The caller has to follow it with exactly that many values, or the reader
// will take later values for elements.
void MessagePackWriter::List(size_t count) {
    Write(_bytes, [=](auto& packer) { packer.pack_array(uint32_t(count)); });
}
// The count is in pairs, so twice as many values must follow, each key before its value.
void MessagePackWriter::Map(size_t count) {
    Write(_bytes, [=](auto& packer) { packer.pack_map(uint32_t(count)); });
}

// Each capital after the start gets its own underscore, so a run of capitals is split up: HP
// becomes h_p, while Hp becomes hp.
std::string KeyOf(std::string_view name) {
    std::string key;
    for (const char c : name) {
        const bool capital = c >= 'A' && c <= 'Z';
        if (capital && !key.empty()) key += '_';
        key += capital ? char(c + ('a' - 'A')) : c;
    }
    return key;
}

}
