/*
 * Exercises three process-wide services: the screen's safe area, the handing over of links to
 * other apps, and the vote on quitting. State set here would outlive a test, so the tests of
 * Device and Apps end with ResetForTests. Links are tried once with an opener put in by the test
 * and once through a real child process found by way of PATH.
 */
#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>
#include <thread>

#include "platform/frame/Loop.h"
#include "platform/system/Apps.h"
#include "platform/system/Device.h"
#include "platform/system/Files.h"
#include "platform/system/System.h"

using namespace Platform;

TEST(Device, TheSafeAreaCountsFromTheTopLeft) {
    Device::SetScreen({.Width = 1080, .Height = 2400, .Top = 120, .Bottom = 70});
    // The area is given by its edges and not by a size: the lower edge is 2400 - 70 = 2330.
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
    // The scheme is compared without regard to case, and text without a scheme is refused too,
    // such as an option or a bare path.
    for (const char* refused : {"file:///etc/passwd", "FILE:/x", "--help", "/bin/sh", ""})
        EXPECT_FALSE(Apps::Open(refused));
    EXPECT_EQ(opened.size(), 3u);
    EXPECT_EQ(Apps::Opened(), opened);
    Apps::ResetForTests();
}

TEST(Apps, ALinkThatNothingOnTheDesktopOpensIsToldOf) {
    // PATH is copied into a string because setenv may make the pointer from getenv invalid.
    const std::string folder = testing::TempDir() + "apps", path = getenv("PATH");
    std::filesystem::create_directories(folder);
    int told = 0;
    Apps::OnNotOpened.Add([&] { ++told; }).Forever();
    // PATH names only the test's folder during the call, so no xdg-open of the machine can be
    // started.
    const auto open = [&] {
        setenv("PATH", folder.c_str(), 1);
        Apps::OpenOnDesktop("https://example.com/");
        setenv("PATH", path.c_str(), 1);
    };
    // The folder is still empty, so the failure is told of before the call returns, without a step
    // of the loop.
    open();
    EXPECT_EQ(told, 1);
    // It is there, but finds no browser.
    ASSERT_TRUE(Files::WriteAll(folder + "/xdg-open", "#!/bin/sh\nexit 3\n"));
    std::filesystem::permissions(folder + "/xdg-open", std::filesystem::perms::owner_all);
    open();
    // The exit code of the child is known only later, so the loop is stepped until it is noticed,
    // for about ten seconds at most.
    for (int i = 0; told < 2 && i < 1000; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        Loop::Step(0.01);
    }
    EXPECT_EQ(told, 2);
    Apps::ResetForTests();
    std::filesystem::remove_all(folder);
}

TEST(System, AnyHandlerMayRefuseToQuit) {
    EXPECT_TRUE(System::MayQuit());
    // This handler stays through both later checks: its exception neither hides the refusal of the
    // other nor counts as one.
    const auto throws = System::OnQuitWish.Add([](System::QuitWish&) { throw 1; });
    auto refuses = System::OnQuitWish.Add([](System::QuitWish& wish) { wish.Refused = true; });
    EXPECT_FALSE(System::MayQuit());
    refuses.End();
    EXPECT_TRUE(System::MayQuit());
}
