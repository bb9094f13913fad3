// SQLite files on a disk that fails, for tests: their bytes are counted as they are written.
#pragma once

namespace engine {
// At the nth call from now that changes a file the process is killed, with that call half done.
void DieAtWrite(int n);
// From the nth call on there is no room for files to grow; 0: there is again.
void FillDiskAtWrite(int n);
bool WasDiskReached();  // there were as many calls as that
}  // namespace engine
