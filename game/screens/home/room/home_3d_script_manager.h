// What the three in the home room do. The main one greets the player, answers touches, and does or says something when
// nothing has happened for a while. The other two are busy with something, and look up when they are touched.
#pragma once

#include "game/screens/home/room/script_host.h"
#include "game/screens/home/speech_balloon.h"
#include "game/ui/scene/scene_base.h"

namespace Live {
class Home3DScriptManager : public ScriptHost, public VX::IOnActiveBegin, public VX::IOnDeactiveEnd {
  FIELDS_OF(Home3DScriptManager, ScriptHost, speechBalloon, camera)

 public:
  Ref<SpeechBalloon> speechBalloon;
  Ref<HomeCamera> camera;
  std::vector<int> characterKeyIdList;  // the main one first
  bool isLoaded = false;                // all of them are here
  TaskHandle loading;                   // brings them, unless the player leaves before

  void AddComponentHomeCharacterAction();
  void InitCharacterMotion();  // each begins with the action of her place
  void RemoveComponentHomeCharacterAction();
  void SetLoginScript();   // the greeting by the time of day, or after some days without the player
  void SetReturnScript();  // when the player comes back from another screen: news, or a usual line
  void OnTouchOfHead();    // one of her usual lines, or news
  void StartAction(int characterKeyId, int actionId);  // of one of those who are here
  bool IsComeback(int day) const;
  bool IsMainCharacterStand() const;
  void StopTalking();

  void Awake() override;
  void Update() override;
  Task OnActiveBegin() override;  // the player sees the room when all are there
  Task OnDeactiveEnd() override;
  void OnDisable() override;
  void OnDestroy() override { Leave(); }

 private:
  void Leave();
  static constexpr float patience = 15;  // seconds between two actions without the player
  Ref<CharacterUnit> Speaker() const override;
  void SetLine(const std::string& voiceName, const MessageId& words) override;
  void OnActionEnd(const Ref<CharacterUnit>& who) override;
  void OnHitAction(BodyTouch part, int characterKeyId);
  bool IsSetUp() const;            // they act, and are not hidden
  static std::vector<int> News();  // actions about presents, missions and other news
  void StartIdleAction();
  void StartScriptOf(size_t place, int actionId);
  void CalmDown();

  bool isSetUp_ = false, hasLeft_ = false;
  float standTime_ = patience;
  int standActionCount_ = 0;
  int bodyTouchCount_ = 0;
  float bodyTouchTime_ = 60, bodyTouchResetTime_ = 5;
  std::vector<int> lastStand_;  // of each place
};
}  // namespace Live
