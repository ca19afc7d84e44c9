/*
 * Runs one target, picked by name from the environment, on the inputs that libFuzzer hands in, and
 * aborts on anything it throws.
 */
#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "platform/core/Error.h"
#include "tests/fuzz/Targets.h"
#include "tests/platform/system/TemporaryFolder.h"

// The program that tools/fuzz runs. Without a target it names them all.

namespace {

const Fuzz::Target* s_target = nullptr;

}

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    const char* const name = std::getenv("DRAVIK_FUZZ");
    for (const Fuzz::Target& target : Fuzz::Targets()) {
        if (!name) std::puts(target.Name);
        if (name && std::string_view(name) == target.Name) s_target = &target;
    }
    // Listing the names is a success, an unknown name is not.
    if (!s_target) std::exit(name ? 2 : 0);
    // Static, so that it lasts for the inputs that follow, and made before Sample, which may write
    // files.
    static const TemporaryFolder folder;
    if (const char* const file = std::getenv("DRAVIK_SAMPLE"))
        (void)Platform::Files::WriteAll(file, s_target->Sample());
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
    try {
        s_target->Read({reinterpret_cast<const char*>(bytes), size});
    } catch (...) {
        std::printf("Broken: %s\n", Platform::Describe(std::current_exception()).c_str());
        // abort need not flush the stream, so the message could be lost.
        std::fflush(stdout);
        std::abort();
    }
    return 0;
}
