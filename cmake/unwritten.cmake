# While many hands write the game at once, functions are called before they are written. Programs are linked all the
# same: such a function throws when it is reached and names itself, and the linker says how many there are. To be
# removed with its line in CMakeLists.txt as soon as it says nothing any more.
set_property(GLOBAL PROPERTY RULE_LAUNCH_LINK "${CMAKE_SOURCE_DIR}/cmake/link_unwritten")
