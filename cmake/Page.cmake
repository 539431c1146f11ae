# The game as a web page. The program is made here; `pack`, which the release preset builds, turns it and all that it reads
# into build/page/site.
set(program ${CMAKE_BINARY_DIR}/program)
file(GLOB sources CONFIGURE_DEPENDS tools/brakmoor/page/*.cpp)
add_executable(page ${sources})
target_include_directories(page PRIVATE ${CMAKE_SOURCE_DIR})
target_link_libraries(page PRIVATE ${FLOORS} platform)
set_target_properties(page PROPERTIES OUTPUT_NAME brakmoor RUNTIME_OUTPUT_DIRECTORY ${program})
target_link_options(page PRIVATE
  -sALLOW_MEMORY_GROWTH -sINITIAL_MEMORY=64MB -sSTACK_SIZE=2MB -sMIN_WEBGL_VERSION=2 -sMAX_WEBGL_VERSION=2
  -sDYNAMIC_EXECUTION=0 -sFORCE_FILESYSTEM -sEXPORTED_FUNCTIONS=_main,_malloc,_free
  -sEXPORTED_RUNTIME_METHODS=stringToNewUTF8,FS,addRunDependency,removeRunDependency -lhtml5)

# What the page needs before the program is there has files of its own; the program brings the rest. Some of them are one
# file, since each is asked for.
file(GLOB scripts CONFIGURE_DEPENDS src/platform/browser/*.js)
set(early_scripts ${scripts})
list(FILTER early_scripts INCLUDE REGEX "/(Notices|Pieces|Versions|Turns|Saves|Arrivals|Files)\\.js$")
list(REMOVE_ITEM scripts ${early_scripts})
set(browser ${CMAKE_SOURCE_DIR}/src/platform/browser)
set(saves ${browser}/Pieces.js ${browser}/Versions.js ${browser}/Turns.js ${browser}/Saves.js)
set(files ${browser}/Arrivals.js ${browser}/Files.js)
list(TRANSFORM scripts PREPEND --pre-js= OUTPUT_VARIABLE options)
target_link_options(page PRIVATE ${options})
set_target_properties(page PROPERTIES LINK_DEPENDS "${scripts}")

file(GLOB page_files CONFIGURE_DEPENDS tools/brakmoor/page/*)
list(FILTER page_files EXCLUDE REGEX "\\.(cpp|h)$")
add_custom_target(site ALL
  COMMAND ${CMAKE_COMMAND} -E cat ${saves} > ${program}/Saves.js
  COMMAND ${CMAKE_COMMAND} -E cat ${files} > ${program}/Files.js
  COMMAND ${CMAKE_SOURCE_DIR}/build/release/pack ${CMAKE_BINARY_DIR}/site ${program}/brakmoor.js ${program}/brakmoor.wasm
          ${page_files} ${browser}/Notices.js ${program}/Saves.js ${program}/Files.js
  COMMENT "Packing the page" VERBATIM)
add_dependencies(site page)
