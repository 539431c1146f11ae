# `cmake --install build/release --prefix DIR` makes a folder of the game, its service and its page, as far as they have
# been built, with all that they read, to be put anywhere. What the bake has read already stays behind.
install(TARGETS brakmoor DESTINATION . OPTIONAL)
install(DIRECTORY assets DESTINATION . PATTERN drawings EXCLUDE PATTERN music EXCLUDE PATTERN sounds EXCLUDE
                                       PATTERN README.md EXCLUDE)
install(FILES /usr/share/fonts/opentype/league-spartan/LeagueSpartan-Black.otf DESTINATION assets/fonts)
install(FILES /usr/share/doc/fonts-league-spartan/copyright DESTINATION assets/fonts)
install(DIRECTORY build/baked DESTINATION . PATTERN baked.txt EXCLUDE)
install(SCRIPT cmake/InstallPage.cmake COMPONENT service)
add_test(NAME install_page COMMAND ${CMAKE_COMMAND} -D BUILD=${CMAKE_BINARY_DIR}
                                   -D SCRIPT=${CMAKE_SOURCE_DIR}/cmake/InstallPage.cmake
                                   -P ${CMAKE_SOURCE_DIR}/tests/install_page.cmake)
add_test(NAME install COMMAND ${CMAKE_COMMAND} -D BUILD=${CMAKE_BINARY_DIR} -P ${CMAKE_SOURCE_DIR}/tests/install.cmake)
add_test(NAME install_part COMMAND ${CMAKE_COMMAND} -D BUILD=${CMAKE_BINARY_DIR} -D SOURCE=${CMAKE_SOURCE_DIR}
                                   -D COMPILER=${CMAKE_CXX_COMPILER} -P ${CMAKE_SOURCE_DIR}/tests/install_part.cmake)
