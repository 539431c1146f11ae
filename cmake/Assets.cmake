# Pictures and sounds are baked from the text in assets/, once for all presets. Only what changed is made again.
pkg_check_modules(RSVG REQUIRED IMPORTED_TARGET librsvg-2.0)
file(GLOB sources CONFIGURE_DEPENDS tools/bake/*.cpp)
add_executable(bake ${sources})
target_include_directories(bake PRIVATE tools)
target_link_libraries(bake PRIVATE engine foundation PkgConfig::RSVG)
file(MAKE_DIRECTORY ${CMAKE_SOURCE_DIR}/build/baked)
add_custom_target(assets ALL COMMAND bake COMMENT "Baking assets" VERBATIM)

# Contact sheets for those who draw and animate; see tools/sheet/main.cpp.
file(GLOB sources CONFIGURE_DEPENDS tools/sheet/*.cpp)
add_executable(sheet ${sources})
target_include_directories(sheet PRIVATE tools)
target_link_libraries(sheet PRIVATE engine foundation PkgConfig::RSVG)
add_dependencies(sheet assets)
