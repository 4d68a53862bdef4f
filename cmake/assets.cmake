# Puts the text of every shader below a folder into the library, under its file name. The renderer finds there what the
# floors above it bring along.
function(embed_shaders target folder)
  file(GLOB_RECURSE shaders CONFIGURE_DEPENDS ${folder}/*.glsl)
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

# Draws the SVG sheets in a folder into the assets beside the programs: a PNG for each named group, under its name. A
# picture is as wide as its group, or shows the whole square in which the group stands, if squares of so many units are
# given behind the height.
function(draw_sheets target folder height)
  find_program(RSVG_CONVERT rsvg-convert REQUIRED)
  file(GLOB sheets CONFIGURE_DEPENDS ${folder}/*.svg)
  foreach(sheet IN LISTS sheets)
    get_filename_component(name ${sheet} NAME_WE)
    set(done ${CMAKE_BINARY_DIR}/generated/${name}.drawn)
    add_custom_command(
      OUTPUT ${done}
      COMMAND ${CMAKE_COMMAND} -DCONVERTER=${RSVG_CONVERT} -DSHEET=${sheet} -DFOLDER=${CMAKE_BINARY_DIR}/${folder}
              -DHEIGHT=${height} -DSQUARE=${ARGV3} -DDONE=${done} -P ${CMAKE_SOURCE_DIR}/cmake/draw_sheet.cmake
      DEPENDS ${sheet} ${CMAKE_SOURCE_DIR}/cmake/draw_sheet.cmake
      COMMENT "Drawing ${folder}/${name}.svg"
      VERBATIM)
    list(APPEND all_done ${done})
  endforeach()
  string(MAKE_C_IDENTIFIER ${folder} pictures)
  add_custom_target(${pictures} DEPENDS ${all_done})
  add_dependencies(${target} ${pictures})
endfunction()

# Draws every hull from its model into the icons beside the programs, again whenever one of these files changes.
function(draw_hulls)
  file(GLOB sources CONFIGURE_DEPENDS ${ARGN})
  set(done ${CMAKE_BINARY_DIR}/generated/hulls.drawn)
  add_custom_command(
    OUTPUT ${done}
    COMMAND draw_hulls ${CMAKE_BINARY_DIR}/assets/icons
    COMMAND ${CMAKE_COMMAND} -E touch ${done}
    DEPENDS ${sources}
    COMMENT "Drawing the hulls"
    VERBATIM)
  add_custom_target(hull_pictures DEPENDS ${done})
endfunction()
