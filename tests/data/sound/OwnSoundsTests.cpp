/*
 * Ties the sound names written in the source code to the content that must supply them. The source
 * folders are scanned as text for calls by name, the names in the manager's configuration join
 * them in one set, and the whole set is then played, so a name without a sound fails and is
 * printed.
 */
#include <set>

#include "platform/system/Files.h"
#include "tests/data/sound/SoundFixture.h"

namespace Tovanel::Sound {

namespace {

// What the code plays by its name, wherever that stands in the call.
std::set<std::string> PlayedNames() {
    constexpr std::string_view call = "PlayUISound(";
    std::set<std::string> names;
    for (const std::string folder : {"app", "features", "ui", "world"}) {
        for (const Files::Entry& file : *Files::ListAll(folder)) {
            if (!file.Name.ends_with(".cpp") && !file.Name.ends_with(".h")) continue;
            const std::string text = *Files::ReadAll(folder + '/' + file.Name);
            for (size_t at = 0; (at = text.find(call, at)) != text.npos; at += call.size()) {
                const size_t end = text.find(';', at);
                // Takes every quoted string up to the semicolon, so a choice such as a ? "X" : "Y"
                // yields both names.
                for (size_t quote = at; (quote = text.find('"', quote)) < end;) {
                    const size_t begin = quote + 1;
                    quote = text.find('"', begin);
                    names.insert(text.substr(begin, quote++ - begin));
                }
            }
        }
    }
    return names;
}

}

TEST_F(SoundTest, EverySoundThatTheCodePlaysIsAmongTheContent) {
    // One that is made on request comes from the game's template.
    Destroy(&manager->Object());
    manager = SoundManager::Get(true);
    std::set<std::string> names = PlayedNames();
    // A scan that found nothing would otherwise pass unnoticed.
    EXPECT_TRUE(names.contains("Cancel"));
    for (const UISoundDef& sound : manager->Config->UISoundDefs) names.insert(sound.Name);
    for (const std::string& name : names) EXPECT_TRUE(manager->PlayUISound(name).IsPlaying()) << name;
}

}
