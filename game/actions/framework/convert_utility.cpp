#include "game/actions/framework/convert_utility.h"

#include "engine/cipher.h"
#include "engine/log.h"
#include "game/framework/utility/string_utility.h"

namespace HXBase::Utility::ConvertUtility {
std::string ConvertHexToString(std::string_view bytes) { return Cipher::ToHex(bytes); }
std::string ConvertStringToHex(std::string_view text) { return Cipher::FromHex(text); }

Date ConvertByteToDateTime(std::string_view bytes) { return Date::Parse(bytes, 0).value_or(Date()); }
std::string ConvertBRtoLineBreak(std::string text) { return StringUtility::Replace(std::move(text), "<br>", "\n"); }

bool ConvertIntToBool(int value) {
  if (value < 0) LogError("{0} is taken for false", value);
  if (value > 1) LogError("{0} is taken for true", value);
  return value > 0;
}
int ConvertCheckToUint(const Value& value) {
  const bool isInt = value.GetType() == &typeOf<int> || value.GetType() == &typeOf<unsigned>;
  return isInt ? value.As<int>() : 999999999;
}
int ConvertForceInt(const Value& value) {
  int number = 0;
  if (!value.ConvertTo(&number, typeOf<int>)) Fail("this value is no number");
  return number;
}
Color ConvertColor32ToColor(uint8_t r, uint8_t g, uint8_t b, uint8_t a) { return Color(r, g, b, a) / 255.0f; }
}  // namespace HXBase::Utility::ConvertUtility
