# Compiler, linker and cache settings that every target shares.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/bin)
set(CMAKE_VERIFY_INTERFACE_HEADER_SETS ON)

set(CMAKE_CXX_FLAGS_DEV "-O0 -g -fsanitize=address,undefined -fno-sanitize-recover=all")
set(CMAKE_CXX_FLAGS_THREADS "-O1 -g -fsanitize=thread")
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -g1")

add_compile_options(-Wall -Wextra -Wimplicit-fallthrough -Wnon-virtual-dtor -Werror -fdiagnostics-color=always -pthread)
add_link_options(-fuse-ld=lld)

# No path of this machine in the binaries, and a precompiled header that is valid in every checkout: see tools/compile.
add_compile_options(-ffile-prefix-map=${PROJECT_SOURCE_DIR}/= -fdebug-compilation-dir=. "SHELL:-Xclang -fno-pch-timestamp"
                    "SHELL:-Xclang -relocatable-pch" "SHELL:-Xclang -isysroot -Xclang ${PROJECT_SOURCE_DIR}")
find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${PROJECT_SOURCE_DIR}/tools/compile)
endif()
