#include "engine/film.h"

#include <fstream>
#include <random>
#include <sstream>

#include "engine/canvas.h"
#include "engine/sound/mixer.h"
#include "testing/folder.h"
#include "testing/frames.h"
#include "testing/picture.h"
#include "testing/small_film.h"

using namespace engine;

namespace {
class Films : public PictureTest {
 protected:
  Films() {
    MakeCamera();
    film_->file = folder_.path + "a.webm";
  }
  ~Films() override {
    logSink = nullptr;
    Mixer::Get().listener = nullptr;
  }
  void Write(std::string_view bytes) const { std::ofstream(film_->file, std::ios::binary) << bytes; }
  std::string Read() const {
    std::stringstream bytes;
    bytes << std::ifstream(film_->file, std::ios::binary).rdbuf();
    return bytes.str();
  }
  // `delay`: the encoder of the sound delays everything by 7 ms.
  void ExpectPicture(double second, double delay = 0.007) const {
    const int number = int(std::max(second - delay + 0.002, 0.0) * SmallFilm::rate);
    EXPECT_NEAR(At(32, 32).r, (SmallFilm::GrayOf(number) - 16) * 255 / 219, 4) << second;
  }

  const TestFolder folder_;
  const FrameRate rate_{60};
  const Ref<Film> film_ = [] {
    const Ref<GameObject> object = GameObject::Make("Film");
    object->Add<Canvas>();
    object->Add<Image>();
    return object->Add<Film>();
  }();
};

TEST_F(Films, ShowThePictureOfTheMomentThatIsHeard) {
  SmallFilm{.seconds = 2}.Write(film_->file);
  std::vector<float> heard;
  Mixer::Get();
  World::Step();
  Mixer::Get().listener = [&](const float* stereo, int64_t samples) {
    for (int64_t i = 0; i < samples; ++i) heard.push_back(stereo[2 * i] / Mixer::loudness);
  };
  film_->Play();
  EXPECT_NEAR(film_->Length(), 2, 0.03);
  for (int i = 0; i < 50; ++i) {
    Draw();
    ExpectPicture(film_->Position());
  }
  EXPECT_NEAR(film_->Position(), 50 / 60.0, 0.02);
  // It is loud for a quarter of a second, and then still for another one.
  const auto loudness = [&](double second) {
    float most = 0;
    for (size_t i = 0; i < 480; ++i) most = std::max(most, std::abs(heard[size_t(second * 48000) + i]));
    return most;
  };
  EXPECT_GT(loudness(0.235), 0.3f);
  EXPECT_LT(loudness(0.262), 0.1f);
  EXPECT_LT(loudness(0.485), 0.1f);
  EXPECT_GT(loudness(0.51), 0.3f);

  const double before = film_->Position();
  film_->Object()->SetActive(false);
  StepFrames(30);
  EXPECT_EQ(film_->Position(), before);
  film_->Object()->SetActive(true);
  StepFrames(10);  // of which none is drawn
  Draw();
  ExpectPicture(film_->Position());

  for (const double from : {1.4, 0.3}) {
    heard.clear();
    film_->Play(from);
    Draw();
    Draw();
    EXPECT_NEAR(film_->Position(), from + 2 / 60.0, 0.02);
    ExpectPicture(film_->Position());
    StepFrames(10);
    EXPECT_GT(loudness(0.52 - std::fmod(from, 0.5)), 0.3f) << "the sound goes there, too";
  }
  EXPECT_TRUE(StepUntil([&] { return film_->IsOver(); }));
  EXPECT_EQ(film_->GetStatus(), SoundSource::Ended);
  EXPECT_NEAR(film_->Position(), 2, 0.05);
  Draw();
  ExpectPicture(1.99);  // the last one stays
}

TEST_F(Films, NeedNoSound) {
  SmallFilm{.seconds = 0.5, .hasSound = false}.Write(film_->file);
  film_->Play();
  StepFrames(12);
  Draw();
  ExpectPicture(film_->Position(), 0);
  StepFrames(30);
  EXPECT_EQ(film_->GetStatus(), SoundSource::Ended);
}

TEST_F(Films, KeepTheirLastPictureWhenTheyBeginAgain) {
  SmallFilm{}.Write(film_->file);
  film_->Play();
  StepFrames(10);
  Draw();
  const Rgba last = At(32, 32);
  StepFrames(4);  // a newer picture is not drawn
  film_->StartTask([film = film_]() -> Task {
    co_await NextFrame();  // after the film's own update
    film->Play(0.5);
  });
  Draw();
  EXPECT_EQ(At(32, 32), last);
  Draw();
  ExpectPicture(film_->Position());
}

TEST_F(Films, ThatAreDamagedEndAndAreNamed) {
  SmallFilm{.seconds = 2}.Write(film_->file);
  const std::string whole = Read();
  static std::string log;
  logSink = [](LogLevel, std::string_view line) { log += line; };
  const auto ends = [&] {
    film_->Play();
    const double begin = Now.time;
    return StepUntil([&] { return film_->IsOver() || Now.time > begin + 10; }) && film_->IsOver();
  };
  for (const std::string& bytes : {std::string(), std::string("no film"), whole.substr(0, 200)}) {
    log.clear();
    Write(bytes);
    EXPECT_TRUE(ends());
    EXPECT_EQ(film_->GetStatus(), SoundSource::Error);
    EXPECT_NE(log.find(film_->file), log.npos);
  }
  log.clear();
  Write(whole.substr(0, whole.size() / 3));
  EXPECT_TRUE(ends());
  EXPECT_EQ(film_->GetStatus(), SoundSource::Ended);
  EXPECT_NE(log.find(film_->file), log.npos);

  std::mt19937 random(7);
  for (int i = 0; i < 60; ++i) {
    std::string bytes = whole;
    // Half of them in the head, where sizes, lengths and tracks are.
    for (int k = 0; k < 1 + i % 8; ++k) bytes[random() % (i % 2 ? 700 : whole.size())] = char(random());
    Write(bytes);
    EXPECT_TRUE(ends()) << i;
  }
}
}  // namespace
