// What has not changed is not drawn again.
//
// A picture is the list of the OpenGL calls that draw it. They are held back until it is complete, and before each draw
// call, Shows tells what it adds to the picture and where. What differs from the last picture makes up a few
// rectangles, and only these are drawn. If nothing differs, the frame ends without any work for the driver, and the
// last picture stays on the screen.
//
// What lies behind everything that moves is kept as a picture of its own, and copied from there.
//
// A call that cannot wait, like an upload, also one between two frames, leads to a whole new picture. So no code has to
// report its changes. Nor does a picture wait of which most has just changed, as in a live.
#pragma once

#include <span>

#include "engine/maths.h"

namespace engine::StillPicture {
void Begin();
bool End();                       // false: the picture is the last one
bool IsNew();                     // the result of the last End
bool IsBusy();                    // most of the last picture was new
std::span<const Rect> Changes();  // the places that it has drawn, in whole pixels
// Tells how much each of the Changes differed from what it replaced. Where something moves slowly, the next change is
// only drawn when it has moved by a pixel or two, or after `most` frames. Returns how many frames later that is.
int Rest(std::span<const float> differences, int most);
void Renew();           // draws all of the current frame, or of the next one
extern bool isWatched;  // set in each frame of a film, which has to be shown
extern bool isAllowed;  // false: every frame is drawn as a whole, for tests
extern bool isAwaited;  // no change waits, because the player has just touched something

// While one exists, uploads between two frames do not lead to a new picture, because the hashes of draw calls include
// them.
struct Reported {
  Reported();
  ~Reported();
  Reported(const Reported&) = delete;
};

// A part of the picture. It only changes together with its hash.
struct Part {
  uint64_t look = 0;
  Rect place;                   // in pixels of the screen
  uint32_t begin = 0, end = 0;  // the indices that draw it, where the draw call need not be carried out as a whole
  bool isSolid = false;         // fills its place, and hides what was drawn there before
  bool isOnLayer = false;       // set by Shows
  bool operator==(const Part& other) const { return look == other.look && place == other.place; }
};
enum class Depth { Unused, Used, Cleared };
// Describes the next draw call. Without this, it is carried out in every new picture, which is right for all that is
// not drawn on the screen. `inside`: the scissor rectangle. `isOnLayer`: the call draws into a texture of which each
// pixel is only read for the same one of the screen. A call without parts only clears depths.
void Shows(std::span<const Part> parts, const Rect* inside = nullptr, bool isOnLayer = false,
           Depth depth = Depth::Unused);
}  // namespace engine::StillPicture
