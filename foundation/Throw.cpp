/*
 * Turns codes for arguments and messages into texts and throws the platform's errors with them.
 * The functions for special cases choose the codes and pass them to the general ones, so messages
 * come from one table and argument names from the enum. Both lookups check their code first, and
 * an unknown one throws ArgumentOutOfRange in place of the error that was asked for.
 */
#include "foundation/Throw.h"

#include <iterator>

namespace Foundation::Throw {

using namespace Platform;

namespace {

// The value of ExceptionMessage is the index, so the order must follow the enum:
// ArgumentOutOfRange_Index is 6 and picks the seventh text. A new message needs its text at the
// same place.
constexpr const char* texts[] = {
    "An item with the same key has already been added. Key: {0}",
    "Null or empty string",
    "A resource path has already been added with a different order value",
    "The collection/array is too small.",
    "Name is mandatory",
    ("The argument is greater than the number of elements from index to the end of the "
     "string/array/collection."),
    "Index was out of range. Must be non-negative and less than the size of the string/array/collection.",
    "Non negative number required",
    "The argument must be greater than zero.",
    "The poll size must be a value between -1 and Int32.MaxValue, inclusive.",
    "The start index cannot be less than zero.",
    "Index out of range.",
    "Invalid string.",
    "Collection corrupted.",
    "The collection is full.",
    "Collection was modified.",
    "The array is empty",
    "The collection is empty.",
    "The list is empty.",
    "Both arguments are null",
    "Not from pool.",
    "The template object is null.",
    "String already retrieved.",
    "The cancellation token source has been disposed.",
    "{0} has no valid instance",
};
// Stops the build when a text is missing or left over, for instance when a forgotten comma joins
// two literals. Two texts in the wrong order still pass.
static_assert(std::size(texts) == Count<ExceptionMessage>());

// Throws directly and takes the argument as plain text, so a bad code can't lead back into the
// lookups that found it.
[[noreturn]] void UnknownCode(const char* argument, int32_t code) {
    throw ArgumentOutOfRange(argument, "No such code: " + std::to_string(code));
}

}

std::string GetArgumentName(ExceptionArgument argument) {
    if (!IsKnown(argument)) UnknownCode("argument", int32_t(argument));
    return NameOf(argument);
}

std::string GetMessage(ExceptionMessage message, std::string_view value) {
    if (!IsKnown(message)) UnknownCode("message", int32_t(message));
    // The check above keeps the index within the table.
    std::string text = texts[int(message)];
    // Only the first {0} is replaced, all three characters of it: the key "7" ends the first text
    // with "Key: 7". A text without {0} ignores the value.
    if (const size_t place = text.find("{0}"); place != std::string::npos) text.replace(place, 3, value);
    return text;
}

void ArgumentException(ExceptionArgument argument) {
    const std::string name = GetArgumentName(argument);
    throw ArgumentError("Not valid: " + name, name);
}
void ArgumentException(ExceptionArgument argument, ExceptionMessage message, std::string_view value) {
    throw ArgumentError(GetMessage(message, value), GetArgumentName(argument));
}
// The string made here lives until the call is left, and GetMessage copies it into the text before
// the throw.
void ArgumentException_DuplicateKey(int64_t key) { ArgumentException_DuplicateKey(std::to_string(key)); }
void ArgumentException_DuplicateKey(std::string_view key) {
    ArgumentException(ExceptionArgument::key, ExceptionMessage::Argument_AddingDuplicateKey, key);
}
void ArgumentNullException(ExceptionArgument argument) { throw ArgumentNull(GetArgumentName(argument)); }
void ArgumentOutOfRangeException(ExceptionArgument argument) {
    throw ArgumentOutOfRange(GetArgumentName(argument));
}
void ArgumentOutOfRangeException(ExceptionArgument argument, ExceptionMessage message) {
    throw ArgumentOutOfRange(GetArgumentName(argument), GetMessage(message));
}
void ArgumentOutOfRangeException_Index() {
    ArgumentOutOfRangeException(ExceptionArgument::index, ExceptionMessage::ArgumentOutOfRange_Index);
}
void ArgumentOutOfRangeException_Negative(ExceptionArgument argument) {
    ArgumentOutOfRangeException(argument, ExceptionMessage::ArgumentOutOfRange_Negative);
}
// Suits messages without {0}, since no value is passed and the place would be left empty.
void InvalidOperationException(ExceptionMessage message) { throw InvalidOperation(GetMessage(message)); }
void InvalidOperationException_ConcurrentCollectionModification() {
    InvalidOperationException(ExceptionMessage::InvalidOperation_ConcurrentCollectionModification);
}

}
