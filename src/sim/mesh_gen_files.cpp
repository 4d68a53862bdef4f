/*
 * Makes models from files and dresses them in the materials that the rest of the game uses.
 * load_glb reads a file at its first request, makes a new model from it each time and walks its
 * nodes to mark engines and replace materials. load_place and asteroid_mesh build on that. They
 * all share the one Files object until forget_files empties it, and all of them give null when
 * there is no file to be had.
 */
#include <map>
#include <optional>
#include <unordered_map>

#include "engine/base/files.h"
#include "engine/base/text.h"
#include "engine/render/image.h"
#include "engine/render/model_file.h"
#include "sim/effects.h"
#include "sim/mesh_gen.h"

// Models from the assets. What was read once is kept, and so is what was looked for in vain.
namespace kt {

namespace {

struct Files {
    std::unordered_map<std::string, std::shared_ptr<const ModelFile>> models;
    // The keys are addresses of materials, so this has to be emptied together with the models that
    // they come from.
    std::map<std::pair<const Material*, bool>, MaterialRef> dressed; // by the file's own, and whether it is an engine's
    std::optional<std::vector<MeshRef>> rocks;
    std::optional<TextureRef> plates, plate_normals;
};
Files& files() {
    static Files files;
    return files;
}

// An empty optional means not tried yet, one that holds null means tried and failed, so a missing
// picture is looked for once.
const TextureRef& picture(std::optional<TextureRef>& kept, std::string_view name) {
    if (!kept) kept = Texture::load(asset_file(name), true);
    return *kept;
}

// Engines and lamps glow as all others do; what is made of metal gets plates.
MaterialRef dress(const Material& source, bool engine) {
    if (engine) return Effects::additive(source.color, 1.1);
    if (source.emission > 0) return MeshGen::glow(source.color, 1.6);
    // A copy, because the source belongs to the file and is the key under which the result is
    // kept.
    auto material = std::make_shared<Material>(source);
    const auto is = [&](std::string_view what) { return source.name.starts_with(what); };
    if (!is("Hull") && !is("Trim") && !is("Metal") && !is("Panel")) return material;
    const TextureRef& plates = picture(files().plates, "assets/textures/hull_albedo.png");
    if (!plates) return material;
    material->texture = plates;
    material->normal_map = picture(files().plate_normals, "assets/textures/hull_normal.png");
    material->normal_strength = 0.7;
    material->tiling = is("Hull") ? 0.1 : 0.25;
    return material;
}

void dress(Node3D& model, Node& node) {
    for (const auto& child : node.children()) dress(model, *child);
    const bool engine = node.name.starts_with("EngineGlow");
    if (auto* part = engine ? node.as<Node3D>() : nullptr) {
        model.mark(ModelMeta::ENGINES, *part);
        model.mark(ModelMeta::PLUME, *part);
    }
    auto* shape = node.as<ModelNode>();
    if (!shape || !shape->mesh) return;
    for (const auto& surface : shape->mesh->geometry().surfaces) {
        if (!surface.material || !surface.material->lit) continue;
        // An engine and another part may share a material and still need different ones, hence the
        // flag in the key.
        MaterialRef& dressed = files().dressed[{surface.material.get(), engine}];
        if (!dressed) dressed = dress(*surface.material, engine);
        // Surfaces may come in any order, so the list only grows. Number 2 in an empty list makes
        // three entries, and those not dressed stay empty.
        shape->surfaces.resize(std::max(shape->surfaces.size(), static_cast<size_t>(surface.number) + 1));
        shape->surfaces[static_cast<size_t>(surface.number)] = dressed;
    }
}

const ModelNode* first_mesh(const Node& node) {
    const auto* shape = node.as<ModelNode>();
    if (shape && shape->mesh) return shape;
    for (const auto& child : node.children())
        if (const ModelNode* found = first_mesh(*child)) return found;
    return nullptr;
}

std::vector<MeshRef> read_rocks() {
    std::vector<MeshRef> rocks;
    for (int i = 0; i < 6; ++i) {
        const MeshGen::Model model = MeshGen::load_glb(strf("asteroid_%d", i));
        // Ends at the first number without a file, so the files must be numbered from 0 without
        // gaps.
        if (!model) break;
        if (const ModelNode* rock = first_mesh(*model)) rocks.push_back(Mesh::centered(rock->mesh));
    }
    return rocks;
}

} // namespace

MeshGen::Model MeshGen::load_glb(std::string_view name) {
    const std::string path = strf("assets/models/%s.glb", name);
    const auto [known, is_new] = files().models.try_emplace(path);
    // A failed load leaves null in the map, and later calls stop at the check below without
    // reading again.
    if (is_new) known->second = ModelFile::load(asset_file(path));
    if (!known->second) return nullptr;
    Model model = known->second->make();
    dress(*model, *model);
    return model;
}

MeshGen::Model MeshGen::load_place(std::string_view name) {
    Model file = load_glb(name);
    if (!file) return nullptr;
    Node* found = file->find("Ring");
    auto* ring = found ? found->as<Node3D>() : nullptr;
    // Without a usable node of that name the whole model counts as the ring, so the mark is there
    // in either case.
    file->mark(ModelMeta::RING, ring ? *ring : *file);
    return file;
}

MeshRef MeshGen::asteroid_mesh(uint32_t seed) {
    auto& rocks = files().rocks;
    if (!rocks) rocks = read_rocks();
    // With six rocks, seed 8 gives rock 2. The empty list has to be caught first, as a remainder
    // by 0 is undefined.
    return rocks->empty() ? nullptr : (*rocks)[seed % rocks->size()];
}

void MeshGen::forget_files() { files() = {}; }

} // namespace kt
