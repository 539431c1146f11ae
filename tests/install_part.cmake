# After ./play there is a game and no service: the game is installed, and who wants the service alone hears why not. All
# of it in a folder with a blank in its name.
set(place "${BUILD}/install part")
set(build "${place}/build/release")
file(REMOVE_RECURSE ${place})
foreach(part CMakeLists.txt assets cmake server src tests tools)
  file(COPY ${SOURCE}/${part} DESTINATION ${place} PATTERN node_modules EXCLUDE)
endforeach()
execute_process(COMMAND ${CMAKE_COMMAND} -S ${place} -B ${build} -G Ninja -D CMAKE_CXX_COMPILER=${COMPILER}
                OUTPUT_QUIET COMMAND_ERROR_IS_FATAL ANY)
# What follows the bake, which would have to be built.
execute_process(COMMAND ${CMAKE_COMMAND} -E create_symlink /bin/true ${build}/bake COMMAND_ERROR_IS_FATAL ANY)
execute_process(COMMAND ninja -C ${build} -t commands assets OUTPUT_VARIABLE commands COMMAND_ERROR_IS_FATAL ANY)
string(REGEX MATCH "[^\n]+\n$" bake "${commands}")
execute_process(COMMAND sh -c "${bake}" COMMAND_ERROR_IS_FATAL ANY)
file(WRITE ${build}/brakmoor "the game")
execute_process(COMMAND ${CMAKE_COMMAND} --install ${build} --prefix ${place}/all OUTPUT_QUIET COMMAND_ERROR_IS_FATAL ANY)
file(READ ${place}/all/brakmoor game)
execute_process(COMMAND ${CMAKE_COMMAND} --install ${build} --prefix ${place}/service --component service OUTPUT_QUIET
                RESULT_VARIABLE result ERROR_VARIABLE complaints)
file(GLOB baked RELATIVE ${place} ${place}/build/baked/*)
file(REMOVE_RECURSE ${place})
if(NOT baked STREQUAL "build/baked/ready")
  message(FATAL_ERROR "The bake ended, and there is \"${baked}\"")
endif()
if(NOT game STREQUAL "the game" OR result EQUAL 0 OR NOT complaints MATCHES "has not been built")
  message(FATAL_ERROR "\"${game}\" was installed; the service ends with ${result}: ${complaints}")
endif()
