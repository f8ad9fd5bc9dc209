#pragma once

/// For source files only: OpenGL. Phones have its functions in the system, elsewhere a library finds them.
#if __has_include(<epoxy/gl.h>)
#include <epoxy/gl.h>
#elif __has_include(<OpenGLES/ES3/gl.h>)
#include <OpenGLES/ES3/gl.h>
#else
#include <GLES3/gl3.h>
#endif
