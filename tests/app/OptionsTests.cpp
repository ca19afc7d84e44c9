#include <gtest/gtest.h>

#include "app/Options.h"

namespace {

Platform::Result<App::Options> Read(std::vector<std::string> words) {
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    return App::Options::Read(arguments);
}

}

TEST(Options, EachTakesItsValue) {
    const auto read = Read({"--data", "d", "--no-window", "--frames", "7", "--picture", "p.png", "--host",
                            "http://h", "--link", "dravik://l", "--player", "2"});
    ASSERT_TRUE(read) << read.Error();
    EXPECT_TRUE(read->NoWindow && !read->Help);
    EXPECT_EQ(read->Frames, 7);
    EXPECT_EQ(read->Player, 2);
    EXPECT_EQ(std::tie(read->Data, read->Picture, read->Host, read->Link),
              std::tuple("d", "p.png", "http://h", "dravik://l"));
}

TEST(Options, AWrongOneIsNamedAndNothingStarts) {
    for (const std::vector<std::string>& words : {std::vector<std::string>{"--date", "d"},
                                                  {"--data"},
                                                  {"--frames", "0"},
                                                  {"--player", "10"},
                                                  {"--frames", "soon"}}) {
        const auto read = Read(words);
        ASSERT_FALSE(read) << words[0];
        EXPECT_NE(read.Error().find(words[0]), std::string::npos) << read.Error();
    }
}
