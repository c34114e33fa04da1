# A room is one folder of src/. It becomes the static library velkor-<room>, and tests/<room>/ its test program
# <room>-tests. Both appear as soon as their folder holds a .cpp file.

# velkor_room(<row> <room> [libraries that the room's .cpp files use])
function(velkor_room row room)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${room}/*.cpp)
  file(GLOB_RECURSE headers CONFIGURE_DEPENDS ${room}/*.h)
  if(NOT sources)
    return()
  endif()
  add_library(velkor-${room} STATIC ${sources})
  target_sources(velkor-${room} PUBLIC FILE_SET HEADERS BASE_DIRS ${PROJECT_SOURCE_DIR}/src FILES ${headers})
  target_link_libraries(velkor-${room} PUBLIC fmt::fmt PRIVATE ${ARGN})
  target_precompile_headers(velkor-${room} REUSE_FROM velkor-pch)
  set_property(GLOBAL APPEND PROPERTY VELKOR_ROW_${row} velkor-${room})
endfunction()

# Sets <result> to the libraries of all rooms in the rows up to <row>. Rooms of one row may need each other,
# so they are linked side by side; the linker doesn't mind the order.
function(velkor_rows_up_to row result)
  set(libraries)
  foreach(number RANGE ${row} 1 -1)
    get_property(rooms GLOBAL PROPERTY VELKOR_ROW_${number})
    list(APPEND libraries ${rooms})
  endforeach()
  set(${result} ${libraries} PARENT_SCOPE)
endfunction()

# velkor_tests(<row> <rooms>...) makes one test program for each room that has tests.
function(velkor_tests row)
  velkor_rows_up_to(${row} libraries)
  foreach(room ${ARGN})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${room}/*.cpp)
    if(sources)
      add_executable(${room}-tests ${sources})
      target_include_directories(${room}-tests PRIVATE ${PROJECT_SOURCE_DIR}/tests)
      target_link_libraries(${room}-tests PRIVATE ${libraries} GTest::gmock_main)
      target_precompile_headers(${room}-tests REUSE_FROM velkor-pch)
      add_test(NAME ${room} COMMAND ${room}-tests --gtest_brief=1)
    endif()
  endforeach()
endfunction()
