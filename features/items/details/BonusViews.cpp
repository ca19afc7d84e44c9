/*
 * Draws the small parts of a bonus row: a coloured label for its kind, the icons of its jobs, and
 * text that disappears when empty. JobIconList hands each job to a recycled icon view, which finds
 * the sprite through the job's visual kit.
 */
#include "features/items/details/BonusViews.h"

#include "data/masterdata/Jobs.h"
#include "data/masterdata/MasterDataTable.h"
#include "features/items/details/DescriptionTextReference.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/StyleSheet.h"
#include "ui/widgets/helpers/UsualUtility.h"

namespace Tovanel::UI {

COMPONENT(BonusLabel);
COMPONENT(BonusJobIconView);
COMPONENT(JobIconList);

BonusKind KindOf(const Data::ExcelPassiveTable::Passive& passive) {
    return passive.Timing == Types::PassiveTiming::Draw ? BonusKind::Draw : BonusKind::Main;
}

void BonusLabel::Setup(BonusKind kind) {
    using namespace DescriptionTextReference;
    // Indexed by the value of BonusKind, so the entries must keep the enum's order: Draw has the
    // value 5 and takes "water". A new kind needs its entry at the same place.
    static constexpr struct {
        const char* Color;
        std::string (*Caption)();
    } ByKind[] = {
        {"seaFoot", CollectionBonusLittleLabel}, {"fire", SkillLevelBonusLabel},
        {"dark", AvatarPassiveBonusLabel},       {"faintInk", DuplicateLimitBonusLabel},
        {"goldFoot", MainWeaponBonusLabel},      {"water", DrawBonusLabel},
    };
    const auto& label = ByKind[size_t(kind)];
    _plate->SetFill({{StyleSheet::ColorOf(label.Color)}});
    _caption->SetText(label.Caption());
}

void BonusJobIconView::Set(int32_t masterJobId, bool released) {
    const Data::MasterDataTable& master = Data::Master();
    const auto* const job = master.JobTable->Find(masterJobId);
    // An unknown job and an unknown visual kit end alike: an error is logged and the icon gets a
    // null sprite.
    const auto* const visual = job ? master.JobVisualTable->Find(job->VisualKitId) : nullptr;
    if (!visual) Log::Error(Format("Mission job data from masterJobId<{0}>", masterJobId));
    Set(visual ? visual->JobIconWithBase.Shared() : nullptr, released);
}

void BonusJobIconView::Set(std::shared_ptr<Sprite> jobIcon, bool released) {
    SetGrayScale(!released);
    // Has to come before the move below, which leaves jobIcon null. Without an icon there is no
    // mark either.
    _notReleaseMark->SetActive(jobIcon && !released);
    _icon->SetSprite(std::move(jobIcon));
}

void JobIconList::Show(std::span<const Job> jobs) {
    Object().SetActive(!jobs.empty());
    UsualUtility::HideAll(_jobIcons);
    for (size_t i = 0; i < jobs.size(); ++i)
        UsualUtility::RecycleInstantiate(_jobIcons, i, _jobIconTemplate, *_icons)
            .Set(jobs[i].MasterJobId, jobs[i].Released);
}

void JobIconList::Show(std::span<const int32_t> masterJobIds) {
    std::vector<Job> jobs;
    // Released keeps its default of true, so jobs given by id alone are not grey.
    for (const int32_t id : masterJobIds) jobs.push_back({id});
    Show(jobs);
}

void ShowIfAny(TextElement& text, std::string words, SceneObject* holder) {
    (holder ? *holder : text.Object()).SetActive(!words.empty());
    text.SetText(std::move(words));
}

}
