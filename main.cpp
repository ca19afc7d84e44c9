#include <charconv>
#include <cstdio>
#include <fstream>
#include <string>
#include <string_view>

#include "platform/core/Log.h"
#include "platform/drawing/Graphics.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/window/Window.h"

using namespace Platform;

namespace {

constexpr char s_help[] =
    "./run [options]\n"
    "  --no-window      plays without a display\n"
    "  --frames N       ends after N frames\n"
    "  --picture FILE   writes the last frame as PNG\n";

struct Options {
    bool Window = true;
    int64_t Frames = 0;
    std::string Picture;
} s_options;

bool Read(int count, char** arguments) {
    for (int i = 1; i < count; ++i) {
        const std::string_view option = arguments[i];
        const std::string_view value = i + 1 < count ? arguments[i + 1] : "";
        if (option == "--no-window") {
            s_options.Window = false;
        } else if (option == "--frames" && !value.empty()) {
            const auto [end, error] =
                std::from_chars(value.data(), value.data() + value.size(), s_options.Frames);
            if (error != std::errc() || end != value.data() + value.size() || s_options.Frames < 1)
                return false;
            ++i;
        } else if (option == "--picture" && !value.empty()) {
            s_options.Picture = value;
            ++i;
        } else {
            return false;
        }
    }
    return true;
}

void CountFrames() {
    if (s_options.Frames && Clock::Frame() >= s_options.Frames) Loop::Quit();
}
const Loop::Turn s_countFrames(Stage::EndOfFrame, &CountFrames);

bool WritePicture() {
    const std::vector<uint8_t> file = EncodePng(Graphics::ReadPixels());
    std::ofstream out(s_options.Picture, std::ios::binary);
    out.write(reinterpret_cast<const char*>(file.data()), std::streamsize(file.size()));
    out.close();
    if (!out) Log::Error("The picture cannot be written to " + s_options.Picture);
    return bool(out);
}

}

int main(int count, char** arguments) {
    if (count == 2 && std::string_view(arguments[1]) == "--help") {
        std::fputs(s_help, stdout);
        return 0;
    }
    if (!Read(count, arguments)) {
        std::fputs(s_help, stderr);
        return 2;
    }
    if (s_options.Window) Window::Open("ドラヴィク物語");
    Loop::Run();
    return s_options.Picture.empty() || WritePicture() ? 0 : 1;
}
