#include <cstdio>

#include "platform/drawing/Graphics.h"
#include "platform/drawing/pictures/PictureFile.h"
#include "platform/frame/Loop.h"
#include "platform/system/Device.h"
#include "platform/ui/Sight.h"
#include "tools/viewer/Viewer.h"

using namespace Platform;

namespace {

constexpr char s_usage[] = R"(usage: tools/look [--tall] [--show NAME]... TEMPLATE... [PICTURE.png]
  TEMPLATE     an address, or the path of a .json file; several make a sheet
  --tall       2400 high, not 1920
  --show NAME  switches the objects of this name on
  PICTURE.png  where it goes, instead of build/look.png
)";

int Fail(const std::string& why) {
    std::fprintf(stderr, "%s\n", why.c_str());
    return 1;
}

}

int main(int count, char** arguments) {
    std::vector<std::string> names, shown;
    std::string file = "build/look.png";
    for (int i = 1; i < count; ++i) {
        const std::string argument = arguments[i];
        if (argument == "--tall") {
            Device::SetScreen({.Height = 2400});
        } else if (argument == "--show" && i + 1 < count) {
            shown.emplace_back(arguments[++i]);
        } else if (argument.starts_with('-')) {
            return Fail(s_usage);
        } else if (argument.ends_with(".png")) {
            file = argument;
        } else {
            names.push_back(argument);
        }
    }
    if (names.empty()) return Fail(s_usage);

    Viewer::Content content;
    std::vector<Picture> pictures;
    for (const std::string& name : names) {
        const auto original = content.Template(name);
        if (!original) return Fail(original.Error());
        SceneObject& canvas = Viewer::Show(**original, shown);
        Graphics::DrawFrame();
        pictures.push_back(Graphics::ReadPixels(PixelFormat::Rgb));
        std::fputs(Sight::Tree().c_str(), stdout);
        Destroy(&canvas);
        Loop::Step(0);
    }
    const Result<> written = WritePng(file, pictures.size() == 1 ? pictures[0] : Viewer::SheetOf(pictures));
    if (!written) return Fail(written.Error());
    std::printf("%s\n", file.c_str());
    Loop::Quit();
}
