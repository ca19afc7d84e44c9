/*
 * Feeds every target its own sample, cut at each twelfth from nothing to the whole, inside a
 * temporary folder that takes the files some targets write.
 */
#include "tests/fuzz/Targets.h"
#include "tests/platform/system/TemporaryFolder.h"

TEST(Readers, KeepTheirPromisesForWhatIsCutShort) {
    const TemporaryFolder folder;
    for (const Fuzz::Target& target : Fuzz::Targets()) {
        const std::string sample = target.Sample();
        for (size_t part = 0; part <= 12; ++part) {
            const std::string cut = sample.substr(0, sample.size() * part / 12);
            EXPECT_NO_THROW(target.Read(cut)) << target.Name << ", " << cut.size() << " bytes";
        }
    }
}
