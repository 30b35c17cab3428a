#pragma once

#include <string>

namespace engine {

/// Makes the program by which the graphics processor draws with the shader of that name: "blur".
unsigned BuildShader(const std::string& name);

}  // namespace engine
