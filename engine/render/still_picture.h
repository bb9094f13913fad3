// A picture that has not changed is not drawn again.
//
// A picture is the list of the OpenGL calls that draw it. While the calls of a frame are the same as those of the last
// one, they are held back. The first other call carries them all out, and the rest of the frame goes straight to the
// driver. If no other call comes, the frame ends without any work for the driver, and the last picture stays on the
// screen. Calls between two frames, like uploads, also lead to a new picture. So no code has to report its changes.
//
// This works for every call that sets something to a value. What adds to an older picture must call Renew.
#pragma once

namespace engine::StillPicture {
void Begin();
bool End();             // false: the picture is the last one
bool IsNew();           // the result of the last End
void Renew();           // draws the current frame, or the next one, in any case
extern bool isAllowed;  // false: every frame is drawn, for tests
}  // namespace engine::StillPicture
