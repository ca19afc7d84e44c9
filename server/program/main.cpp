#include <cstdio>

#include "server/Beside.h"

// The servers that the game starts beside itself.
int main(int count, char** arguments) {
    if (count != 3) {
        std::fprintf(stderr, "The game starts this program by itself.\n");
        return 2;
    }
    Server::RunBeside(arguments[1], arguments[2]);
}
