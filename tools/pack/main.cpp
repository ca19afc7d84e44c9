/*
 * Runs the packer from the command line, with the output folder first and the content folders
 * after it; exits with 0 on success, 1 for errors in the content or an exception, and 2 for too
 * few arguments.
 */
#include <cstdio>

#include "tools/pack/Packer.h"

int main(int count, char** arguments) {
    if (count < 3) {
        std::fputs("usage: pack OUT FOLDER...\n", stderr);
        return 2;
    }
    try {
        const auto errors = Pack::PackContent({arguments + 2, arguments + count}, arguments[1]);
        for (const std::string& error : errors) std::fprintf(stderr, "%s\n", error.c_str());
        return errors.empty() ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
