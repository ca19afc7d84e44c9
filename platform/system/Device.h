#pragma once

#include <string>

// The device that the game runs on. What a setter gives holds from then on, for the window, options and
// tests.
namespace Platform::Device {

// The platform whose content is loaded and whose habits hold, such as the back key.
std::string PlatformName();

std::string Model();
// The operating system with its version, and the version alone.
std::string System();
std::string SystemVersion();

enum class Network { None, Local, Carrier };
Network Reachability();
void SetReachability(Network network);

// In pixels; y runs down from the top edge.
struct Area {
    float xMin = 0, yMin = 0, xMax = 0, yMax = 0;
    float Width() const { return xMax - xMin; }
    float Height() const { return yMax - yMin; }
    bool operator==(const Area&) const = default;
};
struct Screen {
    int Width = 1080;
    int Height = 1920;
    // How far notches and bars reach in from each edge.
    int Left = 0, Top = 0, Right = 0, Bottom = 0;
    float Dpi = 0;
};
int ScreenWidth();
int ScreenHeight();
Area SafeArea();
// Never 0: a display that does not tell gets a phone's.
float DotsPerInch();
void SetScreen(const Screen& screen);
void SetDotsPerInch(float dpi);

// Asked of the screen while nobody touches it.
void KeepAwake(bool awake);
bool IsKeptAwake();

// The system's own sign that something is going on: a busy pointer.
void ShowActivityIndicator(bool shown);
bool IsActivityIndicatorShown();

void ResetForTests();

}
