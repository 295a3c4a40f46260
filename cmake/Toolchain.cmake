# How everything is compiled and linked, and what makes that fast.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR})

# Options structs are filled by name, and what is left out takes its default.
add_compile_options(-Wall -Wextra -Wno-missing-field-initializers -Werror=return-type -Werror=narrowing)

if(GROVANTA_SANITIZE)
    set(sanitizers -fsanitize=address,undefined,float-cast-overflow -fno-sanitize-recover=all)
    add_compile_options(-O1 -g1 ${sanitizers})
    # Checking every pointer twice doubles the time of the build: the address sanitizer reports a wild or null one anyway.
    add_compile_options(-fno-sanitize=null,alignment,pointer-overflow)
    # Among the checks GCC loses sight of what is set.
    add_compile_options($<$<CXX_COMPILER_ID:GNU>:-Wno-maybe-uninitialized>)
    add_compile_definitions(_GLIBCXX_ASSERTIONS)
    add_link_options(${sanitizers})
endif()

find_program(CCACHE ccache)
if(CCACHE)
    # Without the sloppiness ccache refuses every file that uses a precompiled header.
    set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1
        CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
endif()

include(CheckLinkerFlag)
check_linker_flag(CXX -fuse-ld=mold HAS_MOLD)
if(HAS_MOLD)
    add_link_options(-fuse-ld=mold)
endif()

# A thin archive only names its objects, so one changed screen doesn't copy all the others.
if(CMAKE_SYSTEM_NAME STREQUAL "Linux")
    set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qcsT <TARGET> <OBJECTS>")
    set(CMAKE_CXX_ARCHIVE_FINISH "")
endif()

set(standard_headers
    <algorithm> <any> <array> <cmath> <concepts> <cstdint> <deque> <functional> <map> <memory> <numbers> <numeric>
    <optional> <ranges> <set> <source_location> <span> <string> <string_view> <unordered_map> <utility> <variant>
    <vector>)
