// Types of scene changes, and the interface of components that animate during a change.
#pragma once

#include "engine/engine.h"
#include "engine/fields.h"
#include "game/framework/words.h"

namespace Live {
enum class SceneChangeMode { Fade, Seamless };  // Fade: five lines cover the screen
enum class TransitionDirection { Next, Back };
NAMES(SceneChangeMode, Fade, Seamless)
NAMES(TransitionDirection, Next, Back)
struct TransitionData {
  SceneChangeMode changeMode = SceneChangeMode::Fade;
  TransitionDirection direction = TransitionDirection::Next;
};

// The area of the game that a scene belongs to. The data of an area is deleted when the player leaves it.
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

// A component that animates when its scene is shown or left in Seamless mode.
struct ITransition {
  virtual Task Show(TransitionData data) = 0;
  virtual Task Hide(TransitionData data) = 0;
};
}  // namespace Live
