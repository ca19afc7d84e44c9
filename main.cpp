#include <cstdio>

#include "app/FirstScreen.h"
#include "app/Options.h"
#include "data/util/FrameRateController.h"
#include "network/BuildInformation.h"
#include "platform/core/Log.h"
#include "platform/drawing/Graphics.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/scene/Template.h"
#include "platform/sound/Sound.h"
#include "platform/system/Apps.h"
#include "platform/system/Files.h"
#include "platform/system/Folders.h"
#include "platform/system/Resources.h"
#include "platform/window/Window.h"
#include "server/Beside.h"

using namespace Platform;

namespace {

bool SavePicture(const std::string& file) {
    const std::vector<uint8_t> png = EncodePng(Graphics::ReadPixels(PixelFormat::Rgb));
    const Result<> written = Files::WriteAll(file, {reinterpret_cast<const char*>(png.data()), png.size()});
    if (!written) Log::Error(written.Error());
    return bool(written);
}

}

int main(int count, char** arguments) {
    const auto options = App::Options::Read({arguments + 1, size_t(count - 1)});
    if (!options) {
        std::fprintf(stderr, "%s\n", options.Error().c_str());
        return 2;
    }
    if (options->Help) {
        std::fputs(App::Options::HelpText(), stdout);
        return 0;
    }

    // Games without a folder of their own share the servers, and each has its player.
    std::string servers = Folders::Data() + "/servers";
    if (options->Data.empty()) {
        Folders::SetData(Server::ClaimFolder(Folders::Data()));
    } else {
        Folders::SetData(options->Data);
        servers = Folders::Data() + "/servers";
    }
    const auto host = options->Host.empty() ? Server::StartBeside(servers, Folders::Content() + "-server")
                                            : Result<std::string>(options->Host);
    if (!host) Log::Error(host.Error());
    App::BuildInformation::SetServiceHost(host ? *host : "");

    if (!options->NoWindow) {
        if (Window::Open("ドラヴィク物語")) Window::SetIcon(*Resources::Load<Texture>("app/WindowIcon"));
        Apps::SetOpener(&Apps::OpenOnDesktop);
        Sound::OpenDevice();
    }
    Data::FrameRateController::Get()->MakePersistent();
    Data::FrameRateController::Get()->FPS = 60;  // until the player's options are known
    Instantiate(Resources::Load<App::FirstScreen>("app/FirstScreen"));

    Loop::SetPacer([&] {
        if (options->Frames && Clock::Frame() >= *options->Frames) return Loop::Quit();
        Data::FrameRateController::KeepPace();
    });
    Loop::Run();
    if (!options->Picture.empty()) return SavePicture(options->Picture) ? 0 : 1;
}
