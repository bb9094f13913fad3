#include "game/live/screens/hud/first_tips.h"

#include "game/app/startup/tutorial_utility.h"
#include "game/data/session/session.h"
#include "game/ui/effects/rise.h"

namespace Live::InGame {
REGISTER(FirstTips)

void FirstTips::Follow(MusicGameManager& game) {
  game_ = &game;
  ends_.assign(tips_.size(), 0);
  game.Judged.Add(this, [this](const Judgement&) {
    if (game_->data.Hp < game_->data.MaxHp) Tell(Life);
  });
  game.feverManager.FeverChanged.Add(this, [this](bool isFever) {
    if (isFever) Tell(Fever);
  });
  game.skillManager.Started.Add(this, [this](const UnitSkill& skill) {
    if (skill.leaderCategory == LeaderSkillCategory::NONE) Tell(Skill);  // those of leaders last for the whole song
  });
}

void FirstTips::Tell(Tip tip) {
  constexpr double readingTime = 4;
  if (ends_[tip] > 0) return;
  ends_[tip] = game_->notes.ElapsedTime() + readingTime;
  tips_[tip]->SetActive(true);
  Session<TutorialUtility::Lessons>().told.push_back(TutorialUtility::Lessons::firstHint + tip);
}

void FirstTips::LateUpdate() {
  const double now = game_ ? game_->notes.ElapsedTime() : 0;
  for (size_t i = 0; i < ends_.size(); ++i)
    if (ends_[i] > 0 && now > ends_[i] && std::exchange(ends_[i], 1e9) < 1e9) tips_[i]->Get<Ui::Rise>()->Leave();
}
}  // namespace Live::InGame
