/*
 * Loads the build information once, when the component starts, and writes each text into its label
 * if the scene has given one.
 */
#include "network/BuildInformation.h"
#include "platform/core/Format.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/OptionalRef.h"
#include "ui/widgets/UITextReference.h"

namespace App {

using namespace Platform;

namespace {

// Says which build this is, in those of its labels that it has.
class BuildInformationDisplay final : public Component {
  public:
    using Label = OptionalRef<Tovanel::UI::UITextReference>;
    Label version, versionWithCode, branchName, commitHash, assetBundleCacheHash, buildDate;
    FIELDS(version, versionWithCode, branchName, commitHash, assetBundleCacheHash, buildDate);

    void OnStart() override {
        const BuildInformation build = BuildInformation::Load();
        // The pairs own their texts but only refer to the labels, which are fields of this
        // component. With version 1.2.0 and code 34, versionWithCode shows "1.2.0(34)". A new
        // label needs a field, an entry in FIELDS and a pair here.
        const std::pair<const Label&, std::string> texts[] = {
            {version, build.Version},
            {versionWithCode, Format("{0}({1})", build.Version, build.VersionCode)},
            {branchName, build.BranchName},
            {commitHash, build.ShortCommitHash},
            {assetBundleCacheHash, build.AssetBundleCacheHash},
            {buildDate, build.BuildDate}};
        for (const auto& [label, text] : texts) {
            if (label) label->SetText(text);
        }
    }
};

COMPONENT(BuildInformationDisplay);

}

}
