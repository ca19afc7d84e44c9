/*
 * Turns the options of a location into the settings of a web request, with negative limits raised
 * to 0.
 */
#include "assets/providers/Fetch.h"

#include <algorithm>

namespace Foundation {

RequestOptions OptionsOf(const ResourceLocation& location) {
    const RequestOptions* const options = location.Options();
    return options ? *options : RequestOptions();
}

WebRequest WebRequestOf(const ResourceLocation& location) {
    const RequestOptions options = OptionsOf(location);
    // A Size of 5000000 gives a Longest of 5000000 + 1048576 = 6048576.
    return {.Url = location.LoadPath,
            .Timeout = double(std::max(options.Timeout, 0)),
            .Redirects = std::max(options.RedirectLimit, 0),
            // What is far longer than the catalog says may never end.
            .Longest = options.Size > 0 ? options.Size + (1 << 20) : 0};
}

}
