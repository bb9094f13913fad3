// The names that the game suggests to new players.
#pragma once

#include "game/framework/utility/csv_utility.h"

namespace Live {
CsvUtility::Rows LoadSpecCsvFile();  // one name in each row, in its first cell
}  // namespace Live
