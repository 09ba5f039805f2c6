# Copies the behaviour trees into a source file. CMake does it alone, so that it works for any target.
file(GLOB tree_files CONFIGURE_DEPENDS ${CMAKE_CURRENT_LIST_DIR}/data/*.tree)
set(fields_file ${CMAKE_CURRENT_LIST_DIR}/data/Agent.fields)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${tree_files} ${fields_file})

set(TREES "")
foreach(tree_file IN LISTS tree_files)
  cmake_path(GET tree_file STEM tree_name)
  file(READ ${tree_file} tree_text)
  string(APPEND TREES "{\"${tree_name}\", R\"text(${tree_text})text\"},\n")
endforeach()
file(READ ${fields_file} FIELDS)

configure_file(${CMAKE_CURRENT_LIST_DIR}/TreeTexts.cpp.in ${CMAKE_BINARY_DIR}/generated/tree_texts/TreeTexts.cpp @ONLY)
target_sources(battle PRIVATE ${CMAKE_BINARY_DIR}/generated/tree_texts/TreeTexts.cpp)
