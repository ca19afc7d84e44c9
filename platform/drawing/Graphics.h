#pragma once

#include <string_view>

#include "platform/core/Rect.h"
#include "platform/drawing/materials/Material.h"
#include "platform/drawing/pictures/RenderTexture.h"

// What concerns all that is drawn: the screen, the target, copies and global values.
namespace Platform::Graphics {

// Whether there is a graphics device yet: the first thing drawn makes one, unless a window has brought its
// own.
bool HasStarted();
// Whether there is no graphics card behind the window's device, which is this thread's.
bool ProcessorPaints();
// Then the window needs no device: this thread lets it go, and starts one beside it. Answers false, and
// starts none, where that can't be done.
bool StartBesideWindow();

// The drawing surface, in the shape of the device's screen. The window shows it; it is there without one too.
// In a small window without a graphics card it has fewer pixels than Device says.
RenderTexture& Screen();
// Its width as a part of the device's.
float ScreenScale();

// Keeps what is on the screen, with its depths and masks, and shows it again. The latter answers false, and
// does nothing, if the screen has another size by now. For CameraPass alone, whose sums tell what is kept.
void KeepScreen();
bool ShowKeptScreen();

// Draws all that stands in the scenes onto the screen. A loop that is stepped by hand draws nothing: a test
// that wants to look asks for it.
void DrawFrame();
// What the running loop does in every frame: a picture that stands still costs the device nothing.
void DrawFrameIfChanged();
// Rises when the screen is drawn on.
uint64_t ScreenVersion();

// Whether what is being drawn is a picture that somebody has asked for: no later frame will fill its holes.
bool IsSinglePicture();
class SinglePicture {
  public:
    SinglePicture();
    SinglePicture(const SinglePicture&) = delete;
    ~SinglePicture();
};

// Runs before a frame or a single camera is drawn, so that layout and texts stand as they were last changed.
struct BeforeDrawing {
    explicit BeforeDrawing(void (*run)());
};
void RunBeforeDrawing();

// Draws onto the screen in every frame, after all cameras, until the program ends:
// static const Graphics::OnTop s_overlays(&DrawOverlays);
struct OnTop {
    explicit OnTop(void (*draw)());
};

// Shows the screen in the window, whose size is given, at this place in it, with bars around it.
void Present(int width, int height, const Rect& place);
// Writes the same into memory, from a device beside the window's: four bytes a pixel with blue first and the
// last without a meaning, from the upper left corner. Each row begins so many bytes behind the former.
void Present(int width, int height, const Rect& place, void* pixels, int pitch);

// Where clearing, draw lists and ReadPixels work; none is the screen.
RenderTexture* ActiveTarget();
void SetActiveTarget(RenderTexture* target);

// Makes a target the active one for a block, and the former one again at its end.
class UseTarget {
  public:
    explicit UseTarget(RenderTexture* target) : _former(ActiveTarget()) { SetActiveTarget(target); }
    UseTarget(const UseTarget&) = delete;
    ~UseTarget() { SetActiveTarget(_former); }

  private:
    RenderTexture* const _former;
};

void Clear(const Color& color);
void ClearDepth();

// Pixels of the active target, counted from its lower left corner.
Picture ReadPixels(const Rect& part, PixelFormat format = PixelFormat::Rgba);
Picture ReadPixels(PixelFormat format = PixelFormat::Rgba);

// Draws the whole source over the whole destination (none is the screen), as the material's main texture.
// They must not be one texture. The active target stays what it was.
void Copy(Texture& source, RenderTexture* destination);
void Copy(Texture& source, RenderTexture* destination, const Material& material, int pass = 0);

// Values for every shader that has the property and gets it neither from a block nor from its material.
void SetGlobalColor(std::string_view name, const Color& value);
void SetGlobalVector(std::string_view name, const glm::vec4& value);
void SetGlobalTexture(std::string_view name, std::shared_ptr<Texture> value);
void SetGlobalKeyword(std::string_view keyword, bool on);
void SetAmbientColor(const Color& color);

// Forgets all global values.
void ResetForTests();

}
