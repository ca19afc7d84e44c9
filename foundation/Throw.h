/*
 * Declares the codes for argument names and messages and the functions that throw with them. A
 * caller picks codes instead of writing texts, and the lookups turn them into words when the error
 * is raised. The throwing functions are [[noreturn]], so a branch that ends in one needs no return
 * after it.
 */
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/core/Enum.h"
#include "platform/core/Error.h"

namespace Foundation {

using namespace Platform;

// NameOf turns these names into the argument names of the errors, so renaming one changes what is
// reported.
ENUM(ExceptionArgument, (action, 0), (array, 1), (assembly, 2), (buffer, 3), (capacity, 4), (chunkSize, 5),
     (collection, 6), (comparer, 7), (comparison, 8), (count, 9), (dictionary, 10), (enumerable, 11),
     (exponent, 12), (func, 13), (index, 14), (item, 15), (items, 16), (key, 17), (length, 18), (list, 19),
     (listener, 20), (loadFactor, 21), (max, 22), (millisecondDelay, 23), (name, 24), (ns, 25),
     (observer, 26), (offset, 27), (order, 28), (other, 29), (path, 30), (predicate, 31), (reader, 32),
     (relativePath, 33), (str, 34), (dataAsset, 35), (selector, 36), (size, 37), (startIndex, 38),
     (stream, 39), (stringBuilder, 40), (text, 41), (type, 42), (value, 43), (writer, 44));

// The numbers are places in the table that GetMessage reads, so they must run from 0 without gaps.
// Adding, removing or moving one means doing the same to the texts.
ENUM(ExceptionMessage, (Argument_AddingDuplicateKey, 0), (Argument_NullOrEmptyString, 1),
     (Argument_ResourcePathOrder, 2), (Argument_SmallCollection, 3), (ArgumentNull_NameRequired, 4),
     (ArgumentOutOfRange_Count, 5), (ArgumentOutOfRange_Index, 6), (ArgumentOutOfRange_Negative, 7),
     (ArgumentOutOfRange_NegativeOrZero, 8), (ArgumentOutOfRange_PoolSize, 9), (ArgumentOutOfRange_Start, 10),
     (Format_IndexOutOfRange, 11), (Format_InvalidString, 12), (InvalidOperation_CollectionCorrupted, 13),
     (InvalidOperation_CollectionFull, 14), (InvalidOperation_ConcurrentCollectionModification, 15),
     (InvalidOperation_EmptyArray, 16), (InvalidOperation_EmptyCollection, 17),
     (InvalidOperation_EmptyList, 18), (InvalidOperation_GetLabelContent, 19),
     (InvalidOperation_NotFromPool, 20), (InvalidOperation_NullTemplate, 21),
     (InvalidOperation_ToStringBuilderFinished, 22), (ObjectDisposed_CancellationTokenSourceDisposed, 23),
     (DataAssetSingleton_NoInstance, 24));

using UnreachableCodeException = Unreachable;

// Raises the standard errors, so that their texts exist once.
namespace Throw {

// The text is made from the name alone: `key` gives "Not valid: key".
[[noreturn]] void ArgumentException(ExceptionArgument argument);
// The value matters only for a message with {0}; for others it is ignored and may be empty.
[[noreturn]] void ArgumentException(ExceptionArgument argument, ExceptionMessage message,
                                    std::string_view value);
// Integers come to this overload, while literals and strings go to the next; both end in the same
// message.
[[noreturn]] void ArgumentException_DuplicateKey(int64_t key);
[[noreturn]] void ArgumentException_DuplicateKey(std::string_view key);
[[noreturn]] void ArgumentNullException(ExceptionArgument argument);
// Passes on only the argument's name; the overload with a message adds a text from the table.
[[noreturn]] void ArgumentOutOfRangeException(ExceptionArgument argument);
[[noreturn]] void ArgumentOutOfRangeException(ExceptionArgument argument, ExceptionMessage message);
// Reports the argument as `index`, whatever the caller's own parameter is called.
[[noreturn]] void ArgumentOutOfRangeException_Index();
[[noreturn]] void ArgumentOutOfRangeException_Negative(ExceptionArgument argument);
[[noreturn]] void InvalidOperationException(ExceptionMessage message);
[[noreturn]] void InvalidOperationException_ConcurrentCollectionModification();

// Throws ArgumentOutOfRange for a number cast to the enum that isn't one of its values.
std::string GetArgumentName(ExceptionArgument argument);
// The value stands where the text has {0}.
std::string GetMessage(ExceptionMessage message, std::string_view value = {});

}

}
