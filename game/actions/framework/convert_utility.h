// Conversions between numbers, bytes, texts, dates and colors.
#pragma once

#include "engine/date.h"
#include "engine/value.h"
#include "game/framework/crypt/crypt_misc.h"

namespace HXBase::Utility::ConvertUtility {
using VX::Common::CryptMisc::ConvertByte;

std::string ConvertHexToString(std::string_view bytes);  // the bytes 0A FF become "0aff"
std::string ConvertStringToHex(std::string_view text);   // the reverse; ignores a single digit at the end

inline std::string ConvertByteToStringEncode(std::string_view bytes) { return std::string(bytes); }
Date ConvertByteToDateTime(std::string_view bytes);  // 1970 if the bytes are no date
std::string ConvertBRtoLineBreak(std::string text);  // replaces "<br>"

bool ConvertIntToBool(int value);  // logs an error for values other than 0 and 1
inline int ConvertBoolToInt(bool value) { return value; }
int ConvertCheckToUint(const Value& value);  // 999999999 if the value is not an int
int ConvertForceInt(const Value& value);     // throws if the value is not a number
Color ConvertColor32ToColor(uint8_t r, uint8_t g, uint8_t b, uint8_t a);
}  // namespace HXBase::Utility::ConvertUtility
