# A room is one folder of src/. It becomes the static library velkor-<room>, and tests/<room>/ its test program
# <room>-tests. Both appear as soon as their folder holds a .cpp file.

# velkor_room(<row> <room> [libraries that the room's .cpp files use])
function(velkor_room row room)
  set_property(GLOBAL APPEND PROPERTY VELKOR_ROOMS ${room})
  set_property(GLOBAL PROPERTY VELKOR_ROW_OF_${room} ${row})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${room}/*.cpp)
  file(GLOB_RECURSE headers CONFIGURE_DEPENDS ${room}/*.h)
  if(sources)
    add_library(velkor-${room} STATIC ${sources})
    target_sources(velkor-${room} PUBLIC FILE_SET HEADERS BASE_DIRS ${PROJECT_SOURCE_DIR}/src FILES ${headers})
    target_link_libraries(velkor-${room} PUBLIC fmt::fmt PRIVATE ${ARGN})
    target_precompile_headers(velkor-${room} REUSE_FROM velkor-pch)
    velkor_tidy(velkor-${room})
    set_property(GLOBAL APPEND PROPERTY VELKOR_ROW_${row} velkor-${room})
  endif()
endfunction()

# velkor_program(<name> <room> <folder> [libraries]) makes a program of all .cpp files in a folder, if there are any.
# It can use what <room> can use, and <room> itself. Its precompiled header is that of the target VELKOR_PCH.
set(VELKOR_PCH velkor-pch)
function(velkor_program name room folder)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.cpp)
  if(NOT sources)
    return()
  endif()
  add_executable(${name} ${sources})
  # Rooms of one row may need each other, so they are linked side by side: lld doesn't mind the order.
  get_property(row GLOBAL PROPERTY VELKOR_ROW_OF_${room})
  foreach(number RANGE ${row} 1 -1)
    get_property(rooms GLOBAL PROPERTY VELKOR_ROW_${number})
    target_link_libraries(${name} PRIVATE ${rooms})
  endforeach()
  target_link_libraries(${name} PRIVATE ${ARGN} velkor-sanitizers)
  target_include_directories(${name} PRIVATE ${PROJECT_SOURCE_DIR}/src ${PROJECT_SOURCE_DIR})
  target_precompile_headers(${name} REUSE_FROM ${VELKOR_PCH})
endfunction()

# The target tidy runs clang-tidy on each file of a library that changed, or whose own header did, since it last passed.
# Tests go without: what these checks look for, the sanitizers see there, and GoogleTest makes it slow.
add_custom_target(tidy)
function(velkor_tidy target)
  get_target_property(sources ${target} SOURCES)
  get_target_property(folder ${target} SOURCE_DIR)
  set(passed)
  foreach(source ${sources})
    cmake_path(ABSOLUTE_PATH source BASE_DIRECTORY ${folder})
    cmake_path(REPLACE_EXTENSION source LAST_ONLY .h OUTPUT_VARIABLE header)
    if(NOT EXISTS ${header})
      set(header)
    endif()
    cmake_path(RELATIVE_PATH source BASE_DIRECTORY ${folder} OUTPUT_VARIABLE name)
    set(stamp ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/${target}.dir/${name}.tidy)
    add_custom_command(
      OUTPUT ${stamp}
      COMMAND ${PROJECT_SOURCE_DIR}/tools/tidy ${PROJECT_BINARY_DIR} ${source} ${stamp}
      DEPENDS ${source} ${header} ${PROJECT_SOURCE_DIR}/.clang-tidy
      COMMENT "Checking ${source}"
      VERBATIM)
    list(APPEND passed ${stamp})
  endforeach()
  add_custom_target(${target}-tidy DEPENDS ${passed})
  add_dependencies(${target}-tidy ${target})
  add_dependencies(tidy ${target}-tidy)
endfunction()
