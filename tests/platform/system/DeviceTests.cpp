#include <gtest/gtest.h>

#include "platform/system/Apps.h"
#include "platform/system/Device.h"
#include "platform/system/System.h"

using namespace Platform;

TEST(Device, TheSafeAreaCountsFromTheTopLeft) {
    Device::SetScreen({.Width = 1080, .Height = 2400, .Top = 120, .Bottom = 70});
    EXPECT_EQ(Device::SafeArea(), (Device::Area{0, 120, 1080, 2330}));
    EXPECT_GT(Device::DotsPerInch(), 0);
    Device::ResetForTests();
}

TEST(Apps, LinksAreHandedOverAndFilesAreNot) {
    std::vector<std::string> opened;
    Apps::SetOpener([&](const std::string& url) { opened.push_back(url); });
    EXPECT_TRUE(Apps::Open("https://example.com/?a=$(x)"));
    EXPECT_TRUE(Apps::Open("mailto:a@b?subject=%E3%81%82&body=x"));
    EXPECT_TRUE(Apps::Open("other-app://restore/token"));
    for (const char* refused : {"file:///etc/passwd", "FILE:/x", "--help", "/bin/sh", ""})
        EXPECT_FALSE(Apps::Open(refused));
    EXPECT_EQ(opened.size(), 3u);
    EXPECT_EQ(Apps::Opened(), opened);
    Apps::ResetForTests();
}

TEST(System, AnyHandlerMayRefuseToQuit) {
    EXPECT_TRUE(System::MayQuit());
    const auto throws = System::OnQuitWish.Add([](System::QuitWish&) { throw 1; });
    auto refuses = System::OnQuitWish.Add([](System::QuitWish& wish) { wish.Refused = true; });
    EXPECT_FALSE(System::MayQuit());
    refuses.End();
    EXPECT_TRUE(System::MayQuit());
}
