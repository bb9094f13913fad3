// Values as bytes, bytes as texts, and other things that stand for each other.
#pragma once

#include "engine/date.h"
#include "engine/value.h"
#include "game/framework/crypt/crypt_misc.h"

namespace HXBase::Utility::ConvertUtility {
using VX::Common::CryptMisc::ConvertByte;

std::string ConvertHexToString(std::string_view bytes);  // 0A FF gives "0aff"
std::string ConvertStringToHex(std::string_view text);   // and back; an odd last digit is passed over

inline std::string ConvertByteToStringEncode(std::string_view bytes) { return std::string(bytes); }
Date ConvertByteToDateTime(std::string_view bytes);  // 1970 when it is none
std::string ConvertBRtoLineBreak(std::string text);  // "<br>" gives a line break

bool ConvertIntToBool(int value);  // anything but 0 and 1 is reported
inline int ConvertBoolToInt(bool value) { return value; }
int ConvertCheckToUint(const Value& value);  // 999999999 when it is no int
int ConvertForceInt(const Value& value);     // an exception when it is no number
Color ConvertColor32ToColor(uint8_t r, uint8_t g, uint8_t b, uint8_t a);
}  // namespace HXBase::Utility::ConvertUtility
