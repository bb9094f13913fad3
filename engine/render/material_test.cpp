#include "testing/picture.h"

using namespace engine;

namespace {
std::vector<std::string> logged;
class MaterialTest : public PictureTest {
 protected:
  MaterialTest() {
    logged.clear();
    logSink = [](LogLevel, std::string_view text) { logged.emplace_back(text); };
  }
  ~MaterialTest() override { logSink = nullptr; }
  static Rgba Middle() {
    Draw();
    return At(32, 32);
  }
};

TEST_F(MaterialTest, TakesWhatItLacksFromTheGlobalsThenFromTheShader) {
  Shader::Add("Test", R"(
property _Red 1
property _Tint 0 1 0
property _Turn matrix
keyword BLUE
pass
fragment
void main() {
  _out = _Turn * vec4(_Red, _Tint.yz, 1);
#ifdef BLUE
  _out.b = 1.0;
#endif
}
vertex
void main() { gl_Position = PointToScreen(_position); }
)");
  MakeCamera();
  const auto square = MakeSquare(kWhite, {0, 0, 0}, 1, "Test");
  Material &shared = *materials[0], &globals = Material::Globals();
  EXPECT_EQ(Middle(), (Rgba{255, 255, 0, 255}));
  globals.Set("_Red", 0);
  EXPECT_EQ(Middle(), kGreenPixel);
  shared.Set("_Red", 1);
  EXPECT_EQ(Middle(), (Rgba{255, 255, 0, 255}));
  EXPECT_TRUE(shared.Has("_Tint") && !shared.Has("_Color"));
  EXPECT_EQ(shared.GetVector("_Tint"), vec4(0, 1, 0, 0));

  globals.SetKeyword("BLUE", true);
  EXPECT_EQ(Middle(), (Rgba{255, 255, 255, 255}));
  globals.SetKeyword("BLUE", false);
  square->OwnMaterial().SetKeyword("BLUE", true);
  square->OwnMaterial().Set("_Red", 0);
  EXPECT_EQ(Middle(), (Rgba{0, 255, 255, 255}));
  EXPECT_FALSE(shared.HasKeyword("BLUE"));
  square->materials[0] = nullptr;
  square->materials[0] = materials[0];
  EXPECT_EQ(&square->OwnMaterial(), &square->OwnMaterial());

  mat4 swap(1);
  std::swap(swap[1], swap[2]);
  square->OwnMaterial().Set("_Turn", swap);
  square->OwnMaterial().SetKeyword("BLUE", false);
  EXPECT_EQ(Middle(), kBluePixel);
  EXPECT_TRUE(logged.empty()) << logged[0];
}

TEST_F(MaterialTest, AShaderThatIsMissingOrWrongIsSeenAndLogged) {
  MakeCamera();
  MakeSquare(kWhite, {0, 0, 0}, 1, "Nowhere");
  const Rgba pink{255, 0, 204, 255};
  EXPECT_EQ(Middle(), pink);
  EXPECT_EQ(Middle(), pink);
  ASSERT_EQ(logged.size(), 1u);
  EXPECT_NE(logged[0].find("shaders/Nowhere"), std::string::npos) << logged[0];
  logged.clear();

  const std::string begin =
      "property _Color 1 1 1 1\npass\nvertex\nvoid main() { gl_Position = PointToScreen(_position); }\n"
      "fragment\nvoid main() {\n";
  Shader::Add("Stage/Floor", begin + "  _out = _Colour;\n}\n");
  MakeSquare(kWhite, {0, 0, -1}, 1, "Stage/Floor");
  EXPECT_EQ(Middle(), pink);
  ASSERT_EQ(logged.size(), 1u);
  EXPECT_NE(logged[0].find("Stage/Floor.shader:7"), std::string::npos) << logged[0];

  // A running program uses the changed shader, if it compiles.
  Shader::Add("Stage/Floor", begin + "  _out = _Color;\n}\n");
  EXPECT_EQ(Middle(), (Rgba{255, 255, 255, 255}));
  Shader::Add("Stage/Floor", begin + "  _out = _Color * vec4(0, 1, 0, 1);\n}\n");
  EXPECT_EQ(Middle(), kGreenPixel);
  Shader::Add("Stage/Floor", begin + "  oops\n}\n");
  Shader::Add("Stage/Floor", "blend sometimes\n" + begin);
  EXPECT_EQ(Middle(), kGreenPixel);
  EXPECT_EQ(logged.back(), "Stage/Floor.shader:1: \"blend\" takes over, add, off, two words or four");
}

TEST_F(MaterialTest, PropertiesSayHowPixelsAreMixed) {
  Shader::Add("Mixed", R"(
property _Color 1 1 1 1
property _Source 1
property _Target 0
property _Side 2
pass
blend _Source _Target
cull _Side
fragment
void main() { _out = _Color; }
)");
  MakeCamera();
  MakeSquare({1, 0, 0, 1}, {0, 0, 1});
  const auto square = MakeSquare({0, 1, 0, 1}, {0, 0, 0}, 1, "Mixed");
  EXPECT_EQ(Middle(), kGreenPixel);
  materials[1]->Set("_Target", 1);
  EXPECT_EQ(Middle(), (Rgba{255, 255, 0, 255}));
  square->Object()->SetLocalAngles({0, 180, 0});
  EXPECT_EQ(Middle(), kRedPixel);
  materials[1]->Set("_Side", 0);
  EXPECT_EQ(Middle(), (Rgba{255, 255, 0, 255}));
}
}  // namespace
