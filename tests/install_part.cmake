# After ./play there is a game and no service: the game is installed, and who wants the service alone hears why not.
set(place ${BUILD}/install_part)
file(REMOVE_RECURSE ${place})
execute_process(COMMAND ${CMAKE_COMMAND} -S ${SOURCE} -B ${place}/build -G Ninja -D CMAKE_CXX_COMPILER=${COMPILER}
                OUTPUT_QUIET COMMAND_ERROR_IS_FATAL ANY)
file(WRITE ${place}/build/brakmoor "the game")
execute_process(COMMAND ${CMAKE_COMMAND} --install ${place}/build --prefix ${place}/all OUTPUT_QUIET
                COMMAND_ERROR_IS_FATAL ANY)
file(READ ${place}/all/brakmoor game)
execute_process(COMMAND ${CMAKE_COMMAND} --install ${place}/build --prefix ${place}/service --component service OUTPUT_QUIET
                RESULT_VARIABLE result ERROR_VARIABLE complaints)
file(REMOVE_RECURSE ${place})
if(NOT game STREQUAL "the game" OR result EQUAL 0 OR NOT complaints MATCHES "has not been built")
  message(FATAL_ERROR "\"${game}\" was installed; the service ends with ${result}: ${complaints}")
endif()
