// What a .shader file says, and the programs that are made of it:
//
//   property _MainTex white               a texture; until one is set, a white (black, clear) point
//   property _Color 1 1 1 1               one to four numbers, or: matrix
//   keyword ENABLE_FOG                    a #define; each set in use is a program of its own
//   tag ShaftMask
//   queue 10                              added to that of the material
//   pass
//   blend over                            or add, off, SOURCE TARGET, or these two for color and two for alpha
//   depth lessEqual                       what is drawn must be so; off: no test
//   writes color alpha depth              none of them: writes nothing
//   cull back                             or front, off
//   shared                                GLSL for both stages; before the first pass: for all passes
//   vertex                                GLSL; without it corners stay in place, and the fragment has their uv and
//   color fragment                              GLSL; color goes to _out
//
// `blend`, `depth` and `cull` take names of properties too, which then hold the place of the word in the lists of
// shader.cpp. Values not given by the material come from the globals, then from here. The prelude in shader.cpp has
// what every shader may use. QUALITY is the level that the player has chosen, 0 to 3.
#pragma once

#include <memory>

#include "engine/material.h"
#include "engine/render/gl.h"

namespace engine {
struct Program {
  GLuint name = 0;
  GLint camera = -1, object = -1, values = -1;
  uint32_t cameraStamp = 0, valuesStamp = 0;  // of what it holds
};

// How pixels get into the picture.
struct DrawState {
  uint8_t blend[4] = {1, 0, 1, 0};  // source, target; the same for alpha
  uint8_t depth = 4, cull = 2;
  bool writesColor = true, writesAlpha = true, writesDepth = true;
  bool operator==(const DrawState&) const = default;
  bool Blends() const { return blend[0] != 1 || blend[1] || blend[2] != 1 || blend[3]; }
};

class Shader {
 public:
  struct Property {
    enum Kind { Number, Matrix, Picture, Tiling };
    Kind kind;
    Id name;  // of a tiling: that of its texture
    std::string text;
    uint32_t at = 0;  // in the block of values, or among the textures
    vec4 value{0};    // of a texture: the color that stands for it
  };
  struct Word {  // of a state: its place in its list, or the property that says it
    uint8_t value;
    Id property;
  };
  struct Pass {
    Word blend[4] = {{1, {}}, {0, {}}, {1, {}}, {0, {}}}, depth{4, {}}, cull{2, {}};
    DrawState state;
    std::string shared, vertex, fragment;
  };
  struct Text {
    std::vector<Property> properties;
    std::vector<Id> keywords, tags;
    std::vector<std::string> keywordNames;
    std::vector<Pass> passes;
    std::string declarations;
    uint32_t blockSize = 0;  // in four numbers each
    int queue = 0;
    bool readsQuality = false;
  };

  // One that nobody added is looked for in content/shaders. What is not there draws bright pink until somebody adds it,
  // and the log says so once.
  static Shader& Find(Id name);
  // The same name again: it takes the place of the old one, if it compiles where that was in use.
  static void Add(std::string_view name, std::string_view text);

  const Text& What() const { return text_; }
  uint32_t Version() const { return version_; }
  Program& Get(size_t pass, uint32_t keywords, bool isSkinned);

 private:
  struct Variant {
    size_t pass;
    uint32_t keywords;
    bool isSkinned;
    int quality;
    Program program;
  };
  static Text Parse(std::string_view text);
  static Program Compile(const std::string& name, const Text& text, const Variant& variant);  // 0: the log says why

  std::string name_;
  Text text_;
  uint32_t version_ = 0;
  std::vector<std::unique_ptr<Variant>> variants_;
};

// NAME.shader, as it is packed.
class ShaderFile : public TextFile {
 public:
  bool TakeOver(Asset& fresh) override {
    TextFile::TakeOver(fresh);
    Shader::Add(as, text);
    return true;
  }
  std::string as;
};

extern int quality;
extern const std::string_view missingShader;
}  // namespace engine
