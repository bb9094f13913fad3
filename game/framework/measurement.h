// Lap timers, for measuring while developing. The developer menu lists them all:
//
//   Measurement::StartMeasure("chart");
//   ReadChart();
//   Measurement::EndMeasure("chart");
#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/framework/words.h"

namespace VX::Measurement {
struct Timer {
  double start = 0;
  float last = 0, total = 0;  // seconds
  std::vector<float> laps;    // since the last ClearTotalTime, after which older ones are replaced one by one
  int count = 0;
};

void StartMeasure(const std::string& tag);
// Does nothing if the timer was never started. It keeps running, so a second call measures from the same start.
void EndMeasure(const std::string& tag, bool isLog = false);
float GetLapTime(const std::string& tag, int lapCount = 0);  // laps count from 0, but 0 is the last one
float GetTotalTime(const std::string& tag);
int GetTotalTimeCount(const std::string& tag);
void ClearTotalTime(const std::string& tag);
const std::map<std::string, Timer>& Timers();
}  // namespace VX::Measurement
