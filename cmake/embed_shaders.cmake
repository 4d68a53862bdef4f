# Writes a source file that holds the shaders' texts: shader_text("sky.glsl").
set(body "")
foreach(file IN LISTS SHADERS)
  get_filename_component(name ${file} NAME)
  file(READ ${file} text)
  string(APPEND body "    if (name == \"${name}\") return R\"glsl(${text})glsl\";\n")
endforeach()
file(WRITE ${OUT} "#include \"engine/render/shader_texts.h\"\n
std::string_view kt::shader_text([[maybe_unused]] std::string_view name) {\n${body}    return {};\n}\n")
