/*
 * Puts one key, or the text of several, into the message of the error.
 */
#include "assets/operations/AssetErrors.h"

#include "foundation/collections/EnumerableExtensions.h"

namespace Foundation {

InvalidKeyException::InvalidKeyException(const std::string& key)
    : Error("Invalid key, Key=" + key), Key(key) {}
InvalidKeyException::InvalidKeyException(const std::vector<std::string>& keys)
    : InvalidKeyException(EnumerableExtensions::ToString(keys)) {
    // Replaces the text that the other constructor stored, so that catchers get the list itself.
    Key = keys;
}

}
