// Hashes in hexadecimal. Any thread.
#pragma once

#include <string>
#include <string_view>

#include "game/framework/words.h"

namespace VX::Common::HashMisc {
enum class Algorithm { Md5 = 0, SHA1 = 1 };

std::string StrHash(Algorithm algorithm, std::string_view text);
// Empty, with a log line, when the file cannot be read.
std::string FileHash(Algorithm algorithm, const std::string& path);
}  // namespace VX::Common::HashMisc
