#include "game/ui/click_sounds.h"

#include <gtest/gtest.h>

#include "engine/world.h"

using namespace engine;

// Also buttons that come later, as the cells of a list do, and those that end with their click.
TEST(ClickSounds, HearTheButtonsBelowThem) {
  const auto screen = GameObject::Make("Screen");
  const auto source = screen->Add<SoundSource>();
  screen->Add<Ui::ClickSounds>();
  World::Step();
  const auto elsewhere = GameObject::Make("Elsewhere")->Add<Button>();
  elsewhere->OnClick({});
  EXPECT_EQ(source->GetStatus(), SoundSource::Stopped);
  const auto button = GameObject::Make("Cell", screen)->Add<Button>();
  button->Clicked.Add(screen, [&] { button->Object()->Destroy(); });
  button->OnClick({});
  EXPECT_FALSE(button);
  EXPECT_EQ(source->GetStatus(), SoundSource::Preparing);
  screen->Destroy();
  elsewhere->Object()->Destroy();
  World::Step();
}
