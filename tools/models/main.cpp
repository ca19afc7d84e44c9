#include <cstdio>

#include "tools/models/kit/Output.h"

// Writes the game's art: areas, people, creatures, weapons, effects, and pictures of them. The build packs it
// with the content. It uses nothing of the game, so that it runs again only when it has changed itself.
int main(int count, char** arguments) {
    if (count != 2) {
        std::fputs("usage: models FOLDER\n", stderr);
        return 2;
    }
    return Models::WriteAll(arguments[1]) ? 0 : 1;
}
