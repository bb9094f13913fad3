// Commands for an idol at home, on her profile and as a model. One part of her script is carried out at once, from
// AvatarActionStartCommand to AvatarActionEndCommand; listeners keep the delays, which are seconds.
#pragma once

#include "game/story/script/script_command.h"

namespace Live {
struct AvatarActionStartCommand : Command<AvatarActionStartCommand, int> {};  // the number of the action
struct AvatarActionEndCommand : Command<AvatarActionEndCommand, int> {};
struct AvatarActionFacialCommand : Command<AvatarActionFacialCommand, int, float, bool> {};  // face, delay, blinking
// The name of the motion, delay, where in the motion it begins. The script has the number of the motion; the name is
// empty when there is no such motion.
struct AvatarActionMotionCommand : Command<AvatarActionMotionCommand, std::string, float, float> {
  bool Read(const std::vector<std::string>& parameters) override;
};
struct AvatarActionMessageCommand : Command<AvatarActionMessageCommand, std::string> {  // the text, or "null"
  bool Read(const std::vector<std::string>& parameters) override;
};
struct AvatarActionVoiceCommand : Command<AvatarActionVoiceCommand, std::string, float> {};      // cue, delay
struct AvatarActionLipSinkCommand : Command<AvatarActionLipSinkCommand, int, int, float> {};     // type, size, delay
struct AvatarActionMotionStopCommand : Command<AvatarActionMotionStopCommand, float, float> {};  // until when
struct AvatarActionAutoBlinkCommand : Command<AvatarActionAutoBlinkCommand, float, bool> {};     // delay, whether
struct AvatarActionLookAtCommand : Command<AvatarActionLookAtCommand, float, int> {};            // delay, target
struct AvatarActionStartStandCommand : Command<AvatarActionStartStandCommand, float> {};         // delay
}  // namespace Live
