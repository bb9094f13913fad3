#pragma once

namespace Live::AccountId {
void Copy();  // for support and for friends; says that it is done
}
