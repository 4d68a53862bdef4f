#pragma once

#include <cstdint>
#include <string>

// A model file that a test makes.

inline std::string number(uint32_t value) { return {reinterpret_cast<const char*>(&value), 4}; }

// The one-file form: a text part and a part of plain bytes, each with its length and filled up to whole words.
inline std::string glb(std::string text, std::string bytes) {
    text.resize((text.size() + 3) / 4 * 4, ' ');
    bytes.resize((bytes.size() + 3) / 4 * 4, 0);
    const std::string first = number(text.size()) + "JSON" + text, second = number(bytes.size()) + "BIN" + '\0' + bytes;
    return "glTF" + number(2) + number(12 + first.size() + second.size()) + first + second;
}

// A ship of one triangle with two engines below a turned mount.
inline const char* const SHIP = R"({"asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": [0]}],
"nodes": [{"name": "Ship", "mesh": 0, "children": [1]},
          {"name": "Mount", "translation": [0, 0, 2], "rotation": [0, 0.7071068, 0, 0.7071068], "children": [2, 3]},
          {"name": "EngineGlow_L", "mesh": 0, "scale": [1, 1, 2]},
          {"name": "EngineGlow_R", "mesh": 0, "matrix": [-1,0,0,0, 0,3,0,0, 0,0,1,0, 5,6,7,1]}],
"meshes": [{"primitives": [{"attributes": {"POSITION": 0}, "indices": 1, "material": 0},
                           {"attributes": {"POSITION": 0}, "indices": 1, "material": 1}]}],
"materials": [{"name": "HullPlate",
               "pbrMetallicRoughness": {"baseColorFactor": [0.5, 0, 1, 1], "metallicFactor": 0.25}},
              {"name": "Lamp", "emissiveFactor": [0, 1, 0]}],
"accessors": [{"bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3", "min": [0,0,0], "max": [4,2,0]},
              {"bufferView": 1, "componentType": 5123, "count": 3, "type": "SCALAR"}],
"bufferViews": [{"buffer": 0, "byteLength": 36}, {"buffer": 0, "byteOffset": 36, "byteLength": 6}],
"buffers": [{"byteLength": 44}]})";

inline std::string triangle(uint16_t last_index = 2) {
    const float corners[9] = {0, 0, 0, 4, 0, 0, 0, 2, 0};
    const uint16_t indices[3] = {0, 1, last_index};
    std::string bytes(reinterpret_cast<const char*>(corners), sizeof corners);
    return bytes.append(reinterpret_cast<const char*>(indices), sizeof indices);
}
