// The characters of a story. They stand side by side, each on a place of the row. The speaker is lit.
#pragma once

#include "engine/tween.h"
#include "game/app/flow/instant_behaviour.h"
#include "game/story/player/story_image_manager.h"
#include "game/story/script/story_commands.h"

namespace Live {
class AdventureCharacterView : public InstantBehaviour<AdventureCharacterView> {
  FIELDS_OF(AdventureCharacterView, InstantBehaviour<AdventureCharacterView>, original_)

 public:
  void Awake() override;
  void DropDelayedActions();  // the player does not wait for them

 private:
  struct Character {
    Ref<GameObject> object;
    Ref<AdventureCharacterLoader> loader;
    int id = 0, costume = 0;
    float home = 0;  // where her place is
    Tween move, fade;
    bool isFadingIn = false;  // and her pictures are not there yet
    Ref<GameObject> emotion;
    Color& Tint() const { return loader->exImage->color; }
  };

  void SetCount(int count);
  Character* Enter(int characterId, int place, int face, int costume);  // null when there is no such place
  void FadeIn(Character& character, bool isFading);
  void FadeOut(Character& character, float seconds);
  float Outside(bool isLeft) const;  // where nobody sees her
  void MoveTo(Character& character, float x, float seconds);
  void Light(Character& character, bool isLit);
  void Highlight(const TextCommand& line);
  void Animate(Character& character, int animationId);
  void Feel(Character& character, const std::string& emotion);
  void ForEach(int characterId, const std::function<void(Character&)>& work);

  Ref<AdventureCharacterLoader> original_;
  Ref<StoryImageManager> images_;
  std::vector<Character> characters_;
  std::vector<TaskHandle> delayed_;
};
}  // namespace Live
