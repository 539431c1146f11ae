# The code stands on floors: folders of src/ that include only the floors below them. See src/README.md.
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
find_package(Threads REQUIRED)

set(FLOORS "" CACHE INTERNAL "")

# All sources below src/NAME, and their tests below tests/NAME as the program test_NAME.
# EXCLUDE: folders below it that are floors of their own. LINK: libraries it needs. ASIDE: the floors above do not
# stand on it; programs that want it link it by name. TARGET: another name for the library.
function(add_floor name)
  cmake_parse_arguments(ARG "ASIDE" "TARGET" "EXCLUDE;LINK" ${ARGN})
  string(REPLACE "/" "_" target ${name})
  if(ARG_TARGET)
    set(target ${ARG_TARGET})
  endif()
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${name}/*.cpp)
  file(GLOB_RECURSE tests CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${name}/*.cpp)
  foreach(folder ${ARG_EXCLUDE})
    list(FILTER sources EXCLUDE REGEX "/src/${name}/${folder}/")
    list(FILTER tests EXCLUDE REGEX "/tests/${name}/${folder}/")
  endforeach()
  add_library(${target} OBJECT ${sources})
  target_include_directories(${target} PUBLIC ${CMAKE_SOURCE_DIR}/src)
  target_link_libraries(${target} PUBLIC ${FLOORS} ${ARG_LINK} Threads::Threads)
  set(aside ${target})
  if(NOT ARG_ASIDE)
    set(aside "")
    set(FLOORS ${FLOORS} ${target} CACHE INTERNAL "")
  endif()
  if(tests)
    add_program(test_${target} ${tests})
    target_include_directories(test_${target} PRIVATE ${CMAKE_SOURCE_DIR}/tests)
    target_link_libraries(test_${target} PRIVATE ${aside} GTest::gtest_main)
    add_test(NAME ${target} COMMAND test_${target} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
  endif()
endfunction()

# A program on top of all floors that exist so far. It finds the baked assets in place.
function(add_program name)
  add_executable(${name} ${ARGN})
  target_link_libraries(${name} PRIVATE ${FLOORS})
  add_dependencies(${name} assets)
endfunction()
