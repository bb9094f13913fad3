#pragma once

namespace Live::DataUtill {
// Forgets all that was downloaded, with both lists. What the program itself has put there stays, in folders whose names
// begin with "builtin". To be called when nothing of it is open: behind ForceUnloadAll.
void DeleteCache();
}  // namespace Live::DataUtill
