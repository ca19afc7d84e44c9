#include "features/social/channels/ChannelModel.h"
#include "tests/features/social/SocialTest.h"

using namespace Fingers;
using namespace Tovanel::UI;

namespace {

using Friends = SocialTest;

TEST(ChannelList, AChannelIsListedForAnyReasonThatIsTickedUnlessItIsFull) {
    std::vector<ChannelModel> channels;
    for (const auto& [number, population] : {std::pair{4, 29}, {3, 30}, {2, 100}, {1, 0}})
        channels.emplace_back(Types::Channel{{.Number = number}, population}, 100);
    channels[1].Follows = channels[2].Follows = channels[0].Recommends = {{}};
    const std::pair<ChannelFilter, std::string> cases[] = {
        {{}, ""},
        {{.ShowVacant = true}, "14"},
        {{.ShowCrowded = true}, "3"},
        {{.ShowFollow = true}, "3"},
        {{.ShowRecommends = true}, "4"},
        {{true, true, true, true}, "134"},
    };
    for (const auto& [filter, expected] : cases) {
        std::string numbers;
        for (const auto& channel : Listed(channels, filter)) numbers += std::to_string(channel.ChannelNumber);
        EXPECT_EQ(numbers, expected);
    }
}

TEST_F(Friends, AreFoundFollowedAndMetInTheirChannel) {
    ShowWindow("CharacterCatalogUI");
    WaitFor("CharacterCatalog/ルゥ");
    Tap("FilterEncounter");
    WaitUntilGone("CharacterCatalog/ルゥ");
    Tap("FilterArea");
    WaitFor("HiddenContents");
    Tap("FilterFriend");
    WaitFor("CharacterCatalog/ルゥ");
    Tap("SortButton");
    Close("SortEdit");

    Tap("SearchButton");
    Write("SearchIdEdit", toma->Kept().SearchCode);
    WaitFor("Found/トーマ");
    Close("CharacterSearch");
    Close("CharacterCatalog");

    Door door;
    door.window = "ui/social/ChannelSelect";
    Tasks::Start([](Door door) -> Routine<> { co_await OpenWindow(door); }(door));
    Tap("チャンネル2");
    Answer(30020000, "移動する");
    WaitUntil([] { return App::AccountAgent::CurrentChannelNumber() == 2; }, "channel 2");
}

}
