// Simulates disk failures for SQLite files in tests.
#pragma once

namespace engine {
// Kills the process in the middle of the nth write from now on.
void DieAtWrite(int n);
// Lets every write that makes a file larger fail, from the nth write on. 0 ends this.
void FillDiskAtWrite(int n);
bool WasDiskReached();  // whether there were n writes
}  // namespace engine
