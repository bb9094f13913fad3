#include <cmath>

#include <gtest/gtest.h>

#include "engine/canvas.h"
#include "engine/world.h"

using namespace engine;

namespace {
struct Stroked : testing::Test {
  ~Stroked() override {
    object->Destroy();
    World::Step();
  }
  // The visible area: the sum of all triangles, weighted with the average alpha of their corners.
  static double AreaOf(Widget& widget) {
    Shape shape;
    widget.Build(shape);
    double area = 0;
    for (size_t i = 0; i < shape.indices.size(); i += 3) {
      const Shape::Corner* c[3];
      double solid = 0;
      for (size_t k = 0; k < 3; ++k) {
        c[k] = &shape.corners[shape.indices[i + k]];
        solid += double(c[k]->color >> 24) / 255 / 3;
      }
      const vec3 a = c[1]->position - c[0]->position, b = c[2]->position - c[0]->position;
      area += std::abs(a.x * b.y - a.y * b.x) / 2 * solid;
    }
    return area;
  }
  Ref<GameObject> object = GameObject::Make("object");
  const double pi = 3.14159265;
};

TEST_F(Stroked, CoversAsMuchAsItsShapeSays) {
  object->size = {100, 40};
  const Ref<Plate> plate = object->Add<Plate>();
  EXPECT_NEAR(AreaOf(*plate), 60 * 40 + pi * 400, 8);
  plate->radius = 10;
  EXPECT_NEAR(AreaOf(*plate), 100 * 40 - (4 - pi) * 100, 8);
  plate->radius = 0;
  EXPECT_NEAR(AreaOf(*plate), 100 * 40, 8);

  const Ref<Stroke> stroke = object->Add<Stroke>();
  stroke->points = {{0, 0}, {100, 0}, {100, 100}};
  stroke->width = 10;
  stroke->turn = 40;
  const double way = 120 + pi * 20, ends = pi * 25;
  EXPECT_NEAR(AreaOf(*stroke), way * 10 + ends, 8);
  stroke->begin = 0.25f;
  stroke->end = 0.75f;
  EXPECT_NEAR(AreaOf(*stroke), way * 5 + ends, 8);
  stroke->end = 0.25f;
  EXPECT_EQ(AreaOf(*stroke), 0);
}

// A rounded square whose arcs touch each other, with the end at the beginning, is a circle.
TEST_F(Stroked, ArcsThatMeetMakeACircle) {
  const Ref<Stroke> stroke = object->Add<Stroke>();
  stroke->points = {{0, 30}, {30, 30}, {30, -30}, {-30, -30}, {-30, 30}, {0, 30}};
  stroke->turn = 30;
  stroke->width = 6;
  EXPECT_NEAR(AreaOf(*stroke), 2 * pi * 30 * 6 + pi * 9, 10);
  stroke->points = {{5, 5}, {5, 5}};
  EXPECT_EQ(AreaOf(*stroke), 0) << "a way without length";
}
}  // namespace
