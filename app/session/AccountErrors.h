/*
 * Exceptions that carry a failure's code in a const field beside the message, so that a handler
 * can branch on the number.
 */
#pragma once

#include <cstdint>
#include <string>

#include "platform/core/Error.h"

// What the promises of the account agent are rejected with: ErrorAs<RequestFailedException<int64_t>>(reason).
namespace App {

template <class T>
class RequestFailedException final : public Platform::Error {
  public:
    // The base is written Platform::Error because the member Error hides the inherited name inside
    // this class.
    RequestFailedException(const std::string& message, T error) : Platform::Error(message), Error(error) {}
    const T Error;
};

class RequestSelectCharacterFailedException final : public Platform::Error {
  public:
    RequestSelectCharacterFailedException(const std::string& message, int64_t errorCode,
                                          std::string errorMessage)
        : Error(message), ErrorCode(errorCode), ErrorMessage(std::move(errorMessage)) {}
    const int64_t ErrorCode;
    const std::string ErrorMessage;
};

}
