// Hashes in hexadecimal: names of downloaded files, and whether they arrived whole. Any thread.
#pragma once

#include <string>
#include <string_view>

#include "game/framework/words.h"

namespace VX::Common::HashMisc {
enum class Algorism { Md5 = 0, SHA1 = 1 };

std::string StrHash(Algorism algorism, std::string_view text);
std::string FileHash(Algorism algorism, const std::string& path);  // empty, with a log line, when it cannot be read
}  // namespace VX::Common::HashMisc
