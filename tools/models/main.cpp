#include <cstdio>

#include "platform/system/Files.h"
#include "tools/models/Models.h"

// Writes the sample models: models FOLDER
int main(int count, char** arguments) {
    if (count != 2) return std::fputs("usage: models FOLDER\n", stderr), 2;
    const std::string folder = arguments[1];
    for (const auto& [name, make] :
         {std::pair("units/human.glb", &Models::MakeHuman), {"areas/meadow.glb", &Models::MakeMeadow}}) {
        const auto written = Platform::Files::WriteAll(folder + '/' + name, make().Write());
        if (!written) return std::fprintf(stderr, "%s\n", written.Error().c_str()), 1;
    }
    return 0;
}
