// Endpoint of the page that shows the probabilities of a gacha.
#pragma once

#include "game/api/records/end_point.h"

namespace Live::Api {
struct WebviewCardRate {
  int CardId = 0;
  int Rate = 0;
  FIELDS(WebviewCardRate, CardId, Rate)
};

ENDPOINT("webview/gacharateinfo", RequestWebViewGachaRateInfo, ResponseWebViewGachaRateInfo, Reads)
struct RequestWebViewGachaRateInfo {
  int GachaId = 0;
  FIELDS(RequestWebViewGachaRateInfo, GachaId)
};
struct ResponseWebViewGachaRateInfo {
  int Result = 0;
  int NormalRateR = 0, NormalRateSR = 0, NormalRateUR = 0;
  int SpecialRateSR = 0, SpecialRateUR = 0;
  List<WebviewCardRate> NormalCardRateRList, NormalCardRateSRList, NormalCardRateURList;
  List<WebviewCardRate> SpecialCardRateSRList, SpecialCardRateURList;
  FIELDS(ResponseWebViewGachaRateInfo, Result, NormalRateR, NormalRateSR, NormalRateUR, SpecialRateSR, SpecialRateUR,
         NormalCardRateRList, NormalCardRateSRList, NormalCardRateURList, SpecialCardRateSRList, SpecialCardRateURList)
};
}  // namespace Live::Api
