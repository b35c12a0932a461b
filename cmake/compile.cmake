# The target `common` defines how all sources are compiled: flags, linker, ccache and a shared precompiled header.

# -ffp-contract=off disables fused multiply-add operations. They round differently, so processors that have them would
# generate different random numbers.
set(FLAGS -Wall -Wextra -Wno-unused-parameter -Wno-missing-field-initializers -Wno-deprecated-declarations
    -ffile-prefix-map=${CMAKE_SOURCE_DIR}=. -ffp-contract=off)
if(BRISKLET_SANITIZE)
  # The address sanitizer already checks object sizes; a second check would only slow down the compiler. Reading an
  # empty std::optional is only caught by the library's own assertions.
  list(APPEND FLAGS -fsanitize=address,undefined -fno-sanitize=object-size -fno-sanitize-recover=undefined
       -fno-omit-frame-pointer -D_GLIBCXX_ASSERTIONS)
  set(LINK_FLAGS -fsanitize=address,undefined)
endif()
if(CMAKE_CXX_COMPILER_ID MATCHES "Clang" AND NOT APPLE)  # Xcode doesn't include lld, and g++ may not find it
  list(APPEND LINK_FLAGS -fuse-ld=lld)
endif()

# All checkouts share the cache of ccache: paths below this folder are made relative, the folder's name is ignored, and
# the precompiled header is compared by its text (all.pch.sum).
find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1
      CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
endif()

add_library(common INTERFACE)
target_include_directories(common INTERFACE ${CMAKE_SOURCE_DIR}/src)
target_link_libraries(common INTERFACE PkgConfig::LIBS nlohmann_json::nlohmann_json Threads::Threads)
target_link_options(common INTERFACE ${LINK_FLAGS})

# A precompiled header only works with the flags that it was compiled with, which are those of the presets. With g++, it
# saves little time.
if(NOT CMAKE_CXX_COMPILER_ID MATCHES "Clang" OR CMAKE_CROSSCOMPILING OR CMAKE_TOOLCHAIN_FILE OR CMAKE_BUILD_TYPE OR
   CMAKE_POSITION_INDEPENDENT_CODE)
  target_compile_options(common INTERFACE ${FLAGS} -include ${CMAKE_SOURCE_DIR}/src/all.h)
  return()
endif()

# CMake's own precompiled header contains the name of this folder, so ccache could never reuse it.
set(PCH ${CMAKE_BINARY_DIR}/all.pch)
separate_arguments(BUILD_FLAGS UNIX_COMMAND "${CMAKE_CXX_FLAGS}")
set(PCH_COMPILE ${CMAKE_CXX_COMPILER} ${BUILD_FLAGS} ${FLAGS} ${LIBS_CFLAGS} -std=c++20 -x c++-header
    ${CMAKE_SOURCE_DIR}/src/all.h)
add_custom_command(
  OUTPUT ${PCH} ${PCH}.sum
  COMMAND ${PCH_COMPILE} -Xclang -fno-pch-timestamp -fpch-instantiate-templates -MD -MT all.pch -MF all.pch.d -o ${PCH}
  COMMAND ${PCH_COMPILE} -E -P -dD -o all.pch.text
  COMMAND sha256sum < all.pch.text > ${PCH}.sum
  DEPENDS ${CMAKE_SOURCE_DIR}/src/all.h
  DEPFILE all.pch.d
  WORKING_DIRECTORY ${CMAKE_BINARY_DIR}
  COMMENT "Precompiling all.h"
  VERBATIM)
add_custom_target(precompiled_header DEPENDS ${PCH})
add_dependencies(common precompiled_header)
target_compile_options(common INTERFACE ${FLAGS} -include-pch ${PCH})
