// A table of OpenGL ES 3.0 functions. Benchmarks replace them by empty ones to measure the engine without the driver.
#pragma once

#include <GLES3/gl3.h>

// clang-format off
#define GL_FUNCTIONS(F)                                                                                                \
  F(ActiveTexture) F(AttachShader) F(BindBuffer) F(BindBufferRange) F(BindFramebuffer) F(BindRenderbuffer)             \
  F(BindTexture) F(BindVertexArray) F(BlendFuncSeparate) F(BlitFramebuffer) F(BufferData) F(BufferSubData)             \
  F(CheckFramebufferStatus) F(Clear) F(ClearColor) F(ColorMask) F(CompileShader) F(CopyTexSubImage2D) F(CreateProgram) \
  F(CreateShader) F(CullFace) F(DeleteBuffers) F(DeleteFramebuffers) F(DeleteProgram) F(DeleteRenderbuffers)           \
  F(DeleteShader) F(DeleteTextures) F(DeleteVertexArrays) F(DepthFunc) F(DepthMask) F(DetachShader) F(Disable)         \
  F(DisableVertexAttribArray) F(DrawArrays) F(DrawElements) F(Enable) F(EnableVertexAttribArray)                       \
  F(FramebufferRenderbuffer) F(FramebufferTexture2D) F(FrontFace) F(GenBuffers) F(GenFramebuffers) F(GenRenderbuffers) \
  F(GenTextures) F(GenVertexArrays) F(GetError) F(GetIntegerv) F(GetProgramInfoLog) F(GetProgramiv)                    \
  F(GetShaderInfoLog) F(GetShaderiv) F(GetStringi) F(GetUniformBlockIndex) F(GetUniformLocation)                       \
  F(GetVertexAttribPointerv) F(GetVertexAttribiv) F(LinkProgram) F(PixelStorei) F(ReadPixels) F(ReleaseShaderCompiler) \
  F(RenderbufferStorageMultisample) F(Scissor) F(ShaderSource) F(TexParameteri) F(TexStorage2D) F(TexSubImage2D)       \
  F(Uniform1i) F(Uniform4fv) F(UniformBlockBinding) F(UseProgram) F(VertexAttrib4f) F(VertexAttribIPointer)            \
  F(VertexAttribPointer) F(Viewport)
// clang-format on

namespace engine {
struct Gl {
#define F(name) decltype(&gl##name) name = nullptr;
  GL_FUNCTIONS(F)
#undef F
};
extern Gl gl;
Gl LoadGl();  // the driver's own functions

// False: the program has no screen yet. Until then textures and meshes stay in main memory.
bool GlIsThere();
}  // namespace engine
