# Puts the text of every shader in a folder into the library, under its file name.
function(embed_shaders target folder)
  file(GLOB shaders CONFIGURE_DEPENDS ${folder}/*.glsl)
  set(out ${CMAKE_BINARY_DIR}/generated/shader_texts.cpp)
  add_custom_command(
    OUTPUT ${out}
    COMMAND ${CMAKE_COMMAND} -DOUT=${out} "-DSHADERS=${shaders}" -P ${CMAKE_SOURCE_DIR}/cmake/embed_shaders.cmake
    DEPENDS ${shaders} ${CMAKE_SOURCE_DIR}/cmake/embed_shaders.cmake
    VERBATIM)
  target_sources(${target} PRIVATE ${out})
endfunction()

# Copies fonts of the system into the assets beside the programs, where the game looks for them.
function(copy_fonts)
  foreach(font IN LISTS ARGN)
    find_file(found_${font} ${font} PATHS /usr/share/fonts/truetype PATH_SUFFIXES open-sans dejavu REQUIRED)
    configure_file(${found_${font}} ${CMAKE_BINARY_DIR}/assets/fonts/${font} COPYONLY)
  endforeach()
endfunction()
