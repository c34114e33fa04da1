# A module is one folder of src/. It becomes the library velkor-<module>, and tests/<module>/ its test program
# <module>-tests. Both appear as soon as their folder holds a .cpp file. Names that begin with a dot are left out, here and
# in the tools: those are editors' lock and swap files.

# The target whose precompiled header new libraries and programs use.
set(VELKOR_PCH velkor-pch)

# velkor_unity_groups(<folder>) groups the .cpp files of a folder for a unity build: one group for a folder with its
# subfolders, or, if that would be more than 32 files, one for its own files and more for each subfolder.
function(velkor_unity_groups folder)
  cmake_path(ABSOLUTE_PATH folder NORMALIZE)
  file(GLOB_RECURSE sources ${folder}/[!.]*.cpp)
  list(LENGTH sources count)
  if(count GREATER 32)
    file(GLOB sources ${folder}/[!.]*.cpp)
    file(GLOB entries ${folder}/*)
    foreach(entry ${entries})
      if(IS_DIRECTORY ${entry})
        velkor_unity_groups(${entry})
      endif()
    endforeach()
  endif()
  cmake_path(RELATIVE_PATH folder BASE_DIRECTORY ${PROJECT_SOURCE_DIR})
  string(MAKE_C_IDENTIFIER ${folder} group)
  set_source_files_properties(${sources} PROPERTIES UNITY_GROUP ${group})
endfunction()

# velkor_unity_build(<target> [size]) compiles the sources of each unity group as one file. With a size, a file has so many
# sources at most, and ends early where a hash of the next name says so: then a new source changes only the files near it.
# CMake's own unity build would include the sources by their full paths, so that the compiler cache couldn't serve other
# checkouts.
#
# The target sources compiles each source alone, which finds missing includes and unused constants. Only CI builds it;
# editors and clang-tidy take the commands from there.
add_custom_target(sources)
function(velkor_unity_build target)
  get_target_property(sources ${target} SOURCES)
  add_library(${target}-sources OBJECT EXCLUDE_FROM_ALL ${sources})
  add_dependencies(sources ${target}-sources)
  target_link_libraries(${target}-sources PRIVATE $<TARGET_PROPERTY:${target},LINK_LIBRARIES>)
  target_include_directories(${target}-sources PRIVATE $<TARGET_PROPERTY:${target},INCLUDE_DIRECTORIES>)
  target_precompile_headers(${target}-sources REUSE_FROM ${VELKOR_PCH})
  target_compile_options(${target}-sources PRIVATE -fsyntax-only)  # nobody needs the object files
  set(units)
  foreach(source ${sources})
    get_source_file_property(group ${source} UNITY_GROUP)
    if(NOT group)
      set(group ${target})
    endif()
    cmake_path(ABSOLUTE_PATH source NORMALIZE)
    cmake_path(RELATIVE_PATH source BASE_DIRECTORY ${PROJECT_SOURCE_DIR})
    string(REGEX REPLACE "^src/" "" source ${source})
    set(unit ${group})
    if(ARGN)
      math(EXPR count_${group} "0${count_${group}} + 1")
      string(MD5 hash ${source})
      if(NOT unit_${group} OR count_${group} GREATER ARGN OR hash MATCHES "^[01]")
        string(MAKE_C_IDENTIFIER ${source} unit_${group})
        set(count_${group} 1)
      endif()
      set(unit ${unit_${group}})
    endif()
    string(APPEND ${unit} "#include \"${source}\"\n")
    list(APPEND units ${unit})
  endforeach()
  list(REMOVE_DUPLICATES units)
  set_target_properties(${target} PROPERTIES SOURCES "" EXPORT_COMPILE_COMMANDS OFF)
  foreach(unit ${units})
    file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/unity/${unit}.cpp CONTENT "${${unit}}" @ONLY)
    target_sources(${target} PRIVATE ${PROJECT_BINARY_DIR}/unity/${unit}.cpp)
  endforeach()
endfunction()

# velkor_library(<name> <folder> <base of its include paths>) makes a library of the .cpp files in a folder, except
# main.cpp.
function(velkor_library name folder base)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/[!.]*.cpp)
  file(GLOB_RECURSE headers CONFIGURE_DEPENDS ${folder}/[!.]*.h)
  list(FILTER sources EXCLUDE REGEX /main\\.cpp$)
  if(NOT sources)
    return()
  endif()
  add_library(${name} ${sources})
  set_target_properties(${name} PROPERTIES DEFINE_SYMBOL "")  # would not match the precompiled header
  target_sources(${name} PUBLIC FILE_SET HEADERS BASE_DIRS ${base} FILES ${headers})
  # A header that its own source file includes first is known to compile alone, from the target sources.
  list(TRANSFORM sources REPLACE "cpp$" h OUTPUT_VARIABLE included)
  list(REMOVE_ITEM headers ${included})
  target_sources(${name} INTERFACE FILE_SET alone TYPE HEADERS BASE_DIRS ${base} FILES ${headers})
  set_target_properties(${name} PROPERTIES INTERFACE_HEADER_SETS_TO_VERIFY alone)
  target_precompile_headers(${name} REUSE_FROM ${VELKOR_PCH})
endfunction()

# velkor_module(<module> [libraries that its .cpp files use]) declares the next module. It can use all earlier ones.
function(velkor_module module)
  get_property(below GLOBAL PROPERTY VELKOR_TOP_LIBRARY)
  set_property(GLOBAL APPEND PROPERTY VELKOR_MODULES ${module})
  velkor_library(velkor-${module} ${module} ${PROJECT_SOURCE_DIR}/src)
  if(TARGET velkor-${module})
    target_link_libraries(velkor-${module} PUBLIC fmt::fmt ${below} PRIVATE ${ARGN})
    velkor_unity_groups(${module})
    velkor_tidy(velkor-${module})
    if(CMAKE_BUILD_TYPE MATCHES "Release|Fuzz")
      velkor_unity_build(velkor-${module})
    else()
      velkor_unity_build(velkor-${module} 8)  # so that a change of one takes seconds
    endif()
    set_property(GLOBAL PROPERTY VELKOR_TOP_LIBRARY velkor-${module})
  endif()
endfunction()

# velkor_program(<name> <module> <folder> [libraries]) makes a program of all .cpp files in a folder, if there are any.
# It can use <module> and all earlier ones.
function(velkor_program name module folder)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/[!.]*.cpp)
  if(NOT sources)
    return()
  endif()
  add_executable(${name} ${sources})
  target_link_libraries(${name} PRIVATE velkor-${module} ${ARGN} velkor-sanitizers)
  target_include_directories(${name} PRIVATE ${PROJECT_SOURCE_DIR})
  target_precompile_headers(${name} REUSE_FROM ${VELKOR_PCH})
endfunction()

# velkor_camel_case(<variable> <path>) turns engine/life_cycle into EngineLifeCycle.
function(velkor_camel_case variable path)
  set(result)
  string(REGEX MATCHALL "[a-z0-9]+" words ${path})
  foreach(word ${words})
    string(SUBSTRING ${word} 0 1 initial)
    string(SUBSTRING ${word} 1 -1 rest)
    string(TOUPPER ${initial} initial)
    string(APPEND result ${initial}${rest})
  endforeach()
  set(${variable} ${result} PARENT_SCOPE)
endfunction()

# The target tidy runs clang-tidy on each unity group of a library, or file without a group, in which a file or its own
# header changed since it last passed. Tests go without: what these checks look for, the sanitizers see there, and
# GoogleTest makes it slow.
add_custom_target(tidy)
function(velkor_tidy target)
  get_target_property(sources ${target} SOURCES)
  set(groups)
  foreach(source ${sources})
    cmake_path(ABSOLUTE_PATH source NORMALIZE)
    get_source_file_property(group ${source} UNITY_GROUP)
    if(NOT group)
      cmake_path(RELATIVE_PATH source OUTPUT_VARIABLE group)
      string(MAKE_C_IDENTIFIER ${group} group)
    endif()
    list(APPEND groups ${group})
    list(APPEND sources_${group} ${source})
    cmake_path(REPLACE_EXTENSION source LAST_ONLY .h OUTPUT_VARIABLE header)
    if(EXISTS ${header})
      list(APPEND headers_${group} ${header})
    endif()
  endforeach()
  list(REMOVE_DUPLICATES groups)
  set(passed)
  foreach(group ${groups})
    set(stamp ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/${target}.dir/${group}.tidy)
    add_custom_command(
      OUTPUT ${stamp}
      COMMAND ${PROJECT_SOURCE_DIR}/tools/tidy ${PROJECT_BINARY_DIR} ${stamp} ${sources_${group}}
      DEPENDS ${sources_${group}} ${headers_${group}} ${PROJECT_SOURCE_DIR}/.clang-tidy
      COMMENT "Checking ${group}"
      VERBATIM)
    list(APPEND passed ${stamp})
  endforeach()
  add_custom_target(${target}-tidy DEPENDS ${passed})
  add_dependencies(${target}-tidy ${target})
  add_dependencies(tidy ${target}-tidy)
endfunction()
