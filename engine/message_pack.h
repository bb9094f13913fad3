// MessagePack, a compact form of JSON.
//
//   body = ToMessagePack(ToJson(request));
//   const bool isRead = FromJson(FromMessagePack(body), request);
#pragma once

#include <string>
#include <string_view>

namespace engine {
std::string ToMessagePack(std::string_view json);     // throws if the text is malformed
std::string FromMessagePack(std::string_view bytes);  // throws if the bytes are damaged; JSON is returned as it is
// Whether these are the bytes of a packed object or list. No JSON begins like them.
inline bool IsMessagePack(std::string_view bytes) { return !bytes.empty() && uint8_t(bytes[0]) >= 0x80; }
}  // namespace engine
