# The game as a web page, in build/page/site.
set(site ${CMAKE_BINARY_DIR}/site)
add_executable(page tools/brakmoor/page/main.cpp tools/brakmoor/page/Witness.cpp)
target_include_directories(page PRIVATE ${CMAKE_SOURCE_DIR})
target_link_libraries(page PRIVATE ${FLOORS} platform)
set_target_properties(page PROPERTIES OUTPUT_NAME brakmoor RUNTIME_OUTPUT_DIRECTORY ${site})
target_link_options(page PRIVATE
  -sALLOW_MEMORY_GROWTH -sINITIAL_MEMORY=64MB -sSTACK_SIZE=2MB -sMIN_WEBGL_VERSION=2 -sMAX_WEBGL_VERSION=2
  -sEXPORTED_FUNCTIONS=_main,_malloc,_free -sEXPORTED_RUNTIME_METHODS=stringToNewUTF8 -lhtml5
  "SHELL:--preload-file ${CMAKE_SOURCE_DIR}/assets@/assets" "SHELL:--preload-file ${CMAKE_SOURCE_DIR}/build/baked@/baked"
  "SHELL:--preload-file /usr/share/fonts/opentype/league-spartan")
file(COPY tools/brakmoor/page/ DESTINATION ${site} FILES_MATCHING REGEX "\\.(html|css|js|json|svg|png)$")
