#include "render/graphics_device.h"

#include "render/gl.h"

namespace GraphicsDevice {
static std::string Text(GLenum name) {
  Gl::Need();
  const GLubyte* text = glGetString(name);
  return text ? reinterpret_cast<const char*>(text) : "";
}
std::string Name() { return Text(GL_RENDERER); }
std::string Vendor() { return Text(GL_VENDOR); }
std::string Version() { return Text(GL_VERSION); }
std::string Shaders() { return Text(GL_SHADING_LANGUAGE_VERSION); }
}  // namespace GraphicsDevice
