# The target `assets` creates build/<preset>/assets, the folder beside the program from which the game reads.

# Links to a file or folder, so that changed scenes and texts take effect without a build. An existing link is kept,
# because a running game or tool may be using it. It is only replaced if the checkout was moved or copied.
# The installed game gets a copy without the pages for developers.
function(link_assets FROM TO)
  set(SOURCE ${CMAKE_SOURCE_DIR}/assets/${FROM})
  set(LINKED)
  if(IS_SYMLINK ${ASSETS}/${TO})
    file(READ_SYMLINK ${ASSETS}/${TO} LINKED)
  endif()
  if(NOT LINKED STREQUAL ${SOURCE})
    file(CREATE_LINK ${SOURCE} ${ASSETS}/${TO} SYMBOLIC)
  endif()
  if(IS_DIRECTORY ${SOURCE})
    install(DIRECTORY ${SOURCE}/ DESTINATION assets/${TO} PATTERN *.md EXCLUDE)
  else()
    install(FILES ${SOURCE} DESTINATION assets)
  endif()
endfunction()

set(ASSETS ${CMAKE_BINARY_DIR}/assets)
file(MAKE_DIRECTORY ${ASSETS}/fonts)
foreach(FOLDER addresses.json keys.json clips effects scenes templates texts words)
  link_assets(${FOLDER} ${FOLDER})
endforeach()
link_assets(sounds/ogg sounds)

# Fonts are copied from the system's packages. The game looks them up by these file names.
set(BRISKLET_FONTS /usr/share/fonts CACHE PATH "Folder with the game's fonts, which may be in subfolders")
foreach(FONT Dosis-ExtraBold.otf Dosis-Bold.otf Lato-Black.ttf MTLmr3m.ttf wqy-microhei.ttc NotoSans-Bold.ttf
             NotoSansArabic-Bold.ttf NotoSansHebrew-Bold.ttf NotoSansDevanagari-Bold.ttf NotoSansThai-Bold.ttf
             NotoColorEmoji.ttf)
  file(GLOB_RECURSE FOUND ${BRISKLET_FONTS}/${FONT})
  if(NOT FOUND)
    message(FATAL_ERROR "The font ${FONT} is missing in ${BRISKLET_FONTS}. ./play and ./test install it in "
                        "/usr/share/fonts. If your fonts are elsewhere, set BRISKLET_FONTS to their folder.")
  endif()
  list(GET FOUND 0 FOUND)
  file(COPY_FILE ${FOUND} ${ASSETS}/fonts/${FONT} ONLY_IF_DIFFERENT)
  install(FILES ${ASSETS}/fonts/${FONT} DESTINATION assets/fonts)
endforeach()

# Packers run on the build machine. When cross-compiling, they are taken from the build for this machine.
if(CMAKE_CROSSCOMPILING)
  foreach(PACKER pack_pictures pack_levels)
    add_executable(${PACKER} IMPORTED)
    set_target_properties(${PACKER} PROPERTIES IMPORTED_LOCATION ${CMAKE_SOURCE_DIR}/build/play/${PACKER})
  endforeach()
else()
  # Always optimised, because it draws several thousand pictures.
  pkg_check_modules(RSVG REQUIRED IMPORTED_TARGET librsvg-2.0)
  add_executable(pack_pictures tools/pack_pictures.cpp)
  target_compile_options(pack_pictures PRIVATE -O2 -Wall -Wextra -Wno-deprecated-declarations)
  target_link_libraries(pack_pictures PRIVATE PkgConfig::RSVG Threads::Threads)

  # Levels are drawn as text. To pack them, only the level format of the game is needed.
  file(GLOB LEVEL_RECORDS CONFIGURE_DEPENDS src/levels/*.cpp)
  list(FILTER LEVEL_RECORDS EXCLUDE REGEX level_record.cpp)  # reads the finished pack
  list(APPEND LEVEL_RECORDS src/engine/format.cpp src/engine/md5.cpp src/engine/per_run.cpp src/engine/type_name.cpp
    src/wire/codec.cpp src/wire/reader.cpp src/wire/writer.cpp)
  add_executable(pack_levels tools/pack_levels.cpp ${LEVEL_RECORDS})
  target_include_directories(pack_levels PRIVATE src)
  target_compile_options(pack_levels PRIVATE -Wall -Wextra -Wno-missing-field-initializers -Wno-unused-parameter)
endif()

# The folders are dependencies, too: they change when pictures are renamed, removed or moved here from elsewhere.
file(GLOB_RECURSE PICTURES LIST_DIRECTORIES true CONFIGURE_DEPENDS assets/pictures/*.svg)
add_custom_command(
  OUTPUT ${ASSETS}/pictures/full/index.txt ${ASSETS}/pictures/half/index.txt
  COMMAND pack_pictures ${CMAKE_SOURCE_DIR}/assets/pictures ${ASSETS}/pictures
  DEPENDS pack_pictures ${PICTURES} ${CMAKE_SOURCE_DIR}/assets/pictures
  COMMENT "Packing the pictures"
  VERBATIM)

file(GLOB LEVELS CONFIGURE_DEPENDS assets/levels/*.txt)
add_custom_command(
  OUTPUT ${ASSETS}/levels/data
  COMMAND pack_levels ${CMAKE_SOURCE_DIR}/assets/levels ${ASSETS}/levels/data
  DEPENDS pack_levels ${LEVELS} ${CMAKE_SOURCE_DIR}/assets/levels  # the folder changes when levels are renamed
  COMMENT "Packing the levels"
  VERBATIM)

add_custom_target(assets DEPENDS ${ASSETS}/pictures/full/index.txt ${ASSETS}/pictures/half/index.txt
                                 ${ASSETS}/levels/data)

install(FILES ${ASSETS}/levels/data DESTINATION assets/levels)
install(DIRECTORY ${ASSETS}/pictures DESTINATION assets)
foreach(SET full half)  # installing fails if an index, which is written last, is missing
  install(FILES ${ASSETS}/pictures/${SET}/index.txt DESTINATION assets/pictures/${SET})
endforeach()
install(FILES assets/licences.txt DESTINATION .)
