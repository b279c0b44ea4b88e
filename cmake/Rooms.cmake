# The house of the game, from the ground up. A room sees its own floor and all below it; who needs
# something from above gets it brought (docs/architecture.md).
set(game_floors
  "library"
  "framework"
  "sound model"
  "net"
  "screens"
  "game mechanics levels presentation player"
  "story"
  "services"
  "economy"
  "liveops"
  "developer"
  "hub")
string(REPLACE " " ";" game_rooms "${game_floors}")

# A room is a folder of src/. It becomes an object library, so that types which only content names
# are linked too.
#
#   room(levels WITHOUT levels/deal PACKAGES fmt ROOMS engine deal NEIGHBOURS game mechanics)
#
# PACKAGES are pkg-config names; ROOMS are the rooms that it includes headers of, NEIGHBOURS those of
# them that include its own as well. The compiler finds no others.
function(room name)
  cmake_parse_arguments(PARSE_ARGV 1 room "" "FOLDER;WITHOUT"
    "PACKAGES;ROOMS;NEIGHBOURS;LIBRARIES")
  if(NOT room_FOLDER)
    set(room_FOLDER ${name})
  endif()
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${room_FOLDER}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")  # a program's own file
  if(room_WITHOUT)
    list(FILTER sources EXCLUDE REGEX "/src/${room_WITHOUT}/")
  endif()
  if(sources)
    add_library(${name} OBJECT ${sources})
    set(scope PUBLIC)
  else()
    add_library(${name} INTERFACE)
    set(scope INTERFACE)
  endif()
  # What others see of a room is a folder that holds a link to it and nothing else.
  set(views ${CMAKE_BINARY_DIR}/rooms)
  cmake_path(GET room_FOLDER PARENT_PATH above)
  file(MAKE_DIRECTORY ${views}/${name}/${above})
  file(CREATE_LINK ${CMAKE_SOURCE_DIR}/src/${room_FOLDER} ${views}/${name}/${room_FOLDER} SYMBOLIC)
  foreach(visible IN ITEMS ${name} LISTS room_NEIGHBOURS)
    target_include_directories(${name} ${scope} ${views}/${visible})
  endforeach()
  foreach(package IN LISTS room_PACKAGES)
    if(NOT TARGET PkgConfig::${package})
      pkg_check_modules(${package} REQUIRED IMPORTED_TARGET GLOBAL ${package})
    endif()
    target_link_libraries(${name} ${scope} PkgConfig::${package})
  endforeach()
  target_link_libraries(${name} ${scope} ${room_ROOMS} ${room_LIBRARIES})
endfunction()

# An object library hands on its headers, but its objects only to whoever names it: a program names
# its rooms here and gets the rooms that those need, too.
function(link_rooms program)
  set(open ${ARGN})
  set(rooms)
  while(open)
    list(POP_FRONT open next)
    if(next IN_LIST rooms OR next MATCHES "::" OR NOT TARGET ${next})
      continue()
    endif()
    list(APPEND rooms ${next})
    get_target_property(needs ${next} INTERFACE_LINK_LIBRARIES)
    if(needs)
      list(APPEND open ${needs})
    endif()
  endwhile()
  if(engine IN_LIST rooms)
    # Where several rooms hold a copy of the same inline function, the linker takes the first. With
    # sanitizers only the engine's are optimised, and tests take half as long.
    list(REMOVE_ITEM rooms engine)
    list(PREPEND rooms engine)
  endif()
  target_link_libraries(${program} PRIVATE ${rooms})
  if(SANITIZE)
    target_sources(${program} PRIVATE ${CMAKE_SOURCE_DIR}/cmake/sanitizers.cpp)
  endif()
endfunction()

# A program that runs the game, with the project's content and the pictures that are made from it.
function(game_program name)
  add_executable(${name} ${ARGN})
  target_compile_definitions(${name} PRIVATE CONTENT_FOLDER="${CMAKE_SOURCE_DIR}/content"
    MADE_CONTENT_FOLDER="${CMAKE_BINARY_DIR}/content")
  link_rooms(${name} ${game_rooms} solo)
  add_dependencies(${name} art)
endfunction()

# All files below tests/FOLDER in one program, one CTest entry for each test case.
function(room_tests folder)
  cmake_parse_arguments(PARSE_ARGV 1 tests "" "" "ROOMS")
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${folder}/*.cpp)
  if(NOT sources)
    return()
  endif()
  string(REPLACE "/" "-" name ${folder}-tests)
  add_executable(${name} ${sources})
  target_include_directories(${name} PRIVATE ${CMAKE_SOURCE_DIR}/tests)
  target_compile_definitions(${name} PRIVATE PROJECT_FOLDER="${CMAKE_SOURCE_DIR}")
  target_compile_options(${name} PRIVATE -O0)  # the rooms are fast, tests shall build fast
  target_link_libraries(${name} PRIVATE test-main)
  link_rooms(${name} ${tests_ROOMS})
  # A name that CTest can't hand on would run no test and pass.
  doctest_discover_tests(${name} TEST_PREFIX "${folder}: " WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
    PROPERTIES TIMEOUT 600 FAIL_REGULAR_EXPRESSION "test cases: +0 ")
  add_dependencies(tests ${name})
endfunction()
