#include <cstdio>

#include "data/masterdata/Areas.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/frame/Loop.h"
#include "platform/system/Files.h"
#include "tools/sheets/Showroom.h"

using namespace Sheets;

namespace {

// Pictures of one size, row by row from the top.
struct Sheet {
    int Columns;
    std::vector<Picture> Pictures = {};

    Picture Whole() const {
        const int width = Pictures[0].Width, height = Pictures[0].Height, count = int(Pictures.size());
        const int rows = (count + Columns - 1) / Columns;
        Picture whole{Columns * width, rows * height, PixelFormat::Rgb, {}};
        whole.Bytes.resize(size_t(whole.Width * whole.Height * 4));
        for (int i = 0; i < count; ++i)
            for (int y = 0; y < height; ++y) {
                const int place = ((rows - 1 - i / Columns) * height + y) * whole.Width + i % Columns * width;
                std::copy_n(&Pictures[size_t(i)].Bytes[size_t(y * width * 4)], width * 4,
                            &whole.Bytes[size_t(place * 4)]);
            }
        whole.Bytes = FromRgba(std::move(whole.Bytes), whole.Format);
        return whole;
    }
};

const Data::MasterDataTable& Master() { return *Data::MasterDataTable::Get(); }

Sheet Areas(Showroom& showroom) {
    Sheet sheet{9};
    for (const auto& area : Master().AreaTable->items) {
        showroom.EnterArea(area.ID);
        std::printf("%s, triangles:", area.ScenePaths[0].c_str());
        for (const float x : {-11.0f, 0.0f, 11.0f}) {
            showroom.Follow({x, 0, 0});
            std::printf(" %zu", showroom.TrianglesInView());
            sheet.Pictures.push_back(showroom.Shoot(270, 480));
        }
        std::puts("");
    }
    return sheet;
}

const std::pair<std::string_view, Sheet (*)(Showroom&)> s_sheets[] = {{"areas", &Areas}};

}

// Draws the art as the game shows it, into build/NAME.png for each sheet that is named, or for all.
int main(int count, char** arguments) {
    const std::vector<std::string_view> wanted(arguments + 1, arguments + count);
    for (const auto& [name, draw] : s_sheets) {
        if (!wanted.empty() && !std::ranges::count(wanted, name)) continue;
        Showroom showroom;
        const std::vector<uint8_t> png = EncodePng(draw(showroom).Whole());
        const std::string file = "build/" + std::string(name) + ".png";
        const Result<> written =
            Files::WriteAll(file, {reinterpret_cast<const char*>(png.data()), png.size()});
        if (!written) return std::fprintf(stderr, "%s\n", written.Error().c_str()), 1;
        std::puts(file.c_str());
    }
    Loop::Quit();
}
