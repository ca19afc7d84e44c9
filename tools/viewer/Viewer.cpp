#include "tools/viewer/Viewer.h"

#include "data/masterdata/MasterDataFile.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/frame/Loop.h"
#include "platform/scene/GetOrAdd.h"
#include "platform/scene/StyleSheet.h"
#include "platform/scene/Template.h"
#include "platform/system/AssetLoader.h"
#include "platform/system/Files.h"
#include "platform/system/Folders.h"
#include "platform/system/Resources.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Plate.h"
#include "platform/ui/Rectangle.h"
#include "platform/ui/controls/VirtualList.h"
#include "ui/widgets/lists/GridLayoutListViewController.h"

namespace Viewer {

namespace {

constexpr int RowCount = 30;

// Widgets that only show themselves, beside those of the platform.
constexpr std::string_view s_harmless[] = {
    "UITextReference", "UITextReferenceBind", "UITextBind", "Gauge",      "StateLook", "UIButton", "Tab",
    "TabGroup",        "RadioButton",         "RadioGroup", "InputField",
};

bool IsHarmless(const ComponentType& type) {
    if (type.name == "Animator" || type.name == "StateMachine") return false;
    return TypeName(*type.info).starts_with("Platform::") || std::ranges::count(s_harmless, type.name);
}

// Its items stand in a plain grid of the same measures.
void FillGrid(const Tovanel::UI::GridLayoutListViewBase& list) {
    if (!list.itemTemplate) return;
    SceneObject& content = list.Content().Object();
    GridLayout& grid = *content.Add<GridLayout>();
    grid.cellSize = list.cellSize;
    grid.spacing = list.spacing;
    grid.padding = list.padding;
    grid.alignment = list.childAlignment;
    grid.limit = list.Vertical() ? GridLimit::Columns : GridLimit::Rows;
    grid.limitCount = list.constraintCount;
    content.Add<FitToContents>();
    for (int i = 0; i < RowCount; ++i) Instantiate(list.itemTemplate->Object(), &content);
}

// While it is still switched off, so that none of the others' hooks runs.
void MakeHarmless(SceneObject& top) {
    for (const auto* grid : top.GetAllBelow<Tovanel::UI::GridLayoutListViewBase>(Inactive::Include))
        FillGrid(*grid);
    for (const SceneObject* object : top.Children(true, true)) {
        for (Component* component : std::vector(object->Components()))
            if (!IsHarmless(component->Type())) Destroy(component);
    }
    // Windows wait unseen for their entrance.
    for (CanvasGroup* group : top.GetAllBelow<CanvasGroup>(Inactive::Include))
        if (group->Alpha() == 0) group->SetAlpha(1);
}

// Without the models and pictures that they name, which would take longer than all the rest.
void TakeMasterRows(const BundleFile& file) {
    const BundleFile::Entry* const entry = file.Find(Data::MasterDataTable::AssetName);
    if (!entry) return;
    const auto bytes = file.Read(*entry);
    if (!bytes) return;
    if (const auto read = Data::ReadMasterData(*bytes)) Data::MasterDataTable::Set(read->Master);
}

void FillLists(const SceneObject& top) {
    for (VirtualList* list : top.GetAllBelow<VirtualList>()) {
        if (list->templates.empty()) continue;
        for (Asset<SceneObject>& row : list->templates) {
            SceneObject* const copy = Instantiate(row, &list->Object(), {}, Begin::Inactive);
            MakeHarmless(*copy);
            row = std::shared_ptr<SceneObject>(row.Shared(), copy);
        }
        list->Init(RowCount,
                   [](VirtualList& of, int row) { return of.NewRow(row % int(of.templates.size())); });
    }
}

}

Content::Content() {
    for (const std::string& folder : {Folders::Content(), Folders::Content() + "-server"}) {
        const auto files = Files::ListAll(folder);
        if (!files) continue;
        for (const Files::Entry& entry : *files) {
            if (!entry.Name.ends_with(".bundle") || entry.Name == "Resources.bundle") continue;
            const auto file = BundleFile::Open(folder + '/' + entry.Name);
            if (!file) continue;
            TakeMasterRows(**file);
            _bundles.push_back(Bundle::Use(*file));
        }
    }
}

Content::~Content() { Data::MasterDataTable::Set(nullptr); }

std::shared_ptr<void> Content::Find(const std::type_info& type, const std::string& address) {
    AnyAsset asset;
    for (const auto& bundle : _bundles)
        if (!asset) asset = AssetLoader::Get().LoadNow(*bundle, address);
    if (!asset) asset = Resources::LoadAny(address);
    return asset ? AssetAs(type, *asset.Type->info, asset.Held) : nullptr;
}

Result<std::shared_ptr<SceneObject>> Content::Template(const std::string& name) {
    if (name.ends_with(".json")) {
        const auto text = Files::ReadAll(name);
        if (!text) return Failure{text.Error()};
        return ReadTemplate(name, *text, *this);
    }
    auto top = std::static_pointer_cast<SceneObject>(Find(typeid(SceneObject), name));
    if (!top) return Failure{"There is no template at \"" + name + '"'};
    return top;
}

SceneObject& Show(const SceneObject& original, const std::vector<std::string>& shown) {
    SceneObject& canvas = *Create("Screen");
    canvas.Add<CanvasScaler>();
    canvas.Add<Canvas>();
    canvas.Add<Plate>()->SetFill({StyleSheet::ShadesOf("ground")});

    SceneObject& top = *Instantiate(original, &canvas, {}, Begin::Inactive);
    MakeHarmless(top);
    // What is destroyed goes only at the end of the frame.
    Loop::Step(0);
    if (!top.Get<Rectangle>() || top.Get<Canvas>()) {
        Rectangle& area = GetOrAdd<Rectangle>(top);
        area.SetAnchors({0, 0}, {1, 1});
        area.SetSizeDelta({0, 0});
    }
    for (SceneObject* object : top.Children(true))
        if (std::ranges::count(shown, object->Name())) object->SetActive(true);
    top.SetActive(true);
    Loop::Step(0.1);
    FillLists(top);
    for (int i = 0; i < 5; ++i) Loop::Step(0.1);
    return canvas;
}

Picture SheetOf(const std::vector<Picture>& pictures) {
    constexpr int gap = 8;
    const int count = int(pictures.size()), columns = std::min(count, 4),
              rows = (count + columns - 1) / columns;
    const int width = pictures[0].Width / 2, height = pictures[0].Height / 2,
              channels = int(pictures[0].Format);
    Picture sheet{columns * (width + gap), rows * (height + gap), pictures[0].Format, {}};
    sheet.Bytes.resize(size_t(sheet.Width * sheet.Height * channels));
    for (int i = 0; i < count; ++i) {
        const int left = i % columns * (width + gap) + gap / 2,
                  bottom = (rows - 1 - i / columns) * (height + gap) + gap / 2;
        const int line = pictures[size_t(i)].Width * channels;
        for (int y = 0; y < height; ++y) {
            const uint8_t* from = pictures[size_t(i)].Bytes.data() + 2 * y * line;
            uint8_t* to = sheet.Bytes.data() + ((bottom + y) * sheet.Width + left) * channels;
            for (int x = 0; x < width; ++x, from += channels) {
                for (int c = 0; c < channels; ++c, ++from)
                    *to++ = uint8_t((from[0] + from[channels] + from[line] + from[line + channels] + 2) / 4);
            }
        }
    }
    return sheet;
}

}
