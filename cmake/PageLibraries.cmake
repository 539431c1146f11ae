# What `tools/install-packages page` has made ready for programs in a browser.
set(page_tools /opt/brakmoor-page)
function(add_page_library name file)
  add_library(${name} STATIC IMPORTED)
  set_target_properties(${name} PROPERTIES IMPORTED_LOCATION ${page_tools}/lib/${file}
                                           INTERFACE_INCLUDE_DIRECTORIES "${page_tools}/include;${ARGN}")
endfunction()
add_page_library(pugixml::pugixml libpugixml.a)
add_page_library(zstd libzstd.a)
add_page_library(Freetype::Freetype libfreetype.a ${page_tools}/include/freetype2)
add_page_library(harfbuzz libharfbuzz.a ${page_tools}/include/harfbuzz)
add_page_library(opus libopus.a ${page_tools}/include/opus)
find_package(Threads REQUIRED)
set(machine_libraries "")

add_compile_options(-fwasm-exceptions)
add_link_options(-fwasm-exceptions)
