#include "engine/draw/Gl.h"

#include <SDL_video.h>

namespace gl {

#define GL_DEFINE(Type, name) Type name = nullptr;
GL_FUNCTIONS(GL_DEFINE)
#undef GL_DEFINE

void Load() {
#define GL_LOAD(Type, name)                                           \
    name = reinterpret_cast<Type>(SDL_GL_GetProcAddress("gl" #name)); \
    if (!name) throw std::runtime_error("OpenGL lacks gl" #name);
    GL_FUNCTIONS(GL_LOAD)
#undef GL_LOAD
}

bool IsES() {
    const auto* version = reinterpret_cast<const char*>(GetString(GL_VERSION));
    return version && std::string_view(version).starts_with("OpenGL ES");
}

}  // namespace gl
