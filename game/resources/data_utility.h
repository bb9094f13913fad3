#pragma once

namespace Live::DataUtility {
// Deletes all downloaded files and both file lists. Folders whose names begin with "builtin" stay. The files must be
// closed before, by ForceUnloadAll.
void DeleteCache();
}  // namespace Live::DataUtility
