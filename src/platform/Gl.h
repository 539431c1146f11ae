#pragma once
// OpenGL, from wherever this machine has it. Nothing else in the house asks which machine it is built for: what differs
// stands in folders named desktop/ and browser/.
#ifdef __EMSCRIPTEN__
#include <GLES3/gl3.h>
namespace platform {
inline bool isDesktopGl() { return false; }
inline int glVersion() { return 30; }
inline constexpr GLuint64 kLongestWait = 0;  // nanoseconds for a frame to be drawn; a browser refuses to wait
}  // namespace platform
#else
#include <epoxy/gl.h>
namespace platform {
inline bool isDesktopGl() { return epoxy_is_desktop_gl(); }
inline int glVersion() { return epoxy_gl_version(); }
inline constexpr GLuint64 kLongestWait = 1'000'000'000;
}  // namespace platform
#endif
