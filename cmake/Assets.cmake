# Pictures and sounds are baked from the text in assets/, once for all presets. Only what changed is made again.
pkg_check_modules(RSVG REQUIRED IMPORTED_TARGET librsvg-2.0)
pkg_check_modules(FLUIDSYNTH REQUIRED IMPORTED_TARGET fluidsynth)
file(GLOB sources CONFIGURE_DEPENDS tools/bake/*.cpp)
list(FILTER sources EXCLUDE REGEX /main.cpp)
add_library(bakers OBJECT ${sources})
target_include_directories(bakers PUBLIC tools)
target_link_libraries(bakers PUBLIC engine_base engine names PkgConfig::RSVG PkgConfig::FLUIDSYNTH)
add_executable(bake tools/bake/main.cpp)
target_link_libraries(bake PRIVATE bakers engine_base engine names)
file(MAKE_DIRECTORY ${CMAKE_SOURCE_DIR}/build/baked)
# A program is linked when its assets are there; it is compiled meanwhile, and linked again by no later bake.
add_custom_target(assets ALL COMMAND bake COMMAND sh -c "test -e \"$0\" || touch \"$0\"" ${baked} BYPRODUCTS ${baked}
                  COMMENT "Baking assets" VERBATIM)

# Contact sheets for those who draw and animate; see tools/sheet/main.cpp.
file(GLOB sources CONFIGURE_DEPENDS tools/sheet/*.cpp)
add_executable(sheet ${sources})
target_include_directories(sheet PRIVATE tools)
target_link_libraries(sheet PRIVATE bakers engine_base engine names PkgConfig::RSVG)
add_dependencies(sheet assets)

file(GLOB sources CONFIGURE_DEPENDS tests/bake/*.cpp)
add_executable(test_bake ${sources})
target_link_libraries(test_bake PRIVATE bakers engine_base engine names test_main)
add_test(NAME bake COMMAND test_bake)
