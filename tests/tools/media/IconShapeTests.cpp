#include <gmock/gmock.h>

#include "platform/core/Error.h"
#include "tools/media/IconShape.h"

namespace Media {

namespace {

// Which of the middles of 4 x 4 fields are covered, as they stand in the picture: the top row first.
std::string Covered(std::string_view path) {
    const Coverage shape = FillPath(path, 64, 0);
    std::string fields;
    for (int row = 3; row >= 0; --row) {
        for (int column = 0; column < 4; ++column) {
            fields += shape.At(column * 16 + 8, row * 16 + 8) > 0.5f ? '#' : '.';
        }
        if (row > 0) fields += '/';
    }
    return fields;
}

}

TEST(IconShape, FillsWhatThePathEncloses) {
    struct Case {
        const char* path;
        const char* covered;
    };
    for (const Case& c : {
             Case{"M0 0H8V8H0z", "####/####/####/####"},
             // Relative, pairs after a move are lines, numbers without spaces; downwards is downwards.
             {"m0,0 8,0-3.5,4v4h-4.5Z", "####/###./##../##.."},
             // A second contour that begins where the first one did.
             {"M0 0H8V4H0zh2v8H0z", "####/####/#.../#..."},
             // A hole turns the other way.
             {"M0 0H8V8H0zM2 2V6H6V2z", "####/#..#/#..#/####"},
             // Round corners by arcs with flags that touch, and by both kinds of curves.
             {"M0 8A8 8 0 018 0V8z", "..##/.###/####/####"},
             {"M0 8a8 8 0 1 0 8-8v8z", "..#./..##/####/.##."},
             {"M0 8C0 3.6 3.6 0 8 0V8z", "..##/.###/####/####"},
             {"M0 8Q0 0 8 0V8z", "..##/.###/####/####"},
             {"M0 8Q0 0 4 0T8 8z", ".##./####/####/####"},
         }) {
        EXPECT_EQ(Covered(c.path), c.covered) << c.path;
    }
}

TEST(IconShape, WhatIsNoPathIsAnError) {
    for (const char* path : {"M0", "M0 0X4", "5 5", "M0 0A1 1 0 2 0 4 4", "M0 0Lx"}) {
        EXPECT_THROW(FillPath(path, 64, 0), Platform::Error) << path;
    }
}

}

TEST(IconShape, ALetterStandsInWhereNoIconsCouldBeFetched) {
    const Media::Coverage letter = Media::FillLetter(U'H', 64, 8);
    EXPECT_GT(*std::ranges::max_element(letter.Values), 0.9f);
    EXPECT_EQ(letter.At(0, 0), 0);
}
