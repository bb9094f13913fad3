// Zip archives, also from untrusted sources. An archive is refused if it contains links, paths that lead out of the
// target folder, or files that are larger than announced. A failure is logged and leaves no files behind. Any thread.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine::Archive {
enum class Result { Good, CannotOpen, CannotMake, CannotRead, CannotWrite };

// Without a password the archive is not encrypted. Files are stored without their folders.
Result Pack(const std::vector<std::string>& files, const std::string& archive, const std::string& password = {});
Result Unpack(const std::string& archive, const std::string& folder, const std::string& password = {});
// The contents of the first file, or an empty text if the archive has no files. Nothing if it cannot be read.
std::optional<std::string> ReadFirst(std::string_view archive, const std::string& password = {});
}  // namespace engine::Archive
