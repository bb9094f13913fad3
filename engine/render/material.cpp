#include <algorithm>

#include "engine/render/draw.h"
#include "engine/render/textures/texture.h"

namespace engine {
Material& Material::Globals() {
  static auto& globals = *new Material;
  return globals;
}
Own<Material> Material::Make(std::string_view shader) {
  auto* material = new Material;
  material->shader_ = Id(shader);
  return Own(material);
}
Own<Material> Material::Copy() const {
  auto* copy = new Material;
  copy->name = name;
  copy->queue = queue;
  copy->shader_ = shader_;
  copy->numbers_ = numbers_;
  copy->block_ = block_;
  copy->textures_ = textures_;
  copy->keywords_ = keywords_;
  return Own(copy);
}
Material::~Material() { delete onGpu_; }
bool Material::TakeOver(Asset& fresh) {
  auto& from = static_cast<Material&>(fresh);
  queue = from.queue;
  shader_ = from.shader_;
  numbers_.swap(from.numbers_);
  block_.swap(from.block_);
  textures_.swap(from.textures_);
  keywords_.swap(from.keywords_);
  delete std::exchange(onGpu_, nullptr);
  return true;
}

// ---- values

void Material::Write(Id name, const vec4* from, uint32_t size) {
  auto found = std::find_if(numbers_.begin(), numbers_.end(), [&](const Number& n) { return n.name == name; });
  if (found == numbers_.end()) found = numbers_.insert(found, {name, 0, 0});
  if (found->size < size) {
    found->at = uint32_t(block_.size());
    block_.resize(block_.size() + size, vec4(0));
  } else if (std::equal(from, from + size, &block_[found->at])) {
    return;
  }
  found->size = size;
  std::copy(from, from + size, &block_[found->at]);
  ++stamp_;
}
const vec4* Material::Read(Id name, uint32_t size) const {
  for (const Number& number : numbers_)
    if (number.name == name && number.size >= size) return &block_[number.at];
  return nullptr;
}
void Material::Set(Id name, float value) { Set(name, vec4(value, 0, 0, 0)); }
void Material::Set(Id name, const vec4& value) { Write(name, &value, 1); }
void Material::Set(Id name, const mat4& value) { Write(name, &value[0], 4); }

Material::TextureValue& Material::ValueOf(Id name) {
  for (TextureValue& value : textures_)
    if (value.name == name) return value;
  return textures_.emplace_back(TextureValue{name, {}});
}
void Material::Set(Id name, Ref<Texture> texture) {
  if (Ref<Texture>& own = ValueOf(name).texture; own != texture) {
    own = texture;
    ++stamp_;
  }
}
vec4 Material::GetTiling(Id texture) const {
  for (const TextureValue& value : textures_)
    if (value.name == texture) return value.tiling;
  return TextureValue().tiling;
}
void Material::SetTiling(Id texture, vec2 scale, vec2 offset) {
  ValueOf(texture).tiling = vec4(scale, offset);
  ++stamp_;
}

void Material::SetKeyword(Id keyword, bool on) {
  const auto found = std::find(keywords_.begin(), keywords_.end(), keyword);
  if ((found != keywords_.end()) == on) return;
  if (on) keywords_.push_back(keyword);
  else keywords_.erase(found);
  ++stamp_;
}
bool Material::HasKeyword(Id keyword) const {
  return std::find(keywords_.begin(), keywords_.end(), keyword) != keywords_.end();
}

static const Shader::Property* PropertyOf(Id shader, Id name) {
  if (!shader) return nullptr;
  for (const Shader::Property& property : Shader::Find(shader).What().properties)
    if (property.name == name && property.kind != Shader::Property::Tiling) return &property;
  return nullptr;
}
bool Material::Has(Id name) const {
  return shader_ ? PropertyOf(shader_, name) != nullptr : Read(name, 1) || GetTexture(name);
}
float Material::GetFloat(Id name) const { return GetVector(name).x; }
vec4 Material::GetVector(Id name) const {
  if (const vec4* own = Read(name, 1)) return *own;
  if (const vec4* global = Globals().Read(name, 1)) return *global;
  const Shader::Property* property = PropertyOf(shader_, name);
  return property && property->kind == Shader::Property::Number ? property->value : vec4(0);
}
Ref<Texture> Material::GetTexture(Id name) const {
  for (const Material* material : {this, static_cast<const Material*>(&Globals())})
    for (const TextureValue& value : material->textures_)
      if (value.name == name && value.texture) return value.texture;
  return nullptr;
}

// ---- the values in effect

MaterialOnGpu::MaterialOnGpu(Shader& its, uint32_t itsKeywords)
    : shader(&its), keywords(itsKeywords), values(its.What().blockSize), programs_(its.What().passes.size() * 2) {}
MaterialOnGpu& MaterialOnGpu::Of(const Material& material) {
  if (!material.onGpu_) material.onGpu_ = new MaterialOnGpu;
  MaterialOnGpu& me = *material.onGpu_;
  if (!me.shader) me.shader = &Shader::Find(material.shader_);
  if (me.ownStamp_ != material.stamp_ || me.globalStamp_ != Material::Globals().stamp_ ||
      me.version != me.shader->Version() || me.quality_ != quality)
    me.Resolve(material);
  return me;
}

void MaterialOnGpu::Resolve(const Material& material) {
  const Material& globals = Material::Globals();
  const Shader::Source& text = shader->What();
  uint32_t wanted = 0;
  for (size_t i = 0; i < text.keywords.size(); ++i)
    wanted |= uint32_t(material.HasKeyword(text.keywords[i]) || globals.HasKeyword(text.keywords[i])) << i;
  if (wanted != keywords || version != shader->Version() || quality_ != quality)
    programs_.assign(text.passes.size() * 2, nullptr);
  keywords = wanted;
  version = shader->Version();
  quality_ = quality;
  ownStamp_ = material.stamp_;
  globalStamp_ = globals.stamp_;

  bool isChanged = values.size() != text.blockSize;
  values.resize(text.blockSize);
  const auto set = [&](uint32_t at, const vec4& value) {
    isChanged |= values[at] != value;
    values[at] = value;
  };
  textures.clear();
  for (const Shader::Property& property : text.properties) {
    const auto find = [&](const Material& in) -> const Material::TextureValue* {
      for (const Material::TextureValue& one : in.textures_)
        if (one.name == property.name) return &one;
      return nullptr;
    };
    switch (property.kind) {
      case Shader::Property::Number:
      case Shader::Property::Matrix: {
        const uint32_t size = property.kind == Shader::Property::Matrix ? 4 : 1;
        const vec4* from = material.Read(property.name, size);
        if (!from) from = globals.Read(property.name, size);
        static constexpr vec4 identity[] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};
        if (!from) from = size == 4 ? identity : &property.value;
        for (uint32_t i = 0; i < size; ++i) set(property.at + i, from[i]);
        break;
      }
      case Shader::Property::Sampler: textures.push_back(material.GetTexture(property.name)); break;
      case Shader::Property::Tiling:
        const Material::TextureValue* from = find(material);
        if (!from) from = find(globals);
        set(property.at, from ? from->tiling : property.value);
    }
  }
  static uint32_t last = 0;
  if (isChanged) stamp = ++last;

  states.clear();
  const auto read = [&]<class Enum>(Id property, Enum& value) {
    if (property) value = Enum(Clamp(int(material.GetFloat(property)), 0, int(NamesOf(value).all.size()) - 1));
  };
  for (const Shader::Pass& pass : text.passes) {
    DrawState& state = states.emplace_back(pass.state);
    for (int i = 0; i < 4; ++i) read(pass.blend[i], state.blend[i]);
    read(pass.depth, state.depth);
    read(pass.cull, state.cull);
  }
}

ShaderProgram& MaterialOnGpu::Get(size_t pass, bool isSkinned) {
  ShaderProgram*& program = programs_[pass * 2 + isSkinned];
  if (!program) program = &shader->Get(pass, keywords, isSkinned);
  return *program;
}
}  // namespace engine
