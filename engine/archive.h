// Zip archives. They may come from anywhere: one with a name that leads out of its folder, a link, or more in it than
// it announces is refused. A failure leaves nothing behind, and its reason in the log. Any thread.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine::Archive {
enum class Result { Good, CannotOpen, CannotMake, CannotRead, CannotWrite };

// An empty password is none. Files go in by their names, without their folders.
Result Pack(const std::vector<std::string>& files, const std::string& archive, const std::string& password = {});
Result Unpack(const std::string& archive, const std::string& folder, const std::string& password = {});
// What the first file in it holds, which is empty when there is none. Nothing when it cannot be read.
std::optional<std::string> ReadFirst(std::string_view archive, const std::string& password = {});
}  // namespace engine::Archive
