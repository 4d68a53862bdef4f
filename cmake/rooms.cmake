cmake_minimum_required(VERSION 3.25)
# The rooms of the running game, lowest first: a source includes its own and those before it. What lies beside the rooms
# is the game's table of contents. Any source may include it; its sources conduct the rooms and include them all, its
# headers only `core`. This fails with the names of those that don't keep to it.
set(rooms core sites fitting missions fleet people trade structures raids)

# Whether the sources include any room of the list.
function(forbid above)
  foreach(source IN LISTS ARGN)
    file(STRINGS ${source} includes REGEX "^#include \"game/.*/")
    foreach(include IN LISTS includes)
      string(REGEX REPLACE "^#include \"game/([^/]*)/.*" "\\1" included ${include})
      if(included IN_LIST above OR NOT included IN_LIST rooms)
        message(SEND_ERROR "${source}: ${include}")
      endif()
    endforeach()
  endforeach()
endfunction()

set(above ${rooms})
foreach(room IN LISTS rooms)
  list(POP_FRONT above)
  file(GLOB_RECURSE sources ${GAME}/${room}/*.h ${GAME}/${room}/*.cpp)
  forbid("${above}" ${sources})
endforeach()

list(REMOVE_ITEM rooms core)
file(GLOB headers ${GAME}/*.h)
set(above ${rooms})
list(APPEND rooms core)
forbid("${above}" ${headers})
