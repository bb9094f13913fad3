// Values as bytes, and bytes as texts.
#pragma once

#include "game/framework/crypt_misc.h"

namespace HXBase::Utility::ConvertUtility {
using VX::Common::CryptMisc::ConvertByte;

std::string ConvertHexToString(std::string_view bytes);  // 0A FF gives "0aff"
std::string ConvertStringToHex(std::string_view text);   // and back; an odd last digit is passed over
}  // namespace HXBase::Utility::ConvertUtility
