// Tools for developers. F12 or --tools shows a line with figures, and a touch on that line opens the menu. A build with
// -D DEVELOPER_TOOLS=OFF, as players get it, has none of them.
#pragma once

#include "engine/program.h"

namespace Live::DeveloperTools {
using Options = std::vector<engine::Program::OptionHelp>;
#ifdef NO_DEVELOPER_TOOLS
inline void Begin() {}
inline Options With(Options options) { return options; }
#else
void Begin();
Options With(Options options);  // adds those of the tools
#endif
}  // namespace Live::DeveloperTools
