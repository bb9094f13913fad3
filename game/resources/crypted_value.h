// How the game's files hide their contents from a casual look: the cells of tables, and the bytes of bundles and
// pictures. It protects nothing. Who writes such files for the resource server uses the same functions.
#pragma once

#include "game/framework/sqlite_database.h"

namespace Live {
namespace CryptedValue {
// In hexadecimal digits. The same text and number give the same; without a number it differs each time.
std::string cryptString(std::string_view text, int number = 0);
std::string decryptString(std::string_view crypted);
void XORLenZebra(std::string& bytes);  // hides them, and brings them back
}  // namespace CryptedValue

// A database whose names and cells are hidden: the file lists, the master data, the local save.
class CryptDatabase : public VX::VX_SQLiteDatabaseImple, public VX::VX_SQliteDatabaseCrypt {
 public:
  static constexpr int seed = 0x5a;
  std::string Encrypt(std::string_view text) const override { return CryptedValue::cryptString(text, seed); }
  std::string Decrypt(std::string_view text) const override { return CryptedValue::decryptString(text); }

 protected:
  const VX::VX_SQliteDatabaseCrypt* CryptLogic() const override { return this; }
};
template <class S> using CryptDatabaseBase = VX::VX_SQLiteDatabase<S, CryptDatabase>;
}  // namespace Live
