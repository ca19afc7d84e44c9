/*
 * Checks that materials, sprites and meshes are built correctly from their stored form. JSON goes
 * through the reader registered for the asset type, with OnePicture standing in for the store that
 * resolves addresses. Meshes are packed and unpacked in memory, then cut short or altered to see
 * that broken data is refused or harmless.
 */
#include <gtest/gtest.h>

#include "platform/drawing/Mesh.h"
#include "platform/drawing/MeshFile.h"
#include "platform/drawing/materials/Material.h"
#include "platform/drawing/materials/Shader.h"
#include "platform/drawing/pictures/Sprite.h"
#include "platform/scene/Asset.h"

using namespace Platform;

namespace {

// Has one picture, of 4 x 2 pixels.
class OnePicture : public AssetFinder {
  public:
    std::shared_ptr<void> Find(const std::type_info& type, const std::string& address) override {
        // The picture is held as a Texture, and AssetAs hands it out as the type asked for, which
        // may also be a Sprite.
        return address == "a.png" ? AssetAs(type, typeid(Texture), Picture) : nullptr;
    }
    std::shared_ptr<Texture> Picture = std::make_shared<Texture>(4, 2);
};

template <class T>
std::shared_ptr<T> Read(const char* text, AssetFinder& assets) {
    auto read = AssetType::Of(typeid(T))->read("x.json", text, assets);
    EXPECT_TRUE(read) << read.Error();
    // The cast is right because the reader was looked up by the same T.
    return std::static_pointer_cast<T>(*read);
}

}

TEST(DrawnAssets, AMaterialHasWhatItsTextSays) {
    OnePicture assets;
    const auto material = Read<Material>(
        R"({"shader": "Tovanel/Scenery", "values": {"_Color": [1, 0, 0, 1], "_BlendMode": 2},
            "textures": {"_MainTex": "a.png"}, "keywords": ["TOVANEL_LIGHTMAP0_ON"]})",
        assets);
    EXPECT_EQ(material->GetColor(Id("_Color")), Color(1, 0, 0, 1));
    EXPECT_TRUE(material->IsTransparent());
    EXPECT_EQ(material->MainTexture(), assets.Picture);
    EXPECT_NE(material->KeywordBits(), 0u);
    // An unknown shader name is no error; the material falls back to the plain one.
    EXPECT_EQ(Read<Material>(R"({"shader": "Gone"})", assets)->GetShader(), Shader::Plain());
}

TEST(DrawnAssets, APictureIsAlsoASpriteThatShowsAllOfIt) {
    OnePicture assets;
    const auto whole = std::static_pointer_cast<Sprite>(assets.Find(typeid(Sprite), "a.png"));
    EXPECT_EQ(whole->Rectangle(), Rect(0, 0, 4, 2));
    // Asking twice must give the same object, so sprites can be compared by pointer.
    EXPECT_EQ(whole, assets.Find(typeid(Sprite), "a.png"));
    const auto part = Read<Sprite>(
        R"({"texture": "a.png", "rectangle": {"X": 2, "Y": 0, "Width": 2, "Height": 2}, "pixelsPerUnit": 2})",
        assets);
    EXPECT_EQ(part->TexCoords(), Rect(0.5f, 0, 0.5f, 1));
    // Two pixels at 2 per unit make a side of 1, and around the centre the corner lies at 0.5.
    EXPECT_EQ(part->Vertices()[2], glm::vec2(0.5f, 0.5f));
}

TEST(DrawnAssets, AMeshComesBackWholeAndADamagedOneNotAtAll) {
    Mesh mesh;
    mesh.Vertices = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}};
    mesh.TexCoords = {{0, 0}, {0, 1}, {1, 0}};
    mesh.BoneWeights.resize(3);
    mesh.BindPoses.resize(2);
    // The empty second part must survive, since its position is its number.
    mesh.SubMeshes = {{0, 1, 2}, {}};
    const std::string file = PackMesh(mesh);
    auto read = UnpackMesh(file);
    ASSERT_TRUE(read) << read.Error();
    EXPECT_EQ((*read)->SubMeshes, mesh.SubMeshes);
    // Wherever the file breaks off, it must be refused.
    for (size_t length = 0; length < file.size(); ++length) EXPECT_FALSE(UnpackMesh({file.data(), length}));
    // One changed byte may still give a readable mesh, for example with another coordinate. Then
    // its indices and counts must still pass Check.
    for (size_t i = 0; i < file.size(); ++i) {
        std::string damaged = file;
        damaged[i] = char(0xff);
        // Either way nothing is read that is not there.
        if (auto odd = UnpackMesh(damaged)) EXPECT_NO_THROW((*odd)->Check());
    }
}
