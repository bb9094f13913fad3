#include "engine/render/textures/storage.h"

#include <algorithm>
#include <atomic>
#include <memory>
#include <vector>

#include "engine/assets/loaded_bundles.h"
#include "engine/core/core.h"
#include "engine/developer.h"
#include "engine/job.h"
#include "engine/platform/screen.h"
#include "engine/render/still_picture.h"
#include "engine/render/textures/texture.h"

namespace engine {
namespace {
struct Ahead {
  Storage kind;
  std::shared_ptr<std::atomic<GLuint>> name;  // 0 while it is being made
  int64_t wantedIn = 0;                       // the last frame that has asked for it
};
std::vector<Ahead>& All() {
  static auto& all = *new std::vector<Ahead>;
  return all;
}

GLuint Make(const Storage& its, const Gl& driver) {
  GLuint name = 0;
  if (its.levels) {
    driver.GenTextures(1, &name);
    driver.BindTexture(GL_TEXTURE_2D, name);
    driver.TexStorage2D(GL_TEXTURE_2D, its.levels, its.format, its.width, its.height);
    if (its.format == GL_R8 || its.format == GL_R16F)  // shaders read the value in every channel, premultiplied white
      for (const GLenum channel : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
        driver.TexParameteri(GL_TEXTURE_2D, channel, GL_RED);
  } else {
    driver.GenRenderbuffers(1, &name);
    driver.BindRenderbuffer(GL_RENDERBUFFER, name);
    driver.RenderbufferStorageMultisample(GL_RENDERBUFFER, its.samples, its.format, its.width, its.height);
  }
  return name;
}
}  // namespace

bool Storage::IsReady(size_t count) const {
  constexpr int small = 128 << 10;  // pixels
  if (width * height * std::max(1, samples) < small || isFirstSceneAwaited || !Screen::HasContextBeside()) return true;
  size_t all = 0, ready = 0;
  for (Ahead& one : All()) {
    if (one.kind != *this) continue;
    one.wantedIn = Now.frame;
    ++all;
    ready += *one.name != 0;
  }
  for (; all < count; ++all) {
    const auto name = std::make_shared<std::atomic<GLuint>>(0);
    All().push_back({*this, name, Now.frame});
    const auto make = [name, its = *this] {
      static const Gl driver = LoadGl();
      Screen::CallBeside([&] {
        const GLuint made = Make(its, driver);
        // What is bound here would keep its memory after the main thread has deleted it.
        driver.BindTexture(GL_TEXTURE_2D, 0);
        driver.BindRenderbuffer(GL_RENDERBUFFER, 0);
        *name = made;
      });
    };
    RunInBackground(nullptr, make, nullptr);
  }
  return ready >= count;
}

GLuint Storage::Take() const {
  const auto isRight = [this](const Ahead& one) { return one.kind == *this && *one.name; };
  if (const auto found = std::ranges::find_if(All(), isRight); found != All().end()) {
    const GLuint name = *found->name;
    All().erase(found);
    return name;
  }
  const auto size = [this] { return Format("{0} x {1} pixels", width, height); };
  const FramePart part("a new texture", size);
  gl.ActiveTexture(GL_TEXTURE0);
  TextureOnGpu::ForgetBindings();
  return Make(*this, gl);
}

void Storage::FreeUnused() {
  constexpr int64_t patience = 10;  // frames; a camera only asks when a picture is drawn, not in each of them
  std::erase_if(All(), [](const Ahead& one) {
    const GLuint name = *one.name;
    if (!name || Now.frame - one.wantedIn < patience) return false;
    const StillPicture::Reported reported;
    if (one.kind.levels) gl.DeleteTextures(1, &name);
    else gl.DeleteRenderbuffers(1, &name);
    TextureOnGpu::ForgetBindings();
    return true;
  });
}
}  // namespace engine
