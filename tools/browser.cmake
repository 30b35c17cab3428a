# The game for browsers, which bring nearly all that libraries do elsewhere. What is left are headers.
set(desktop_only ${CMAKE_SOURCE_DIR}/src/engine/audio/SoundDecoder.cpp ${CMAKE_SOURCE_DIR}/src/engine/net/Server.cpp)
# Most of the wait for a first visit is for the program: small comes first, and only the engine's frames are made fast.
# Functions don't carry the names of their types, nor JSON those of its parser.
set(CMAKE_CXX_FLAGS_RELEASE "-Os -DNDEBUG")
add_compile_definitions(_LIBCPP_ABI_OPTIMIZED_FUNCTION _LIBCPP_HAS_NO_RTTI BOOST_DISABLE_CURRENT_LOCATION)
add_compile_options(-fwasm-exceptions -msimd128 -Wno-mismatched-tags -Wno-overloaded-virtual -Wno-missing-field-initializers)
add_link_options(-fwasm-exceptions)
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/headers)
foreach(library boost fast_float)
  file(CREATE_LINK /usr/include/${library} ${CMAKE_BINARY_DIR}/headers/${library} SYMBOLIC)
endforeach()
include_directories(SYSTEM ${CMAKE_BINARY_DIR}/headers)

set(CMAKE_CXX_LINK_LIBRARY_USING_WHOLE_ARCHIVE_SUPPORTED TRUE)
set(CMAKE_CXX_LINK_LIBRARY_USING_WHOLE_ARCHIVE "LINKER:--whole-archive" "<LINK_ITEM>" "LINKER:--no-whole-archive")
file(GLOB_RECURSE calls CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/engine/*.js)
foreach(file ${calls})
  add_link_options("SHELL:--js-library ${file}")
endforeach()
add_link_options(-sMIN_WEBGL_VERSION=2 -sMAX_WEBGL_VERSION=2 -sFORCE_FILESYSTEM -sALLOW_MEMORY_GROWTH
                 -sINITIAL_MEMORY=128MB -sSTACK_SIZE=1MB -sWASM_BIGINT -sEXPORTED_RUNTIME_METHODS=FS,stringToNewUTF8 -sDYNAMIC_EXECUTION=0
                 -sEXPORTED_FUNCTIONS=_main,_malloc,_free)
