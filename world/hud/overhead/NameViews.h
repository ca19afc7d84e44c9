#pragma once

#include "data/masterdata/Creatures.h"
#include "data/masterdata/UnitDisplay.h"
#include "platform/scene/ComponentFields.h"
#include "platform/text/PlainText.h"
#include "platform/text/RichText.h"
#include "platform/ui/Image.h"

// The line over a unit: its name, and before it a character's job or a creature's element.
namespace World {

using namespace Platform;

struct UnitNameViewSettings {
    struct RichTextSetting {
        Asset<Material> FontMaterial;
        Data::UnitNameColor NameColor{};
        FIELDS(FontMaterial, NameColor);
    };
    struct TextSetting {
        Color TextColor{1}, OutlineColor{0};
        FIELDS(TextColor, OutlineColor);
    };

    std::vector<RichTextSetting> RichTextSettings;
    TextSetting DefaultSetting, SkirmishMemberSetting, PartyMemberSetting;
    FIELDS(RichTextSettings, DefaultSetting, SkirmishMemberSetting, PartyMemberSetting);

    std::shared_ptr<Material> GetRichTextMaterial(Data::UnitNameColor nameColor) const;
};

// Special creatures have a material of their own; all other names tell by their colour who is with the
// player.
class HeadUpDisplayUnitNameView final : public Component {
  public:
    void SetName(const std::string& name, int32_t nameStyleRef, bool isSkirmishMember, bool isPartyMember);

    FIELDS(_nameText, _nameRichText, _settings);

  private:
    Ref<PlainText> _nameText;
    Ref<RichText> _nameRichText;
    UnitNameViewSettings _settings;
};

class HeadUpDisplayCharacterJobView final : public Component {
  public:
    void SetJob(int32_t masterJobId);

    FIELDS(_jobImage, _backgroundImage);

  private:
    Ref<Image> _jobImage, _backgroundImage;
    int32_t _lastMasterJobId = -1;
};

class HeadUpDisplayCreatureElementView final : public Component {
  public:
    void SetElement(Types::Element element);

    FIELDS(_elementImage);

  private:
    Ref<Image> _elementImage;
};

}
