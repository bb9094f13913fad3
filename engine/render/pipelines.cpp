#include "engine/render/pipelines.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <bit>
#include <csignal>
#include <map>
#include <sstream>

#include "engine/assets.h"
#include "engine/core/core.h"
#include "engine/fields.h"
#include "engine/files.h"
#include "engine/platform/screen.h"
#include "engine/program.h"
#include "engine/render/still_picture.h"
#include "engine/render/textures/texture.h"

namespace engine::Pipelines {
bool areRecorded = false;

namespace {
struct Picture {                          // of a texture or target, what a driver compiles into the shader
  int Format = 0, Width = 4, Height = 4;  // 3 instead of 4: no power of two
  bool HasLevels = false, IsSmooth = true, Repeats = false, IsTarget = false;
  int DepthBits = 0, Samples = 1;
  FIELDS(Picture, Format, Width, Height, HasLevels, IsSmooth, Repeats, IsTarget, DepthBits, Samples)
  bool operator==(const Picture&) const = default;
};
struct Attribute {  // of a vertex
  int Place = 0, Size = 0, Type = 0, Offset = 0, Stride = 0;
  bool IsNormalized = false, IsInteger = false;
  FIELDS(Attribute, Place, Size, Type, Offset, Stride, IsNormalized, IsInteger)
};
struct Pipeline {
  std::string Shader;
  int Quality = 0, Pass = 0;
  std::vector<std::string> Keywords;
  bool IsSkinned = false;
  std::vector<int> State;  // the members of DrawState
  std::vector<Picture> Textures;
  std::optional<Picture> Target;  // none: the screen
  std::vector<Attribute> Vertex;
  FIELDS(Pipeline, Shader, Quality, Pass, Keywords, IsSkinned, State, Textures, Target, Vertex)
};

Picture PictureOf(const Texture& texture) {
  const TextureOnGpu& its = TextureOnGpu::Of(texture);
  const auto size = [](int length) { return std::has_single_bit(unsigned(length)) ? 4 : 3; };
  Picture picture{.Format = int(its.format),
                  .Width = size(its.width),
                  .Height = size(its.height),
                  .HasLevels = its.levels > 1,
                  .IsSmooth = texture.isSmooth,
                  .Repeats = texture.repeats,
                  .IsTarget = its.target != nullptr};
  if (its.target) picture.DepthBits = its.target->depthBits, picture.Samples = its.target->samples;
  return picture;
}

constexpr int kPlaces = 10, kApart = 4096;
std::vector<Attribute> CurrentVertex() {
  std::vector<Attribute> all;
  for (GLuint place = 0; place < kPlaces; ++place) {
    const auto get = [&](GLenum what) {
      GLint value = 0;
      gl.GetVertexAttribiv(place, what, &value);
      return value;
    };
    if (!get(GL_VERTEX_ATTRIB_ARRAY_ENABLED)) continue;
    void* offset = nullptr;
    gl.GetVertexAttribPointerv(place, GL_VERTEX_ATTRIB_ARRAY_POINTER, &offset);
    Attribute one{.Place = int(place),
                  .Size = get(GL_VERTEX_ATTRIB_ARRAY_SIZE),
                  .Type = get(GL_VERTEX_ATTRIB_ARRAY_TYPE),
                  .Offset = int(reinterpret_cast<intptr_t>(offset)),
                  .Stride = get(GL_VERTEX_ATTRIB_ARRAY_STRIDE),
                  .IsNormalized = get(GL_VERTEX_ATTRIB_ARRAY_NORMALIZED) != 0,
                  .IsInteger = get(GL_VERTEX_ATTRIB_ARRAY_INTEGER) != 0};
    if (!one.Stride) one.Offset = int(place) * kApart;  // lists of any length, one behind the other
    all.push_back(std::move(one));
  }
  return all;
}

uint32_t expectedLevels = 0;  // of quality, a bit for each
std::string recordedTo;
std::vector<std::string> recorded;  // as written in the file

std::vector<Pipeline> Read(std::string_view text) {
  std::vector<Pipeline> all;
  std::istringstream lines{std::string(text)};
  for (std::string line; std::getline(lines, line);)
    if (Pipeline one; !line.empty() && FromJson(line, one, "pipelines.txt")) all.push_back(std::move(one));
  return all;
}
}  // namespace

void RecordTo(std::string file) {
  std::istringstream lines(Files::Exists(file) ? Files::Read(file).value_or("") : "");
  for (std::string line; std::getline(lines, line);) recorded.push_back(line);
  recordedTo = std::move(file);
  areRecorded = true;
}
void Record(const Geometry& geometry, const MaterialOnGpu& material, size_t pass, const Texture* target) {
  const Shader::Text& text = material.shader->What();
  Pipeline one{.Shader = material.shader->Name(),
               .Quality = quality,
               .Pass = int(pass),
               .IsSkinned = geometry.bones != Geometry::kNoBones,
               .Vertex = CurrentVertex()};
  for (size_t i = 0; i < text.keywords.size(); ++i)
    if (material.keywords >> i & 1) one.Keywords.push_back(text.keywordNames[i]);
  const DrawState& state = material.states[pass];
  one.State = {state.blend[0], state.blend[1],    state.blend[2],    state.blend[3],   state.depth,
               state.cull,     state.writesColor, state.writesAlpha, state.writesDepth};
  for (const Shader::Property& property : text.properties) {
    if (property.kind != Shader::Property::Picture) continue;
    const Texture* texture =
        geometry.picture && property.name == "_MainTex" ? geometry.picture : material.textures[property.at].Get();
    one.Textures.push_back(PictureOf(texture ? *texture : Drawing::White()));
  }
  if (target) one.Target = PictureOf(*target);
  std::string line = ToJson(one);
  if (std::ranges::find(recorded, line) == recorded.end()) recorded.push_back(std::move(line));
}
void WriteRecorded() {
  if (!areRecorded) return;
  std::string text;
  for (const std::string& line : recorded) text += line + "\n";
  Files::Write(recordedTo, text);
}

// ---- drawing them

namespace {
class PipelineDrawer {
 public:
  PipelineDrawer() {
    if (const Ref<TextFile> list = BuiltIn<TextFile>("shaders/pipelines")) all_ = Read(list->text);
  }
  ~PipelineDrawer() {
    for (const auto& [layout, corners] : corners_) gl.DeleteVertexArrays(1, &corners);
    gl.DeleteBuffers(1, &buffer_);
  }
  PipelineDrawer(const PipelineDrawer&) = delete;
  size_t Count() const { return all_.size(); }
  // Programs for a quality that nobody chooses would only take memory.
  bool IsNeeded(size_t number, uint32_t levels) const {
    const Pipeline& one = all_[number];
    return levels >> one.Quality & 1 || !Shader::Find(Id(one.Shader)).What().readsQuality;
  }
  void Draw(size_t number);
  // The driver changes a program while it compiles it for the first pipeline, and keeps the results for others of the
  // changed program. A game that gets all results from the disk looks for those of the original one.
  void DrawAsFirst(size_t number) {
    Draw(number);
    Shader::Find(Id(all_[number].Shader)).ForgetPrograms();
  }

 private:
  const Texture& Make(const Picture& picture);
  GLuint Corners(const Pipeline& pipeline);
  std::vector<Pipeline> all_;
  std::vector<std::pair<Picture, Own<Texture>>> pictures_;
  std::map<std::string, GLuint> corners_;
  GLuint buffer_ = 0;
};

const Texture& PipelineDrawer::Make(const Picture& picture) {
  for (const auto& [made, texture] : pictures_)
    if (made == picture) return *texture;
  const auto format = Pixels(picture.Format);
  Own<Texture> texture;
  if (picture.IsTarget) {
    texture = Texture::Target(picture.Width, picture.Height, format, picture.DepthBits, picture.Samples);
  } else {
    const int levels = picture.HasLevels ? LevelsOf(picture.Width, picture.Height) : 1;
    const std::vector<std::byte> pixels(BytesOf(picture.Width, picture.Height, levels, format));
    texture = Own(TextureOnGpu::Make(picture.Width, picture.Height, format, levels, pixels));
  }
  texture->isSmooth = picture.IsSmooth;
  texture->repeats = picture.Repeats;
  return *pictures_.emplace_back(picture, std::move(texture)).second;
}

GLuint PipelineDrawer::Corners(const Pipeline& pipeline) {
  GLuint& corners = corners_[ToJson(pipeline.Vertex)];
  if (corners) return corners;
  gl.GenVertexArrays(1, &corners);
  gl.BindVertexArray(corners);
  if (!buffer_) {
    gl.GenBuffers(1, &buffer_);
    gl.BindBuffer(GL_ARRAY_BUFFER, buffer_);
    gl.BufferData(GL_ARRAY_BUFFER, (kPlaces + 1) * kApart, nullptr, GL_STATIC_DRAW);
  }
  gl.BindBuffer(GL_ARRAY_BUFFER, buffer_);
  for (const Attribute& one : pipeline.Vertex) {
    const auto place = GLuint(one.Place);
    const auto type = GLenum(one.Type);
    const auto* offset = reinterpret_cast<const void*>(intptr_t(one.Offset));
    if (one.IsInteger) gl.VertexAttribIPointer(place, one.Size, type, one.Stride, offset);
    else gl.VertexAttribPointer(place, one.Size, type, one.IsNormalized, one.Stride, offset);
    gl.EnableVertexAttribArray(place);
  }
  Drawing::ForgetCorners();
  return corners;
}

void PipelineDrawer::Draw(size_t number) {
  const Pipeline& one = all_[number];
  const struct Level {
    const int before;
    ~Level() { quality = before; }
  } level{std::exchange(quality, one.Quality)};
  Shader& shader = Shader::Find(Id(one.Shader));
  const Shader::Text& text = shader.What();
  const auto pass = size_t(one.Pass);
  if (pass >= text.passes.size() || one.State.size() != 9) return;  // the shader has changed since it was recorded
  uint32_t keywords = 0;
  for (size_t i = 0; i < text.keywords.size(); ++i)
    keywords |= uint32_t(std::ranges::count(one.Keywords, text.keywordNames[i])) << i;

  MaterialOnGpu material(shader, keywords);
  material.states.resize(text.passes.size());
  DrawState& state = material.states[pass];
  for (size_t i = 0; i < 4; ++i) state.blend[i] = uint8_t(one.State[i]);
  state.depth = uint8_t(one.State[4]);
  state.cull = uint8_t(one.State[5]);
  state.writesColor = one.State[6];
  state.writesAlpha = one.State[7];
  state.writesDepth = one.State[8];
  for (const Picture& picture : one.Textures) material.textures.emplace_back(const_cast<Texture*>(&Make(picture)));
  material.textures.resize(
      size_t(std::ranges::count(text.properties, Shader::Property::Picture, &Shader::Property::kind)));
  const Texture* const target = one.Target ? &Make(*one.Target) : nullptr;

  Drawing::Begin();
  Drawing::SetTarget(target);
  Geometry triangle{.corners = Corners(one), .end = 3};
  constexpr vec4 still[] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}};
  if (one.IsSkinned) triangle.bones = Drawing::AddBones(still);
  material.stamp = material.Get(pass, one.IsSkinned).valuesStamp;  // its values stay
  const Raised hidden(Drawing::isHidden);
  Drawing::DrawPass(triangle, material, pass);
  Drawing::SetTarget(nullptr);
}

// Starts the process that compiles ahead. 0: there is none.
pid_t StartCompiling() {
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  // Who reads what this program prints does not wait for the other one.
  posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, "/dev/null", O_WRONLY, 0);
  std::string name = "gosen", compile = "--compile";
  char* arguments[] = {name.data(), compile.data(), nullptr};
  pid_t process = 0;
  const bool isStarted = !posix_spawn(&process, "/proc/self/exe", &files, nullptr, arguments, environ);
  posix_spawn_file_actions_destroy(&files);
  return isStarted ? process : 0;
}
}  // namespace

void PrepareCopy() {
  constexpr int count = 3;
  static int next = Screen::Window() && DrawsInSoftware() ? 0 : count;
  if (next == count) return;
  const FramePart part("preparing copies");
  const StillPicture::Reported reported;  // the picture on the screen does not depend on this
  switch (next++) {
    case 0: {  // what all copies share
      const Own<Texture> small = Texture::Target(4, 4), large = Texture::Target(8, 8);
      const GLuint from = TextureOnGpu::Framebuffer(*small), to = TextureOnGpu::Framebuffer(*large);
      gl.BindFramebuffer(GL_READ_FRAMEBUFFER, from);
      gl.BindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
      gl.BlitFramebuffer(0, 0, 4, 4, 0, 0, 8, 8, GL_COLOR_BUFFER_BIT, GL_NEAREST);
      break;
    }
    case 1: {  // of a smooth picture
      const Own<Texture> smooth = Texture::Target(3, 3, Pixels::Rgba8, 24, 4);
      TextureOnGpu::Framebuffer(*smooth);
      TextureOnGpu::ToRead(*smooth);
      break;
    }
    case 2: {  // of a picture that leaves its page
      constexpr int size = 16;
      const std::vector<std::byte> pixels(BytesOf(size, size, PlaceOnPage::kLevels, Pixels::Rgba8));
      const Own<Texture> picture =
          Own(TextureOnGpu::Make(size, size, Pixels::Rgba8, PlaceOnPage::kLevels, pixels, true));
      TextureOnGpu::FindPlace(*picture);
      TextureOnGpu::ToRead(*picture);
    }
  }
  Drawing::ForgetTarget();
}

int CompileAll() {
  prctl(PR_SET_PDEATHSIG, SIGKILL);  // it ends with the game; the next one goes on where it was
  (void)!nice(5);
  GlIsThere();
  {
    PipelineDrawer drawer;
    for (size_t i = 0; i < drawer.Count(); ++i) drawer.DrawAsFirst(i);
  }
  Screen::Close();
  return 0;
}

void PrepareNext() {
  static bool isPossible = DrawsInSoftware() && !areRecorded, isCompiled = false;
  static const pid_t compiling = isPossible ? StartCompiling() : 0;
  static PipelineDrawer* drawer = nullptr;
  static size_t next = 0;
  static uint32_t levels = 0;  // that are prepared
  const uint32_t missing = (expectedLevels | 1u << quality) & ~levels;
  if (!isPossible || (!drawer && !missing)) return;
  if (!isCompiled) {
    int result = 0;
    const pid_t ended = compiling ? ::waitpid(compiling, &result, WNOHANG) : -1;
    if (!ended) return;
    isCompiled = isPossible = ended > 0 && !result;  // without its results, each pipeline would stop a frame
    if (!isPossible) return;
  }
  const FramePart part("preparing a pipeline");
  const StillPicture::Reported reported;  // the picture on the screen does not depend on this
  if (missing) {
    levels |= missing;
    next = 0;
    if (!drawer) drawer = new PipelineDrawer;
    return;
  }
  constexpr double share = 0.004;  // seconds of a frame; the most expensive pipeline takes as long again
  for (const double end = SteadyTime() + share; next < drawer->Count(); ++next) {
    if (SteadyTime() > end) return;
    if (drawer->IsNeeded(next, levels)) drawer->Draw(next);
  }
  delete std::exchange(drawer, nullptr);
}
}  // namespace engine::Pipelines

void engine::Program::ExpectQuality(int level) { Pipelines::expectedLevels |= 1u << level; }
