/*
 * These tests read a small binary model from memory and look at the node tree that it makes. A
 * file is parsed once by from_bytes, then make() gives a new tree on each call, whose nodes refer
 * to the same meshes. Parsing answers damaged input with null, and the last case goes through
 * several ways to damage a file.
 */
#include "engine/render/model_file.h"

#include <gmock/gmock.h>

#include "tests/engine/render/small_model.h"

using namespace kt;

TEST(ModelFile, EveryUseIsATreeOfItsOwnWithSharedMeshes) {
    const auto file = ModelFile::from_bytes(glb(SHIP, triangle()));
    ASSERT_TRUE(file);
    const auto one = file->make(), other = file->make();
    const auto* ship = one->find("Ship")->as<ModelNode>();
    // Both trees point to one mesh, so further uses of a model cost nodes but no geometry.
    EXPECT_EQ(ship->mesh, other->find("Ship")->as<ModelNode>()->mesh);
    EXPECT_EQ(ship->mesh->bounds().max, Vec3(4, 2, 0));
    EXPECT_GT(ship->mesh->geometry().vertices[0].normal, 0u); // made, as the file has none

    const auto* left = one->find("EngineGlow_L")->as<ModelNode>();
    const auto* right = one->find("EngineGlow_R")->as<ModelNode>();
    EXPECT_EQ(left->parent()->name, "Mount");
    EXPECT_LT(distance(left->to_global({0, 0, 1}), {2, 0, 2}), 1e-6);
    EXPECT_EQ(right->position(), Vec3(5, 6, 7));
    // From its position (5, 6, 7) the corner (1, 1, 1) is moved on by (-1, 3, 1). That is longer
    // than the corner itself, so more than a place and a turn has to be read.
    EXPECT_LT(distance(right->local_transform() * glm::dvec4(1, 1, 1, 1), {4, 9, 8}), 1e-6);
}

TEST(ModelFile, MaterialsKeepTheirNamesAndLooks) {
    const auto model = ModelFile::from_bytes(glb(SHIP, triangle()))->make();
    const auto& surfaces = model->find("Ship")->as<ModelNode>()->mesh->geometry().surfaces;
    ASSERT_EQ(surfaces.size(), 2);
    EXPECT_EQ(surfaces[0].material->name, "HullPlate");
    // Linear 0.5 becomes 0.7354 on the curve of sRGB.
    EXPECT_NEAR(surfaces[0].material->color.r, 0.7354, 0.001); // files hold linear light
    EXPECT_EQ(surfaces[0].material->metallic, 0.25);
    EXPECT_EQ(surfaces[0].material->emission, 0);
    EXPECT_EQ(surfaces[1].material->color, Color(0, 1, 0));
    EXPECT_EQ(surfaces[1].material->emission, 1);
}

TEST(ModelFile, BrokenFilesAreRefused) {
    const auto changed = [](std::string_view part, std::string_view by) {
        std::string text = SHIP;
        // Should the part not occur in the text, replace() throws, so a case can't pass with an
        // unchanged file. The container is built afterwards and fits the new text.
        text.replace(text.find(part), part.size(), by);
        return glb(text, triangle());
    };
    // Each entry breaks one thing: no data, another kind of data, a file cut short, an index
    // without a corner, sizes and offsets beyond the data, a node below itself and a child that
    // doesn't exist. Following that loop of nodes unchecked would never end.
    const std::string cases[] = {
        "",
        "no model at all, but long enough",
        glb(SHIP, triangle()).substr(0, 500),
        glb(SHIP, triangle(3)), // a corner that isn't there
        changed(R"("count": 3, "type": "VEC3")", R"("count": 99999999, "type": "VEC3")"),
        changed(R"("byteOffset": 36, "byteLength": 6)", R"("byteOffset": 4000000, "byteLength": 6)"),
        changed(R"("children": [2, 3])", R"("children": [0])"), // its own grandmother
        changed(R"("children": [2, 3])", R"("children": [77])"),
    };
    for (const std::string& bytes : cases) EXPECT_EQ(ModelFile::from_bytes(bytes), nullptr) << bytes.substr(0, 400);
    EXPECT_EQ(ModelFile::load("/nowhere.glb"), nullptr);
}
