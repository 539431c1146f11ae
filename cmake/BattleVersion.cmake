# Players meet by the version of what decides a battle: its rules, its tables and what two devices say to each other.
# Nobody has to raise it: it is a hash of all that. Comments and indentation don't count.
set(decides
  src/names/* src/design/* src/battle/protocol/* src/battle/model/* src/battle/session/* src/online/wire/*
  src/online/client/PackedCalls* src/online/client/PlaySession* src/online/client/RealtimeService*
  assets/ScriptableObject/* assets/units.csv assets/formations.csv assets/talents.csv assets/battlefield.json)
# Of the tables, those that don't: texts, sounds, prices and gifts.
set(decides_nothing "text|advices|desc_|bot_name|sound|bgm|notification|price|iap|thanks|[Tt]reasure|[Dd]aily|[Aa]chievement")

if(NOT CMAKE_SCRIPT_MODE_FILE)
  list(TRANSFORM decides PREPEND ${CMAKE_SOURCE_DIR}/)
  file(GLOB_RECURSE deciding CONFIGURE_DEPENDS ${decides})
  set(version_source ${CMAKE_BINARY_DIR}/BattleVersion.cpp)
  add_custom_command(OUTPUT ${version_source}
    COMMAND ${CMAKE_COMMAND} -D HOUSE=${CMAKE_SOURCE_DIR} -D RESULT=${version_source} -P ${CMAKE_CURRENT_LIST_FILE}
    DEPENDS ${deciding} ${CMAKE_CURRENT_LIST_FILE} COMMENT "Looking at what decides a battle" VERBATIM)
  target_sources(battle_session PRIVATE ${version_source})
  if(NOT EMSCRIPTEN)
    add_test(NAME battle_version COMMAND ${CMAKE_COMMAND} -D BUILD=${CMAKE_BINARY_DIR} -D SCRIPT=${CMAKE_CURRENT_LIST_FILE}
                                         -P ${CMAKE_SOURCE_DIR}/tests/battle_version.cmake)
  endif()
  return()
endif()

list(TRANSFORM decides PREPEND ${HOUSE}/)
file(GLOB_RECURSE deciding RELATIVE ${HOUSE} ${decides})
list(FILTER deciding INCLUDE REGEX "\\.(cpp|h|def|csv|json)$")
list(FILTER deciding EXCLUDE REGEX "^assets/ScriptableObject/.*(${decides_nothing})")
set(all "")
foreach(name ${deciding})
  file(READ ${HOUSE}/${name} text)
  if(name MATCHES "^src/")
    string(REGEX REPLACE "[ \t\n]+//[^\n]*" "" text "\n${text}")
    string(REGEX REPLACE "[ \t\n]*\n[ \t]*" "\n" text "${text}")
  endif()
  string(SHA256 hash "${text}")
  string(APPEND all "${name} ${hash}\n")
endforeach()
string(SHA256 version "${all}")
string(SUBSTRING ${version} 0 16 version)
set(source "#include \"battle/session/BattleVersion.h\"\n\nconst char* const kBattleVersion = \"${version}\";\n")
set(last "")
if(EXISTS ${RESULT})
  file(READ ${RESULT} last)
endif()
if(NOT source STREQUAL last)
  file(WRITE ${RESULT} "${source}")
endif()
