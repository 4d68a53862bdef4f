/*
 * Turns the bytes of a binary glTF file into a flat list of parts, and that list into a tree of
 * nodes as often as wanted. The library parses the container; the helpers then read numbers,
 * pictures, materials and meshes out of its buffers, and check indices and sizes themselves.
 * Materials come first because surfaces refer to them, then meshes, then the nodes that carry
 * them. A broken mesh or node gives up the whole model, while a picture that can't be read just
 * leaves its place null.
 */
#include "engine/render/model_file.h"

#include <tiny_gltf.h>

#include <cstring>
#include <glm/geometric.hpp>
#include <glm/gtc/packing.hpp>
#include <glm/gtc/type_ptr.hpp>
#include <glm/matrix.hpp>
#include <limits>
#include <span>

#include "engine/render/image.h"
#include "engine/render/mesh_shapes.h"

namespace kt {

namespace {

using Gltf = tinygltf::Model;

// Every number of a file may be wrong. Null outside of the list.
template <class T> const T* find(const std::vector<T>& list, int index) {
    // A negative index turns into a huge unsigned number, so the -1 that stands for "none" fails
    // the same comparison as an index past the end. The result points into the list and lasts only
    // while that list is left alone.
    return static_cast<size_t>(index) < list.size() ? &list[static_cast<size_t>(index)] : nullptr;
}

// The view points into the buffers of `file`, so it must not outlive them.
std::string_view bytes_of(const Gltf& file, int view) {
    const auto* part = find(file.bufferViews, view);
    const auto* buffer = part ? find(file.buffers, part->buffer) : nullptr;
    // The offset is checked before it is subtracted, and the two are never added, since a sum of
    // huge numbers could wrap round and pass.
    if (!buffer || part->byteOffset > buffer->data.size() || part->byteLength > buffer->data.size() - part->byteOffset)
        return {};
    return {reinterpret_cast<const char*>(buffer->data.data()) + part->byteOffset, part->byteLength};
}

double number_at(const char* from, int type, bool is_share) {
    // The argument only tells the type; its value is overwritten. Copying the bytes works at any
    // address, where a cast pointer would need an aligned one.
    const auto read = [&]<class T>(T value) -> double {
        std::memcpy(&value, from, sizeof value);
        // Shares divide by the largest value of their type: an unsigned byte of 255 gives 1. A
        // signed byte of -128 would give -1.008, hence the lower limit.
        return is_share ? std::max(static_cast<double>(value) / std::numeric_limits<T>::max(), -1.0) : value;
    };
    switch (type) {
    case TINYGLTF_COMPONENT_TYPE_BYTE: return read(int8_t());
    case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE: return read(uint8_t());
    case TINYGLTF_COMPONENT_TYPE_SHORT: return read(int16_t());
    case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT: return read(uint16_t());
    case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT: return read(uint32_t());
    case TINYGLTF_COMPONENT_TYPE_FLOAT: return read(float());
    default: return 0;
    }
}

// The first `width` numbers of each element of a list. Empty where there is no such list or it ends too early.
std::vector<double> numbers(const Gltf& file, int accessor, int width) {
    const auto* list = find(file.accessors, accessor);
    const std::string_view bytes = list ? bytes_of(file, list->bufferView) : "";
    // Empty bytes also cover a missing list, so `list` and its view are there from here on. No
    // list can have more elements than bytes, which keeps the product below within bounds.
    if (bytes.empty() || list->count == 0 || list->count > bytes.size() || list->byteOffset > bytes.size()) return {};
    const int step = list->ByteStride(file.bufferViews[static_cast<size_t>(list->bufferView)]);
    const int size = tinygltf::GetComponentSizeInBytes(static_cast<uint32_t>(list->componentType));
    if (step <= 0 || tinygltf::GetNumComponentsInType(static_cast<uint32_t>(list->type)) < width) return {};
    // The last element needs room only for the numbers that are read, not for a full step: 10
    // elements of 3 floats, 32 bytes apart, end at 9 * 32 + 12 = 300.
    if (list->byteOffset + (list->count - 1) * static_cast<size_t>(step) + static_cast<size_t>(size * width) >
        bytes.size())
        return {};
    std::vector<double> result;
    result.reserve(list->count * static_cast<size_t>(width));
    for (size_t i = 0; i < list->count; ++i) {
        const char* element = bytes.data() + list->byteOffset + i * static_cast<size_t>(step);
        for (int k = 0; k < width; ++k)
            result.push_back(number_at(element + k * size, list->componentType, list->normalized));
    }
    return result;
}

// The sRGB curve, straight near black and a power above: 0.5 becomes about 0.735. glTF gives its
// colour factors in linear light.
float to_display(double linear) {
    return static_cast<float>(linear <= 0.0031308 ? linear * 12.92 : 1.055 * std::pow(linear, 1 / 2.4) - 0.055);
}

Color to_color(const std::vector<double>& linear) {
    if (linear.size() < 3) return {};
    // Alpha is no light and stays as it is; colours of three numbers are opaque.
    return {to_display(linear[0]), to_display(linear[1]), to_display(linear[2]), linear.size() > 3 ? linear[3] : 1};
}

std::vector<TextureRef> read_pictures(const Gltf& file) {
    std::vector<TextureRef> pictures;
    for (const tinygltf::Texture& texture : file.textures) {
        const auto* source = find(file.images, texture.source);
        Image image = source ? Image::from_png(bytes_of(file, source->bufferView)) : Image();
        // A picture that failed still takes its place as null, because materials find pictures by
        // their number in the file.
        pictures.push_back(image.empty() ? nullptr : std::make_shared<Texture>(std::move(image), true));
    }
    return pictures;
}

std::vector<MaterialRef> read_materials(const Gltf& file) {
    const std::vector<TextureRef> pictures = read_pictures(file);
    // Gives null both for a material without such a picture and for a number outside of the list.
    const auto picture = [&](int index) { return find(pictures, index) ? *find(pictures, index) : nullptr; };
    std::vector<MaterialRef> materials;
    for (const tinygltf::Material& source : file.materials) {
        const auto& look = source.pbrMetallicRoughness;
        auto material = lit_material(to_color(look.baseColorFactor), look.metallicFactor, look.roughnessFactor);
        material->name = source.name;
        material->texture = picture(look.baseColorTexture.index);
        material->normal_map = picture(source.normalTexture.index);
        material->normal_strength = source.normalTexture.scale;
        if (source.doubleSided) material->faces = Faces::BOTH;
        if (source.alphaMode == "BLEND") material->blend = Blend::MIX;
        const Color glow = to_color(source.emissiveFactor);
        // The glow takes the place of the base colour that was set above. Its strength is 1 unless
        // the extension gives another.
        if (glow.r > 0 || glow.g > 0 || glow.b > 0) {
            material->color = glow;
            material->emission = 1;
            if (const auto more = source.extensions.find("KHR_materials_emissive_strength");
                more != source.extensions.end() && more->second.Has("emissiveStrength"))
                material->emission = more->second.Get("emissiveStrength").GetNumberAsDouble();
        }
        materials.push_back(std::move(material));
    }
    return materials;
}

// Makes smooth normals, for files that have none.
void make_normals(std::span<MeshVertex> vertices, std::span<const uint32_t> indices, uint32_t first) {
    // Indices count from the start of the whole mesh but `vertices` starts at this surface, so
    // `first` is taken off each of them.
    std::vector<Vec3> normals(vertices.size(), Vec3(0));
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
        const auto corner = [&](size_t k) { return position_of(vertices[indices[i + k] - first]); };
        // The cross product is left at its length, twice the triangle's area, so large triangles
        // weigh more in the sum at a shared corner.
        const Vec3 normal = glm::cross(corner(1) - corner(0), corner(2) - corner(0));
        for (size_t k = 0; k < 3; ++k) normals[indices[i + k] - first] += normal;
    }
    for (size_t i = 0; i < vertices.size(); ++i) set_normal(vertices[i], normalized(normals[i]));
}

// Adds one surface; false when it is broken.
bool add_primitive(MeshGeometry& to, const Gltf& file, const tinygltf::Primitive& source, const MaterialRef& material) {
    const auto list = [&](const char* name, int width) {
        const auto found = source.attributes.find(name);
        return found == source.attributes.end() ? std::vector<double>() : numbers(file, found->second, width);
    };
    const auto positions = list("POSITION", 3), normals = list("NORMAL", 3), uv = list("TEXCOORD_0", 2);
    const auto colors = list("COLOR_0", 3);
    const size_t count = positions.size() / 3;
    // Surfaces share one list of vertices, and those of this one start here. Every index of the
    // file is moved up by as much.
    const auto first = static_cast<uint32_t>(to.vertices.size());
    // Lists may be missing or shorter than the positions; what they lack is zero.
    const auto three = [](const std::vector<double>& from, size_t i) {
        return i * 3 + 2 < from.size() ? Vec3(from[i * 3], from[i * 3 + 1], from[i * 3 + 2]) : Vec3(0);
    };
    for (size_t i = 0; i < count; ++i) {
        const Vec2 place = i * 2 + 1 < uv.size() ? Vec2(uv[i * 2], uv[i * 2 + 1]) : Vec2(0);
        MeshVertex& vertex = to.vertices.emplace_back(mesh_vertex(three(positions, i), three(normals, i), place));
        if (colors.empty()) continue;
        const glm::vec3 color(three(colors, i));
        vertex.r = glm::packHalf1x16(color.r), vertex.g = glm::packHalf1x16(color.g);
        vertex.b = glm::packHalf1x16(color.b);
    }
    std::vector<uint32_t> indices;
    // Without indices each three vertices in a row make a triangle. The loop below then finds no
    // list and adds nothing.
    if (source.indices < 0)
        for (uint32_t i = 0; i < count; ++i) indices.push_back(first + i);
    for (const double index : numbers(file, source.indices, 1)) {
        // Written as a negation so that a NaN fails as well. With 24 vertices after 100 earlier
        // ones, 5 becomes 105 and 24 is refused.
        if (!(index >= 0 && index < static_cast<double>(count))) return false;
        indices.push_back(first + static_cast<uint32_t>(index));
    }
    // No indices also means that the positions or the index list couldn't be read. Vertices added
    // so far stay in `to`, so the caller has to drop it after a failure.
    if (indices.empty() || indices.size() % 3 != 0) return false;
    if (normals.empty()) make_normals(std::span(to.vertices).subspan(first), indices, first);
    add_surface(to, indices, material);
    return true;
}

// Null when the mesh is broken.
MeshRef read_mesh(const Gltf& file, const tinygltf::Mesh& source, const std::vector<MaterialRef>& materials) {
    MeshGeometry geometry;
    for (const tinygltf::Primitive& primitive : source.primitives) {
        // Points, lines, strips and fans are passed over without making the mesh broken.
        if (primitive.mode != TINYGLTF_MODE_TRIANGLES) continue;
        const MaterialRef* material = find(materials, primitive.material);
        if (!add_primitive(geometry, file, primitive, material ? *material : nullptr)) return nullptr;
    }
    return Mesh::from_geometry(std::move(geometry));
}

// The parts that a transform was made of; it must not be skewed.
void split(const glm::dmat4& transform, Vec3& position, Quat& orientation, Vec3& scale) {
    glm::dmat3 axes(transform);
    position = Vec3(transform[3]);
    scale = {length(axes[0]), length(axes[1]), length(axes[2])};
    // A rotation can't mirror, so a mirrored transform gets a negative x. Axes scaled by 2, 3 and
    // -4 give the scale (-2, 3, 4) and half a turn around y.
    if (glm::determinant(axes) < 0) scale.x = -scale.x;
    // The quaternion needs axes of length one. A flattened axis is divided by 1 instead of 0.
    for (int i = 0; i < 3; ++i) axes[i] /= scale[i] != 0 ? scale[i] : 1;
    orientation = glm::quat_cast(axes);
}

} // namespace

std::shared_ptr<const ModelFile> ModelFile::load(const Path& file) {
    const auto bytes = read_file(file);
    return bytes ? from_bytes(*bytes) : nullptr;
}

std::shared_ptr<const ModelFile> ModelFile::from_bytes(std::string_view bytes) {
    Gltf file;
    tinygltf::TinyGLTF loader;
    loader.SetFsCallbacks({}); // a model reaches for no other files
    loader.SetImageLoader([](auto...) { return true; }, nullptr); // we read them, with an eye on the limits
    std::string error, warning;
    // The loader takes the length in 32 bits; a longer one would be cut off by the cast.
    if (bytes.size() > std::numeric_limits<uint32_t>::max() ||
        !loader.LoadBinaryFromMemory(&file, &error, &warning, reinterpret_cast<const uint8_t*>(bytes.data()),
                                     static_cast<uint32_t>(bytes.size())))
        return nullptr;
    const std::vector<MaterialRef> materials = read_materials(file);
    std::vector<MeshRef> meshes;
    for (const tinygltf::Mesh& mesh : file.meshes) {
        meshes.push_back(read_mesh(file, mesh, materials));
        if (!meshes.back()) return nullptr;
    }
    // The default scene is -1 when the file names none; then the first one counts.
    const tinygltf::Scene* scene = find(file.scenes, std::max(file.defaultScene, 0));
    if (!scene) return nullptr;

    auto model = std::make_shared<ModelFile>();
    std::vector<int> sources = scene->nodes; // the node of each part, those still to be read included
    std::vector<int> parents(sources.size(), -1);
    // The list grows while it is walked, level by level, so a parent always comes before its
    // children, as `make` needs. If node 0 has the children 1 and 2, and 1 has 3, the parents are
    // -1, 0, 0, 1.
    for (size_t i = 0; i < sources.size(); ++i) {
        const tinygltf::Node* source = find(file.nodes, sources[i]);
        if (!source || i >= file.nodes.size()) return nullptr; // more parts than nodes: they go round in a circle
        Part& part = model->_parts.emplace_back(Part{.name = source->name, .parent = parents[i]});
        if (source->matrix.size() == 16)
            split(glm::make_mat4(source->matrix.data()), part.position, part.orientation, part.scale);
        if (const auto& p = source->translation; p.size() == 3) part.position = {p[0], p[1], p[2]};
        // glTF puts w last, the constructor takes it first.
        if (const auto& q = source->rotation; q.size() == 4) part.orientation = Quat(q[3], q[0], q[1], q[2]);
        if (const auto& s = source->scale; s.size() == 3) part.scale = {s[0], s[1], s[2]};
        if (const MeshRef* mesh = find(meshes, source->mesh)) part.mesh = *mesh;
        sources.insert(sources.end(), source->children.begin(), source->children.end());
        // Only the children just added are new here, so only they get this part as parent.
        parents.resize(sources.size(), static_cast<int>(i));
    }
    return model;
}

std::unique_ptr<Node3D> ModelFile::make() const {
    auto root = std::make_unique<Node3D>();
    std::vector<Node3D*> made;
    for (const Part& part : _parts) {
        // `made` runs in step with `_parts`, and a parent is earlier in the list, so its node
        // exists by now.
        Node3D& above = part.parent < 0 ? *root : *made[static_cast<size_t>(part.parent)];
        Node3D& node = part.mesh ? above.add<ModelNode>(part.mesh) : above.add<Node3D>();
        node.name = part.name;
        node.set_position(part.position);
        node.set_orientation(part.orientation);
        node.set_scale(part.scale);
        made.push_back(&node);
    }
    return root;
}

} // namespace kt
