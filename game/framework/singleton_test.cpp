#include "game/framework/singleton.h"

#include <gtest/gtest.h>

namespace VX {
namespace {
std::string told;
std::string Told() { return std::exchange(told, {}); }

struct Clock : Singleton<Clock> {
  void OnInitialize() override { told += "clock "; }
  void OnFinalize() override { told += "no clock "; }
};
struct Store : Singleton<Store> {
  void OnInitialize() override {
    EXPECT_EQ(Store::Instance().Get(), this);
    Clock::Instance();
    told += "store ";
  }
  void OnFinalize() override { told += "no store "; }
  void Leave() {
    RemoveInstance();
    ++left;  // the object is still whole
  }
  int left = 0;
};
struct Broken : Singleton<Broken> {
  void OnInitialize() override { Fail("broken"); }
};

TEST(Singletons, AreMadeAtFirstUseAndRemovedFromTheLast) {
  EXPECT_FALSE(Store::Exist());
  const Ref<Store> store = Store::Instance();
  EXPECT_EQ(Told(), "clock store ");
  EXPECT_EQ(Store::Instance().Get(), store.Get());
  EXPECT_EQ(SingletonBase::SingletonList(), (std::vector<SingletonBase*>{Clock::Instance().Get(), store.Get()}));

  store->Leave();
  EXPECT_EQ(Told(), "no store ");
  EXPECT_TRUE(!store && !Store::Exist());
  Store::Instance();
  Told();
  SingletonBase::RemoveAllSingleton();
  EXPECT_EQ(Told(), "no store no clock ");
  EXPECT_TRUE(SingletonBase::SingletonList().empty());
  SingletonBase::RemoveAllSingleton();

  EXPECT_THROW(Broken::Instance(), std::runtime_error);
  EXPECT_NO_THROW(Broken::Instance());
  EXPECT_TRUE(SingletonBase::SingletonList().empty());
  Broken::RemoveInstance();
  EXPECT_FALSE(Broken::Exist());
  World::Step();
}

template <class T> class Manager : public SingletonBehaviour<T> {
 public:
  void OnInitialize() override {
    EXPECT_EQ(T::Instance().Get(), this);
    told += "made ";
  }
  void OnFinalize() override {
    EXPECT_EQ(T::Instance().Get(), this);  // and not a new one
    told += "gone ";
  }
};
struct SoundManager : Manager<SoundManager> {};
struct StageManager : Manager<StageManager> {};

TEST(SingletonBehaviours, OutliveScenesAndAllowNoSecondOne) {
  EXPECT_FALSE(SoundManager::Exist());
  const Ref<Scene> scene = Scene::Make("scene");
  scene->MakeActive();
  const Ref<SoundManager> sound = SoundManager::Instance();
  EXPECT_EQ(sound->Object()->name, "SoundManager");
  scene->Unload();
  EXPECT_TRUE(sound && SoundManager::Instance() == sound);

  const auto second = GameObject::Make("second");
  const int errors = LoggedErrors();
  EXPECT_FALSE(second->Add<SoundManager>());
  EXPECT_FALSE(second);
  EXPECT_EQ(LoggedErrors(), errors + 1);
  EXPECT_TRUE(SoundManager::Instance() == sound);
  EXPECT_EQ(Told(), "made ");

  StageManager::Instance();
  EXPECT_EQ(SingletonBehaviourBase::SingletonBehaviourList().size(), 2u);
  SoundManager::RemoveInstance();
  EXPECT_EQ(Told(), "made gone ");
  EXPECT_FALSE(SoundManager::Exist());

  // One that ends with the frame makes room at once.
  const Ref<StageManager> stage = StageManager::Instance();
  stage->Object()->Destroy();
  const Ref<StageManager> next = StageManager::Instance();
  World::Step();
  EXPECT_TRUE(next && StageManager::Instance() == next);
  EXPECT_EQ(Told(), "made gone ");

  SoundManager::Instance();
  SingletonBehaviourBase::RemoveAllSingleton();
  EXPECT_EQ(Told(), "made gone gone ");
  EXPECT_TRUE(SingletonBehaviourBase::SingletonBehaviourList().empty());

  const Ref<SoundManager> last = SoundManager::Instance();
  StageManager::Instance()->Object()->DestroyNow();
  World::Quit();
  EXPECT_TRUE(SoundManager::Instance() == last);
  last->Object()->DestroyNow();
  EXPECT_FALSE(SoundManager::Instance());
  EXPECT_EQ(Told(), "made made gone ");
  World::Step();
}
}  // namespace
}  // namespace VX
