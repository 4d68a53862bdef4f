# Draws each named group of an SVG sheet as a picture of its own. Needs SHEET, FOLDER, HEIGHT in pixels, and DONE, a file
# that is touched at the end.
file(READ ${SHEET} text)
string(REGEX REPLACE "<defs>.*</defs>" "" text "${text}")
string(REGEX MATCHALL "<g id=\"[A-Za-z0-9_]+\"" groups "${text}")
file(MAKE_DIRECTORY ${FOLDER})
foreach(group IN LISTS groups)
  string(REGEX REPLACE ".*\"(.*)\"" "\\1" name "${group}")
  execute_process(
    COMMAND ${CONVERTER} --export-id=${name} --height=${HEIGHT} --output=${FOLDER}/${name}.png ${SHEET}
    COMMAND_ERROR_IS_FATAL ANY)
endforeach()
file(TOUCH ${DONE})
