// The order of components within a frame: lower numbers first. A component that names none runs at 0, and its Update
// and its LateUpdate have the same number unless it names another one for the latter.
#pragma once

namespace FrameOrder {
// Update
inline constexpr int stageMoment = -100;    // reads the position in the song once for the whole stage
inline constexpr int characters = -60;      // move on to their next motion
inline constexpr int musicMotion = -50;     // poses the dancers for that moment
inline constexpr int songBeat = -10;        // finds the current beat, which pictures follow
inline constexpr int resourceManager = 10;  // uses answers that the network manager has received in this frame

// LateUpdate
inline constexpr int bones = -30;       // puts heads on their bodies
inline constexpr int songCamera = -10;  // moves before the dancers look at it
inline constexpr int eyes = 0;
inline constexpr int faces = 3;
inline constexpr int chainBones = 5;     // lets hair follow heads that have moved
inline constexpr int stage = 10;         // points lamps at dancers who have moved
inline constexpr int stageEffects = 11;  // show the light of the lamps
inline constexpr int renderParameters = 12;
inline constexpr int extraCameras = 13;  // follow the camera of the song
}  // namespace FrameOrder
