/*
 * Reads a material from JSON and registers the function that does so. The shader is found first,
 * since the material is built on it; values, textures and keywords are then set one by one. Broken
 * JSON ends the reading at once, but errors of the reader are looked at only at the end, and then
 * no material is returned. An unknown shader is merely logged and replaced by the plain one.
 */
#include "platform/core/Log.h"
#include "platform/drawing/materials/Material.h"
#include "platform/drawing/materials/Shader.h"
#include "platform/drawing/pictures/Texture.h"
#include "platform/scene/Authored.h"

namespace Platform {

namespace {

// A material as it is authored:
// { "shader": "Tovanel/Scenery", "values": { "_Color": [1, 1, 1, 1], "_BlendMode": 2 },
//   "textures": { "_MainTex": "grass.png" }, "repeat": true, "mipLevels": true, "keywords": [] }
struct MaterialFields {
    // These names are also the keys in the file, so renaming one changes what can be read.
    std::string shader;
    std::vector<std::string> keywords;
    // For all of its textures.
    bool repeat = false;
    bool mipLevels = false;
    FIELDS(shader, keywords, repeat, mipLevels);
};

Result<std::shared_ptr<void>> ReadMaterial(const std::string& address, std::string_view bytes,
                                           AssetFinder& assets) {
    const JsonText json(bytes);
    if (!json.Error().empty()) return Failure{address + ", " + json.Error()};
    MaterialFields fields;
    AuthoredReader reader(address, assets, nullptr);
    // Values and textures are named here because they are read by hand below.
    reader.ReadFields(json.Root(), fields, " values textures ");
    auto shader = Shader::Find(fields.shader);
    if (!shader) {
        Log::Error(address + " names the shader \"" + fields.shader + "\", which does not exist");
        shader = Shader::Plain();
    }
    const auto material = std::make_shared<Material>(std::move(shader), address);

    const JsonValue values = json.Root().Member("values");
    for (const std::string& name : values.Names()) {
        const JsonValue value = values.Member(name);
        const AuthoredReader::Below below(reader, name);
        glm::vec4 vector{};
        // A lone number fills x alone: a _BlendMode of 2 becomes (2, 0, 0, 0), and GetFloat reads
        // x.
        if (!value.Get(vector.x)) reader.Read(value, vector);
        material->SetVector(Id(name), vector);
    }
    const JsonValue textures = json.Root().Member("textures");
    for (const std::string& name : textures.Names()) {
        const AuthoredReader::Below below(reader, name);
        Asset<Texture> texture;
        reader.Read(textures.Member(name), texture);
        if (!texture) continue;
        // Set on the texture itself, not on the material, so it shows wherever else this texture
        // object is used.
        if (fields.repeat) texture->SetWrap(Wrap::Repeat);
        if (fields.mipLevels) texture->MakeMipLevels();
        material->SetTexture(Id(name), texture.Shared());
    }
    for (const std::string& keyword : fields.keywords) material->SetKeyword(keyword, true);
    if (!reader.Error().empty()) return Failure{reader.Error()};
    return std::shared_ptr<void>(material);
}
const RegisterAsset<Material> s_material("Material", &ReadMaterial);

}

}
