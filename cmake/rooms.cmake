cmake_minimum_required(VERSION 3.25)
# The rooms of a FLOOR, lowest first: a source includes its own and those before it. What lies beside the rooms is the
# floor's table of contents. Any source may include it; its sources conduct the rooms and include them all, its headers
# only the first room. Folders APART may include everything, and be included. This fails with the names of those that
# don't keep to it.
get_filename_component(floor ${FLOOR} NAME)

# Whether the sources include any room of the list.
function(forbid above)
  foreach(source IN LISTS ARGN)
    file(STRINGS ${source} includes REGEX "^#include \"${floor}/.*/")
    foreach(include IN LISTS includes)
      string(REGEX REPLACE "^#include \"${floor}/([^/]*)/.*" "\\1" included ${include})
      if(included IN_LIST above OR NOT included IN_LIST known)
        message(SEND_ERROR "${source}: ${include}")
      endif()
    endforeach()
  endforeach()
endfunction()

set(known ${ROOMS} ${APART})
set(above ${ROOMS})
foreach(room IN LISTS ROOMS)
  list(POP_FRONT above)
  file(GLOB_RECURSE sources ${FLOOR}/${room}/*.h ${FLOOR}/${room}/*.cpp)
  forbid("${above}" ${sources})
endforeach()

set(above ${ROOMS})
list(POP_FRONT above)
file(GLOB headers ${FLOOR}/*.h)
forbid("${above}" ${headers})
