#include "engine/render/model_file.h"

#include <gmock/gmock.h>


using namespace kt;

static std::string number(uint32_t value) { return {reinterpret_cast<const char*>(&value), 4}; }

// The one-file form: a text part and a part of plain bytes, each with its length and filled up to whole words.
static std::string glb(std::string text, std::string bytes) {
    text.resize((text.size() + 3) / 4 * 4, ' ');
    bytes.resize((bytes.size() + 3) / 4 * 4, 0);
    const std::string chunks = number(text.size()) + "JSON" + text + number(bytes.size()) + std::string("BIN\0", 4) + bytes;
    return "glTF" + number(2) + number(12 + chunks.size()) + chunks;
}

// A ship of one triangle with two engines below a turned mount.
static const char* const SHIP = R"({"asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": [0]}],
"nodes": [{"name": "Ship", "mesh": 0, "children": [1]},
          {"name": "Mount", "translation": [0, 0, 2], "rotation": [0, 0.7071068, 0, 0.7071068], "children": [2, 3]},
          {"name": "EngineGlow_L", "mesh": 0, "scale": [1, 1, 2]},
          {"name": "EngineGlow_R", "mesh": 0, "matrix": [-1,0,0,0, 0,3,0,0, 0,0,1,0, 5,6,7,1]}],
"meshes": [{"primitives": [{"attributes": {"POSITION": 0}, "indices": 1, "material": 0},
                           {"attributes": {"POSITION": 0}, "indices": 1, "material": 1}]}],
"materials": [{"name": "HullPlate", "pbrMetallicRoughness": {"baseColorFactor": [0.5, 0, 1, 1], "metallicFactor": 0.25}},
              {"name": "Lamp", "emissiveFactor": [0, 1, 0]}],
"accessors": [{"bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3", "min": [0,0,0], "max": [4,2,0]},
              {"bufferView": 1, "componentType": 5123, "count": 3, "type": "SCALAR"}],
"bufferViews": [{"buffer": 0, "byteLength": 36}, {"buffer": 0, "byteOffset": 36, "byteLength": 6}],
"buffers": [{"byteLength": 44}]})";

static std::string triangle(uint16_t last_index = 2) {
    const float corners[9] = {0, 0, 0, 4, 0, 0, 0, 2, 0};
    const uint16_t indices[3] = {0, 1, last_index};
    return std::string(reinterpret_cast<const char*>(corners), 36) + std::string(reinterpret_cast<const char*>(indices), 6);
}

TEST(ModelFile, EveryUseIsATreeOfItsOwnWithSharedMeshes) {
    const auto file = ModelFile::from_bytes(glb(SHIP, triangle()));
    ASSERT_TRUE(file);
    const auto one = file->make(), other = file->make();
    const auto* ship = one->find("Ship")->as<ModelNode>();
    EXPECT_EQ(ship->mesh, other->find("Ship")->as<ModelNode>()->mesh);
    EXPECT_EQ(ship->mesh->bounds().max, Vec3(4, 2, 0));
    EXPECT_GT(ship->mesh->geometry().vertices[0].normal, 0u); // made, as the file has none

    const auto* left = one->find("EngineGlow_L")->as<ModelNode>();
    const auto* right = one->find("EngineGlow_R")->as<ModelNode>();
    EXPECT_EQ(left->parent()->name, "Mount");
    EXPECT_LT(distance(left->to_global({0, 0, 1}), {2, 0, 2}), 1e-6);
    EXPECT_EQ(right->position(), Vec3(5, 6, 7));
    EXPECT_LT(distance(right->local_transform() * glm::dvec4(1, 1, 1, 1), {4, 9, 8}), 1e-6);
}

TEST(ModelFile, MaterialsKeepTheirNamesAndLooks) {
    const auto model = ModelFile::from_bytes(glb(SHIP, triangle()))->make();
    const auto& surfaces = model->find("Ship")->as<ModelNode>()->mesh->geometry().surfaces;
    ASSERT_EQ(surfaces.size(), 2);
    EXPECT_EQ(surfaces[0].material->name, "HullPlate");
    EXPECT_NEAR(surfaces[0].material->color.r, 0.7354, 0.001); // files hold linear light
    EXPECT_EQ(surfaces[0].material->metallic, 0.25);
    EXPECT_EQ(surfaces[0].material->emission, 0);
    EXPECT_EQ(surfaces[1].material->color, Color(0, 1, 0));
    EXPECT_EQ(surfaces[1].material->emission, 1);
}

TEST(ModelFile, BrokenFilesAreRefused) {
    const auto changed = [](std::string_view part, std::string_view by) {
        std::string text = SHIP;
        text.replace(text.find(part), part.size(), by);
        return glb(text, triangle());
    };
    const std::string cases[] = {
        "",
        "no model at all, but long enough",
        glb(SHIP, triangle()).substr(0, 500),
        glb(SHIP, triangle(3)),                                    // a corner that isn't there
        changed(R"("count": 3, "type": "VEC3")", R"("count": 99999999, "type": "VEC3")"),
        changed(R"("byteOffset": 36, "byteLength": 6)", R"("byteOffset": 4000000, "byteLength": 6)"),
        changed(R"("children": [2, 3])", R"("children": [0])"),    // its own grandmother
        changed(R"("children": [2, 3])", R"("children": [77])"),
    };
    for (const std::string& bytes : cases) EXPECT_EQ(ModelFile::from_bytes(bytes), nullptr) << bytes.substr(0, 400);
    EXPECT_EQ(ModelFile::load("/nowhere.glb"), nullptr);
}
