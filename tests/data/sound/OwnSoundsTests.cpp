#include <sstream>

#include "tests/data/sound/SoundFixture.h"

namespace Tovanel::Sound {

TEST_F(SoundTest, EverySoundThatTheCodePlaysIsAmongTheContent) {
    // One that is made on request comes from the game's template.
    Destroy(&manager->Object());
    manager = SoundManager::Get(true);
    std::istringstream names(
        "Tap Decision Cancel WindowOpen WindowClose SetCard DrawCard SkillSelect SkillDeselect SkillBalloon "
        "BattleStart GameStart QuestStart QuestSucceeded QuestFailed QuestMapSelect QuestMapStamp "
        "QuestMapChapterStart OpenQuestBoardMenu OpenGachaMenu OpenShopMenu OpenGiftWindow RandomCardStart "
        "RandomCardShuffle RandomCardEnd TreasureOpen CollectGet CollectionLevelUp ExperienceGet JobLevelUp "
        "IncomingChatMessage DownloadSucceeded DownloadFailed TabChanged RadioChanged");
    for (std::string name; names >> name;) EXPECT_TRUE(manager->PlayUISound(name).IsPlaying()) << name;
}

}
