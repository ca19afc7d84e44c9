#pragma once

#include <cstdint>
#include <exception>
#include <string>

namespace App {

// Why the selected character could not be logged in.
struct LoginError {
    int64_t Code = 0;
    std::string Message;

    // From what the account agent's login was rejected with; of anything else there is nothing to tell.
    static LoginError Of(const std::exception_ptr& reason);
};

namespace LoginErrorDialog {

inline constexpr int32_t LoginErrorDialogId = 20020001, LoginErrorConfirmButtonDialogId = 20010000;

// And then the error path.
void Show(const LoginError& error);

}

}
