/*
 * Fills the widgets of the line over a unit from master data: the name, a job icon or an element
 * symbol. SetName picks one of two text components, depending on whether the name style's colour
 * has a font material. Data that cannot be found leaves a widget as it was, switches its images
 * off or clears the sprite, depending on the view.
 */
#include "world/hud/overhead/NameViews.h"

#include "data/masterdata/Jobs.h"
#include "data/masterdata/MasterDataTable.h"
#include "ui/cards/CardModelBuilder.h"
#include "ui/widgets/UIPreloadResources.h"

namespace World {

COMPONENT(HeadUpDisplayUnitNameView);
COMPONENT(HeadUpDisplayCharacterJobView);
COMPONENT(HeadUpDisplayCreatureElementView);

std::shared_ptr<Material> UnitNameViewSettings::GetRichTextMaterial(Data::UnitNameColor nameColor) const {
    auto* const found = FirstWith(RichTextSettings, &RichTextSetting::NameColor, nameColor);
    // Null is an ordinary answer: it tells SetName to use the plain text.
    return found ? found->FontMaterial.Shared() : nullptr;
}

void HeadUpDisplayUnitNameView::SetName(const std::string& name, int32_t nameStyleRef, bool isSkirmishMember,
                                        bool isPartyMember) {
    const auto* const style = Data::Master().UnitNameStyleTable->Find(nameStyleRef);
    // An unknown style leaves the previous text and colours in place.
    if (!style) return;
    const std::shared_ptr<Material> material = _settings.GetRichTextMaterial(style->FontColor);
    // Exactly one of the two texts is active, so a widget that is used again does not show both.
    _nameText->Object().SetActive(!material);
    _nameRichText->Object().SetActive(bool(material));
    if (material) {
        if (const auto* const resources = Tovanel::UI::UIPreloadResources::Get())
            _nameRichText->SetFont(resources->FontStandard_D_SDF.Shared());
        _nameRichText->SetText(name);
        _nameRichText->SetFontSize(float(style->FontSize));
        _nameRichText->SetMaterial(material);
        return;
    }
    // Party goes before skirmish: a party member in the same skirmish gets the party colours.
    const auto& setting = isPartyMember      ? _settings.PartyMemberSetting
                          : isSkirmishMember ? _settings.SkirmishMemberSetting
                                             : _settings.DefaultSetting;
    _nameText->SetText(name);
    _nameText->SetFontSize(style->FontSize);
    _nameText->SetColor(setting.TextColor);
    _nameText->SetOutlineColor(setting.OutlineColor);
}

void HeadUpDisplayCharacterJobView::SetJob(int32_t masterJobId) {
    if (masterJobId != _lastMasterJobId) {
        const auto& master = Data::Master();
        const auto* const job = master.JobTable->Find(masterJobId);
        if (const auto* const visual = job ? master.JobVisualTable->Find(job->VisualKitId) : nullptr) {
            _jobImage->SetSprite(visual->JobIcon.Shared());
            // Remembered only once an icon was found, so a failed lookup is tried again on the
            // next call.
            _lastMasterJobId = masterJobId;
        }
    }
    // The two IDs differ only after a failed lookup. If job 3 is shown and unknown job 99 follows,
    // the icon of 3 stays set but both images go off; a return to 3 switches them on without a
    // lookup.
    _jobImage->SetEnabled(masterJobId == _lastMasterJobId);
    _backgroundImage->SetEnabled(masterJobId == _lastMasterJobId);
    Object().MoveToFirst();
}

void HeadUpDisplayCreatureElementView::SetElement(Types::Element element) {
    auto* const cards = Tovanel::UI::CardModelBuilder::Get();
    _elementImage->SetSprite(cards ? cards->GetElementVisualInfo(element).SmallSymbol.Shared() : nullptr);
    Object().MoveToFirst();
}

}
