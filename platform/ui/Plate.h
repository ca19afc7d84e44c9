#pragma once

#include <vector>

#include "platform/core/Enum.h"
#include "platform/ui/Graphic.h"

namespace Platform {

class AuthoredReader;
class JsonValue;

// One colour, or the steps of a gradient. Authored as the name of either, or as a list of names.
struct Shades {
    std::vector<Color> Steps;

    // From 0 to 1. Without steps it is clear.
    Color At(float part) const;
    void ReadAuthored(const JsonValue& from, AuthoredReader& reader);
    bool operator==(const Shades&) const = default;
};

ENUM(RoundCorners, (All, 0), (Top, 1), (Bottom, 2), (Left, 3), (Right, 4));

// A shape without a picture: a rectangle with round corners, a gradient, an edge, a foot and a shadow. None
// of these lies over another, so that it fades as one thing. A radius too large for it makes a pill.
class Plate final : public MeshGraphic {
  public:
    // From the top down, or with a glow from the middle outwards.
    const Shades& Fill() const { return _fill; }
    void SetFill(Shades fill) { Change(_fill, std::move(fill), Look); }
    // From the upper left to the lower right.
    const Shades& Edge() const { return _edge; }
    void SetEdge(Shades edge) { Change(_edge, std::move(edge), Look); }

    // The foot takes the lowest part of the rectangle; sunk, the face comes down over it.
    const Color& Foot() const { return _foot; }
    float FootHeight() const { return _footHeight; }
    void SetFoot(const Color& color) { Change(_foot, color, Look); }
    void SetSunk(bool sunk) { Change(_sunk, sunk, Look); }

    Rect Solid() const override;

    FIELDS_AFTER(Graphic, _fill, _glow, _radius, _corners, _edge, _edgeWidth, _foot, _footHeight, _shadow,
                 _shadowColor);

  private:
    Rect Face() const;
    float HalfRim() const;
    void MakeMesh(GraphicMesh& mesh) override;
    std::shared_ptr<Texture> MeshPicture() const override { return nullptr; }

    Shades _fill, _edge;
    bool _glow = false;
    float _radius = 0;
    RoundCorners _corners = RoundCorners::All;
    float _edgeWidth = 0;
    Color _foot{};
    float _footHeight = 0;
    float _shadow = 0;  // how far it reaches
    Color _shadowColor{0, 0, 0, 0.35f};
    bool _sunk = false;
};

}
