# The installed game, moved elsewhere and started from another folder, plays the beginning of a battle.
set(place ${BUILD}/installed)
file(REMOVE_RECURSE ${place})
execute_process(COMMAND ${CMAKE_COMMAND} --install ${BUILD} --prefix ${place}/first OUTPUT_QUIET
                COMMAND_ERROR_IS_FATAL ANY)
file(RENAME ${place}/first "${place}/moved here")
execute_process(COMMAND "${place}/moved here/brakmoor" --no-window --scene GameScene --at 8 --seed 1
                WORKING_DIRECTORY / RESULT_VARIABLE result ERROR_VARIABLE complaints)
file(REMOVE_RECURSE ${place})
if(NOT result EQUAL 0 OR complaints)
  message(FATAL_ERROR "The installed game ends with ${result}: ${complaints}")
endif()
