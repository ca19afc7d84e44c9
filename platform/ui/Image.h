#pragma once

#include "platform/core/Enum.h"
#include "platform/drawing/pictures/Sprite.h"
#include "platform/ui/Graphic.h"

namespace Platform {

ENUM(ImageKind, (Simple, 0), (Sliced, 1), (Filled, 2));

// From where a filled image is there: a side, or the top, round its middle.
ENUM(FillFrom, (Left, 0), (Right, 1), (Bottom, 2), (Top, 3), (Clockwise, 4), (CounterClockwise, 5));

// A sprite in the rectangle of its object; without one a plain area in its colour.
class Image final : public MeshGraphic {
  public:
    std::shared_ptr<Sprite> GetSprite() const { return _sprite.Shared(); }
    void SetSprite(std::shared_ptr<Sprite> sprite) {
        Change(_sprite, Asset<Sprite>(std::move(sprite)), Size);
    }
    // Shown in place of the own one; none shows that again.
    void SetOverrideSprite(std::shared_ptr<Sprite> sprite) { Change(_override, std::move(sprite), Size); }

    // Sliced keeps the size of the sprite's border, Filled shows a part: with both its ends, if it has a
    // border.
    ImageKind Kind() const { return _kind; }
    void SetKind(ImageKind kind) { Change(_kind, kind, Look); }
    void SetFillFrom(FillFrom from) { Change(_fillFrom, from, Look); }
    float Fill() const { return _fill; }
    // From 0 to 1.
    void SetFill(float part) { Change(_fill, part, Look); }

    // The picture is as large as fits into the middle of the rectangle. Without one nothing shows then.
    void SetKeepsProportions(bool keeps) { Change(_keepProportions, keeps, Look); }

    // As large as the sprite was drawn.
    void SetNativeSize();

    FIELDS_AFTER(Graphic, _sprite, _kind, _fillFrom, _fill, _keepProportions);

  private:
    void MakeMesh(GraphicMesh& mesh) override;
    std::shared_ptr<Texture> MeshPicture() const override;
    const Sprite* Shown() const { return _override ? _override.get() : _sprite.Get(); }
    void AddSlices(GraphicMesh& mesh, const Sprite& sprite, const Rect& area, uint32_t color) const;
    void AddSector(GraphicMesh& mesh, const Rect& area, const Rect& texCoords, uint32_t color) const;

    Asset<Sprite> _sprite;
    std::shared_ptr<Sprite> _override;
    ImageKind _kind = ImageKind::Simple;
    FillFrom _fillFrom = FillFrom::Left;
    float _fill = 1;
    bool _keepProportions = false;
};

// A texture in the rectangle of its object.
class RawImage final : public MeshGraphic {
  public:
    std::shared_ptr<Texture> GetTexture() const { return _texture.Shared(); }
    void SetTexture(std::shared_ptr<Texture> texture) {
        Change(_texture, Asset<Texture>(std::move(texture)), Look);
    }
    // Which part of it: beyond 0 to 1 it repeats.
    const Rect& Part() const { return _part; }
    void SetPart(const Rect& part) { Change(_part, part, Look); }
    void SetNativeSize();

    FIELDS_AFTER(Graphic, _texture, _part);

  private:
    void MakeMesh(GraphicMesh& mesh) override;
    std::shared_ptr<Texture> MeshPicture() const override { return _texture.Shared(); }

    Asset<Texture> _texture;
    Rect _part{0, 0, 1, 1};
};

// Draws what code gives it, seen from the pivot of its rectangle.
class CanvasRenderer final : public MeshGraphic {
  public:
    void SetMesh(GraphicMesh mesh);
    void SetTexture(std::shared_ptr<Texture> texture) { Change(_texture, std::move(texture), Look); }
    void Clear() { SetMesh({}); }

    FIELDS_AFTER(Graphic);

  private:
    void MakeMesh(GraphicMesh& mesh) override { mesh = _given; }
    std::shared_ptr<Texture> MeshPicture() const override { return _texture; }

    GraphicMesh _given;
    std::shared_ptr<Texture> _texture;
};

}
