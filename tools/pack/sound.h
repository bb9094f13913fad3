// Cue sheets out of sounds.
#pragma once

#include <string>

namespace pack {
struct CueFiles {
  std::string cue, bank;
};
// What a .cues.json describes, in the form that engine::CueSheets reads. Empty when there are mistakes.
//   {"streams": [{"file": "home.opus", "gain": 0.8, "loopStart": 184800, "loopEnd": 3064800}],
//    "effects": [{"file": "effects/tap.wav"}, {"file": "effects/hold.wav", "name": "hold", "loops": true}]}
CueFiles PackCues(const std::string& file);
}  // namespace pack
