// A new player chooses a language, and agrees to the terms before anything is sent to the server.
#pragma once

namespace Live {
bool AreTermsAccepted();
}  // namespace Live
