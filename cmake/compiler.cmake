# Compiler, linker and cache settings that every target shares.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/bin)
set(CMAKE_VERIFY_INTERFACE_HEADER_SETS ON)

# Line tables let sanitizer reports and backtraces name file and line. A debugger needs -DVELKOR_DEBUG_INFO="-g -O0" to
# show variables.
set(VELKOR_DEBUG_INFO -gline-tables-only CACHE STRING "Debug information of development builds")
set(CMAKE_CXX_FLAGS_DEV "-O1 -fno-omit-frame-pointer -fno-optimize-sibling-calls ${VELKOR_DEBUG_INFO} -gz \
-fsanitize=address,undefined -fno-sanitize-recover=all -fsanitize-address-outline-instrumentation \
-fno-sanitize=alignment,pointer-overflow,object-size")
# Compact relocations and short section names make object files a third smaller.
string(APPEND CMAKE_CXX_FLAGS_DEV " -Wa,--crel,--allow-experimental-crel -fno-unique-section-names")
set(CMAKE_CXX_FLAGS_THREADS "-O1 -g -fsanitize=thread")
set(CMAKE_CXX_FLAGS_FUZZ "-O1 -g1 -fsanitize=address,undefined,fuzzer-no-link -fno-sanitize-recover=all \
-fno-sanitize=alignment,pointer-overflow,object-size")
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -g1")

# Development builds have many programs, which share the modules' code and aren't linked again when it changes.
if(NOT CMAKE_BUILD_TYPE MATCHES "Release|Fuzz")
  set(BUILD_SHARED_LIBS ON)
  set(CMAKE_LINK_DEPENDS_NO_SHARED ON)
  set(CMAKE_LIBRARY_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/lib)
  add_compile_options(-fPIC -fvisibility-inlines-hidden)
endif()

# Warnings are errors on Debian 12, where CI runs. Elsewhere, newer libraries can cause others, which stop nobody.
cmake_host_system_information(RESULT release QUERY DISTRIB_VERSION_CODENAME)
if(release STREQUAL bookworm)
  set(warnings_are_errors -Werror)
endif()
add_compile_options(-Wall -Wextra -Wimplicit-fallthrough -Wnon-virtual-dtor ${warnings_are_errors} -fdiagnostics-color=always -pthread)
add_link_options(-fuse-ld=lld -Wno-unused-command-line-argument)  # links get the assembler's flags, too

# `file(GLOB)` would find nothing, and lists would fall apart.
if(PROJECT_SOURCE_DIR MATCHES "[][*?;]")
  message(FATAL_ERROR "CMake can't build in ${PROJECT_SOURCE_DIR}. Choose a folder without [ ] * ? ; in its path.")
endif()

# No path of this machine in the binaries, and a precompiled header that is valid in every checkout: see tools/compile.
add_compile_options(-ffile-prefix-map=${PROJECT_SOURCE_DIR}/= -fdebug-compilation-dir=. "SHELL:-Xclang -fno-pch-timestamp"
                    "SHELL:-Xclang -relocatable-pch" "SHELL:-Xclang -isysroot -Xclang \"${PROJECT_SOURCE_DIR}\"")
find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${PROJECT_SOURCE_DIR}/tools/compile)
endif()
