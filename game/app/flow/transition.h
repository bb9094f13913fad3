// How one screen follows another, and what takes part in it.
#pragma once

#include "engine/engine.h"
#include "engine/fields.h"
#include "game/framework/words.h"

namespace Live {
enum class SceneChangeMode { Fade, Seamless };  // Fade: five lines run over the picture
enum class TransitionDirection { Next, Back };
NAMES(SceneChangeMode, Fade, Seamless)
NAMES(TransitionDirection, Next, Back)
struct TransitionData {
  SceneChangeMode changeMode = SceneChangeMode::Fade;
  TransitionDirection direction = TransitionDirection::Next;
};

// The area of the game that a screen belongs to. What an area keeps in memory ends when the player leaves it.
enum class SceneMenuType {
  None = 0,
  Home = 10,
  InGame = 20,
  Member = 30,
  Card = 40,
  Story = 50,
  Shop = 60,
  Gacha = 70,
  Other = 80,
  AnyType = 999,
};
NAMES(SceneMenuType, None, Home, InGame, Member, Card, Story, Shop, Gacha, Other, AnyType)

// A component of a scene that moves when the scene is shown or left in Seamless mode.
struct ITransition {
  virtual Task Show(TransitionData data) = 0;
  virtual Task Hide(TransitionData data) = 0;
};
}  // namespace Live
